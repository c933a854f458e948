import type { IncomingMessage, ServerResponse } from 'node:http'
import { Readable } from 'node:stream'
import { runnerImport, type Plugin } from 'vite'

type Server = { handle(request: Request): Promise<Response> }

/** Serves the stand-in server inside Vite's own process and port, in dev and in preview. */
export function standIn(): Plugin {
  const file = '/server/index.ts'
  return {
    name: 'stand-in',
    configureServer: (server) =>
      void server.middlewares.use(answer(() => server.ssrLoadModule(file) as Promise<Server>)),
    configurePreviewServer(server) {
      const loaded = runnerImport<Server>('.' + file).then(({ module }) => module)
      server.middlewares.use(answer(() => loaded))
    },
  }
}

function answer(load: () => Promise<Server>) {
  return async (req: IncomingMessage, res: ServerResponse, next: (error?: unknown) => void) => {
    if (!/^\/+(dc|erp|stand-in)\//i.test(req.url ?? '')) return next()
    try {
      // A Request with GET or HEAD must not have a body, and a streamed one needs `duplex`.
      const hasBody = req.method !== 'GET' && req.method !== 'HEAD'
      const request = new Request(`http://${req.headers.host}${req.url}`, {
        method: req.method,
        headers: Object.entries(req.headers).map(([name, value]): [string, string] => [name, String(value)]),
        body: hasBody ? (Readable.toWeb(req) as ReadableStream) : null,
        duplex: 'half',
      } as RequestInit)
      const response = await (await load()).handle(request)
      res.writeHead(response.status, [...response.headers].flat())
      res.end(Buffer.from(await response.arrayBuffer()))
    } catch (error) {
      // Failures in loading or handling go to Vite's error handling instead of leaving the request
      // unanswered.
      next(error)
    }
  }
}
