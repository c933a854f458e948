import { books } from '../accounts'
import { day, newId, rows, table, type Ask, type Entity, type Functions, type Row } from '../engine'
import { department, staff } from './staff'

// query schemes are made on the servers' side; the app chooses among them
const orderSchemes = [
  {
    F_Id: 'scheme-3',
    viewName: '审核中',
    color: '#ff8318',
    filterFormItems: [{ fieldName: 'SalesOrder_Status', initialValue: '11100', source: null }],
  },
]
const deliverySchemes = [
  {
    F_Id: 'scheme-4',
    viewName: '最急的 A&B 订单',
    color: '#ee0a24',
    filterFormItems: [{ fieldName: 'SalesOrderCustomer', initialValue: 'A&B', type: 'input' }],
    sorterConfig: { UserView_Config: '{"SalesOrderEntryExceedDays":"DESC"}' },
  },
]
const schemes = [
  {
    F_Id: 'scheme-1',
    viewName: '机加工车间',
    color: '#f29c38',
    filterFormItems: [
      {
        fieldName: 'AssignProduct_Department',
        initialValue: department('机加工车间'),
        type: 'workshopselect',
      },
    ],
  },
  {
    F_Id: 'scheme-2',
    viewName: '最近一周入库',
    color: '#5b8ff9',
    filterFormItems: [{ fieldName: 'StockBill_DateTime', initialValue: [day(-7), day(0)], type: 'date' }],
  },
]

/** Words that a tablet replaces by what belongs to its own station. */
const stationSchemes = [
  {
    F_Id: 'scheme-5',
    viewName: '本机台',
    color: '#07c160',
    filterFormItems: [{ fieldName: 'AssignCraft_Station', initialValue: 'curSelectedStation' }],
  },
  {
    F_Id: 'scheme-6',
    viewName: '同组设备',
    color: '#5b8ff9',
    filterFormItems: [{ fieldName: 'AssignCraft_StationType', initialValue: 'curSelectedGroupType' }],
  },
]

export const entities: Entity[] = [
  {
    name: 'UserView',
    modules: ['SystemManager'],
    seed: (book) =>
      table(
        'UserView',
        '_Identity _Config',
        book === books.parts
          ? [
              ['QueryScheme-ManufactureProductionOutputTable', JSON.stringify(schemes)],
              ['QuerySchemeInUse-ManufactureProductionOutputTable', JSON.stringify(schemes[0])],
              ['QueryScheme-InternetOfThingsProductionReporting', JSON.stringify(stationSchemes)],
              ['QueryScheme-AllSalesOrders_notDetail', JSON.stringify(orderSchemes)],
              ['QueryScheme-WaitOutPut', JSON.stringify(deliverySchemes)],
              ['QuerySchemeInUse-WaitOutPut', JSON.stringify(deliverySchemes[0])],
            ]
          : [],
      ).map((row) => ({ ...row, UserView_Type: 'search', UserView_User: staff('周伟') })),
  },
]

/** The user's own view of that identity, or the one for everybody when it names no user. */
const viewOf = (ask: Ask, user: string) =>
  rows(ask.book, 'UserView').find(
    (row) => row.UserView_Identity === ask.body.UserView_Identity && (row.UserView_User || '') === user,
  )

function forget(ask: Ask, user: string) {
  const all = rows(ask.book, 'UserView')
  const found = viewOf(ask, user)
  if (found) all.splice(all.indexOf(found), 1)
}

/** A view belongs to the user whom it names, else to everybody; who saves one for everybody gives up his own. */
function save(ask: Ask): Row {
  const user = ask.body.UserView_User || ''
  if (!user) forget(ask, ask.user)
  const found = viewOf(ask, user)
  if (found) return Object.assign(found, { ...ask.body, F_Id: found.F_Id })
  const view = { ...ask.body, F_Id: newId(), UserView_User: user }
  rows(ask.book, 'UserView').unshift(view)
  return view
}

export const functions: Functions = {
  // a user's own views come last: they win where there is one for everybody, too
  'api/SystemManager/UserView/GetAll'(ask) {
    const user = ask.param('keyword') || ask.user
    const views = rows(ask.book, 'UserView')
    return [
      ...views.filter((row) => !row.UserView_User),
      ...views.filter((row) => row.UserView_User === user),
    ]
  },
  'api/SystemManager/UserView/Add': save,
  'api/SystemManager/UserView/Edit': save,
  'api/SystemManager/UserView/Remove'(ask) {
    forget(ask, ask.user)
    forget(ask, '')
    return ask.body
  },
}
