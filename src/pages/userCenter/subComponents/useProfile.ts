import { ref, shallowRef } from 'vue'
import { askWithFile } from '@/api/askErp'
import { centerHeaders } from '@/api/operations'
import { failureText } from '@/api/send'
import Tool from '@/common/tool'
import { usePage } from '@/host'
import { files } from '@/platform'
import { cache } from '@/session/cache'
import type { SessionUser } from '@/session/records'
import { oneAtATime } from '@/utils/taps'
import { transUrl } from '@/utils/text'
import { underWay } from '@/utils/underWay'

export type ProfileField = 'UserNick' | 'UserName' | 'UserIcon'

/** The user as the user center knows him, and the changes that he makes to his profile. */
export function useProfile() {
  const page = usePage()
  const centerUser = shallowRef<Partial<SessionUser>>({})
  const busy = ref(false)

  function read() {
    centerUser.value = cache.get('userInfo') ?? {}
  }

  const alone = oneAtATime(busy)
  /** A change ends by throwing what is to be said. */
  const run = (change: () => Promise<void>) =>
    alone(() => underWay(change)).catch((failure) => page.showMsg(failureText(failure)))

  /** All three fields travel, so that a change of one keeps the others. */
  async function update(field: ProfileField, value: string) {
    const UserId = cache.get('loginUserId') ?? ''
    const user: Partial<SessionUser> = { ...centerUser.value, [field]: value }
    const { UserNick = '', UserName = '', UserIcon = '' } = user
    const Private = { User_Id: UserId, User_Icon: UserIcon, User_Name: UserName, User_Nick: UserNick }
    const done = await Tool.postuCenter<number>(
      'uCenter/api/User/Update',
      { UserId, Private },
      centerHeaders(),
    ).catch((failure) => {
      throw failureText(failure, failure?.message ?? '修改失败')
    })
    if (done !== 1) throw '修改失败'
    const stored = cache.get('userInfo')
    // the session may have ended meanwhile
    if (stored?.UserId === user.UserId) cache.set('userInfo', { ...stored!, UserNick, UserName, UserIcon })
    read()
    page.showMsg('修改成功', 'success')
  }

  /** A picture from the album or the camera in place of the user's own. */
  async function upPic() {
    const [picture] = busy.value ? [] : await files.pickImages({ compress: true })
    if (!picture) return
    await run(async () => {
      const question = {
        base: 'server',
        path: 'api/File/SetFile',
        query: { obj: centerUser.value.UserId },
      } as const
      const outcome = await askWithFile<{ File_Url: string }[] | null>(question, picture, 'avatar')
      const stored = outcome.end === 'answered' && outcome.data?.[0]
      if (!stored) throw failureText(outcome, '上传失败')
      await update('UserIcon', transUrl(stored.File_Url))
    })
    URL.revokeObjectURL(picture.url)
  }

  return { centerUser, busy, read, run, update, upPic }
}
