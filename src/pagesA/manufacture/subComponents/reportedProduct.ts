import { ref, shallowRef } from 'vue'
import { readList } from '@/api/askErp'
import { failureText } from '@/api/send'
import { usePage } from '@/host'
import type { Row } from '@/utils/records'
import { readRoute } from './latest'
import { joinProcesses, type Process } from './process'

export const orderSearch = 'api/Manufacture/Assign/GetAssignOrderByKeyWord?SearchKey='

/** A product in production with its processes: the one that was asked for last. */
export function useReportedProduct() {
  const page = usePage()
  /** A row of an order list, with its `progress`. */
  const product = shallowRef<Row>()
  const processes = shallowRef<Process[]>([])
  /** Empty until a product is asked for. */
  const state = ref<'' | 'loading' | 'failed' | 'loaded'>('')
  const message = ref('')
  /** The last load, by which the others know that they are late. */
  let latest: () => Promise<void> = async () => {}

  return {
    product,
    processes,
    state,
    message,
    retry: () => latest(),
    /** Shows a row of an order list. */
    select(row: Row) {
      product.value = { ...row, progress: row.AssignProductMaterialClosureQuantity }
      return open(row.AssignProductId)
    },
    /** Shows the product with that id. */
    openId(id: string) {
      product.value = undefined
      return open(id)
    },
    /** Shows what a report has changed. */
    reload: (id: unknown = processes.value[0]?.AssignProductId) => load(id, true),
  }

  function open(id: unknown) {
    processes.value = []
    return load(id, false)
  }

  async function load(id: unknown, isReported: boolean) {
    const isLate = () => latest !== own
    const own = async () => {
      state.value = 'loading'
      try {
        const [steps, route] = await readRoute(id)
        const found = product.value ?? (await findProduct(route[0]))
        if (isLate()) return
        product.value = found
        processes.value = joinProcesses(found ?? {}, steps, route, isReported)
        state.value = 'loaded'
      } catch (error) {
        if (isLate()) return
        message.value = `工序读取失败：${failureText(error)}`
        state.value = 'failed'
        // what stands above the processes may be out of sight
        if (isReported) page.showMsg(message.value)
      }
    }
    latest = own
    return own()
  }
}

/** The order's row of a product that was opened by its id. It tells what is in stock, and has no batch. */
async function findProduct(step?: Row): Promise<Row | undefined> {
  if (!step) return
  const list = await readList(orderSearch + encodeURIComponent(JSON.stringify({ Fuzzy: step.AssignName })))
  const found = list.find(({ AssignProductId }) => AssignProductId === step.AssignProductId)
  return (
    found && {
      ...found,
      AssignProductRun: step.AssignProductRun,
      AssignProductBatchNo: '',
      progress: found.AssignProductMaterialInPutQuantity,
    }
  )
}
