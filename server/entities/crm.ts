/*
 * Turns short literal arrays into rows of leads, sales chances, follow-ups and projects, and
 * answers the list requests for them. Names in the arrays become ids or full names through
 * `partner`, `entry` and `staff`, so the arrays must use texts those lookups know. Follow-ups are
 * built from the Opportunity rows, so their number depends on the order of `chances`. Seeds are
 * wrapped in `inParts`, which leaves other books empty. For lists, `bare` strips the entity prefix
 * from field names before `page` filters and cuts the result.
 */
import { books } from '../accounts'
import {
  day,
  find,
  id,
  page,
  refuse,
  rows,
  table,
  textIn,
  type Dictionaries,
  type Entity,
  type Functions,
  type Row,
} from '../engine'
import { nickOf } from '../logic/lines'
import { nextCode } from '../logic/numbers'
import { staff } from './staff'

// What a salesperson writes down before there is an order: leads, sales chances with their follow-ups, projects.

export const dictionaries: Dictionaries = {
  // rows hold these as numbers
  LiteCRM_SalesStage: [
    ['10', '初步接触'],
    ['20', '需求确认'],
    ['30', '打样 & 报价'],
    ['40', '商务谈判'],
    ['50', '赢单'],
    ['90', '输单'],
  ],
  LiteCRM_OpportunityType: ['新客户', '老客户新产品', '年度框架 & 续约'],
  LiteCRM_Source: ['展会', '老客户介绍', '网站询盘', '电话拜访', '其他'],
  LiteCRM_FollowStatus: ['待跟进', '跟进中', '已转商机', '暂无需求'],
  LiteCRM_FollowType: ['电话', '上门拜访', '微信', '邮件 & 报价单', '寄样'],
}

/**
 * A missing text comes back unchanged instead of becoming an id, so an optional column stays
 * undefined. Stages don't pass through here: their rows carry the dictionary's own key, such as 40
 * for 商务谈判.
 */
const entry = (dictionary: string, nick?: string) => nick && id(`LiteCRM_${dictionary}`, nick)

/** The customer or supplier with that short name or the beginning of its name. */
const partner = (book: string, text: string): Row =>
  rows(book, 'Customer').find((row) => row.Customer_Short === text) ??
  rows(book, 'Supplier').find((row) => row.Supplier_Nick.startsWith(text)) ??
  {}

// prettier-ignore
const chances = [
  ['东海泵业', '双吸叶轮 316L 年度供货', 480000, 40, '年度框架 & 续约', '老客户介绍', '陈雨', 21, -34],
  ['东海泵业', 'DN100 法兰降价谈判 (5%)', 96500.5, 30, '老客户新产品', '电话拜访', '陈雨', 9, -12],
  ['东海泵业', '泵轴改用 2205 双相钢，先打样 3 根', undefined, 10, '老客户新产品', undefined, '陈雨', 45, -3],
  ['KUHLMANN', 'Bracket "Phase 3" <T89/B> & accessories', 61200, 20, '新客户', '展会', '许佳宁', 60, -20, 'FCA Ningbo'],
  ['七一五所', '水下接头国产化替代：密封压盖、连接法兰及配套紧固件小批量试制', 1250000, 30, '新客户', '老客户介绍', '周伟', 90, -48, '保密项目，图纸不外发'],
  ['宏力自动化', '工业铝型材机架', 38000, 50, '新客户', '网站询盘', '陈雨', -15, -70, '已下单', true],
  ['A&B', '导轨压板 10 万件', 260000, 90, '新客户', '网站询盘', '许佳宁', -6, -65, '价格高 8%，输给本地供应商', true],
  ['恒信', '密封件配套压盖', 15800, 20, '老客户新产品', '电话拜访', '陈雨', 14, -8],
  ['恒信二车间', '压盖返修 & 重新镀锌', 3200, 10, '老客户新产品', '其他', '陈雨', 5, -2],
  ['精模', '模架加工外协', undefined, 10, undefined, '展会', undefined, 30, -1],
]

/**
 * A column with a leading underscore takes the entity's name, so `_Nick` is read below as
 * `Opportunity_Nick`, while Remark and IsClose keep theirs. The spread comes first so that the
 * resolved values replace the raw texts and day offsets. The id is made from the nick, so two
 * chances with the same nick would share one. An unknown partner gives an undefined customer,
 * because `partner` falls back to an empty row.
 */
