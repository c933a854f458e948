/*
 * Builds one travel request form as a tree of controls and seeds it as a design together with
 * three filled copies. The small builders below nest controls and number them from one shared
 * counter while the module loads. `filled` then writes values into a copy of the finished tree,
 * finding controls by their name, so design and filled forms share the same control ids. Both are
 * stored as JSON text of an array with the form as its single element.
 */
import { books } from '../accounts'
import { day, type Entity, type Row } from '../engine'
import { asDocument, travelForm } from '../logic/approval'
import { staff } from './staff'

// Forms that a company designed itself: the design, and the filled forms.

let count = 0
/** A control of a design, as the form designer writes it. */
const control = (type: string, props: Row = {}, more: Row = {}): Row => ({
  id: ++count,
  type,
  props,
  ...more,
})
/**
 * Nested controls go beside `props` under the key `childrens`, not inside `props`; `column` uses
 * the same spelling for its cells.
 */
const box = (type: string, props: Row, ...childrens: Row[]) => control(type, props, { childrens })
/** A control with a value; `EventType` says which behaviour it has. */
const field = (name: string, type: string, EventType: string, props: Row = {}, more: Row = {}) =>
  control(
    type,
    { name, ...props },
    { EventType, needFieldDecorator: true, FieldDecoratorOptions: {}, ...more },
  )
/**
 * The label sits on the wrapper and the name on the control inside, so `filled` passes over the
 * wrapper and puts the value on the inner control.
 */
const item = (label: string, ...childrens: Row[]) => box('Form.Item', { label }, ...childrens)
/** What is written below a control follows its value; an item of a form shows it only inside a block. */
const explained = (label: string, { props, ...own }: Row, content: string) =>
  item(
    label,
    box('div', {}, {
      ...own,
      props: { ...props, afterNodeVisible: true },
      afterNode: [control('pre', { content })],
    } as Row),
  )

/**
 * Values are positions counted from 1, as text: 交通费 is '1' and 住宿费 is '2', which is what the
 * seeded cost rows store as `kind`. Reordering the labels changes what stored rows mean; new ones
 * belong at the end.
 */
const options = (...labels: string[]) =>
  labels.map((label, i) => ({ key: `k${i + 1}`, value: String(i + 1), label }))
/**
 * Rows of the table are keyed by `dataIndex`, while the cell's control keeps its own name. So the
 * column `amount` holds a control called costAmount, and a form value named amount does not land
 * in the table's cell.
 */
const column = (title: string, dataIndex: string, cell: Row) => ({
  title,
  childrens: [{ childrens: [{ ...cell, dataIndex }] }],
})

/**
 * Arguments are evaluated before the call, so inner controls get lower ids than the boxes around
 * them and the form itself gets the highest. Adding a control shifts the ids of those built after
 * it. Names must stay unique in the whole tree, including table cells, because `filled` writes a
 * value to every control that carries its name.
 */
const travel = box(
  'Form',
  { layout: 'vertical' },
  control('Breadcrumb', {
    routes: [{ breadcrumbName: '行政' }, { breadcrumbName: '差旅' }, { breadcrumbName: '出差申请' }],
  }),
  control('h3', { content: '出差申请 & 费用预支单' }),
  control('pre', { content: '请于出发前 3 个工作日提交；国际差旅另附护照首页。' }),
  item('出差事由', field('reason', 'Input', 'Input', { placeholder: '请填写事由' })),
  box(
    'Row',
    { gutter: 16 },
    box(
      'Col',
      { span: 12 },
      item(
        '交通方式',
        field('transport', 'Radio.Group', 'RadioGroup', {
          options: [
            { value: 'train', label: '火车' },
            { value: 'plane', label: '飞机' },
          ],
        }),
      ),
    ),
    box('Col', { span: 12 }, item('加急', field('urgent', 'Switch', 'Switch', { defaultChecked: true }))),
  ),
  item(
    '同行人',
    field(
      'partner',
      'RJSelect',
      'RJSelect',
      { placeholder: '请选择同行人' },
      {
        dynamicData: {
          IsEnabled: false,
          dynamicChangeProperty: 'selectData',
          initDynamicDataPath: '/api/SystemManager/User/GetUserToSelectList',
        },
      },
    ),
  ),
  item(
    '成本归属',
    field('workshop', 'TreeSelect', 'TreeSelect', {
      placeholder: '请选择部门或项目',
      treeData: [
        {
          key: 'all',
          title: '恒拓五金',
          value: 'all',
          children: [
            { key: '0-0', title: '机加工车间', value: 'CNC', children: [] },
            { key: '0-1', title: '外贸组 (Export & OEM)', value: 'EXP', children: [] },
          ],
        },
      ],
    }),
  ),
  box(
    'Row',
    {},
    box('Col', { span: 12 }, item('费用月份', field('month', 'DatePicker.MonthPicker', 'DatePicker'))),
    box('Col', { span: 12 }, item('出发时间', field('leave', 'TimePicker', 'TimePicker'))),
  ),
  explained('出差日期', field('period', 'CustomizeDatePicker.RangePicker', 'DateRangePicker'), '共：0天'),
  explained('预支金额', field('amount', 'InputNumber', 'InputAmount', { placeholder: '请输入金额' }), '大写'),
  item(
    '行程说明',
    field('notes', 'Input.TextArea', 'TextArea', { placeholder: '请填写行程', style: { minHeight: 32 } }),
  ),
  control('h5', { content: '费用明细' }),
  control('Table', {
    name: 'costs',
    columns: [
      column('日期', 'date', field('costDate', 'CustomizeDatePicker', 'DatePicker')),
      column(
        '费用类别',
        'kind',
        field('costKind', 'RJSelect', 'RJSelect', {
          placeholder: '请选择类别',
          selectData: options('交通费', '住宿费', '餐饮补贴'),
        }),
      ),
      column('金额', 'amount', field('costAmount', 'InputNumber', 'InputNumber', { placeholder: '金额' })),
    ],
    dataSource: [],
  }),
  item('行程附件', field('files', 'RJImgUploader', 'RJImgUploader')),
  box(
    'Tabs',
    {},
    box(
      'Tabs.TabPane',
      { tab: '部门意见' },
      item('部门意见', field('opinion', 'Input', 'Input', { placeholder: '请填写意见' })),
      item(
        '补贴标准',
        field('standard', 'RJSelect', 'RJSelect', {
          placeholder: '请选择标准',
          selectData: options('一线城市', '其他城市'),
        }),
      ),
    ),
    box(
      'Tabs.TabPane',
      { tab: '财务' },
      item('实付金额', field('paid', 'InputNumber', 'InputNumber', { placeholder: '请输入实付金额' })),
      item('付款日期', field('account', 'CustomizeDatePicker', 'DatePicker')),
      item('付款凭证', field('receipts', 'RJImgUploader', 'RJImgUploader')),
    ),
  ),
  control('Button', { content: '打印后请双面装订' }),
)

