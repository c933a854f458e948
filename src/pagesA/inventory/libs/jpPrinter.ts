import { encodeGbk } from '@/utils/gbk'

/** What goes between two quotes of a command can neither end it nor begin another one. */
const quoted = (text: string) => `"${text.replace(/\p{Cc}/gu, ' ').replaceAll('"', '″')}"`

/** Builds the commands of one label, and gives them as bytes for the printer. Places are in its dots. */
export const jpPrinter = {
  createNew() {
    let commands: string[] = []
    const add = (name: string, ...values: (string | number)[]) =>
      void commands.push(`${name} ${values.join()}`.trimEnd())
    return {
      init: () => void (commands = []),
      setSize: (width: number, height: number) => add('SIZE', `${width} mm`, `${height} mm`),
      setGap: (gap: number) => add('GAP', `${gap} mm`, '0 mm'),
      setCls: () => add('CLS'),
      setText: (x: number, y: number, font: string, wide: number, high: number, text: string) =>
        add('TEXT', x, y, `"${font}"`, 0, wide, high, quoted(text)),
      setQR: (x: number, y: number, level: string, width: number, mode: string, text: string) =>
        add('QRCODE', x, y, level, width, mode, 0, quoted(text)),
      setPagePrint: () => add('PRINT', 1, 1),
      getData: () => encodeGbk(commands.map((command) => `${command}\r\n`).join('')),
    }
  },
}
