import { operations } from './operations'

/** Whether the telephone number has an account already. Rejects like every request to the user center. */
export const hasUserKey = (UserPhone: string) =>
  operations.postuCenter<boolean>('uCenter/api/User/HasUserKey', { UserPhone })
