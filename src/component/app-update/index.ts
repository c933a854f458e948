export { appVersion, handlerVer, isInstalledAndroid, useAppUpdate } from './useAppUpdate'
