export interface WebFrame {
  /** Posts a form to an http(s) address in the app's own window, which leaves the app. */
  post(url: string, fields: Record<string, string>): void
}

export const browserWebFrame: WebFrame = {
  post(url, fields) {
    const action = safeAddress(url)
    if (!action) return
    const form = document.createElement('form')
    form.method = 'post'
    form.action = action
    form.hidden = true
    for (const [name, value] of Object.entries(fields)) {
      const field = document.createElement('input')
      field.name = name
      field.value = value
      form.append(field)
    }
    document.body.append(form)
    form.submit()
    form.remove()
  },
}

/** The address when it is an http or https one, also relative to the app's own; else undefined. */
export function safeAddress(address: string): string | undefined {
  const url = parse(address)
  return url && /^https?:$/.test(url.protocol) ? address : undefined
}

/**
 * What a frame of that address may do: run, but never steer the app or read its session. Only pages of these servers
 * keep what is theirs, such as a login: any other page could lead on to the app's own address.
 */
export function sandbox(address: string, servers: readonly string[]) {
  const origin = parse(address)?.origin
  const isKnown = origin !== location.origin && servers.some((server) => parse(server)?.origin === origin)
  return `allow-scripts allow-forms${isKnown ? ' allow-same-origin' : ''}`
}

function parse(address: string) {
  try {
    return address ? new URL(address, document.baseURI) : undefined
  } catch {
    return undefined
  }
}
