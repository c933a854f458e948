import { getDiffDay, getDiffSeconds } from '@/utils/dates'
import { digitUppercase } from '@/utils/numbers'
import {
  afterNodesOf,
  propsOf,
  sidesOf,
  valueOf,
  type Choice,
  type ControlProps,
  type FormDesignNode,
} from './formTree'
import { flatten } from './optionLists'

/** The built-in behaviour of one family of controls. */
interface ControlEvents {
  /** Brings what the control lacks from the server, as the form opens. */
  initDynamicData?(node: FormDesignNode, load: Load): Promise<void>
  /** The text that stands behind the control and follows its value. */
  afterNodeContent?(value: unknown, props: ControlProps): string
  /** Turns a stored value, which isn't empty, into what is printed. */
  printValue?(value: unknown, props: ControlProps): unknown
}
type Load = (path: string) => Promise<unknown>

/** By the `EventType` of a control. */
export const ControlEventTable: Partial<Record<string, ControlEvents>> = {
  DatePicker: { printValue: asItIs },
  DateRangePicker: { afterNodeContent: dayCount, printValue: (range) => [range].flat().join('  ~  ') },
  Input: { initDynamicData: loadValue, printValue: asItIs },
  InputAmount: { afterNodeContent: inCapitals, printValue: asItIs },
  InputNumber: { printValue: asItIs },
  TextArea: { printValue: asItIs },
  RJSelect: {
    initDynamicData: loadList,
    printValue: (value, { selectData }) => entryOf(selectData, value)?.label ?? value,
  },
  Cascader: { initDynamicData: loadList },
  TreeSelect: { initDynamicData: loadList, printValue: treeTitles },
  Switch: {
    printValue: (value, { checkedChildren: on, unCheckedChildren: off }) =>
      on && off ? (value === true ? on : off) : value,
  },
  RadioGroup: {
    printValue: (value, { options = [] }) => options.find((option) => option.value === value)?.label ?? value,
  },
  RJImgUploader: {
    printValue: (files) =>
      [files as { name?: string }[]]
        .flat()
        .map(({ name }) => name)
        .join('  ,  '),
  },
}

const eventsOf = ({ EventType = '' }: FormDesignNode) => ControlEventTable[EventType]

function asItIs(value: unknown) {
  return value
}

function entryOf(choices: Choice[] | null | undefined, value: unknown) {
  return choices?.find((choice) => choice.key === value || choice.value === value)
}

function treeTitles(value: unknown, { treeData }: ControlProps) {
  const entries = flatten(treeData ?? [])
  if (!entries.length) return value
  const title = (one: unknown) => entryOf(entries, one)?.title ?? one
  if (Array.isArray(value)) return value.map(title).join(' , ')
  return typeof value === 'string' ? title(value) : value
}

function inCapitals(amount: unknown) {
  return `大写${digitUppercase(amount || 0, { outSymbol: false })}`
}

/** How long a range is: in whole days; where it has times of day, in whole hours as parts of days. */
function dayCount(range: unknown, { showTime }: ControlProps) {
  const [from, to] = sidesOf(range)
  let days: number | string = 0
  if (from && to)
    days = showTime
      ? (Math.floor(getDiffSeconds(from, to) / 3600) / 24).toFixed(2)
      : getDiffDay(from, to) || 0
  return `共：${days}天`
}

/** Lets the text behind a control follow its value. As a form opens, a control without one keeps the designed text. */
export function initAfterNodeContent(node: FormDesignNode, opening = false) {
  const { afterNodeContent } = eventsOf(node) ?? {}
  const [after] = afterNodesOf(node)
  const value = valueOf(node)
  if (!afterNodeContent || !after || (opening && !value)) return
  if (node.EventType === 'InputAmount' && after.type !== 'pre') return
  ;(after.props ??= {}).content = afterNodeContent(value, propsOf(node))
}

async function loadValue(node: FormDesignNode, load: Load) {
  const { dynamicChangeProperty: name = '' } = node.dynamicData ?? {}
  const isEmpty = () => !(node.needFieldDecorator ? valueOf(node) : node.props?.[name])
  const loaded = await loadMissing(node, isEmpty, load)
  if (loaded === undefined) return
  if (node.needFieldDecorator) (node.FieldDecoratorOptions ??= {}).initialValue = loaded
  else (node.props ??= {})[name] = loaded
}

async function loadList(node: FormDesignNode, load: Load) {
  const { dynamicChangeProperty: name = '' } = node.dynamicData ?? {}
  const isEmpty = () => !(node.props?.[name] as unknown[] | undefined)?.length
  const loaded = await loadMissing(node, isEmpty, load)
  if (loaded !== undefined) (node.props ??= {})[name] = loaded
}

/** The answer of a node's data source; nothing where the node needs none, or got something else meanwhile. */
async function loadMissing({ dynamicData }: FormDesignNode, isEmpty: () => boolean, load: Load) {
  if (!dynamicData?.IsEnabled || !dynamicData.initDynamicDataPath || !isEmpty()) return
  const loaded = await load(dynamicData.initDynamicDataPath)
  return isEmpty() ? (loaded ?? undefined) : undefined
}

/** Turns a control into what is printed in its place. */
export function ConvertControlDataToPrint(node: FormDesignNode) {
  const { printValue } = eventsOf(node) ?? {}
  if (!printValue || !node.printSetting) return
  const { type, isNative, dataFromProperty = [], dataToProperty = '' } = node.printSetting
  node.type = type
  if (isNative) node.is_native = isNative
  const isEmpty = (value: unknown) =>
    value === undefined || value === null || value === '' || (value === false && node.EventType !== 'Switch')
  for (const path of [dataFromProperty].flat()) {
    const read = path
      .split('.')
      .reduce<unknown>((part, name) => (isEmpty(part) ? '' : (part as Record<string, unknown>)[name]), node)
    const printed = isEmpty(read) ? '' : printValue(read, propsOf(node))
    ;(node.props ??= {})[dataToProperty] = printed
    if (!isEmpty(printed)) return
  }
}
