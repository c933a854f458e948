import { readErp } from '@/api/askErp'
import { listFetchers, type ListField } from '@/api/lists'
import type { FieldItem } from '@/component/field-row/fieldItem'
import type { Path } from '@/host'
import type { Card, Cell } from '@/list'
import { telephone } from '@/platform'
import { choose, handOver, pick } from '@/selection'
import type { Row } from '@/utils/records'
import { amount, day, entry, partner, person, remark, text } from './crmFields'
import type { Customer } from './customerContext'
import { openFollow } from './followUps'

/** What is written down before there is an order: one list and one record, in three forms. */
export interface CrmKind {
  /** The title of its tab. */
  title: string
  list: Path
  entity: string
  /** What is looked for in its list: the label, the field and the hint. */
  search: readonly [label: string, fieldName: string, placeholder: string]
  /** The field without which a customer whose page lies below is none for it. */
  context: 'F_Id' | 'Customer_Nick'
  /** By what the list asks for the rows of one customer alone. */
  ofCustomer(customer: Customer): Row
  /** The field that says whose a record is. */
  owner: string
  /** What a record has of its customer. */
  take(customer: Customer): Row
  /** The shared lists that its cards need. */
  names: readonly ListField[]
  card: Card
  /** A tap on a link of its card. */
  link?(row: Row, name: string): unknown
  /** For setup(); a `closed` customer can't be changed. */
  fields(closed: boolean): FieldItem[]
  /** Why it can't be saved yet. */
  fault(record: Row): string | undefined
  /** Where none was chosen, the moment at which its page was opened is sent. */
  dates: readonly string[]
  /** What is sent of it, where it isn't the record itself. */
  body?(record: Row): Row
  /** What else a record needs before it can be shown. */
  complete?(record: Row): Promise<Row>
  /** Hears of each record as the server has it. */
  stored?(record: Row): void
  /** Called after each change of a record. */
  changed?(): unknown
}

const customer = (take: CrmKind['take']) => async () => {
  const chosen = await choose('customer')
  return chosen && take(chosen)
}

const line = (caption: string, field: string, more: Cell = {}): Cell => ({
  caption: `${caption}：`,
  field,
  ifFilled: true,
  ...more,
})

/** The fields of a body by those of the record. */
const renamed = (record: Row, fields: Record<string, string>): Row =>
  Object.fromEntries(Object.entries(fields).map(([own, field]) => [own, record[field]]))

