import { notAvailable } from './notAvailable'

export interface AppPackage {
  /** Downloads an app package and starts its installation. Android only. */
  install(url: string): Promise<void>
}

export interface WeChat {
  /** Each login gives a fresh code, good for one use. */
  login(): Promise<{ code: string }>
  profile(): Promise<{ iv: string; encryptedData: string }>
}

export const browserAppPackage: AppPackage = { install: notAvailable }
export const browserWeChat: WeChat = { login: notAvailable, profile: notAvailable }
