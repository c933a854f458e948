import { ref } from 'vue'
import { ask, tell, toast } from '@/host'
import { appPackage, http, system } from '@/platform'
import { cache } from '@/session/cache'
import { settings } from '@/settings'

/** The app's own number in the version file of the server. */
export const appVersion = 9.72

const day = 86_400_000

/** When this run of the app first looked for another version. */
let opened = 0

// A package is installed as it comes, so it may come only from where nobody can exchange it on the way.
const isSafe = /^(https:|http:\/\/(localhost|127\.0\.0\.1)[:/])/.test(`${settings.mainErp}/`)

/** The version that the server offers; nothing when it names none. */
async function servedVersion(): Promise<number | undefined> {
  if (!isSafe) return
  const url = `${settings.mainErp}/soft/Palvoric.ver`
  const { statusCode, data } = await http.request({ url, headers: { Requestorigin: 2 } })
  if (statusCode !== 200) return
  return data === '' ? appVersion : typeof data === 'number' ? data : undefined
}

/** Downloads and installs the package. Only after the user's tap. */
async function handlerUpdate() {
  try {
    await appPackage.install(`${settings.mainErp}/soft/Palvoric.apk`)
  } catch (error) {
    const { statusCode, message = '' } = error as { statusCode?: number; message?: string }
    await tell(`安装失败，请稍候重试: ${statusCode ?? message}`)
  }
}

/** Another version of the installed Android app, offered by a dialog or on demand. */
export function useAppUpdate() {
  /** The number of the version that is offered now; 0 for none. `AppUpdate` shows it. */
  const offered = ref(0)

  /** Offers another version, at most once a day after the user has closed the offer. */
  async function getVersion() {
    opened ||= Date.now()
    if (!isInstalledAndroid()) return
    const version = await servedVersion()
    const closed = cache.get('updateTime')
    if (version && version !== appVersion && !(closed && closed + day >= opened)) offered.value = version
  }

  function closeUpdate() {
    offered.value = 0
    cache.set('updateTime', opened)
  }

  return { offered, getVersion, closeUpdate, handlerUpdate }
}

export const isInstalledAndroid = () => system.platform === 'android' && system.installed

/** The same on demand; the answer is told in any case. */
export async function handlerVer() {
  const version = await servedVersion()
  if (version === undefined) return toast('网络超时')
  if (!version || version === appVersion) return toast('当前已是最新版本')
  if (await ask({ title: '提示', text: `是否升级到最新版本${version}?` })) await handlerUpdate()
}
