import { createHash } from 'node:crypto'
import { fileURLToPath } from 'node:url'
import type { Plugin } from 'vite'

/**
 * Completes the built `index.html`. Older browsers get what they lack before the app starts; newer ones don't load it.
 * Only the app's own scripts run: those in the page count by their hash, and the code reader compiles its program.
 */
export function startPage(): Plugin {
  let base = ''
  return {
    name: 'start-page',
    apply: 'build',
    configResolved: (config) => void (base = config.base),
    buildStart() {
      this.emitFile({ type: 'chunk', id: fileURLToPath(new URL('../src/polyfills.ts', import.meta.url)) })
    },
    transformIndexHtml: {
      order: 'post',
      handler(html, { bundle = {} }) {
        const polyfills = Object.values(bundle).find(
          (file) => file.type === 'chunk' && file.name === 'polyfills' && file.isEntry,
        )
        const load = `[].toSorted || document.write('<script type="module" src="${base}${polyfills!.fileName}"><\\/script>')`
        const own = [...html.matchAll(/<script>(.*?)<\/script>/gs)].map(([, script = '']) => script)
        const policy = [
          `script-src 'self' 'unsafe-eval' ${[load, ...own].map(hash).join(' ')}`,
          `object-src 'none'`,
          `base-uri 'self'`,
        ]
        return [
          { tag: 'meta', attrs: { 'http-equiv': 'Content-Security-Policy', content: policy.join('; ') } },
          { tag: 'script', children: load },
        ]
      },
    },
  }
}

/** Browsers read every end of a line as "\n". */
const hash = (script: string) =>
  `'sha256-${createHash('sha256').update(script.replaceAll('\r\n', '\n')).digest('base64')}'`
