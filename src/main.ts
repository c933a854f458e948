import dayjs from 'dayjs'
import './vant.css'
import { createApp } from 'vue'
import { $get } from '@/api/client'
import { getAttrsAndBasicAttrs } from '@/api/materialAttr'
import { $api } from '@/api/modules'
import { PICK, type OpenPicker } from '@/component/pick'
import { startHost } from '@/host'
import { home, routes, tabs } from '@/routes'
import { pick } from '@/selection/pick'
import { permits } from '@/session/permissions'
import { pinia, store } from '@/store'
import { utils } from '@/utils'
import App from './App.vue'

/** Within reach of every template; scripts import the modules themselves. */
const services = {
  $api,
  $get,
  $utils: { ...utils, materialAttr: { ...utils.materialAttr, getAttrsAndBasicAttrs } },
  $store: store,
  $dayjs: dayjs,
}

type Services = typeof services
declare module 'vue' {
  // eslint-disable-next-line @typescript-eslint/no-empty-object-type -- merged into the type of all components
  interface ComponentCustomProperties extends Services {}
}

const files = import.meta.glob(['./pages/**/*.vue', './pagesA/**/*.vue', '!**/subComponents/**'])

const app = createApp(App)
  .use(pinia)
  .provide(PICK, pick as OpenPicker)
Object.assign(app.config.globalProperties, services)
// what fails is told by the start screen: see index.html
void startHost(app, { routes, tabs, home, permits, load: (path) => files[`.${path}.vue`]! })
