import { computed, ref, watch } from 'vue'
import { latestAnswer } from '@/api/latestAnswer'
import { $api } from '@/api/modules'
import { rowOf } from '@/component/data-form/rows'
import { usePick } from '@/component/pick'
import { attributeItem, isBusiness } from '@/lines/attributes'
import { genExtendAttrs, type ExtendAttr } from '@/utils/attributes'
import type { Row } from '@/utils/records'
import { propertiesOf, valuesOf } from './attributeValues'
import type { Material } from './materialFields'

/**
 * For setup(): the attributes that the family of a material has. The basic ones have their values here, which go with
 * the next save by `properties`; the others are entered on the lines of documents.
 */
export function useFamilyAttributes(material: () => Material) {
  const pick = usePick()
  const values = ref<Row>({})
  watch(material, ({ MaterialPropertys }) => (values.value = valuesOf(MaterialPropertys)), {
    immediate: true,
  })

  const found = latestAnswer(async (MaterialFamily: string) => {
    if (!MaterialFamily) return { basic: [], business: [] }
    const entries = await $api.materialFamily.getFamilyEntry(MaterialFamily)
    const rows = genExtendAttrs({ value: '', MaterialFamily }, entries, [])
    return {
      basic: rows.filter((row) => !isBusiness(row)).map(fieldOf),
      business: rows.filter(isBusiness),
    }
  })
  watch(() => material().Material_Family ?? '', found.ask, { immediate: true })

  function fieldOf(row: ExtendAttr) {
    const item = { ...attributeItem(row), required: false }
    // 0 is a value
    return { ...rowOf(item, { pick, onPages: false, change: () => {} }), noZero: false }
  }

  const basic = computed(() => found.data?.basic ?? [])
  const properties = ({ MaterialPropertys }: Material) =>
    propertiesOf(
      MaterialPropertys,
      basic.value.map(({ fieldName }) => fieldName),
      values.value,
    )
  return { found, values, properties }
}
