import { computed, h, nextTick, onScopeDispose, reactive, ref, shallowRef } from 'vue'
import { hasUserKey } from '@/api/accounts'
import { askServer } from '@/api/askErp'
import { failureText, wordsOf, type Question } from '@/api/send'
import { fetchCode, toast } from '@/host'
import { isMobile } from '@/utils/text'
import type checkCanvas from './checkCanvas.vue'

interface Kind {
  /** Whether a captcha may be shown for that number; says itself why not. */
  gate(phone: string): boolean | Promise<boolean>
  captcha: 'center' | 'server'
  request(phone: string, checkCode: string): Question
  accepted: string
  /** Shown before the answer is there; the seconds count from then on too. */
  atOnce?: string
  /** Where a refusal has its words. */
  words: 'Data' | 'Message'
}

const toMobile = (phone: string) => isMobile(phone) || fail('请输入正确的手机号')
const toAccount = (phone: string) =>
  hasUserKey(phone).then(
    () => true,
    (failure) => fail(failureText(failure)),
  )

const byAccount = (Account: string, checkCode: string): Question => ({
  base: 'center',
  path: 'uCenter/api/User/SendSecurityCode',
  method: 'POST',
  query: { Account, checkCode },
  headers: { Requestorigin: 2 },
})
const toNewcomer = (RegisterPhone: string, checkCode: string): Question => ({
  base: 'server',
  path: 'api/User/GetCode',
  query: { RegisterPhone, checkCode },
})

const common = {
  gate: toMobile,
  captcha: 'server',
  request: byAccount,
  accepted: '验证码发送成功，请查收',
  words: 'Data',
} as const

const kinds = {
  login: { ...common, captcha: 'center', atOnce: '短信已发送' },
  bindPhone: common,
  register: { ...common, request: toNewcomer, accepted: '验证码已经发送成功', words: 'Message' },
  reset: { ...common, gate: toAccount },
} satisfies Record<string, Kind>

/**
 * SMS codes for the telephone number of a form, each after a picture captcha:
 *
 *   const sms = useSmsCode('login', () => form.phone)
 *
 *   <Button :disabled="!!sms.left" @click="sms.open">{{ sms.left || '获取验证码' }}</Button>
 *   <sms.Captcha />
 *
 * `open` checks the number and shows the captcha; the rest follows by itself, messages included. `left` are the
 * seconds during which no further code is sent, `busy` is true from the tap until the request has ended.
 */
export function useSmsCode(kind: keyof typeof kinds, phone: () => string) {
  const { gate, captcha, request, accepted, atOnce, words }: Kind = kinds[kind]

  const left = ref(0)
  const isAsking = ref(false)
  const popup = ref<InstanceType<typeof checkCanvas>>()
  const busy = computed(() => isAsking.value || !!popup.value?.visible)

  // its code loads when it first opens
  const view = shallowRef<typeof checkCanvas>()
  const Captcha = () =>
    view.value && h(view.value, { ref: popup, phoneNumber: phone(), source: captcha, onConfirm: send })

  async function open() {
    if (busy.value) return
    isAsking.value = true
    if (await gate(phone())) {
      view.value ??= await fetchCode<typeof checkCanvas>(() => import('./checkCanvas.vue'))
      await nextTick()
      if (view.value) popup.value?.openPopup()
      else fail('网络超时')
    }
    isAsking.value = false
  }

  async function send(checkCode: string) {
    if (!checkCode) return toast('请输入正确的数字')
    if (left.value) return
    isAsking.value = true
    if (atOnce) {
      left.value = 60
      toast(atOnce, { ms: 1000 })
    }
    const outcome = await askServer(request(phone(), checkCode))
    isAsking.value = false
    if (isGone) return
    if (outcome.end === 'answered') {
      toast(accepted)
      return countDown()
    }
    left.value = 0
    const envelope = outcome.end === 'refused' ? outcome.envelope : undefined
    toast(wordsOf(envelope?.[words]) || failureText(envelope))
  }

  let timer = 0
  let isGone = false
  onScopeDispose(() => {
    isGone = true
    clearInterval(timer)
  })

  /** By the clock: ticks get lost while the user reads the SMS in another app. */
  function countDown() {
    const end = Date.now() + 60_000
    left.value = 60
    timer = window.setInterval(() => {
      left.value = Math.max(0, Math.round((end - Date.now()) / 1000))
      if (!left.value) clearInterval(timer)
    }, 1000)
  }

  return reactive({ left, busy, open, Captcha })
}

function fail(text: string) {
  toast(text)
  return false
}
