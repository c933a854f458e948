/*
 * Describes a request document to the shared document page, and supplies what its lines need:
 * materials, units and a way to choose both. Names and unit lists come from one material lookup,
 * which runs when a record is loaded and when lines are chosen; `unitsOf` repeats it for a line
 * that got no list. Lookup and choice of another material both fill a line through
 * `materialFields`, so it has the same fields either way.
 */
import { $api } from '@/api/modules'
import { needed } from '@/api/part'
import { kinds } from '@/document/kinds'
import type { DocumentOptions } from '@/document/useDocumentPage'
import type { Unit } from '@/selection/choices'
import { choose } from '@/selection/pick'
import type { TableColumn } from '@/selection/pickers'
import { currentUser } from '@/session/currentUser'
import { attrChips } from '@/utils/attrChips'
import { getShijian } from '@/utils/dates'
import type { Row } from '@/utils/records'
import { findMainUnit } from '@/utils/units'

/** What a request for more of a material than an order has planned says to `useDocumentPage`. */
export const overuse: DocumentOptions = {
  kind: kinds.overuse,
  lists: ['departmentList', 'userListToSelectList'],
  messageTime: 1500,
  // A function, so that date and user are those of the moment a form is begun, not of the moment
  // the module was loaded.
  create: () => ({
    Overuse_DateTime: getShijian(),
    Overuse_Biller: currentUser().UserId ?? '',
    Details: [],
  }),
  // `part` is handed on to the lookup; where the page gives none, the default of `withMaterials`
  // steps in.
  loaded: async (record, _before, part) => ({
    ...record,
    Details: await withMaterials(record.Details ?? [], part),
  }),
  check: ({ Overuse_Department: department }) => (department ? undefined : '请填写申请部门'),
}

/** Gives the lines the names and the units of their materials; without an answer they stay as they are. */
async function withMaterials(lines: readonly Row[], part = needed): Promise<Row[]> {
  // Several lines may be for the same material, so each id is asked for once.
  const Materials = [...new Set(lines.map((line) => line.OveruseEntry_Material))]
  if (!Materials.length) return []
  const asked = $api.material.getMaterialByKeyword({ Materials, NeedProperties: false })
  // A rejection ends as undefined, so a failed lookup doesn't keep the document from opening. The
  // lines then have no MaterialUnitList, which is how `unitsOf` knows that it has to ask again.
  const answer = await part('物料资料', asked, undefined).catch(() => undefined)
  if (!answer) return [...lines]
  const materials = new Map(answer.list.map((material) => [material.MaterialId, material]))
  return lines.map((line) => ({ ...line, ...materialFields(materials.get(line.OveruseEntry_Material)) }))
}

/**
 * The defaults also cover a material that the answer lacks: its line gets empty names and an empty
 * unit list. They replace undefined only; a null from the server passes through.
 */
const materialFields = ({
  MaterialName: Material_Name = '',
  MaterialNick: Material_Nick = '',
  MaterialSpecifications: Material_Specifications = '',
  MaterialUnitList = [],
}: Row = {}): Row => ({ Material_Name, Material_Nick, Material_Specifications, MaterialUnitList })

/** Another material for a line, which keeps its unit where the material has it. */
export async function chooseMaterial({ OveruseEntry_Unit: unit }: Row): Promise<Row | undefined> {
  const material = await choose('material')
  if (!material) return
  // If the line is in unit 7 and the new material's list has 7, it stays; otherwise the main unit
  // of the material takes its place. The result has no quantity.
  const { Id, Nick } =
    material.MaterialUnitList?.find(({ Id }) => Id === unit) ?? findMainUnit(material).mainUnit
  return {
    ...materialFields(material),
    OveruseEntry_Material: material.MaterialId,
    OveruseEntry_Unit: Id,
    OveruseEntry_UnitNick: Nick,
  }
}

/** The units that a line can have; asks once more when they could not be had. */
export async function unitsOf(line: Row): Promise<Unit[]> {
  // One line in gives one line out, so [0] is there. What is found isn't written into the line, so
  // a line without a list is looked up at every call.
  const { MaterialUnitList: units } = line.MaterialUnitList ? line : (await withMaterials([line]))[0]!
  return (units ?? []) as Unit[]
}

