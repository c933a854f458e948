/*
 * Checks which property rows `propertiesOf` makes of stored rows and form values, for a material
 * that has some already and for a new one.
 */
import { expect, test } from 'vitest'
import { propertiesOf, valuesOf, type Property } from './attributeValues'

const grade = '{"value":"g1","label":"6061"}'
/**
 * There is no row for `text`, the third attribute that `saved` passes.
 */
const stored: Property[] = [
  { Property_Id: 'grade', Property_Value: grade, F_Id: 'p1' },
  { Property_Id: 'weight', Property_Value: '1.35' },
]
/**
 * Fills the form from the stored rows, lays the changes over it and saves; only id and value are
 * compared.
 */
const saved = (changes: object, attributes = ['grade', 'weight', 'text']) =>
  propertiesOf(stored, attributes, { ...valuesOf(stored), ...changes }).map(
    ({ Property_Id, Property_Value }) => [Property_Id, Property_Value],
  )

// A stored row survives being emptied, with '' as its value, while an attribute without a row gets
// one only for a value that isn't blank; '{}' counts as blank. 12.5 comes back as text, 0 as the
// number.
test.each<[string, changes: object, rows: unknown[]]>([
  [
    'unchanged',
    {},
    [
      ['grade', grade],
      ['weight', '1.35'],
    ],
  ],
  [
    'a number',
    { weight: 12.5 },
    [
      ['grade', grade],
      ['weight', '12.5'],
    ],
  ],
  [
    '0 is a value',
    { weight: 0 },
    [
      ['grade', grade],
      ['weight', 0],
    ],
  ],
  [
    'emptied',
    { grade: '', weight: '' },
    [
      ['grade', ''],
      ['weight', ''],
    ],
  ],
  [
    'a field that was only shown',
    { text: '{}' },
    [
      ['grade', grade],
      ['weight', '1.35'],
    ],
  ],
  [
    'one that had no value',
    { text: 'x' },
    [
      ['grade', grade],
      ['weight', '1.35'],
      ['text', 'x'],
    ],
  ],
])('%s', (_name, changes, rows) => expect(saved(changes)).toEqual(rows))

test('a new material of a family has what was entered', () =>
  expect(propertiesOf(undefined, ['a', 'b'], { a: grade, b: undefined })).toEqual([
    { Property_Id: 'a', Property_Value: grade },
  ]))
