/*
 * Builds the lists of form fields for a product and for a material of it. A typed number goes to
 * `edit`, since other numbers hang on it, while most choosers resolve to the fields that change,
 * or to something falsy when nothing was chosen. The lists of processes and projects are asked for
 * when the fields are built, but their values are read only when a text is shown or a choice is
 * made, so they may arrive later.
 */
import { baseList } from '@/api/lists'
import { tellFailure } from '@/api/tellFailure'
import type { FieldItem } from '@/component/field-row/fieldItem'
import { usePage } from '@/host'
import { belowZero } from '@/lines/lineFault'
import { choose, pick } from '@/selection/pick'
import { readNumber } from '@/utils/numbers'
import type { Row } from '@/utils/records'
import { drawingsOf } from './productCards'
import { routed } from './productLine'

// For setup(): the forms of a product and of one of its materials. `edit` changes a number from which others follow.

type Edit = (changes: Row) => void

const number = (label: string, fieldName: string, edit: Edit): FieldItem => ({
  label,
  fieldName,
  type: 'number',
  placeholder: '请输入',
  fault: belowZero,
  // The one key tells which number was typed. `editMaterial` goes by that: a dosage makes the
  // quantity follow, a quantity the dosage.
  follow: (value) => void edit({ [fieldName]: readNumber(value) }),
})
const date = (label: string, fieldName: string): FieldItem => ({
  label,
  fieldName,
  type: 'date',
  placeholder: '请选择',
  time: ' 00:00:00',
})
const text = (label: string, fieldName: string): FieldItem => ({ label, fieldName, placeholder: '请输入' })
/**
 * Without a `text` of its own the row shows the very field it is named after, which suits names. A
 * field that holds an id or a list needs a function that makes something readable of it. Inside
 * this helper `choose` is the parameter, not the imported function.
 */
const chosen = (
  label: string,
  fieldName: string,
  choose: FieldItem['choose'],
  text: FieldItem['text'] = ({ [fieldName]: name }) => String(name ?? ''),
): FieldItem => ({ label, fieldName, type: 'choose', placeholder: '请选择', choose, text })

export function productFields(edit: Edit, stepsText: (product: Row) => string): FieldItem[] {
  const page = usePage()
  const tell = tellFailure(page)
  const processes = baseList('processList')
  const projects = baseList('projectList')
  return [
    number('计划数量', 'AssignProduct_MQuantity', edit),
    date('计划开工时间', 'AssignProduct_StartTime'),
    date('计划完工时间', 'AssignProduct_Deadline'),
    date('销售交货时间', 'AssignProduct_DeliveryDate'),
    chosen('工艺路线', 'CraftNick', async (product) => {
      const route = await choose('craft')
      // `routed` builds a fresh list of steps with new ids, so the steps the product had, and any
      // changes to them, are replaced.
      return route && { AssignProduct_Craft: route.Craft_Id, ...routed(product, route, processes.value) }
    }),
    chosen(
      '工艺详情',
      'Crafts',
      async ({ Crafts }) => {
        const rows = (Crafts ?? []) as Row[]
        const ordered = await choose('craftOrder', { rows })
        // an added step comes with the id of its process, which others have, too
        const isKnown = ({ F_Id }: Row) => rows.some((step) => step.F_Id === F_Id)
        // Ids are compared with the steps from before the choice: those keep theirs, wherever they
        // were moved. Had an added step kept the id of its process, adding that process twice
        // would give two steps with one id.
        return (
          ordered && {
            Crafts: ordered.map((step) => (isKnown(step) ? step : { ...step, F_Id: Math.random() })),
          }
        )
      },
      stepsText,
    ),
    chosen(
      '图纸',
      'Attachment',
      async (product) => {
        const Attachment = await choose('attachments', { attachments: drawingsOf(product), canEdit: '1' })
        // An empty array is truthy, so a list from which all drawings were removed still replaces
        // the old one.
        return Attachment && { Attachment }
      },
      (product) => String(drawingsOf(product).length),
    ),
    chosen('预入仓库', 'AssignProduct_StockNick', async () => {
      const stock = await choose('warehouse')
      // Id and name change together, because the row shows the name: with only one of them set,
      // the two would tell of different warehouses.
      return stock && { AssignProduct_Stock: stock.StockId, AssignProduct_StockNick: stock.StockNick }
    }),
    text('预入批号', 'AssignProduct_BatchNo'),
    chosen('客户名称', 'AssignProductCustomerNick', async () => {
      const customer = await choose('customer')
      return (
        customer && {
          AssignProduct_Customer: customer.F_Id,
          AssignProductCustomerName: customer.Customer_Name,
          AssignProductCustomerNick: customer.Customer_Nick,
          AssignProductCustomerShort: customer.Customer_Short,
        }
      )
    }),
    chosen(
      '项目',
      'AssignProduct_Project',
      async () => {
        // asks once more when they could not be had
        const rows = await baseList('projectList').then(undefined, tell)
        // No list, no choice. The page may also have been left while the list was awaited, and
        // then nothing may open any more.
        if (!rows || page.closed) return
        const showList = rows.map((row) => ({ ...row, value: row.F_Id, label: row.Project_Nick }))
        const project = await choose('project', { showList })
        return project && { AssignProduct_Project: project.F_Id }
      },
      ({ AssignProduct_Project: id }) => {
        // Only the id is kept in the product, so the name is looked up. Until the list has come,
        // or when the id is not in it, there is no text.
        const project = projects.value.find(({ F_Id }) => F_Id === id)
        return project && [project.Project_Name, project.Project_Nick].filter(Boolean).join('-')
      },
    ),
    text('备注', 'Remark'),
  ]
}

export function materialFields(edit: Edit): FieldItem[] {
  const processes = baseList('processList')
  return [
    chosen('单位', 'MaterialUnit', async ({ AssignEntry_Material: material }) => {
      const unit = await choose('unit', { material: String(material) })
      // Goes through `edit` instead of being returned, since the quantities in main units follow
      // from the unit. The chooser itself then has nothing left to change and gives undefined.
      if (unit) edit({ AssignEntry_Unit: unit.Id, MaterialUnit: unit.Nick })
      return undefined
    }),
    number('单位用量', 'AssignEntry_Dosage', edit),
    number('需用数量', 'AssignEntry_Quantity', edit),
    { ...number('损耗率(%)', 'AssignEntry_ScrapRate', edit), fault: undefined },
    chosen(
      '工序',
      'AssignEntry_Process',
      async () => {
        const picked = await pick('processList')
        // The id of the process is kept; the function below finds its label for the row.
        return picked.outcome === 'chosen' ? { AssignEntry_Process: picked.choice[0].value } : undefined
      },
      ({ AssignEntry_Process: id }) => processes.value.find(({ value }) => value === id)?.label,
    ),
    { label: '关键物料', fieldName: 'AssignEntry_IsMain', type: 'switch' },
    text('批号', 'AssignEntry_BatchNo'),
  ]
}
