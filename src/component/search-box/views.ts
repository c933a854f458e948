import { usePage } from '@/host'
import { tellFailure } from '@/api/tellFailure'
import { cache } from '@/session/cache'
import { currentUser } from '@/session/currentUser'
import { editUserView } from '@/session/userViews'
import { dataparse } from '@/utils/text'

/** A view that the user saved for searching, as the login or the last change left it. */
export function savedView<Config>(identity: string) {
  const saved = cache.get('userSearchSettings')?.[identity]
  return (dataparse(saved?.config) || undefined) as Config | undefined
}

/** For setup(): saves such a view on the server, so that the user finds it on every device. */
export function useSaveView() {
  const page = usePage()
  return (identity: string, config: unknown) => {
    const view = {
      F_Id: cache.get('userSearchSettings')?.[identity]?.id ?? '',
      UserView_Config: JSON.stringify(config),
      UserView_Identity: identity,
      UserView_Type: 'search',
      UserView_User: currentUser().UserId ?? null,
    }
    void editUserView(view, 'userSearchSettings', '', tellFailure(page))
  }
}
