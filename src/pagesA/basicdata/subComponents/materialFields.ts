/*
 * Describes the fields by which a material is read and edited, and gives a new one its defaults.
 * Small builders turn a label and a field name into a `FieldItem`, and `materialFields` puts them
 * in order and ties them to their option lists. Two fields change more than themselves through
 * `follow`: the category path also sets the last category, and the main unit goes through
 * `changeUnit`, which replaces the unit rows and may ask the user first.
 */
import { baseList, dictionary, subjectList } from '@/api/lists'
import type { FieldItem, Option } from '@/component/field-row/fieldItem'
import TreeSelect from '@/component/tree-select/TreeSelect.vue'
import { ask } from '@/host'
import { belowZero } from '@/lines/lineFault'
import { optionField } from '@/record/fields'
import type { MasterRecord } from '@/record/useRecordPage'
import type { Property } from './attributeValues'
import { decimalsFault, taxRateFault } from './numberFaults'
import { mainRow, type MaterialUnit } from './unitRows'
import { computed } from 'vue'

/**
 * The first of `MaterialUnits` has to be the main unit, since `changeUnit` skips it when it names
 * the rows that get lost.
 */
export interface Material extends MasterRecord {
  Material_MeasureId?: string
  Material_Family?: string
  MaterialUnits?: MaterialUnit[] | null
  MaterialPropertys?: Property[] | null
}

/**
 * A function, so that no two new materials share one `MaterialUnits` array.
 */
export const newMaterial = (): Material => ({
  Material_TaxRate: 0,
  Material_PriceScale: 2,
  Material_QuantityScale: 2,
  Material_PurchasePriceHasTax: true,
  Material_SalesPriceHasTax: true,
  Material_Differ: 'AC411ED5-4213-4771-B462-0C00BE1AFCCA',
  IsEnabled: true,
  MaterialUnits: [],
})

const typed = (label: string, fieldName: string, more: Partial<FieldItem> = {}): FieldItem => ({
  label,
  fieldName,
  placeholder: '请输入',
  ...more,
})
const number = (label: string, fieldName: string, fault?: FieldItem['fault']) =>
  typed(label, fieldName, { type: 'number', fault })
const price = (label: string, fieldName: string) =>
  number(label, fieldName, (value) => belowZero(value, label))
/**
 * Here `required` is the text of a message, not a flag: 选择 with the label 计量单位 gives 请选择计量单位.
 */
const required = (item: FieldItem, word = '输入'): FieldItem => ({
  ...item,
  required: `请${word}${item.label}`,
})
const onOff = (label: string, fieldName: string, info?: string): FieldItem => ({
  label,
  fieldName,
  type: 'switch',
  info,
})
const tree = (label: string, fieldName: string, kind: string): FieldItem => ({
  label,
  fieldName,
  type: 'control',
  control: TreeSelect,
  controlProps: () => ({ kind, title: label }),
})
const taxInfo = '影响物料默认价格与【基础资料-物料对应价格】是否含税'

/** For setup(): the fields of a material, for reading and for editing. */
export function materialFields(): FieldItem<Material>[] {
  const units = dictionary('PSIMaterial_Unit')
  const suppliers = baseList('supplierList')
  const supplierOptions = computed(() =>
    suppliers.value.map(({ F_Id, Supplier_Nick }) => ({ value: F_Id, label: String(Supplier_Nick ?? '') })),
  )
  const subjects = subjectList()

  return [
    {
      ...tree('物料分类', 'Material_FullCategory', 'materialType'),
      // Takes what is behind the last comma: 'a,b,c' gives 'c'. No path gives an empty string,
      // which clears the category too.
      follow: (path) => ({
        Material_Category: String(path ?? '')
          .split(',')
          .at(-1),
      }),
    },
    required(typed('物料代码', 'Material_Name')),
    required(typed('物料名称', 'Material_Nick')),
    typed('规格型号', 'Material_Specifications'),
    {
      ...required(optionField('计量单位', 'Material_MeasureId', units), '选择'),
      // The field hands over only the value, but `mainRow` needs the label as well, so the whole
      // option is looked up. Without a match `changeUnit` takes it as no unit.
      follow: (unit, material) =>
        changeUnit(
          material,
          units.value.find(({ value }) => value === unit),
        ),
    },
    typed('物料条码', 'Material_Barcode'),
    number('最大库存', 'Material_Max'),
    number('最小库存', 'Material_Min'),
    number('安全库存', 'Material_Safe'),
    number('默认税率(%)', 'Material_TaxRate', taxRateFault),
    number('单价小数位数', 'Material_PriceScale', decimalsFault),
    number('数量小数位数', 'Material_QuantityScale', decimalsFault),
    typed('品牌厂家', 'Material_Manufactor'),
    { ...optionField('建议供应商', 'Material_PurchaseSupplier', supplierOptions), load: suppliers.load },
    optionField('默认仓库', 'Material_Stock', baseList('stockList')),
    price('默认采购单价', 'Material_PurchasePrice'),
    onOff('默认采购单价含税', 'Material_PurchasePriceHasTax', taxInfo),
    price('默认销售单价', 'Material_SalesPrice'),
    onOff('默认销售单价含税', 'Material_SalesPriceHasTax', taxInfo),
    optionField('物料性质', 'Material_Differ', dictionary('PSIMaterial_Differ')),
    optionField('检验方式', 'Material_Inspection', dictionary('Inspection_Type')),
    typed('备注', 'Remark'),
    typed('采购备注', 'Material_PurchaseRemark'),
    typed('销售备注', 'Material_SalesRemark'),
    typed('生产备注', 'Material_ManufactureRemark'),
    optionField('存货会计科目', 'Material_InventoryAccount', subjects),
    optionField('收入会计科目', 'Material_IncomeAccount', subjects),
    optionField('成本会计科目', 'Material_CostAccount', subjects),
    onOff('序列号管理', 'Material_Serial'),
    onOff('启用状态', 'IsEnabled'),
    tree('物料种属', 'Material_Family', 'materialFamily'),
  ]
}

/** The rates of all other units are of the old one: they go with it. */
async function changeUnit(material: Material, unit?: Option): Promise<Partial<Material> | false> {
  const { Material_MeasureId: old = '', MaterialUnits } = material
  // A missing unit and an empty id count as the same. Choosing the old unit again leaves the rows
  // and their rates alone.
  if ((unit?.value ?? '') === old) return {}
  const others = (MaterialUnits ?? []).slice(1).map(({ Unit_Nick }) => Unit_Nick)
  const text = `其他单位（${others.join('、')}）的换算率将失效，它们会一并移除。`
  // With the main row alone no rate gets lost, and nobody is asked. A refusal gives false instead
  // of changes.
  if (others.length && !(await ask({ title: '确定更换计量单位吗？', text }))) return false
  // Only the new main row stays, with the rate 1; without a unit no row does.
  return { MaterialUnits: unit ? [mainRow(material, unit)] : [] }
}
