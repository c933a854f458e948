import {
  day,
  escapeHtml,
  htmlPage,
  id,
  kept,
  newId,
  refuse,
  rows,
  type Ask,
  type Entity,
  type Functions,
  type Row,
} from '../engine'

interface Stored {
  name: string
  type: string
  bytes: ArrayBuffer
}

/** The stored files by path, with slashes. */
const files = kept(() => new Map<string, Stored>())

/** Path of a simple drawing with that name on it, for seeds; it needs no stored file. */
export const picture = (name: string) => `\\FileServer\\picture\\${name.replaceAll('/', ' ')}.svg`

/** Drawings with these names that belong to a seeded record. */
export function seededFiles(book: string, owner: string, names: string[]): Row[] {
  const files = names.map((name) => ({
    F_Id: id(owner, name),
    FileInput_Name: `${name}.svg`,
    FileInput_Extension: '.svg',
    FileInput_Path: picture(name),
    Object_Id: owner,
    Create_Time: day(-40, '10:12:00'),
  }))
  rows(book, 'FileInput').push(...files)
  return files
}

function draw(name: string): Stored {
  const hue = [...name].reduce((sum, char) => sum + char.codePointAt(0)!, 0) % 360
  const svg = `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 200 200"><rect width="200" height="200"
fill="hsl(${hue},32%,90%)"/><circle cx="100" cy="100" r="66" fill="none" stroke="hsl(${hue},30%,62%)" stroke-width="14"/>
<text x="100" y="112" font-size="34" font-family="sans-serif" text-anchor="middle" fill="hsl(${hue},35%,32%)">${escapeHtml(name.slice(0, 3))}</text></svg>`
  return { name: `${name}.svg`, type: 'image/svg+xml', bytes: new TextEncoder().encode(svg).buffer }
}

/** Keeps a file; its path has backslashes, as the servers give it. */
async function store(file: File, folder: string, name = file.name): Promise<string> {
  const path = `/FileServer/${folder}/${newId().slice(0, 8)}/${name}`
  files().set(path, { name: file.name, type: file.type, bytes: await file.arrayBuffer() })
  return path.replaceAll('/', '\\')
}

const extension = (file: File) => /\.\w+$/.exec(file.name)?.[0] ?? ''

function uploaded({ form }: Ask, field: string): File {
  const file = form?.get(field)
  return file instanceof File ? file : refuse('没有收到文件')
}

/** The stored file of an address; it may stand there encoded or as it is. */
function fileAt(address: string): Stored | undefined {
  const path = address.slice(Math.max(address.indexOf('/FileServer/'), 0))
  for (const one of [path, decode(path)]) {
    const drawing = /^\/FileServer\/picture\/(.+)\.svg$/.exec(one)?.[1]
    const file = files().get(one) ?? (drawing && draw(drawing))
    if (file) return file
  }
}

function decode(text: string): string {
  try {
    return decodeURIComponent(text)
  } catch {
    return text
  }
}

function serve({ path }: Ask): Response {
  const file = fileAt(`/${path.replace(/^\//, '')}`)
  if (!file) return new Response('文件不存在', { status: 404 })
  return new Response(file.bytes, {
    headers: {
      'content-type': file.type || 'application/octet-stream',
      // a page that somebody uploaded must not run with the rights of the app's own address
      'content-security-policy': 'sandbox',
    },
  })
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

export const entities: Entity[] = [
  {
    name: 'FileInput',
    modules: ['SystemManager', 'SystemManage', 'PSIBase'],
    before(action, row, stored, { book, user }) {
      if (action !== 'Remove') return void (row.Modify_User = user)
      // with a file its links go
      const links = rows(book, 'FileInputObject')
      const kept = links.filter((link) => link.FileInputObject_File !== stored!.F_Id)
      links.splice(0, links.length, ...kept)
    },
  },
]

export const open: Functions = {
  'FileServer/*': serve,
  '/FilePreview/onlinePreview': preview,
}

const byObject = (ask: Ask) =>
  rows(ask.book, 'FileInput').filter((file) => file.Object_Id && file.Object_Id === ask.param('Object_Id'))

export const functions: Functions = {
  // a profile picture: its address is shown as it is, so it is whole and has no letters to encode
  'server/api/File/SetFile': async (ask) => {
    const file = uploaded(ask, 'avatar')
    const path = await store(file, 'avatar', `photo${extension(file)}`)
    return [{ File_Url: `${ask.origin}/erp/main/api`.replaceAll('/', '\\') + path }]
  },
  'api/SystemManager/FileInput/SetFile': async (ask) => {
    const file = uploaded(ask, 'file')
    const path = await store(file, ask.book)
    const record = {
      F_Id: newId(),
      FileInput_Name: file.name,
      FileInput_Extension: extension(file),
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
