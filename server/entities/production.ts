/*
 * Seeds the processes and the warehouses as two entities, with `table` building rows from short
 * column names and plain arrays. The processes exist in the parts book alone, while any other book
 * gets a shorter list of warehouses. Ids of warehouses and places are derived from their names, so
 * other code can refer to a warehouse through `stock` without looking it up.
 */
import { books } from '../accounts'
import { id, table, type Entity } from '../engine'

const only = (book: string, rows: unknown[][]) => (book === books.parts ? rows : [])

export const entities: Entity[] = [
  {
    name: 'Process',
    modules: ['PSIBase'],
    // The undefined values hold the places of time and pieces for work done outside, so that its
    // remark lands in the fifth column.
    seed: (book) =>
      table(
        'Process',
        '_Name _Nick _Bytime _Bypcs Remark',
        only(book, [
          ['P010', '下料', 22, 0.05],
          ['P020', '数控车', 28, 0.35],
          ['P030', '铣削', 28, 0.4],
          ['P040', 'CNC 加工中心（四轴 & 五轴）', 35, 1.2],
          ['P050', '钻孔攻丝', 22, 0.15],
          ['P060', '冲压', 24, 0.08, '注意防护'],
          ['P070', '折弯', 24, 0.12],
          ['P080', '激光切割', 30, 0.3],
          ['P090', '焊接', 32, 0.8],
          ['P100', '热处理', undefined, undefined, '委外'],
          ['P110', '磨削', 30, 0.5],
          ['P120', '去毛刺', 20, 0.06],
          ['P130', '清洗', 20, 0.03],
          ['P140', '阳极氧化', undefined, undefined, '委外'],
          ['P150', '喷塑', undefined, undefined, '委外'],
          ['P160', '装配', 24, 0.9],
          ['P170', '100% 全检', 25, 0.1],
          ['P180', '包装', 20, 0.05],
        ]),
      ),
  },
  {
    name: 'Stock',
    modules: ['PSIBase'],
    actions: { GetList: { as: 'page', plain: true } },
    // `F_Id` follows the spread so that the id from the name wins; renaming a warehouse therefore
    // changes its id and those of its places. `stock` and `places` are constants declared further
    // down, so this can't run while the module is still loading.
    seed: (book) =>
      table(
        'Stock',
        '_Name _Nick EnablePlace Remark',
        book === books.parts
          ? [
              ['01', '原材料仓', true],
              ['02', '半成品仓', false],
              ['03', '成品仓', true],
              ['04', '委外仓（电镀 & 热处理）', false],
              ['05', '五金辅料仓', false],
              ['09', '不良品仓', false, '待处理，不参与可用库存'],
            ]
          : [
              ['A', '福田仓', false],
              ['B', '香港中转仓', false],
            ],
      ).map((row) => ({
        ...row,
        F_Id: stock(row.Stock_Nick),
        PlaceList: row.EnablePlace ? places(row.Stock_Nick) : [],
      })),
    option: (row) => ({
      Data: {
        StockName: row.Stock_Name,
        StockPlaceCategoryNick: row.EnablePlace ? '货架' : '',
        EnablePlace: row.EnablePlace,
        PlaceList: row.PlaceList,
      },
    }),
  },
]

/** Id of a warehouse by its name. */
export const stock = (nick: string) => id('Stock', nick)

/** In one warehouse a place is named like the beginning of another. */
const places = (nick: string) =>
  [...(nick === '原材料仓' ? ['A-010'] : []), 'A-01', 'A-02', 'A-03', 'B-01', 'B-02', '地面 #1'].map(
    (label) => ({
      value: id('Place', nick, label),
      label,
    }),
  )
