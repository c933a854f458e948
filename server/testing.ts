import { beforeEach } from 'vitest'
import type { HttpRequest } from '../src/platform/http'
import { passwordEncryption } from '../src/utils/password'
import type { Row } from './engine'
import { handle } from './index'

/** For unit tests that talk to the server without a port. */
export const host = 'http://stand.in'

export async function ask(path: string, { token = '', body }: { token?: string; body?: unknown } = {}) {
  const isForm = body instanceof FormData
  const response = await handle(
    new Request(host + path, {
      method: body === undefined ? 'GET' : 'POST',
      headers: isForm
        ? { Authorization: token }
        : { Authorization: token, 'content-type': 'application/json' },
      body: isForm ? body : body === undefined ? undefined : JSON.stringify(body),
    }),
  )
  const text = await response.text()
  return { status: response.status, text, ...(text.startsWith('{') ? JSON.parse(text) : {}) }
}

/** Answers the app's own requests, for tests in which `platform.http` leads here. */
export async function answerApp({ method = 'GET', url, data, headers }: HttpRequest) {
  const body = method === 'POST' ? JSON.stringify(data) : undefined
  const response = await handle(new Request(url, { method, headers: headers as HeadersInit, body }))
  return { statusCode: response.status, data: await response.json() }
}

/** A request to the ERP, by the path as pages write it without its first "api/". */
export const erp = (path: string, token: string, body?: unknown) =>
  ask(`/erp/main/api/api/${path}`, { token, body })

/** An ERP token of one of the demo users. */
export async function login(name = '13800000001'): Promise<string> {
  const User_Password = await passwordEncryption('abc123', 'abc123')
  const { Data } = await ask('/dc/user/server/api/User/GetToken', {
    body: { User_Name: name, User_Password },
  })
  return Data.Token
}

/** Of the demo user, in tests that `beginAfresh`. */
export let token: string

/** Each test of the file finds the server as it starts, and the demo user logged in. */
export const beginAfresh = () =>
  beforeEach(async () => {
    await ask('/stand-in/reset', { body: {} })
    token = await login()
  })

/** All that the demo user finds in a list. */
export const list = async (path: string, filter: Row = {}): Promise<Row[]> =>
  (await erp(`${path}?keyword=${encodeURIComponent(JSON.stringify(filter))}`, token)).Data.list