const opportunity: CrmKind = {
  title: '商机',
  list: '/pagesA/sales/crm/opportunity/list',
  entity: 'api/LiteCRM/Opportunity',
  search: ['客户名称', 'Customer', '搜索客户名称'],
  context: 'F_Id',
  ofCustomer: ({ F_Id }) => ({ isEnable: true, isLatent: true, Customer_Id: F_Id }),
  owner: 'CustomerId',
  take: ({ F_Id, Customer_Nick }) => ({ CustomerId: F_Id, CustomerNick: Customer_Nick }),
  names: ['userListToSelectList', 'CRMSalesStageList', 'CRMOpportunityTypeList', 'CRMSource'],
  card: {
    head: [
      { field: 'DateTime', day: true },
      { field: 'IsClose', tag: { true: '已关闭' }, color: '#86909c' },
    ],
    title: ['Nick', { text: () => '新增跟进', link: 'follow' }],
    lines: [
      line('客户', 'CustomerNick'),
      [line('销售金额', 'Amount'), line('预约日期', 'SignBillDate', { day: true })],
      [
        line('销售阶段', 'Stage', { nameIn: 'CRMSalesStageList' }),
        line('商机类型', 'Type', { nameIn: 'CRMOpportunityTypeList' }),
      ],
      [line('商机来源', 'Source', { nameIn: 'CRMSource' }), line('获取日期', 'DateTime', { day: true })],
      line('负责人', 'Leader', { nameIn: 'userListToSelectList' }),
      line('备注', 'Remark'),
    ],
  },
  link(row) {
    handOver('opportunityDetail', row)
    return openFollow('addFollow', row.rowId)
  },
  fields: (closed) => [
    { ...text('商机标题', 'Nick', '请填写商机标题'), required: true },
    partner(
      closed,
      {
        ...text('对应客户', 'CustomerId', '请选对应客户'),
        required: true,
        choose: customer(opportunity.take),
      },
      'CustomerNick',
    ),
    amount('预计销售金额', 'Amount', '请填写预计销售金额'),
    day('预计签单日期', 'SignBillDate', '请选择预计签单日期'),
    entry('请选销售阶段', '销售阶段', 'Stage', 'CRMSalesStageList', 'salesStage'),
    entry('请选商机类型', '商机类型', 'Type', 'CRMOpportunityTypeList', 'opportunityType'),
    entry('请选商机来源', '商机来源', 'Source', 'CRMSource', 'source'),
    person('负责人', 'Leader', '请选负责人'),
    day('商机获取日期', 'DateTime', '请选择商机获取日期'),
    remark,
  ],
  fault: ({ Nick, CustomerId }) => (Nick && CustomerId ? undefined : '请填写商机标题和客户'),
  dates: ['SignBillDate', 'DateTime'],
  body: (record) =>
    renamed(record, {
      IsClose: 'IsClose',
      Opportunity_Customer: 'CustomerId',
      Opportunity_Stage: 'Stage',
      Opportunity_Amount: 'Amount',
      Opportunity_Leader: 'Leader',
      Opportunity_Type: 'Type',
      Opportunity_Nick: 'Nick',
      Opportunity_Source: 'Source',
      Opportunity_SignBillDate: 'SignBillDate',
      Opportunity_DateTime: 'DateTime',
      F_Id: 'rowId',
      Remark: 'Remark',
    }),
  stored: (record) => handOver('opportunityDetail', { ...record }),
}

/** Knows its customer by his name alone. */
const clue: CrmKind = {
  title: '线索',
  list: '/pagesA/sales/crm/clue/list',
  entity: 'api/LiteCRM/Clue',
  search: ['公司名称', 'Company', '搜索公司名称'],
  context: 'Customer_Nick',
  ofCustomer: ({ Customer_Nick }) => ({ Customer: Customer_Nick }),
  owner: 'Company',
  take: ({ Customer_Nick }) => ({ Company: Customer_Nick }),
  names: ['userListToSelectList', 'followStatusList', 'clueSourceList'],
  card: {
    topIsIdle: true,
    head: 'Date',
    title: 'Nick',
    lines: [
      line('客户', 'Company'),
      line('跟进状态', 'FollowStatus', { nameIn: 'followStatusList' }),
      line('手机', 'Phone', { icon: 'phone-o', link: 'Phone' }),
      [
        line('线索来源', 'Source', { nameIn: 'clueSourceList' }),
        line('负责人', 'Leader', { nameIn: 'userListToSelectList' }),
      ],
      line('电话', 'Tel', { icon: 'phone-o', link: 'Tel' }),
      line('备注', 'Remark'),
    ],
  },
  link: (row, name) => telephone.call(String(row[name])),
  fields: (closed) => [
    { ...text('线索名称', 'Nick', '请填写线索名称'), required: true },
    partner(closed, {
      ...text('客户', 'Company', '请选择客户'),
      required: true,
      choose: customer(clue.take),
    }),
    { ...text('电话', 'Tel', '请填写电话'), keys: 'tel' },
    { ...text('手机', 'Phone', '请填写手机号'), keys: 'tel' },
    entry('请选跟进状态', '跟进状态', 'FollowStatus', 'followStatusList', 'followItem'),
    entry('请选线索来源', '线索来源', 'Source', 'clueSourceList', 'source'),
    person('负责人', 'Leader', '请选负责人'),
    day('下次跟进时间', 'Date', '下次跟进时间'),
    remark,
  ],
  fault: ({ Nick, Company }) => (Nick && Company ? undefined : '请填写线索名称和客户'),
  dates: ['Date'],
  body: (record) => ({
    ...renamed(record, {
      Clue_Company: 'Company',
      Clue_FollowStatus: 'FollowStatus',
      Clue_Leader: 'Leader',
      Clue_Nick: 'Nick',
      Clue_Phone: 'Phone',
      Clue_Source: 'Source',
      Clue_Tel: 'Tel',
      Clue_NextFollowTime: 'Date',
      F_Id: 'rowId',
      Remark: 'Remark',
    }),
    Customer_isLatent: true,
  }),
}

