import { ControlEventTable, initAfterNodeContent } from './ControlEventTable'
import { afterNodesOf, propsOf, type FormDesignNode } from './formTree'
import { isSelect, listField, type OptionLists } from './optionLists'

/** Readies a stored form for drawing. What it adds is saved with the form. */
export function openForm(nodes: FormDesignNode[] = [], lists: OptionLists) {
  for (const node of nodes) {
    node.id ??= Math.random()
    if (node.hasDelete) continue
    const { dynamicData, EventType = '' } = node
    // a load that ran when the form was saved doesn't run now
    if (dynamicData?.InitStart) dynamicData.InitStart = false
    const props = propsOf(node)
    if (!props.disabled) void ControlEventTable[EventType]?.initDynamicData?.(node, lists.load)

    const macroSource = node.childrenSource?.RJSelect?.dynamicData?.initDynamicDataPath
    const inner = node.childrens?.[0]?.props
    if (node.title === '宏控件' && macroSource && inner) inner.initDynamicDataPath = macroSource
    if (isSelect(node) && dynamicData?.initDynamicDataPath && !props[listField(node)]?.length)
      (node.props ??= {}).initDynamicDataPath = dynamicData.initDynamicDataPath

    if (!node.dynamicChildren && !props.content) openForm(node.childrens, lists)
    initAfterNodeContent(node, true)
    openForm(afterNodesOf(node), lists)
  }
}
