/** What a device lacks answers with this, so that callers can tell it from a failure. */
export class NotAvailable extends Error {
  override name = 'NotAvailable'
}

/** Stands in for an operation that browsers don't have. */
export const notAvailable = async (): Promise<never> => {
  throw new NotAvailable('当前设备不支持此功能')
}
