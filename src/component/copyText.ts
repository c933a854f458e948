import { toast } from '@/host'
import { clipboard } from '@/platform'

/** Puts a text on the clipboard and says so. */
export async function copyText(text: string) {
  toast((await clipboard.write(text)) ? '复制成功' : '复制失败')
}
