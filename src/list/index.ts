/**
 * A whole list page:
 *
 *   <script setup lang="ts">
 *   const list = useListPage({
 *     pageKey: 'sales/quotation/list',          // its filters, and its cards where the table has them
 *     path: 'api/PSISales/QuoteOrder/GetQuoteOrderList',
 *     drop: ['', null],
 *     card,                                     // how a row looks, where that isn't in the table
 *   })
 *   const ticks = useRowTicks(list, { share: (row) => row.QuoteOrderCustomerId, message: '…' })
 *   </script>
 *   <template>
 *     <ListPage :list="list" :ticks="ticks" @more="(row) => openDocument(kinds.quotation, row)">
 *       <template #bar><Button @click="order(await ticks.latest())">生成销售订单</Button></template>
 *     </ListPage>
 *   </template>
 *
 * Several tabs are `tabs: [{ title, path, preset, view, … }]`, a tab with two forms has `modes`; what holds for all
 * of them stands once beside `tabs`. What else the page does by tab can stand in the same table; where that is
 * opening and making documents, the page is a `DocumentHub`. All options are told at `ListOptions`, `ListTab` and
 * `Source`.
 */
export {
  drawLine,
  materialNames,
  statusTag,
  type Card,
  type Cell,
  type Line,
} from '@/component/info-card/card'
export { default as InfoCard } from '@/component/info-card/InfoCard.vue'
export { default as ListPage } from './ListPage.vue'
export type { ListTab } from './oneList'
export { default as RowCard } from './RowCard.vue'
export { useListPage, type List, type ListOptions } from './useListPage'
export { useRowTicks, type TickRules, type Ticks } from './useRowTicks'