const project: CrmKind = {
  title: '项目/合同',
  list: '/pagesA/sales/crm/project/list',
  entity: 'api/PSIBase/Project',
  search: ['项目名称', 'ProjectNick', '搜索项目'],
  context: 'F_Id',
  ofCustomer: ({ F_Id }) => ({ Customer_Id: F_Id }),
  owner: 'Project_Partner',
  take: ({ F_Id, Customer_Name, Customer_Nick }) => ({
    Project_Partner: F_Id,
    ProjectPartnerStr: [Customer_Name, Customer_Nick].join(' '),
    Project_PartnerNature: '客户',
  }),
  names: ['userListToSelectList'],
  card: {
    topIsIdle: true,
    head: { field: 'Project_DateTime', day: true },
    title: { field: ['Project_Name', 'Project_Nick'] },
    lines: [
      line('往来单位', 'ProjectPartnerStr'),
      [line('单位性质', 'Project_PartnerNature'), line('金额', 'Project_Amount')],
      [
        line('业务员', 'Project_Employee', { nameIn: 'userListToSelectList' }),
        line('制单人', 'Project_Biller', { nameIn: 'userListToSelectList' }),
      ],
      [
        line('开始日期', 'Project_BeginDate', { day: true }),
        line('结束日期', 'Project_EndDate', { day: true }),
      ],
      line('备注', 'Remark'),
    ],
  },
  fields: (closed) => [
    { label: '编号', fieldName: 'Project_Name', type: 'read' },
    { ...text('名称', 'Project_Nick', '请填写项目/合同名称'), required: true },
    amount('金额', 'Project_Amount', '请填写金额'),
    partner(
      closed,
      { ...text('往来单位', 'Project_Partner', '请选则往来单位'), choose: customerOrSupplier },
      'ProjectPartnerStr',
      'Project_PartnerNature',
    ),
    day('日期', 'Project_DateTime', '请选择日期'),
    day('开始时间', 'Project_BeginDate', '请选择开始时间'),
    day('结束时间', 'Project_EndDate', '请选择结束时间'),
    person('业务员', 'Project_Employee', '请选业务员'),
    remark,
  ],
  fault: ({ Project_Nick }) => (Project_Nick ? undefined : '请填写项目/合同名称'),
  dates: ['Project_DateTime', 'Project_BeginDate', 'Project_EndDate'],
  async complete(record) {
    const path = 'api/PSIBase/Project/GetProjectName'
    return { ...record, Project_Name: record.Project_Name || ((await readErp<string>(path)) ?? '') }
  },
  changed: listFetchers.getProjectList,
}

async function customerOrSupplier() {
  const picked = await pick(['customer', 'supplier'])
  if (picked.outcome !== 'chosen') return undefined
  if (picked.kind === 'customer') return project.take(picked.choice)
  const { rowId, Name, Nick } = picked.choice
  return {
    Project_Partner: rowId,
    ProjectPartnerStr: [Name, Nick].join(' '),
    Project_PartnerNature: '供应商',
  }
}

export const crmKinds = { opportunity, clue, project }

/** What is sent in place of the dates that a record lacks. */
export const missingDates = ({ dates }: CrmKind, record: Row, opened: string): Row =>
  Object.fromEntries(dates.flatMap((field) => (record[field] ? [] : [[field, opened]])))

export type CrmName = keyof typeof crmKinds