/**
 * Shared by the design and its filled forms, so both show the same name; the heading inside the
 * form is a separate text without the edition.
 */
const title = '出差申请 & 费用预支单（2024 版）'

/** The design with these values in it, as a filled form holds it. */
function filled(values: Row): string {
  // The replacer sees each nested value in turn and returns a changed copy, so `travel` itself is
  // never altered and can be filled again. Texts, numbers and arrays have no `props.name` and pass
  // through as they are.
  return JSON.stringify([travel], (_, part) => {
    const name = part?.props?.name
    // Tests for the key, not the value, so a field given as an empty text or zero is still
    // written; controls not mentioned keep their design.
    if (!name || !(name in values)) return part
    // A table keeps its rows in `dataSource` and gets no single value.
    if (part.type === 'Table') return { ...part, props: { ...part.props, dataSource: values[name] } }
    const value = values[name]
    // The value is stored twice, as the control's own and as the decorator's initial value: an
    // amount of '1200' appears in both. The decorator options are replaced as a whole, which loses
    // nothing because `field` starts them empty.
    return { ...part, props: { ...part.props, value }, FieldDecoratorOptions: { initialValue: value } }
  })
}

/**
 * The number is made of BD, the day as six digits and the position plus one in four digits: the
 * form at position 1 dated 2024-05-17 would be BD2405170002. The position keeps numbers apart when
 * two forms fall on the same day.
 */
const filledForm = (FormData_Status: string, days: number, values: Row, i: number): Row => ({
  FormData_Nick: title,
  FormData_Name: `BD${day(-days).slice(2, 10).replaceAll('-', '')}${String(i + 1).padStart(4, '0')}`,
  FormData_Status,
  FormData_Biller: staff('陈雨'),
  FormData_Json: filled(values),
  Attachment: [],
  Create_Time: day(-days, '09:12:00'),
})

/**
 * The design's id is `travelForm`, the same value that FormData is given as its form below; the
 * two must stay equal for filled forms to belong to this design.
 */
export const entities: Entity[] = [
  {
    name: 'DesignForm',
    modules: ['Audit'],
    seed: [
      {
        F_Id: travelForm,
        DesignForm_Nick: title,
        DesignForm_Json: JSON.stringify([travel]),
        DesignForm_ControlNames: '[]',
      },
    ],
  },
  asDocument(
    {
      name: 'FormData',
      modules: ['Audit', 'OA'],
      // The values must fit the controls: 'plane' is an option value of transport, `kind` is a
      // position from `options`, and dates are cut to ten characters to drop the time. The last
      // argument has to differ between the three, as it ends the form's number.
      seed: (book) =>
        book === books.parts
          ? [
              filledForm('10000', 0, { reason: '苏州新程包装现场验厂', amount: '1200' }, 0),
              filledForm(
                '11100',
                1,
                {
                  reason: '广交会参展（第二期）',
                  transport: 'plane',
                  period: [day(12).slice(0, 10), day(17).slice(0, 10)],
                  amount: '8600.5',
                  costs: [
                    { key: 0, date: day(12).slice(0, 10), kind: '1', amount: '2380' },
                    { key: 1, date: day(13).slice(0, 10), kind: '2', amount: '3600' },
                  ],
                },
                1,
              ),
              filledForm('11500', 20, { reason: '客户端质量问题处理', opinion: '同意', paid: '960' }, 2),
            ]
          : [],
    },
    {
      title: '出差审批',
      letters: 'BD',
      form: travelForm,
      madeByClient: () => true,
      designed: true,
    },
  ),
]
