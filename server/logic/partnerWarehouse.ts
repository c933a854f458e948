/*
 * Seeds two lists of stock offers and serves them page by page. The partner list rotates through a
 * fixed set of firms, while the other is built per book and carries that book's own company name.
 * Both handlers end in the same function, which takes the rows listed for the request's book,
 * narrows them by firm, then by material, and cuts out one page last.
 */
import { apps } from '../accounts'
import { filterRows, readFilter } from '../engine/filter'
import { listed, type Ask, type Entity, type Functions, type Row } from '../engine'
import { picture } from './files'

const owners = [
  '宁波江东轴承商行',
  '上海固安高强度紧固件有限公司',
  'A&B 机电（中国）有限公司',
  '温岭齿轮厂 #2 门市部',
]
const goods = [
  ['6204-2RS', '深沟球轴承', '20×47×14', '套', ''],
  ['M12-35', '内六角螺栓', 'M12×35 12.9 级', '个', '颜色：黑色'],
  [
    'GEAR-32T',
    '直齿轮',
    'm2 z32 45# 钢 调质 & 齿面高频淬火 HRC 48~52，内孔带键槽 6×3.5',
    '件',
    '材质：45#；热处理：高频',
  ],
  ['YG8-1204', '硬质合金刀片 100% 原装', 'CNMG120404', '片', undefined],
  ['V-B1250', '三角带', 'B-1250', '条', ''],
]

/**
 * The book has to be among `apps()`: with no match, reading `App_Nick` throws.
 */
const companyName = (book: string) => apps().find((app) => app.App_Name === book)!.App_Nick

/** Stock that companies offer to each other. */
function offers(count: number, enterprise: (i: number) => string): Row[] {
  // Row values depend on the index alone, so the data is the same on each start. Row 5 takes the
  // first material, batch P240005, quantity 185 (5 × 37) and the third store. Indexes divisible by
  // 4 have no batch number, and those divisible by 11 have quantity 0.
  return Array.from({ length: count }, (_, i) => {
    const [materialName, materialNick, Material_Specifications, materialUnit, materialExtendStr] =
      goods[i % goods.length]!
    return {
      enterprise: enterprise(i),
      materialIcon: i % 3 ? `D:\\Web${picture(materialNick!)}`.replaceAll('\\', '/') : '',
      materialName,
      materialNick,
      Material_Specifications,
      materialExtendStr,
      batchNo: i % 4 ? `P24${String(i).padStart(4, '0')}` : '',
      Qty: i % 11 ? (i * 37) % 900 : 0,
      materialUnit,
      stockNick: ['一号仓', '成品仓', '门市'][i % 3],
      PurchaseApplyEntryIsClosed: i % 2 === 0,
    }
  })
}

export const entities: Entity[] = [
  { name: 'PartnerOffer', modules: [], shared: true, seed: offers(74, (i) => owners[i % owners.length]!) },
  { name: 'OwnOffer', modules: [], seed: (book) => offers(12, () => companyName(book)) },
]

/** One page as a plain list. The two filters are named the wrong way round. */
function offerPage(ask: Ask, entity: string): Row[] {
  const { materialKeyWord, enterpriseKeyWord } = readFilter(ask.param('keyword'))
  const byOwner = filterRows(listed(ask.book, entity), { Fuzzy: materialKeyWord }, ['enterprise'])
  const found = filterRows(byOwner, { Fuzzy: enterpriseKeyWord }, [
    'materialName',
    'materialNick',
    'Material_Specifications',
  ])
  // Absent values mean page 1 with 30 rows. Pages count from 1, so page 2 of 30 covers indexes 30
  // to 59, and a page past the end is an empty list.
  const size = Number(ask.param('pageSize') || 30)
  const start = (Number(ask.param('pageIndex') || 1) - 1) * size
  return found.slice(start, start + size)
}

export const functions: Functions = {
  'ucenter/mall/other/Inventory': (ask) => offerPage(ask, 'PartnerOffer'),
  'ucenter/mall/my/Inventory': (ask) => offerPage(ask, 'OwnOffer'),
}
