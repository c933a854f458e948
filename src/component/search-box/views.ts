import { usePage } from '@/host'
import { tellFailure } from '@/api/tellFailure'
import { readView, saveView } from '@/session/userViews'

/** A view that the user saved for searching. */
export const savedView = <Config>(identity: string) => readView<Config>('userSearchSettings', identity)

/** For setup(): saves such a view, and tells where that fails. */
export function useSaveView() {
  const failed = tellFailure(usePage())
  return (identity: string, config: unknown) =>
    void saveView('userSearchSettings', identity, config, { failed })
}
