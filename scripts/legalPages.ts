/*
 * Builds whole HTML pages from the legal fragments that lie beside the login page, with the
 * operator's details filled in. The development server makes a page anew for each request, while a
 * build emits the same pages as assets. Both ways go through `write` and share `env`, which is set
 * once the configuration is resolved and has to be there before any page is written.
 */
import { readFileSync } from 'node:fs'
import type { Plugin } from 'vite'
import { fillIn } from '../src/pages/login/subComponents/legal/fillIn.ts'

const folder = new URL('../src/pages/login/subComponents/legal/', import.meta.url)
/**
 * Reads at each call, so an edited text shows on the next request without a restart.
 */
const read = (name: string) => readFileSync(new URL(name, folder), 'utf8')

const pages = {
  service: (operator: string) => ({ title: `用户协议 - ${operator}`, heading: '' }),
  conceal: () => ({ title: '隐私政策', heading: '<h1>隐私政策</h1>' }),
}
type Name = keyof typeof pages
const names = Object.keys(pages) as Name[]
/**
 * The page loads `../../settings.js`, which fits only while this path is two folders deep.
 */
const pathOf = (name: Name) => `static/html/${name}.html`

/** Serves the app's legal texts also as web pages without the app: `static/html/service.html` and `conceal.html`. */
export function legalPages(): Plugin {
  let env: Record<string, string> = {}
  return {
    name: 'legal-pages',
    configResolved: (config) => void (env = config.env),
    configureServer(server) {
      server.middlewares.use((req, res, next) => {
        // Compares the address without its query: with base `/`, `/static/html/service.html?v=1`
        // gives `service`. Anything else has to reach `next()`, or the server would leave it
        // unanswered.
        const name = names.find((name) => req.url?.replace(/\?.*/, '') === server.config.base + pathOf(name))
        if (!name) return next()
        res.setHeader('Content-Type', 'text/html; charset=utf-8')
        res.end(write(name, env))
      })
    },
    generateBundle() {
      for (const name of names)
        this.emitFile({ type: 'asset', fileName: pathOf(name), source: write(name, env) })
    },
  }
}

function write(name: Name, env: Record<string, string>) {
  const operator = {
    operatorName: env.VITE_OPERATOR_NAME ?? '',
    operatorAddress: env.VITE_OPERATOR_ADDRESS ?? '',
    operatorPhone: env.VITE_OPERATOR_PHONE ?? '',
    operatorMail: env.VITE_OPERATOR_MAIL ?? '',
  }
  // The service title holds the operator's name as built, and the script in the page looks for
  // that same text there when a setting replaces the name.
  const { title, heading } = pages[name](operator.operatorName)
  return `<!doctype html>
<html lang="zh-CN">
  <head>
    <meta charset="utf-8" />
    <meta name="viewport" content="width=device-width, initial-scale=1" />
    <title>${title}</title>
    <style>
body { margin: 0; font-family: sans-serif; }
${read('legal.css')}</style>
  </head>
  <body>
    <article class="legal">
${heading}
${fillIn(read(`${name}.html`), operator)}
    </article>
    <script src="../../settings.js"></script>
    <script>
      // settings of the installation replace those of the build, as in the app
      for (const place of document.querySelectorAll('[data-setting]')) {
        const value = window.settings?.[place.dataset.setting]
        if (!value) continue
        document.title = document.title.replace(place.textContent, value)
        place.textContent = value
      }
    </script>
  </body>
</html>
`
}
