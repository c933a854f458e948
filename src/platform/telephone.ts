export interface Telephone {
  /** Opens the dialler; does nothing for an empty number. */
  call(number: string): void
}

export const browserTelephone: Telephone = {
  call(number) {
    const digits = String(number ?? '').replace(/[^\d+*#,;]/g, '')
    if (digits) location.href = `tel:${digits.replaceAll('#', '%23')}`
  },
}
