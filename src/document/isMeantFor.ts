import { ask } from '@/host'

/** Whether goods on a document's lines are to be settled with somebody else than those whose goods they are: asks. */
export const isMeantFor = (nick: unknown, owners: readonly unknown[], title: string) =>
  ask({
    title,
    text: `明细是「${[...new Set(owners)].join('、')}」的货物，将与「${String(nick ?? '')}」结算`,
  })
