/** The yuan, in which companies keep their books. */
export const baseCurrency = '55C21484-9E61-4EB8-8496-3137C249130B'