const opportunities = (book: string): Row[] =>
  table(
    'Opportunity',
    '_Customer _Nick _Amount _Stage _Type _Source _Leader _SignBillDate _DateTime Remark IsClose',
    chances,
  ).map((row) => ({
    ...row,
    F_Id: id('Opportunity', row.Opportunity_Nick),
    Opportunity_Customer: partner(book, row.Opportunity_Customer).F_Id,
    Opportunity_Type: entry('OpportunityType', row.Opportunity_Type),
    Opportunity_Source: entry('Source', row.Opportunity_Source),
    Opportunity_Leader: row.Opportunity_Leader && staff(row.Opportunity_Leader),
    Opportunity_SignBillDate: day(row.Opportunity_SignBillDate),
    Opportunity_DateTime: day(row.Opportunity_DateTime, '09:24:10'),
    IsClose: !!row.IsClose,
  }))

// prettier-ignore
const leads = [
  ['东海泵业', '新厂区扩建，要 200 台泵的铸件', '0571-82341160', '13588012290', '跟进中', '老客户介绍', '陈雨', 2],
  ['东海泵业', '备件打包采购', '', '13588013347', '已转商机', '电话拜访', '陈雨', -4],
  ['恒信', '询 DN50 压盖', '0510-83701122', '', '待跟进', '网站询盘', '陈雨', 1],
  ['恒信二车间', '要一批 M12 螺栓，急', '', '13957502214', '待跟进', '电话拜访', undefined, 0],
  ['KUHLMANN', 'Second source for aluminium brackets', '+49 2351 9872-0', '', '跟进中', '展会', '许佳宁', 6, 'Halle 4'],
  ['红旗机械', '老厂搬迁，设备备件清单待发', '', '13861023457', '暂无需求', '其他', '何志强', 30],
]

/**
 * A lead keeps its company as text, taken from Customer_Nick, where an opportunity keeps an id.
 * The Clue list below can therefore filter on Company directly, with no lookup. A name that finds
 * no customer leaves the company undefined.
 */
const clues = (book: string): Row[] =>
  table('Clue', '_Company _Nick _Tel _Phone _FollowStatus _Source _Leader _NextFollowTime Remark', leads).map(
    (row) => ({
      ...row,
      F_Id: id('Clue', row.Clue_Nick),
      Clue_Company: partner(book, row.Clue_Company).Customer_Nick,
      Clue_FollowStatus: entry('FollowStatus', row.Clue_FollowStatus),
      Clue_Source: entry('Source', row.Clue_Source),
      Clue_Leader: row.Clue_Leader && staff(row.Clue_Leader),
      Clue_NextFollowTime: day(row.Clue_NextFollowTime),
      Customer_isLatent: true,
    }),
  )

/**
 * Pairs of follow-up type and content; the type must be spelled as in LiteCRM_FollowType, since
 * `entry` makes the id from it. Follow-up k of opportunity i takes entry (i + k) % 5, so the three
 * of opportunity 3 are 邮件 & 报价单, 寄样 and then 电话 again.
 */
const talks = [
  ['电话', '确认图纸版本为 C 版，叶轮出口宽度改为 14 mm'],
  [
    '上门拜访',
    '和沈工看了现场，旧叶轮气蚀严重；对方要求材质证明、动平衡报告和水压试验报告一起交付，最好每批都附上一份纸质件，另发电子版给质量部',
  ],
  ['微信', '催问样件进度'],
  ['邮件 & 报价单', '第 2 版报价：含税 265，月结 60 天'],
  ['寄样', '寄出样件 2 个 (SF1380024477)'],
] as const

/** The first opportunity has been talked about for weeks, others once or never. */
const follows = (book: string): Row[] =>
  rows(book, 'Opportunity').flatMap((target, i) =>
    Array.from({ length: [26, 2, 0, 3, 1][i] ?? 0 }, (_, k) => ({
      Follow_Target: target.F_Id,
      Follow_TargetName: target.Opportunity_Nick,
      Follow_TargetTitle: '商机',
      Follow_Type: entry('FollowType', talks[(i + k) % talks.length]![0]),
      Follow_Content: talks[(i + k) % talks.length]![1],
      Follow_Status: entry('FollowStatus', '跟进中'),
      Follow_DateTime: day(-1 - k, `1${k % 8}:05:00`),
      Follow_Remind: day(6 - k),
    })),
  )

/**
 * Dates move with the position in the list: project 2 is entered 66 days ago, began 56 days ago
 * and ends in 120 days. Inserting a project in the middle shifts the dates of those after it.
 */
