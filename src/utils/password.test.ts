/*
 * Pins the hex text for fixed passwords, each being its own key source.
 */
import { expect, test } from 'vitest'
import { passwordEncryption } from './password'

// Eight bytes gain a whole block of padding, hence 32 digits.
test.each([
  ['abcd1234', '1F400DF219B64BE3B21CF74000A23CBC'],
  ['密码abc1', '57B501B9425B9B4EEE3DE8D18D301E1E'],
  ['12345678901234567', '7BCFDB18C3523DD39C9FF35C2765172795FC0A715EC2ADE8'],
])('%s is sent as %s', async (password, cipherText) => {
  expect(await passwordEncryption(password, password)).toBe(cipherText)
})
