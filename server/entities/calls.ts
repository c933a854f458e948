import type { Entity } from '../engine'

/** Whoever is missed at a machine: for material, an inspection or something that is wrong. */
export const entities: Entity[] = [
  {
    name: 'Call',
    modules: ['Manufacture'],
    before(_action, row, stored) {
      if (!stored) row.Call_Status = '10000'
    },
  },
]
