import type { Row } from './records'

export interface FormulaResult {
  /** '' when the formula succeeded. */
  errMsg: string
  succeed: boolean
  calculatedRow: Row
}

/**
 * Evaluates a unit's formula on a copy of a row and hands the result over before it returns, errors included.
 * Statements end at ";" or at the end of the line; `{{…}}` stands for a field of the row, as in
 * `{{COMMON_MQuantity}} = {{COMMON_Quantity}} * 12`. There are the four operations, parentheses and assignment,
 * and nothing but the row's own fields can be reached. A result may be no finite number: don't save that.
 */
export function runCode(formula: string, row: object, callback?: (result: FormulaResult) => void): void {
  const calculatedRow: Row = { ...row }
  let errMsg = ''
  try {
    for (const run of parse(formula, calculatedRow)) run()
  } catch (error) {
    errMsg = (error as Error).message
  }
  callback?.({ errMsg, succeed: !errMsg, calculatedRow })
}

type Value = () => number
type Token = { kind: 'field' | 'number' | 'name' | 'sign' | 'end' | 'other'; text: string }

const tokenText =
  /\{\{(?<field>.*?)\}\}|(?<number>(?:\d+\.?\d*|\.\d+)(?:[eE][-+]?\d+)?)|(?<name>[\p{L}_$][\p{L}\p{N}_$]*)|(?<sign>[-+*/()=])|(?<end>[;\n\r\u2028\u2029])|(?<other>[^ \t])/gu

/** Reads the whole formula, so that a faulty one has assigned nothing. */
function parse(formula: string, row: Row): Value[] {
  const statements: Token[][] = [[]]
  for (const { groups } of (formula ?? '').matchAll(tokenText)) {
    const [kind, text] = Object.entries(groups!).find(([, part]) => part !== undefined) as [
      Token['kind'],
      string,
    ]
    if (kind === 'end') statements.push([])
    else statements[statements.length - 1]!.push({ kind, text })
  }

  let prefix: string | undefined
  const fieldName = (reference: string) =>
    reference.startsWith('COMMON_')
      ? `${(prefix ??= rowPrefix(row))}_${reference.slice('COMMON_'.length)}`
      : reference.slice(reference.lastIndexOf('★') + 1)
  return statements.filter((tokens) => tokens.length).map((tokens) => statement(tokens, row, fieldName))
}

const levels = ['+-', '*/']
const operations: Record<string, (a: number, b: number) => number> = {
  '+': (a, b) => a + b,
  '-': (a, b) => a - b,
  '*': (a, b) => a * b,
  '/': (a, b) => a / b,
}

function statement(tokens: Token[], row: Row, fieldName: (reference: string) => string): Value {
  let at = 0
  const [target, equals] = tokens
  if (target?.kind !== 'field' || !isSign(equals, '=')) return whole()
  const name = fieldName(target.text)
  at = 2
  const value = whole()
  return () => write(row, name, value())

  function whole() {
    const result = operation(0)
    if (at < tokens.length) throw unexpected(tokens[at])
    return result
  }

  function operation(level: number): Value {
    const signs = levels[level]
    if (!signs) return operand()
    let result = operation(level + 1)
    while (isSign(tokens[at], signs)) {
      const apply = operations[tokens[at++]!.text]!
      const left = result
      const right = operation(level + 1)
      result = () => apply(left(), right())
    }
    return result
  }

  function operand(): Value {
    const token = tokens[at++]
    if (token?.kind === 'number') return () => Number(token.text)
    if (token?.kind === 'field') {
      const name = fieldName(token.text)
      return () => read(row, name)
    }
    if (token?.kind === 'name') throw new ReferenceError(`引用错误: ${token.text} 未定义`)
    if (isSign(token, '+')) return operand()
    if (isSign(token, '-')) {
      const value = operand()
      return () => -value()
    }
    if (!isSign(token, '(')) throw unexpected(token)
    const value = operation(0)
    if (!isSign(tokens[at], ')')) throw unexpected(tokens[at])
    at += 1
    return value
  }
}

const isSign = (token: Token | undefined, signs: string) =>
  token?.kind === 'sign' && signs.includes(token.text)

function unexpected(token?: Token) {
  if (!token) return new SyntaxError('语法错误: 公式不完整')
  if (token.kind === 'other') return new SyntaxError('语法错误: 非法或意外的字符')
  if (token.kind === 'name') return new SyntaxError('语法错误: 意外的标识符')
  if (isSign(token, '=')) return new SyntaxError('语法错误: 等号左边只能是一个字段')
  if (token.kind === 'sign') return new SyntaxError(`语法错误: 意外的字符 ${token.text}`)
  return new SyntaxError('语法错误: 缺少运算符')
}

/** What most field names of a row begin with, up to the first "_". */
function rowPrefix(row: Row) {
  const counts = new Map<string, number>()
  for (const name of Object.keys(row)) {
    if (!/^[A-Z][A-Za-z\d_]{1,50}_[A-Z][A-Za-z\d_]*$/.test(name)) continue
    const prefix = name.slice(0, name.indexOf('_'))
    counts.set(prefix, (counts.get(prefix) ?? 0) + 1)
  }
  const most = Math.max(...counts.values())
  return [...counts].find(([, count]) => count === most)?.[0] ?? ''
}

function read(row: Row, name: string) {
  const value = Object.hasOwn(row, name) ? row[name] : undefined
  if (typeof value !== 'string') return value === null || typeof value !== 'object' ? Number(value) : NaN
  const text = value.trim()
  return text === '' || /^[-+]?(\d+\.?\d*|\.\d+)(e[-+]?\d+)?$/i.test(text) ? Number(text) : NaN
}

// defined, not assigned: a name such as __proto__ is a field like any other
const write = (row: Row, name: string, value: number) => {
  Object.defineProperty(row, name, { value, writable: true, enumerable: true, configurable: true })
  return value
}
