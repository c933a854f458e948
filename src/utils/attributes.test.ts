/*
 * Runs `genExtendAttrs` for one material against attributes of two families and values of two
 * materials, then compares the rows, the last one in full.
 */
import { expect, test } from 'vitest'
import { genExtendAttrs, type FamilyEntry } from './attributes'

test('a line gets a row for each attribute of its family, basic ones with the value of its material', () => {
  const entry = (id: string, type: 1 | 2, format: FamilyEntry['FamilyEntryDataType'], family = 'cloth') => ({
    rowId: id,
    FamilyId: family,
    FamilyEntryId: id,
    FamilyEntryNick: `名称 ${id}`,
    FamilyEntryDataType: format,
    FamilyEntryDataSourceUrlPath: format === 'DropDown' ? 'api/colours' : '',
    FamilyEntryPropertyType: type,
    FamilyEntryPropertyIsInventory: type === 2,
    FamilyEntrySort: 3,
  })
  // The steel entry repeats the id "width", so only the filter by family keeps a fourth row out.
  const entries = [
    entry('width', 1, 'Decimal'),
    entry('length', 1, 'Decimal'),
    entry('colour', 2, 'DropDown'),
    entry('width', 1, 'Decimal', 'steel'),
  ]
  // The first value fits the attribute but belongs to another material, so it must not win. The
  // one for "colour" must be ignored, since type 2 is entered on the line.
  const properties = [
    { MaterialId: 'other', PropertyId: 'width', PropertyValue: '9' },
    { MaterialId: 'm1', PropertyId: 'width', PropertyValue: '1.5' },
    { MaterialId: 'm1', PropertyId: 'colour', PropertyValue: 'fixed' },
  ]
  const rows = genExtendAttrs({ value: 'm1', MaterialFamily: 'cloth' }, entries, properties)
  // Both "length", which has no property, and "colour", which has one that doesn't count, end up
  // as '' rather than undefined.
  expect(rows.map((row) => [row.OrderExtendAttr_PId, row.OrderExtendAttr_Value])).toEqual([
    ['width', '1.5'],
    ['length', ''],
    ['colour', ''],
  ])
  // `labelInValue` and `allowClear` are there only because the format is "DropDown".
  expect(rows[2]).toEqual({
    F_Id: '',
    OrderExtendAttr_Order: '',
    OrderExtendAttr_Material: 'm1',
    OrderExtendAttr_PId: 'colour',
    OrderExtendAttr_Category: 'cloth',
    OrderExtendAttr_Name: '名称 colour',
    OrderExtendAttr_Format: 'DropDown',
    OrderExtendAttr_Type: 2,
    OrderExtendAttr_Value: '',
    OrderExtendAttr_CalcInventory: true,
    Sort: 3,
    displayFormat: 'DropDown',
    source: 'api/colours',
    labelInValue: true,
    allowClear: true,
  })
})
