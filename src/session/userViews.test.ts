// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest'
import { cache } from './cache'
import { editUserView } from './userViews'

const { answer } = vi.hoisted(() => {
  const answer = vi.fn()
  window.platform = { http: { request: answer } }
  return { answer }
})
// Nothing of the host is needed here, so an empty module stands in for it.
vi.mock('@/host', () => ({}))

const view = (identity: string, config: string, id = '') => ({
  F_Id: id,
  UserView_Type: 'search',
  UserView_Identity: identity,
  UserView_Config: config,
})
const save = (identity: string, config: string, action?: string) =>
  editUserView(view(identity, config), 'userSearchSettings', action)

test('saved views are kept as the server confirms them', async () => {
  answer.mockImplementation(async ({ data }) => ({
    statusCode: 200,
    data: { Succeed: true, Data: { ...data, F_Id: `id of ${data.UserView_Identity}` } },
  }))
  const asked = () => answer.mock.lastCall![0].url.split('/').at(-1)

  // Both run at once, and neither result may overwrite the other: the cache must hold a and b
  // afterwards. As b is new, it is kept even with 'Remove'.
  await Promise.all([save('a', '1'), save('b', '2', 'Remove')])
  expect(asked()).toBe('Add')
  await save('a', '3')
  // `save` passes an empty id each time, so that a exists already can only be known from what was
  // stored before.
  expect(asked()).toBe('Edit')
  expect(cache.get('userSearchSettings')).toEqual({
    a: { id: 'id of a', config: '3' },
    b: { id: 'id of b', config: '2' },
  })
  await save('a', '3', 'Remove')
  expect(Object.keys(cache.get('userSearchSettings')!)).toEqual(['b'])

  // From here on the server refuses, and b must keep the config '2' that was confirmed last.
  answer.mockResolvedValue({ statusCode: 200, data: { Succeed: false } })
  await save('b', '4')
  expect(cache.get('userSearchSettings')?.b?.config).toBe('2')
})
