// @vitest-environment happy-dom
import { beforeEach, expect, it } from 'vitest'
import { browserStorage as storage } from './storage'

beforeEach(() => localStorage.clear())

it.each([
  ['1'],
  [1],
  [''],
  [0],
  [false],
  [null],
  ['{"arr":[1]}'],
  ['单据'],
  [[{ id: 1 }]],
  [{ a: { b: '2' } }],
])('gives %j back with its type', (value) => {
  // Strings are kept as JSON too, quotes included, so '1' doesn't come back as the number 1.
  storage.set('key', value)
  expect(storage.get('key')).toStrictEqual(value)
})

it('gives copies, and "" for what is absent', () => {
  const row = { name: 'a' }
  storage.set('row', row)
  row.name = 'b'
  storage.get('row').name = 'c'
  expect(storage.get('row')).toEqual({ name: 'a' })

  // `JSON.stringify` gives undefined for undefined, and `set` then removes the key.
  storage.set('row', undefined)
  expect(storage.get('row')).toBe('')
})

it('clears the keys of the app and no others', () => {
  localStorage.setItem('another app', 'stays')
  storage.set('uToken', 'a')
  // A key named like a method of `localStorage` is harmless because of the prefix.
  storage.set('clear', 'b')
  expect(storage.keys().sort()).toEqual(['clear', 'uToken'])
  storage.clear()
  expect(storage.keys()).toEqual([])
  expect(localStorage.getItem('another app')).toBe('stays')
})

it('calls back once the value is there', async () => {
  // Reads inside the callback, so the promise gives what was stored at that moment.
  const read = await new Promise((done) => storage.setLater('key', 7, () => done(storage.get('key'))))
  expect(read).toBe(7)
})
