/** The GBK bytes of a text, for printers that read no other Chinese. What GBK lacks becomes "?". */
export function encodeGbk(text: string): number[] {
  return Array.from(text).flatMap((char) => {
    if (char < '\x80') return char.charCodeAt(0)
    const code = (codes ??= readCodes()).get(char)
    return code ? [code >> 8, code & 255] : 63
  })
}

let codes: Map<string, number> | undefined

/** Runtimes decode GBK, but don't encode it: so the table is made of all two-byte codes, decoded line by line. */
function readCodes() {
  const all: number[] = []
  for (let first = 0x81; first < 0xff; first++)
    for (let second = 0x40; second < 0xff; second++) if (second !== 0x7f) all.push((first << 8) | second)
  const lines = new TextDecoder('gbk')
    .decode(Uint8Array.from(all.flatMap((code) => [code >> 8, code & 255, 10])))
    .split('\n')
  const table = new Map<string, number>()
  all.forEach((code, i) => {
    const char = lines[i]!
    // a code without a character reads as a replacement, alone or before its second byte
    if (char.length === 1 && char !== '\ufffd' && !table.has(char)) table.set(char, code)
  })
  return table
}
