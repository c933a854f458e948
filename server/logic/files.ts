import {
  escapeHtml,
  htmlPage,
  kept,
  newId,
  refuse,
  rows,
  type Ask,
  type Entity,
  type Functions,
} from '../engine'

interface Stored {
  name: string
  type: string
  bytes: ArrayBuffer
}

/** The stored files by path, with slashes. */
const files = kept(() => new Map<string, Stored>())

/** Keeps a file; its path has backslashes, as the servers give it. */
async function store(file: File, folder: string): Promise<string> {
  const path = `/FileServer/${folder}/${newId().slice(0, 8)}/${file.name}`
  files().set(path, { name: file.name, type: file.type, bytes: await file.arrayBuffer() })
  return path.replaceAll('/', '\\')
}

function uploaded({ form }: Ask, field: string): File {
  const file = form?.get(field)
  return file instanceof File ? file : refuse('没有收到文件')
}

/** The stored file of an address; it may stand there encoded or as it is. */
function fileAt(address: string): Stored | undefined {
  const path = address.slice(Math.max(address.indexOf('/FileServer/'), 0))
  try {
    return files().get(path) ?? files().get(decodeURIComponent(path))
  } catch {
    return undefined
  }
}

function serve({ path }: Ask): Response {
  const file = fileAt(`/${path.replace(/^\//, '')}`)
  if (!file) return new Response('文件不存在', { status: 404 })
  // a page that somebody uploaded must not run on the app's own address
  const type = /html|svg|xml/.test(file.type) ? 'text/plain; charset=utf-8' : file.type
  return new Response(file.bytes, { headers: { 'content-type': type || 'application/octet-stream' } })
}

function preview({ query }: Ask): Response {
  // the Base64 text stands in the address as it is: its "+" reads as a blank
  const bytes = Uint8Array.from(atob((query.get('url') ?? '').replaceAll(' ', '+')), (char) =>
    char.charCodeAt(0),
  )
  const address = decodeURIComponent(new TextDecoder().decode(bytes))
  const file = fileAt(address)
  if (!file) return htmlPage('文件不存在', `<p>文件不存在：${escapeHtml(address)}</p>`)
  const name = `<h3>${escapeHtml(file.name)}</h3>`
  const source = `data:${file.type};base64,${Buffer.from(file.bytes).toString('base64')}`
  if (file.type.startsWith('image/')) return htmlPage(file.name, `${name}<img src="${escapeHtml(source)}">`)
  const text = /text|json/.test(file.type)
    ? new TextDecoder().decode(file.bytes)
    : `${file.bytes.byteLength} 字节`
  return htmlPage(file.name, `${name}<pre>${escapeHtml(text)}</pre>`)
}

export const entities: Entity[] = [{ name: 'FileInput', modules: ['SystemManager', 'SystemManage'] }]

export const open: Functions = {
  'FileServer/*': serve,
  '/FilePreview/onlinePreview': preview,
}

const byObject = (ask: Ask) =>
  rows(ask.book, 'FileInput').filter((file) => file.Object_Id && file.Object_Id === ask.param('Object_Id'))

export const functions: Functions = {
  'api/SystemManager/FileInput/SetFile': async (ask) => {
    const file = uploaded(ask, 'file')
    const path = await store(file, ask.book)
    const record = {
      F_Id: newId(),
      FileInput_Name: file.name,
      FileInput_Extension: /\.\w+$/.exec(file.name)?.[0] ?? '',
      FileInput_Size: file.size,
      FileInput_Path: path,
      url: path,
      Object_Id: ask.param('Object_Id'),
    }
    rows(ask.book, 'FileInput').unshift(record)
    return [record]
  },
  'api/SystemManager/FileInput/GetListByObject': byObject,
  'api/SystemManage/FileInput/GetListByObject': byObject,
}
