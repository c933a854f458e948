/*
 * Checks which workbench entries a list of menu paths brings up, by titles and names alone, and
 * that the picture file holds the icon of every entry.
 */
import { expect, test } from 'vitest'
import pictures from '@/pages/work/subComponents/menuIcons.svg?raw'
import { permittedMenu, routerMap } from './routerMap'

const shown = (...paths: string[]) =>
  permittedMenu(paths).map(({ title, entries }) => [title, ...entries.map(({ name }) => name)])

test('a path shows its entries in every group, and no empty heading', () => {
  expect(shown('/sales/manage')).toEqual([
    ['扫码功能', '销售出库扫码'],
    ['Varnolt', '销售订单'],
    ['仓库管理', '销售出库'],
  ])
  expect(shown('finance/voucher', '/sales/customer')).toEqual([
    ['常用功能', '客户'],
    ['财务管理', '日常收支', '收支查询'],
  ])
  // Paths count as whole strings: one slash too many, or a mere parent path, permits nothing.
  expect(shown('/finance/voucher', '/sales')).toEqual([])
})

test('every entry has its picture', () => {
  const missing = Object.values(routerMap)
    .flat()
    .filter(({ icon }) => !pictures.includes(`id="${icon}"`))
  expect(missing).toEqual([])
})
