/**
 * The form in which passwords travel: single DES in ECB mode, keyed by the start of the key source's MD5
 * digest, as upper-case hex. It opens the account like the password itself: never store or log it.
 */
export async function passwordEncryption(text: string, keySource: string): Promise<string> {
  const { DES, ECB, MD5, Pkcs7, Utf8 } = await import('crypto-es')
  const key = Utf8.parse(MD5(keySource).toString().slice(0, 8).toUpperCase())
  const { ciphertext } = DES.encrypt(text, key, { mode: ECB, padding: Pkcs7 })
  return String(ciphertext).toUpperCase()
}

/** The same for an account's own password, which is its key, too. */
export const encryptPassword = (password: string) => passwordEncryption(password, password)
