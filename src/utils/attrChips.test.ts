/*
 * Feeds `attrChips` the JSON text of attribute rows, or broken and absent input, and compares each
 * chip as its name and text joined by a space.
 */
import { expect, test } from 'vitest'
import { attrChips } from './attrChips'

const attribute = (name: unknown, value: unknown) => ({
  OrderExtendAttr_Name: name,
  OrderExtendAttr_Value: value,
})
/**
 * The value of a drop-down is itself JSON text, so it is encoded a second time along with its row.
 */
const red = JSON.stringify({ value: 'c1', label: '红' })

test.each([
  ['an option by its label', [attribute('颜色', red)], ['颜色 红']],
  [
    'plain texts, in order',
    [attribute('长度', '12'), attribute('宽度', 5), attribute('等级', '[A] 级')],
    ['长度 12', '宽度 5', '等级 [A] 级'],
  ],
  ['without a name', [attribute('', '红'), attribute(null, red)], []],
  ['without a value', [attribute('颜色', ''), attribute('长度', '{}'), attribute('宽度', null), null], []],
  ['a record instead of a list', attribute('颜色', red), []],
  ['broken text', '[{"OrderExtendAttr_Name', []],
  ['plain text', '红', []],
  ['nothing', undefined, []],
])('attributes: %s', (_, rows, chips) => {
  // Strings and undefined pass unencoded, so that broken JSON reaches the parser as it is.
  const text = typeof rows === 'object' ? JSON.stringify(rows) : rows
  expect(attrChips(text).map(({ name, text }) => `${name} ${text}`)).toEqual(chips)
})