const projects = (book: string): Row[] =>
  table('Project', '_Name _Nick _Amount _Employee _Partner Remark', [
    ['XM2401', '东海泵业叶轮降本', 186000, '陈雨', '东海泵业'],
    ['XM2402', 'KUHLMANN 支架 #2 (Phase 2 & 3)', 92000, '许佳宁', 'KUHLMANN'],
    ['XM2403', '七一五所水下接头国产化替代三期工程配套零部件研制', 1250000, '周伟', '七一五所'],
    ['XM2404', '车间 5S 改善'],
    ['XM2405', '环保镀锌工艺合作开发', 45000, '何志强', '苏州创元电镀', '费用各半'],
    ['XM2406', '东海泵业备件框架合同', 0, '陈雨', '东海泵业'],
  ]).map((row, i) => {
    // An internal project has no partner. Asking `partner` with undefined could match a customer
    // that has no short name, so an empty row stands in, and both the partner and its nature stay
    // undefined. Otherwise a Customer_Nick on the found row decides between 客户 and 供应商.
    const { F_Id, Customer_Nick } = row.Project_Partner ? partner(book, row.Project_Partner) : ({} as Row)
    return {
      ...row,
      Project_Employee: row.Project_Employee && staff(row.Project_Employee),
      Project_Biller: staff('陈雨'),
      Project_Partner: F_Id,
      Project_PartnerNature: F_Id && (Customer_Nick ? '客户' : '供应商'),
      Project_DateTime: day(-90 + i * 12),
      Project_BeginDate: day(-80 + i * 12),
      Project_EndDate: day(60 + i * 30),
    }
  })

/**
 * Wraps a seed so that just the `books.parts` book gets example rows; the entities still exist in
 * other books, with nothing in them.
 */
const inParts = (seed: (book: string) => Row[]) => (book: string) => (book === books.parts ? seed(book) : [])

export const entities: Entity[] = [
  { name: 'Opportunity', modules: ['LiteCRM'], seed: inParts(opportunities) },
  { name: 'Clue', modules: ['LiteCRM'], seed: inParts(clues) },
  {
    name: 'Follow',
    modules: ['LiteCRM'],
    seed: inParts(follows),
    // Checked on Add alone, so a later edit may come without a type. An empty text is refused like
    // a missing one.
    before(action, row) {
      if (action === 'Add' && !row.Follow_Type) refuse('请选择跟进类型')
    },
  },
  {
    name: 'Project',
    modules: ['PSIBase'],
    seed: inParts(projects),
    // Project_Partner holds the id of a customer or of a supplier, with nothing in the id to tell
    // which, so both are looked up and the customer wins. Without a partner the text is empty.
    view(row, book) {
      const customer = find(book, 'Customer', row.Project_Partner)
      const supplier = find(book, 'Supplier', row.Project_Partner)
      return {
        rowId: row.F_Id,
        ProjectPartnerStr: customer
          ? `${customer.Customer_Name} ${customer.Customer_Nick}`
          : supplier
            ? `${supplier.Supplier_Name} ${supplier.Supplier_Nick}`
            : '',
      }
    },
    filters: { Customer_Id: (row, wanted) => row.Project_Partner === wanted },
  },
]

/**
 * Exceptions to the prefix rule of `bare`: by that rule Opportunity_Customer would become
 * Customer, but the list below reads CustomerId. The follow-up list sorts by Date, so it depends
 * on the last entry here.
 */
const renamed: Record<string, string> = {
  Opportunity_Customer: 'CustomerId',
  Clue_NextFollowTime: 'Date',
  Follow_DateTime: 'Date',
}

/** Rows as lists name their fields: without the entity's name before them. */
const bare = (book: string, name: string): Row[] =>
  rows(book, name).map((row) => ({
    rowId: row.F_Id,
    ...Object.fromEntries(
      Object.entries(row).map(([own, value]) => [renamed[own] ?? own.replace(`${name}_`, ''), value]),
    ),
  }))

/**
 * Opportunities store a customer id, so CustomerNick is added before `page` runs; its Customer
 * filter searches that text. Follow-ups are compared as date texts in descending order, which puts
 * those without a date last. `bare` returns a new array, so sorting it in place leaves the stored
 * order alone.
 */
export const functions: Functions = {
  'api/LiteCRM/Opportunity/GetList': (ask) =>
    page(
      ask,
      bare(ask.book, 'Opportunity').map((row) => ({
        ...row,
        CustomerNick: nickOf(ask.book, 'Customer', row.CustomerId),
      })),
      { filters: { Customer: textIn('CustomerNick') } },
    ),
  'api/LiteCRM/Clue/GetList': (ask) =>
    page(ask, bare(ask.book, 'Clue'), { filters: { Customer: textIn('Company') } }),
  // the latest first
  'api/LiteCRM/Follow/GetList': (ask) =>
    page(
      ask,
      bare(ask.book, 'Follow').sort((a, b) => String(b.Date ?? '').localeCompare(a.Date ?? '')),
    ),
  'api/PSIBase/Project/GetProjectName': (ask) => nextCode(ask.book, 'Project', 'XM', 4),
}
