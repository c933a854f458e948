// @vitest-environment happy-dom
import { expect, test } from 'vitest'
import { storage } from '@/platform'
import { cache } from '@/session/cache'
import { handOver, takeHandOff } from './handOff'

test('an order that stays for its page is none of another account book', () => {
  // Sets the account book that `handOver` stores beside the value and `takeHandOff` compares; `as
  // never` lets this partial user through the type check.
  const enter = (UserBook: string) => cache.set('userInfo', { UserId: 'u1', UserBook } as never)
  storage.clear()
  enter('A')
  handOver('scanSaleData', { SalesOrder_Id: 'o1' })
  // Taken twice because a staying key is not removed by reading.
  const [first, again] = [takeHandOff('scanSaleData'), takeHandOff('scanSaleData')]
  enter('B')
  // The third take runs under book B, while `scanSaleDataBook` still holds 'A', hence `undefined`.
  expect([first, again, takeHandOff('scanSaleData')]).toEqual([
    { SalesOrder_Id: 'o1' },
    { SalesOrder_Id: 'o1' },
    undefined,
  ])
})
