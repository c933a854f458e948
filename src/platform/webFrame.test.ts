// @vitest-environment happy-dom
import { expect, it } from 'vitest'
import { safeAddress, sandbox } from './webFrame'

const own = location.origin
const strict = 'allow-scripts allow-forms'
/**
 * The second server shares the app's origin, and its pages must still not get `allow-same-origin`,
 * though it is listed.
 */
const servers = ['https://erp.example', `${own}/dc/user`]

it.each([
  ['https://erp.example/FilePreview/onlinePreview?url=a%2Fb', `${strict} allow-same-origin`],
  ['https://files.example/?to=https://erp.example', strict],
  ['http://erp.example/', strict],
  [`${own}/erp/main/file.html`, strict],
  ['/erp/main/file.html', strict],
  [`\t${own.toUpperCase()}/file.html`, strict],
  ['javascript:alert(1)', undefined],
  [' java\nscript:alert(1)', undefined],
  ['data:text/html,<script>alert(1)</script>', undefined],
  [`blob:${own}/1`, undefined],
  ['file:///etc/passwd', undefined],
  ['https://', undefined],
  ['', undefined],
])('frames %j with %j', (address, may) => {
  // An accepted address comes back unchanged, even with its leading tab or as a relative path;
  // `may` being undefined expects undefined.
  expect(safeAddress(address)).toBe(may && address)
  if (may) expect(sandbox(address, servers)).toBe(may)
})
