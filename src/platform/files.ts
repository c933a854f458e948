import { cover } from '@/host/covers'
import { toast } from '@/host/messages'
import type { Headers, NoAnswer } from './http'
import { compress } from './compress'
import { exchange, readText } from './http'

export interface PickedFile {
  name: string
  size: number
  file: Blob
  /** Shows the picture before its upload. */
  url: string
}
export interface Files {
  /**
   * Pictures only, at most `count` (one when left out); a message names what else was chosen. None when the user
   * leaves without a choice.
   */
  pickImages(options?: {
    count?: number
    source?: 'camera' | 'album'
    compress?: boolean
  }): Promise<PickedFile[]>
  /** Multipart upload of one file, in the field `file` unless told otherwise; its answer's body comes as text. */
  upload(request: {
    url: string
    file: PickedFile
    field?: string
    data?: Record<string, string>
    headers?: Headers
  }): Promise<{ statusCode: number; data: string; errMsg?: undefined } | NoAnswer>
  download(
    url: string,
    headers?: Headers,
  ): Promise<{ statusCode: number; file: Blob; errMsg?: undefined } | NoAnswer>
  /** Shows pictures full screen, from a start index. */
  showImages(urls: string[], start?: number): void
}

export const browserFiles: Files = {
  async pickImages({ count = 1, source, compress: smaller } = {}) {
    const all = await choose(count, source)
    const pictures = all.filter((file) => file.type.startsWith('image/'))
    const chosen = pictures.slice(0, count)
    const refused = [
      ['只能添加图片', all.filter((file) => !pictures.includes(file))],
      [`最多还能添加 ${count} 个文件`, pictures.slice(count)],
    ] as const
    const told = refused.flatMap(([reason, files]) =>
      files.length ? `${reason}，未添加：${files.map(({ name }) => name).join('、')}` : [],
    )
    if (told.length) toast(told.join('\n'), { ms: 5000 })
    // one after the other: several photos at once can take more memory than a phone has
    if (smaller) for (const [i, file] of chosen.entries()) chosen[i] = await compress(file)
    return chosen.map(picked)
  },

  async upload({ url, file, field = 'file', data = {}, headers }) {
    const body = new FormData()
    for (const [name, value] of Object.entries(data)) body.append(name, value)
    body.append(field, file.file, file.name)
    const answer = await exchange(60000, url, { method: 'POST', headers, body }, readText)
    return 'errMsg' in answer ? answer : { statusCode: answer.statusCode, data: answer.body }
  },

  async download(url, headers) {
    const answer = await exchange(60000, url, { headers }, (response) => response.blob())
    return 'errMsg' in answer ? answer : { statusCode: answer.statusCode, file: answer.body }
  },

  async showImages(images, startPosition = 0) {
    try {
      const { showImagePreview } = await import('vant/es/image-preview')
      const uncover = cover(() => viewer?.close())
      const viewer = showImagePreview({ images, startPosition, closeOnPopstate: false, onClose: uncover })
    } catch {
      toast('图片加载失败，请检查网络')
    }
  },
}

function choose(count: number, source?: 'camera' | 'album') {
  return new Promise<File[]>((resolve) => {
    const input = document.createElement('input')
    input.type = 'file'
    input.accept = 'image/*'
    input.multiple = count > 1
    if (source === 'camera') input.capture = 'environment'
    input.hidden = true
    input.onchange = input.oncancel = () => {
      resolve([...(input.files ?? [])])
      input.remove()
    }
    // some phones only answer an input that is part of the page
    document.body.append(input)
    input.click()
  })
}

function picked(file: File): PickedFile {
  return { name: file.name, size: file.size, file, url: URL.createObjectURL(file) }
}
