/*
 * Picks a canned answer by the keyword a question contains, or returns a fallback that quotes the
 * question.
 */
import { type Functions } from '../engine'

const answers: [asked: string, answer: unknown][] = [
  [
    '入库',
    '**采购入库**有两种办法：\n\n1. 在 *采购入库* 里勾选订单\n2. ~~手工录入~~ 扫描标签\n\n标签的格式是 `批号|物料|数量`：\n```\nB2405-01|YL-0001|12\n```',
  ],
  ['标签', '<img src=x onerror="alert(1)"> 这样的内容只会显示为文字，<b>不会</b>生效。'],
  ['报表', { rows: [] }],
]

export const functions: Functions = {
  'api/Tools/TaviChat/Ask': ({ body }) => {
    const asked = String(body.content ?? '')
    // The first match wins, so a question holding both 入库 and 标签 gets the former's answer.
    const known = answers.find(([word]) => asked.includes(word))
    return known ? known[1] : `关于“${asked}”我还不了解，请联系客服。`
  },
}
