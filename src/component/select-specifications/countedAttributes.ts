/*
 * Loads a material family's attributes with their options, and turns those that a counted line
 * carries into rows of extended attributes. The choice passes between the two as `zhiListIndex`,
 * which starts at the first option.
 */
import { $get } from '@/api/client'
import { $api } from '@/api/modules'
import type { Attribute, CountLine } from './countLine'
import { genExtendAttrs, type FamilyEntry } from '@/utils/attributes'

/** The attributes of a family of materials, each with its options. */
export async function attributesOf(family: string): Promise<Attribute[]> {
  const entries = (await $api.materialFamily.getFamilyEntryListByFamilyIds([family])) ?? []
  // The lists keep the order of the entries, and one failed request fails them all.
  const lists = await Promise.all(entries.map(optionsOf))
  return entries.map((entry, i) => ({ ...entry, zhiList: lists[i]!, zhiListIndex: 0 }))
}

async function optionsOf({ FamilyEntryDataSourceUrlPath: path, FamilyEntryDataType: type }: FamilyEntry) {
  if (path) return (await $get<Attribute['zhiList'] | null>(path)) ?? []
  // The blank option gives index 0 something to find; other types get none, so their typed `zhi`
  // counts.
  return type === 'DropDown' ? [{ label: '', value: '' }] : []
}

/** What a counted line says of its attributes. */
export const extendAttrsOf = ({ value, MaterialFamily, yewulist = [] }: CountLine) =>
  genExtendAttrs({ value, MaterialFamily }, yewulist, []).map((row, i) => {
    // Rows and attributes are matched by position alone.
    const { zhiList, zhiListIndex, zhi = '' } = yewulist[i]!
    const option = zhiList[zhiListIndex]
    return {
      ...row,
      OrderExtendAttr_Value: option
        ? JSON.stringify({ value: option.value, label: option.label, key: option.value })
        : zhi,
      source: [],
      noDataText: '',
    }
  })
