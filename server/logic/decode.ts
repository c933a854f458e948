import { rows, type Functions } from '../engine'
import { materialOption } from '../entities/materials'
import { lots } from './inventory'

/** So many pieces are in a package without a box of its own. */
const packed = 10

/**
 * Reads a label: the material's code, "+" and the batch. A third part behind another "+" is the number of a box, which
 * holds one of the material's larger unit.
 */
export const functions: Functions = {
  'api/PSIBase/Decode/DecodeSource'(ask) {
    const [code, batch = '', box = ''] = String(ask.param('barcode')).trim().split('+')
    const material = rows(ask.book, 'Material').find((row) => row.Material_Name === code)
    if (!material) return null
    const lot = lots(ask.book).find((one) => one.material === material.F_Id && one.batch === (batch || '无'))
    const [main, ...larger] = material.MaterialUnits
    const unit = (box && larger.find((one: { Unit_Conversion: number }) => one.Unit_Conversion > 1)) || main
    const { MaterialUnitList } = materialOption(material, ask.book)
    return {
      Material_Id: material.F_Id,
      Material: code,
      Material_Name: code,
      Material_Nick: material.Material_Nick,
      Material_Specifications: material.Material_Specifications,
      Material_MeasureId: material.Material_MeasureId,
      Material_Stock: material.Material_Stock,
      MaterialUnit: MaterialUnitList,
      MaterialUnitList,
      BatchNo: batch,
      BoxNum: box,
      SKU: '',
      Serial: box,
      InDate: '',
      Stock: lot?.stock ?? material.Material_Stock,
      Quantity: unit === main ? packed : 1,
      Unit: unit.Unit_Nick,
      Unit_Id: unit.Unit_Id,
      Unit_Name: unit.Unit_Nick,
      Unit_Nick: unit.Unit_Nick,
    }
  },
}
