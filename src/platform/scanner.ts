export interface Scanner {
  /** The text of one QR or bar code, read or typed; undefined when the user leaves. */
  scan(): Promise<string | undefined>
}

export const browserScanner: Scanner = {
  scan: async () => undefined,
}
