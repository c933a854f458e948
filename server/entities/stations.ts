/*
 * Sets up the work stations and answers lookups on them. In the parts book the fixed lists become
 * rows whose department and type texts are swapped for ids, and the view turns those ids back into
 * names. An address may belong to one station at a time, which is checked before a write, because
 * the lookup by address returns just the first match.
 */
import { books } from '../accounts'
import { find, id, listed, page, refuse, rows, table } from '../engine'
import type { Entity, Functions, Row } from '../engine'
import { seededFiles } from '../logic/files'
import { lightOf } from '../logic/lights'
import { nickOf } from '../logic/lines'
import { department, staff } from './staff'

// Machines and other places of work. Those with an address tell how their lamps are.

const stations = [
  ['JC-01', '数控车床 1#', '机加工车间', '数控车床', '10.0.8.11', '北辰机床'],
  ['JC-02', '数控车床 2#', '机加工车间', '数控车床', '10.0.8.12', '北辰机床'],
  ['JC-03', '加工中心 VMC850', '机加工车间', '加工中心', '10.0.8.13', '台钧精机'],
  ['JC-04', '五轴加工中心 FX 50', '机加工车间', '加工中心', '10.0.8.14', 'KORVEK'],
  ['CY-01', '冲床 110T', '冲压车间', '冲床', '10.0.8.21', '扬立'],
  ['CY-02', '冲床 200T', '冲压车间', '冲床', '10.0.8.22', '扬立'],
  ['CY-03', '数控折弯机', '冲压车间', '冲床'],
  ['CY-04', '光纤激光切割机 3015', '冲压车间', '激光切割', '10.0.8.24', '众光激光'],
  ['ZP-01', '装配线 A', '装配车间', '装配线'],
  ['ZP-02', '装配线 B', '装配车间', '装配线'],
  ['BZ-01', '自动打包机', '表面处理与包装车间（三号楼一层）', '装配线'],
]

/** Who looks after machines of a type, what they do, their power, hours a day, costs an hour and date of manufacture. */
const facts: Record<string, string[]> = {
  数控车床: ['孙大勇', '数控车', '11', '20', '85', '2019-03-12'],
  加工中心: ['刘春花', 'CNC & 铣削', '18.5', '20', '120', '2021-08-30'],
  冲床: ['王强', '冲压', '15', '16', '60', '2016-05-20'],
}

/**
 * The type stays text until its facts are found, as they are keyed by that text; only the returned
 * Station_Type holds an id. That is the id of the first StationType whose nick starts with the
 * text, or undefined if none does. A type without facts, such as 激光切割, falls back to an empty
 * list.
 */
function seed(book: string): Row[] {
  const types = rows(book, 'StationType')
  const columns = '_Name _Nick _Department _Type _Address _Manufactor'
  return table('Station', columns, stations).map((row, i) => {
    // Made ahead of the row because the seeded files need it too. Positions 2, 5 and 8 get no
    // files.
    const F_Id = id(book, 'Station', i)
    const own = '_Manager Crafts _Power _StandardWorkHour _Value _Birthday'
    return {
      ...row,
      ...table('Station', own, [facts[row.Station_Type] ?? []])[0],
      F_Id,
      Station_Department: department(row.Station_Department),
      Station_Type: types.find((type) => type.StationType_Nick.startsWith(row.Station_Type))?.F_Id,
      Station_PLCName: row.Station_Address ? `PLC-${row.Station_Name}` : '',
      Attachment: i % 3 === 2 ? [] : seededFiles(book, F_Id, [row.Station_Nick]),
      Create_User: staff('周伟'),
    }
  })
}

export const entities: Entity[] = [
  {
    name: 'Station',
    modules: ['PSIBase'],
    seed: (book) => (book === books.parts ? seed(book) : []),
    view: (row, book) => ({
      Station_DepartmentNick: nickOf(book, 'Department', row.Station_Department),
      Station_TypeNick: nickOf(book, 'StationType', row.Station_Type),
      // without those that were deleted since
      Attachment: (row.Attachment ?? []).filter((file: Row) => find(book, 'FileInput', file.F_Id)),
    }),
    filters: { HasAddress: (row, has) => !!row.Station_Address === has },
    before(action, row, stored, { book }) {
      // A removal is checked with an empty address and so is not refused here. Several stations
      // may lack an address, since the refusal needs a non-empty one.
      const address = action === 'Remove' ? '' : row.Station_Address
      // Leaving out the stored row itself lets an edited station keep its own address.
      const other = rows(book, 'Station').find((one) => one !== stored && one.Station_Address === address)
      if (address && other) refuse(`数采地址 ${address} 已绑定 ${other.Station_Name} ${other.Station_Nick}`)
    },
  },
]

export const functions: Functions = {
  'api/PSIBase/Station/GetStatus': (ask) =>
    page(
      ask,
      listed(ask.book, 'Station').map((row) => ({ ...row, Status: lightOf(row.Station_Address) })),
    ),
  'api/PSIBase/Station/GetEntityByAddress': ({ book, param }) => {
    // Without this check an empty key could match a station whose address is empty.
    const address = param('keyValue')
    return address ? listed(book, 'Station').find((row) => row.Station_Address === address) : undefined
  },
}
