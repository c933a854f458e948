import { cache } from '@/session/cache'
import { settings, type Settings } from '@/settings'

interface Servers {
  center: string
  erp: string
}

/** The two servers of a chosen host; without one the default hosts serve. */
export function serversOf(host = '', from: Readonly<Settings> = settings): Servers {
  if (!host) return { center: from.userCenter, erp: from.mainErp }
  // the first mark that the address contains decides
  const families = [
    ['www1', from.productErp1],
    ['www2', from.productErp2],
    ['user', from.mainErp],
    ...(from.fixedAddress ? [[`${from.fixedAddress}:8000`, `http://${from.fixedAddress}:8001`]] : []),
  ] as [mark: string, erp: string][]
  return { center: host, erp: families.find(([mark]) => host.includes(mark))?.[1] ?? host }
}

/** The servers of the host that is chosen now. */
const servers = () => serversOf(cache.get('chooseHost')?.Host_Url)

/** Every server of the installation and of the chosen data centre. */
export function knownServers(of = servers(), from: Readonly<Settings> = settings) {
  const { userCenter, mainErp, productErp1, productErp2, webApp, printServer, fixedAddress } = from
  const fixed = fixedAddress ? [8000, 8001].map((port) => `http://${fixedAddress}:${port}`) : []
  return [userCenter, mainErp, productErp1, productErp2, webApp, printServer, ...fixed, of.center, of.erp]
}

const bases = {
  /** The user center's server: messages, tokens, account books. */
  server: ({ center }: Servers) => `${center}/server/`,
  /** The user center's root, above both its interfaces. */
  center: ({ center }: Servers) => `${center}/`,
  /** Accounts, hosts, logins. */
  uCenter: ({ center }: Servers) => `${center}/uCenter/`,
  erp: ({ erp }: Servers) => `${erp}/api/`,
  uHost: ({ erp }: Servers) => `${erp}/uHost/`,
}
export type Base = keyof typeof bases

export const baseAddress = (base: Base, of = servers()) => bases[base](of)

/** Where a stored file lies, by what the server gave for it: a path, or an address that is whole already. */
export function fileAddress(path: string, of = servers()) {
  if (/^https?:/i.test(path)) return path
  const name = path.replaceAll('\\', '/').replace(/^\/+/, '')
  // these would end the path; the rest is encoded by whoever asks for the address
  return `${of.erp}/api/${name.replace(/[%?#]/g, encodeURIComponent)}`
}

/** Where a teaching video lies, by its file name. */
export const videoAddress = (name: string, of = servers()) =>
  /^https?:/i.test(name) ? name : `${of.erp}/uHost/${name.replace(/[%?#]/g, encodeURIComponent)}`

/** The page that shows a stored file. */
export function previewAddress(path: string, of = servers()) {
  const address = btoa(encodeURIComponent(fileAddress(path, of)))
  // a "+" in a query would be read as a blank
  return `${of.erp}/FilePreview/onlinePreview?url=${address.replaceAll('+', '%2B')}`
}