/** The name of a line's unit; without one the first of its material counts. */
export const unitName = ({ OveruseEntry_UnitNick: nick, OveruseEntry_Unit: id, MaterialUnitList }: Row) => {
  // An id that the list lacks gives '', not the name of some other unit; the first unit counts
  // only where the line has no id at all.
  const units = (MaterialUnitList ?? []) as Unit[]
  return String(nick || ((id ? units.find(({ Id }) => Id === id) : units[0])?.Nick ?? ''))
}

/** Lines for materials of production orders that the user chooses, with all that is planned of them. */
export async function chooseLines(): Promise<Row[]> {
  const rows = await choose('table', {
    searchUrl: 'api/Manufacture/Assign/GetListContainsMaterial?keyword=',
    keywordMap: { CurrentTab: 'ForOveruse' },
    showCol: columns,
  })
  // Without a choice the list is empty, and `withMaterials` returns it without a request.
  return withMaterials((rows ?? []).map(requestedLine))
}

/**
 * The random F_Id keeps lines apart even when the same row of an order is chosen twice. The names
 * copied from the order are what a line shows if the lookup fails.
 */
const requestedLine = (row: Row): Row => ({
  F_Id: Math.random(),
  OveruseEntry_Material: row.AssignEntryMaterialId,
  Material_Nick: row.AssignEntryMaterialNick,
  Material_Name: row.AssignEntryMaterialName,
  Material_Specifications: row.AssignEntryMaterialSpecifications,
  OveruseEntry_AssignName: row.AssignName,
  OveruseEntry_AssignEntry: row.AssignEntryId,
  OveruseEntry_AssignProduct: row.AssignProductId,
  OveruseEntry_Assign: row.AssignId,
  OveruseEntry_Quantity: row.AssignEntryQuantity,
  // the quantity is in this one
  OveruseEntry_Unit: row.AssignEntryMaterialUnit ?? row.AssignEntryMaterialMUnit,
  OveruseEntry_UnitNick: row.AssignEntryMaterialUnitNick,
})

/**
 * The picker hands `render` an object with the value in `text`; it is unwrapped here, so the
 * functions below take the bare value. Without one the key is left out altogether.
 */
const column = (
  title: string,
  dataIndex: string,
  width = 96,
  align?: TableColumn['align'],
  render?: (value: unknown) => string,
): TableColumn => ({
  title,
  dataIndex,
  width,
  align,
  ...(render && { render: ({ text }) => render(text) }),
})
/**
 * Any state that isn't listed, a missing one included, reads 正常 in the table.
 */
const issueStates: Partial<Record<string, string>> = { ABNORMAL: '超领', LOCK: '缺料' }
/**
 * `chooseLines` may stand above this because it reads the columns only when called, but `column`
 * is called at once and must come first.
 */
const columns: TableColumn[] = [
  { title: '', dataIndex: '', type: 'choose', width: 60 },
  column('工单日期', 'AssignDateTime', 120, 'center', (date) => String(date ?? '').slice(0, 10)),
  column('工单编号', 'AssignName', 144),
  column('销售订单编号', 'AssignProductSalseOrderName', 118),
  column('客户名称', 'AssignProductCustomerNick'),
  column('物料名称', 'AssignEntryMaterialNick'),
  column('物料代码', 'AssignEntryMaterialName', 90),
  column('规格型号', 'AssignEntryMaterialSpecifications', 90, 'center'),
  column('扩展属性', 'ExtendAttr', 120, 'center', (attributes) =>
    attrChips(JSON.stringify(attributes ?? []))
      .map(({ text }) => text)
      .join('；'),
  ),
  column('计量单位', 'AssignEntryMaterialUnitNick', 68),
  column('工序名称', 'AssignEntryProcessNick', 68),
  column('计划用量', 'AssignEntryQuantity', 96, 'right'),
  column('已领数量', 'AssignEntryPickingQuantity', 96, 'right'),
  column('未领数量', 'AssignEntryWaitPickingQuantity', 96, 'right'),
  column('库存数量', 'AssignEntryMaterialInventoryQuantity', 96, 'right'),
  column('可领数量', 'AssignEntryResidueQuantity', 96, 'right'),
  column(
    '领料状态',
    'AssignEntryPickingStatus',
    96,
    'center',
    (state) => issueStates[String(state)] ?? '正常',
  ),
  { title: '备注', dataIndex: 'AssignRemark', width: 160 },
]
