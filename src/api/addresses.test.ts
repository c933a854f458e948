// @vitest-environment happy-dom
import { expect, test } from 'vitest'
import type { Settings } from '@/settings'
import { baseAddress, fileAddress, previewAddress, serversOf } from './addresses'

const settings = {
  userCenter: 'https://user.a',
  mainErp: 'https://erp.a',
  productErp1: 'https://erp1.a',
  productErp2: 'https://erp2.a',
  fixedAddress: '10.0.0.5',
} as Settings

// The first row contains both `www1` and `user`; `www1` stands earlier among the families, so it
// gets `erp1`. Marks are matched with their case: `WWW1` fits none, and the host serves as its own
// ERP server.
test.each([
  [undefined, 'https://erp.a'],
  ['https://www1.user.a', 'https://erp1.a'],
  ['https://www2.a', 'https://erp2.a'],
  ['https://my-user.a', 'https://erp.a'],
  ['http://10.0.0.5:8000', 'http://10.0.0.5:8001'],
  ['https://WWW1.a', 'https://WWW1.a'],
])('the host %s belongs to the ERP server %s', (host, erp) => {
  const servers = serversOf(host, settings)
  expect(servers).toEqual({ center: host ?? 'https://user.a', erp })
  expect(baseAddress('server', servers)).toBe(`${servers.center}/server/`)
  expect(baseAddress('erp', servers)).toBe(`${erp}/api/`)
})

test('without a fixed address no host belongs to it', () => {
  expect(serversOf('http://a:8000', { ...settings, fixedAddress: '' }).erp).toBe('http://a:8000')
})

const servers = serversOf(undefined, settings)

test.each([
  ['\\Upload\\图 1.png', 'https://erp.a/api/Upload/图 1.png'],
  ['//Upload/100%#?.png', 'https://erp.a/api/Upload/100%25%23%3F.png'],
  ['https://b/x.png', 'https://b/x.png'],
])('the file %s has an address and a preview', (path, address) => {
  expect(fileAddress(path, servers)).toBe(address)
  const [page, query = ''] = previewAddress(path, servers).split('?')
  expect(page).toBe('https://erp.a/FilePreview/onlinePreview')
  // Undone in reverse: the query turns `%2B` back into `+`, then base64, then the percent
  // encoding, without which `btoa` would throw on characters such as 图.
  expect(decodeURIComponent(atob(new URLSearchParams(query).get('url')!))).toBe(address)
})
