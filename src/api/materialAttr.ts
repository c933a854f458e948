import type { AttrMaterial, FamilyEntry, MaterialProperty } from '@/utils/attributes'
import { $api } from './modules'

type Attrs<Material> = [entries: FamilyEntry[], properties: MaterialProperty[], materials: Material[]]

/**
 * Fetches what `genExtendAttrs` needs for these materials, and hands it to the callback too. A failed request
 * fails the promise: an editor must tell "no attributes" from "could not be asked".
 */
export function getAttrsAndBasicAttrs<Material extends AttrMaterial>(
  materials: Material[],
  callback?: (...attrs: Attrs<Material>) => void,
) {
  const fetched = fetchAttrs(materials)
  fetched.then(
    (attrs) => callback?.(...attrs),
    () => {},
  )
  return fetched
}

async function fetchAttrs<Material extends AttrMaterial>(materials: Material[]): Promise<Attrs<Material>> {
  const families = [...new Set(materials.flatMap((material) => material.MaterialFamily || []))]
  if (!families.length) return [[], [], materials]
  const entries = (await $api.materialFamily.getFamilyEntryListByFamilyIds(families)) ?? []
  const ids = materials.map((material) => material.value)
  const properties = (await $api.material.getMaterialPropertyByMaterialId(ids)) ?? []
  return [entries, properties, materials]
}
