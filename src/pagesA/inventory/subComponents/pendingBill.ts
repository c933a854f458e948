import { computed, shallowReactive } from 'vue'
import { askErp } from '@/api/askErp'
import { getBatchNumber } from '@/api/proposals'
import { saveTwice } from '@/api/saveTwice'
import { failureText, mayBeDone } from '@/api/send'
import { tellOutcome } from '@/api/tellOutcome'
import { ask, usePage, whileCovered } from '@/host'
import { currentUser } from '@/session/currentUser'
import { getShijian } from '@/utils/dates'
import { oneAtATime } from '@/utils/taps'
import { countBill, transferBill, type BillHead, type CountLine, type MoveEntry } from './stocktaking'

/**
 * For setup(): what was counted or is to be moved, by the `rowId` of its row, until one bill books it. Only one of both
 * has lines at a time. `changed` hears that the stock on the server has changed, or may have.
 */
export function usePendingBill(changed: () => void) {
  const page = usePage()
  const counts = shallowReactive(new Map<string, CountLine>())
  const moves = shallowReactive(new Map<string, MoveEntry>())
  const { isDone, tellFault } = tellOutcome(page, changed)

  const time = getShijian()
  const numbers = { Stocktaking: nextNumber('Stocktaking'), TransferOrder: nextNumber('TransferOrder') }
  let post = saveTwice()
  const alone = oneAtATime()

  const generate = () =>
    alone(() =>
      counts.size
        ? book('盘点调整单', 'Stocktaking', (head) => countBill(head, [...counts.values()]))
        : book('调拨单', 'TransferOrder', (head) => transferBill(head, [...moves.values()])),
    )

  async function book(name: string, series: keyof typeof numbers, made: (head: BillHead) => object) {
    if (!(await ask({ title: `确定要生成${name}吗？` }))) return
    const send = async () => {
      const number = await numberOf(series)
      if (!number) return undefined
      const data = made({ number, time, user: currentUser() })
      return askErp({ path: 'api/PSIInventory/StockBill/Add', method: 'POST', data })
    }
    const outcome = await whileCovered('生成中...', () => post(send))
    if (!outcome) return
    if (!mayBeDone(outcome)) return tellFault(`生成${name}失败：${failureText(outcome)}`)
    // a bill takes its number with it, also one whose answer was lost
    numbers[series] = nextNumber(series)
    if (!isDone(outcome, `生成${name}成功`)) return
    counts.clear()
    moves.clear()
    post = saveTwice()
  }

  /** The number of a bill; one that couldn't be had is asked for again. */
  async function numberOf(series: keyof typeof numbers) {
    try {
      return await numbers[series].catch(() => (numbers[series] = nextNumber(series)))
    } catch (error) {
      tellFault(`单据编号读取失败，单据未生成：${failureText(error)}`)
      return undefined
    }
  }

  return {
    counts,
    moves,
    lines: computed(() => [...(counts.size ? counts : moves).values()]),
    generate,
  }
}

function nextNumber(series: string) {
  const asked = getBatchNumber(series).then((number) => number || Promise.reject('编号为空'))
  asked.catch(() => {})
  return asked
}
