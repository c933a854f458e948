import pacifico from '@fontsource/pacifico/files/pacifico-latin-400-normal.woff2?url'

/** What differs between installations. Hosts are a scheme, a host and perhaps a port, without a slash at the end. */
export interface Settings {
  /** User center while no host is chosen. */
  userCenter: string
  /** ERP server while no host is chosen, and of the hosts whose address contains "user". */
  mainErp: string
  /** ERP servers of the hosts whose address contains "www1" or "www2". */
  productErp1: string
  productErp2: string
  /** IP address of a single-server installation: user center on port 8000, ERP on 8001. Empty: there is none. */
  fixedAddress: string
  /** The web client, whose pages come after "#/": a whole address up to there. */
  webApp: string
  /** The host of the print server. */
  printServer: string
  /** Shown where a material or a user has no picture. */
  noPicture: string
  /** Played when a scan is refused. */
  errorSound: string
  /** The font that formatted texts can have. */
  editorFont: string
  /** The account for demonstrations, whose password nobody may see on the screen. Empty: there is none. */
  demoUser: string
  demoPassword: string
  /** Who runs the service, as the legal texts name them. The values of the build are in `.env`. */
  operatorName: string
  operatorAddress: string
  operatorPhone: string
  operatorMail: string
}

declare global {
  interface Window {
    /** Laid over the values of the build by `settings.js`, which lies beside `index.html`. */
    settings?: Partial<Settings>
  }
}

const env = import.meta.env
const standIn = window.location.origin

export const settings: Readonly<Settings> = {
  userCenter: env.VITE_USER_CENTER || `${standIn}/dc/user`,
  mainErp: env.VITE_MAIN_ERP || `${standIn}/erp/main`,
  productErp1: env.VITE_PRODUCT_ERP_1 || `${standIn}/erp/p1`,
  productErp2: env.VITE_PRODUCT_ERP_2 || `${standIn}/erp/p2`,
  fixedAddress: env.VITE_FIXED_ADDRESS || '',
  webApp: env.VITE_WEB_APP || `${standIn}/erp/main/web/`,
  printServer: env.VITE_PRINT_SERVER || `${standIn}/erp/main`,
  noPicture: env.VITE_NO_PICTURE || `${env.BASE_URL}static/no-picture.svg`,
  errorSound: env.VITE_ERROR_SOUND || `${env.BASE_URL}static/error.wav`,
  editorFont: env.VITE_EDITOR_FONT || pacifico,
  demoUser: env.VITE_DEMO_USER || '',
  demoPassword: env.VITE_DEMO_PASSWORD || '',
  operatorName: env.VITE_OPERATOR_NAME,
  operatorAddress: env.VITE_OPERATOR_ADDRESS,
  operatorPhone: env.VITE_OPERATOR_PHONE,
  operatorMail: env.VITE_OPERATOR_MAIL,
  ...window.settings,
}
