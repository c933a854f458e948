/*
 * Checks the bytes of a whole stock label by decoding them back into commands, with awkward text
 * in the fields.
 */
import { expect, test } from 'vitest'
import { stockLabel } from './stockLabel'

test('a label is commands in GBK, and no text can end one and begin another', () => {
  const bytes = stockLabel({
    MaterialName: 'M-01',
    MaterialNick: '1/2" 阀门\r\nPRINT 9,9',
    MaterialSpecifications: '5 ㎡ 😀',
    InventoryBatchNo: null,
  })
  // The line break inside the name becomes two spaces and its inch quote ″, so PRINT 9,9 stays
  // text. The last '' follows the final line end.
  expect(new TextDecoder('gbk').decode(Uint8Array.from(bytes)).split('\r\n')).toEqual([
    'SIZE 40 mm,30 mm',
    'GAP 2 mm,0 mm',
    'CLS',
    'TEXT 50,10,"TSS24.BF2",0,1,1,"编号：M-01"',
    'TEXT 50,36,"TSS24.BF2",0,1,1,"名称：1/2″ 阀门  PRINT 9,9"',
    'TEXT 50,62,"TSS24.BF2",0,1,1,"规格：5 ㎡ ?"',
    'TEXT 50,88,"TSS24.BF2",0,1,1,"批号："',
    'QRCODE 170,114,H,6,A,0,"M-01"',
    'PRINT 1,1',
    '',
  ])
  // 编 is b1 e0
  expect(bytes.slice(bytes.indexOf(0xb1)).slice(0, 2)).toEqual([0xb1, 0xe0])
})
