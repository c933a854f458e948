import { BarcodeDetector, prepareZXingModule } from 'barcode-detector/ponyfill'
import wasm from 'zxing-wasm/reader/zxing_reader.wasm?url'

prepareZXingModule({ overrides: { locateFile: () => wasm } })

const detector = new BarcodeDetector({
  // rare kinds are left out: they are found where there are none
  formats: [
    'qr_code',
    'data_matrix',
    'pdf417',
    'code_128',
    'code_39',
    'code_93',
    'ean_13',
    'ean_8',
    'upc_a',
    'upc_e',
    'itf',
    'codabar',
  ],
})

/** The text of a code in the picture, if there is one. Heavy: load it at its first use. */
export async function readCode(picture: HTMLCanvasElement) {
  const [code] = await detector.detect(picture)
  return code?.rawValue
}
