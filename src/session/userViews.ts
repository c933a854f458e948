import { operations } from '@/api/operations'
import { getSortConfig, type SortMode } from '@/config/sortFields'
import { storeEpoch } from '@/store'
import { dataparse } from '@/utils/text'
import { cache, viewTypes, type ViewKey } from './cache'
import { currentUser } from './currentUser'
import type { UserViewEntry } from './records'

const saved = (key: ViewKey, identity: string) => cache.get(key)?.[identity]

/** What a view holds, as the login or the last change left it. */
export const readView = <Config>(key: ViewKey, identity: string) =>
  (dataparse(saved(key, identity)?.config) || undefined) as Config | undefined

interface Manner {
  /** It holds for the whole company, not for the user alone. */
  forAll?: boolean
  /** Missing: it is added or changed. */
  action?: 'Remove'
  failed?: (failure?: unknown) => void
}

/** Saves what a view holds, so that the user finds it on every device. */
export const saveView = (
  key: ViewKey,
  identity: string,
  config: unknown,
  { forAll = false, action, failed }: Manner = {},
) =>
  editUserView(
    {
      F_Id: saved(key, identity)?.id ?? '',
      UserView_Config: JSON.stringify(config),
      UserView_Identity: identity,
      UserView_Type: viewTypes[key],
      ...(!forAll && { UserView_User: currentUser().UserId ?? null }),
    },
    key,
    action,
    failed,
  )

/** Saves a view on the server, and then in the map that the session keeps. `failed` gets the server's answer. */
export function editUserView(
  view: UserViewEntry,
  key: ViewKey,
  action = '',
  failed?: (failure?: unknown) => void,
) {
  const identity = view.UserView_Identity
  // the server can't change or remove what it has never seen
  const asked = saved(key, identity) ? action || 'Edit' : 'Add'
  const epoch = storeEpoch()
  const keep = (answer: UserViewEntry) => {
    if (epoch !== storeEpoch()) return
    // read again: another save may have been answered meanwhile
    const { [identity]: before, ...views } = cache.get(key) ?? {}
    const { F_Id, UserView_Config } = { ...view, ...answer }
    const entry = { id: before?.id ?? F_Id, config: UserView_Config }
    cache.set(key, asked === 'Remove' ? views : { ...views, [identity]: entry })
  }
  return operations.postApi<UserViewEntry>(`api/SystemManager/UserView/${asked}`, view, keep, failed)
}

/** The sort fields of a query scheme, with the directions that the user saved. */
export function cleanSortList(scheme: string, identity: string) {
  const config = saved('userSorterConfig', identity)?.config
  const modes: Record<string, SortMode> = config ? JSON.parse(config) : {}
  return getSortConfig(scheme).map((field) => ({ ...field, sortMode: modes[field.fieldValue] ?? '' }))
}

/** Whether a saved query scheme is in use on a page. */
export function ishasTemplate(page: string) {
  const config = saved('userSearchSettings', `QuerySchemeInUse-${page}`)?.config
  return !!config && !!JSON.parse(config)?.F_Id
}
