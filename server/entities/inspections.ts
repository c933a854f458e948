/*
 * Defines the inspection document: its first rows, the names shown with it and the quantities it
 * may claim. For the seed, open sources are grouped by document, seedLine writes a share of them
 * and one line receives measured values under a plan. On Add and Edit the before hook hands
 * approved inspections to refuseMore, which compares their lines with what inspectable says is
 * left. namedLine serves both the view of a document and the flat list of lines. Each of these
 * finds the source through InspectionEntry_ApplyEntryId, so that id must stay the source's entry.
 */
import dayjs from 'dayjs'
import { books } from '../accounts'
import { derived, find, id, listed, page, refuse, rows, textIn } from '../engine'
import type { Entity, Functions, Row } from '../engine'
import { dictionary, entryId } from '../engine/dictionary'
import { asDocument } from '../logic/approval'
import { materialNames, nickOf, rounded } from '../logic/lines'
import { inOwnUnit, isApproved, mainQuantity, perUnit, rounding } from '../logic/links'
import { nextNumber } from '../logic/numbers'
import { inspectable, sources, type Source } from './inspectionSources'
import { staff } from './staff'

// Inspections: what was good of goods and work that waited, and what was measured of them.

const types: Record<string, string> = {
  StockNotice: '来料检验',
  Report: '工序汇报检验',
  Closure: '完工入库',
  Call_1: '首检',
  Call_2: '巡检',
  Call_3: '末检',
}

/** The measured rows of so many samples under a plan; nothing was out of its limits. */
function measured(plan: Row, samples: number, date: dayjs.Dayjs): Row[] {
  // Each sample repeats the whole plan: 3 samples under a plan of 4 rows give 12 measured rows.
  return Array.from({ length: samples }, (_, i) => i + 1).flatMap((serial) =>
    (plan.Details as Row[]).map((item, k): Row => {
      const of = (field: string) => item[`PlanEntry_${field}`]
      // Copied from the plan into the measured row, so that the row keeps the limits it was
      // measured against when the plan changes later.
      const fields = 'Step Tool Item Standard Upper Lower Times Process Sort Remark'.split(' ')
      const nominal = of('Standard')
      // The values step by a tenth around the nominal: 40 leads to 39.9, 40 and 40.1 for samples 1
      // to 3. A row without a nominal gets an empty value, while a nominal of 0 counts. Times
      // advance by 9 minutes a sample and one a row, so the second row of sample 2 lies 19 minutes
      // after the date.
      return {
        ...Object.fromEntries(fields.map((field) => [`PlanActual_${field}`, of(field)])),
        PlanActual_Serial: serial,
        PlanActual_Id: `${serial}_${item.F_Id}`,
        PlanActual_Value: nominal == null ? '' : String(rounded(nominal + (serial - 2) / 10)),
        PlanActual_Result: 1,
        PlanActual_DateTime: date.add(serial * 9 + k, 'minute').format('YYYY-MM-DD HH:mm:ss'),
        PlanActual_Duration: serial + k > 1 ? 60 : '',
        Remark: '',
      }
    }),
  )
}

/** So much of something on an inspection; of every fourth one a piece is bad. */
function seedLine(source: Source, share: number, i: number): Row {
  // Whole pieces, but at least one: half of 7 gives 3, and half of 1 would give 0 and is raised to
  // 1.
  const whole = Math.max(1, Math.floor(source.quantity * share))
  // Hits the indexes 3, 7, 11 and so on, but spares a single piece, which would leave nothing
  // qualified.
  const bad = i % 4 === 3 && whole > 1 ? 1 : 0
  // The source's kind must be a key of types, so a new kind of source needs its label there first.
  const type = entryId('InspectionApply_Type', types[source.kind]!)
  // The main quantity follows in proportion: 50 inspected out of 100 that make 1200 main units
  // give 600. Qualified and unqualified pieces add up to the inspected quantity.
  return {
    InspectionEntry_ApplyType: type,
    InspectionEntry_ApplyName: source.document[`${source.name}_Name`],
    InspectionEntry_ApplyId: source.document.F_Id,
    InspectionEntry_ApplyEntryId: source.entry,
    InspectionEntry_Material: source.material,
    InspectionEntry_Unit: source.unit,
    InspectionEntry_WaitQuantity: source.quantity,
    InspectionEntry_Quantity: whole,
    InspectionEntry_MQuantity: rounded((whole * source.main) / source.quantity, 4),
    InspectionEntry_Qualified: whole - bad,
    InspectionEntry_Unqualified: bad,
    InspectionEntry_Reluctant: 0,
    InspectionEntry_Method: entryId('Inspection_Type', '全检'),
    InspectionEntry_Result: '1',
    InspectionEntry_BatchNo: '',
    InspectionEntry_Process: source.process ?? '',
    Fault_Nick: bad ? '磕碰 & 划伤' : '',
    Remark: '',
  }
}

/** Of what came in a third waits, a third was inspected and the rest by half; of what was made, the oldest. */
function seed(book: string): Row[] {
  // An inspection is written for one document, so its sources are gathered under the document's
  // id. The map keeps the order in which sources names them.
  const documents = new Map<string, Source[]>()
  // Sources without a quantity are left out because seedLine divides by it.
  for (const one of sources(book).filter(({ quantity, isOpen }) => quantity && isOpen))
    documents.set(one.document.F_Id, [...(documents.get(one.document.F_Id) ?? []), one])
  const all = [...documents.values()]
  // The sources in a group share their document and therefore their kind, so the first one answers
  // for the group.
  const of = (kind: string) => all.filter(([first]) => first!.kind === kind)
  // The index i feeds the document's number and, with the line's place added, decides which lines
  // get a bad piece. lines must not be empty, since the document is read from the first one.
  const write = (lines: [source: Source, share: number][], i: number, status = '11500'): Row => {
    const [{ document, name }] = lines[0]!
    // Start of the day plus 32 hours is eight o'clock on the next day: a document of Monday 14:20
    // is inspected on Tuesday at 08:00.
    const nextMorning = dayjs(document[`${name}_DateTime`]).startOf('day').add(32, 'hour')
    // For a recent document that morning may still be to come; the present time then keeps the
    // inspection out of the future.
    const date = nextMorning.isAfter(dayjs()) ? dayjs() : nextMorning
    const Details = lines.map(([source, share], k) => seedLine(source, share, i + k))
    // The status is part of the id because one closure may be among both the finished ones and the
    // drafts below; without it their ids would clash.
    return {
      F_Id: id('Inspection', document.F_Id, status),
      Inspection_Name: `JY${date.format('YYMMDD')}${String(i + 1).padStart(4, '0')}`,
      Inspection_Status: status,
      Inspection_DateTime: date.format('YYYY-MM-DD HH:mm:ss'),
      Inspection_ApplyType: Details[0]!.InspectionEntry_ApplyType,
      Inspection_Department: find(book, 'User', staff('方敏'))?.User_Department,
      Inspection_Biller: staff('方敏'),
      IsClosed: false,
      Create_Time: date.format('YYYY-MM-DD HH:mm:ss'),
      Remark: '',
      Attachment: [],
      Details,
    }
  }
  const incoming = of('StockNotice').flatMap((lines, j) => {
    const own = lines.flatMap((line, k): [Source, number][] => {
      const share = [0, 1, 0.5][(j + k) % 3]!
      // A share of 0 writes no line, so that source goes on waiting in full.
      return share ? [[line, share]] : []
    })
    // A notice whose lines all wait gets no inspection, as write needs a first line.
    return own.length ? write(own, j) : []
  })
  // Takes the last three groups of each kind, or fewer where there are not so many.
  const made = [...of('Closure').slice(-3), ...of('Report').slice(-3)]
  // The first line of the first notice has a share of 0 above, so its draft concerns goods that
  // still wait. slice gives an empty list where there is no such group.
  const drafts = [...of('StockNotice').slice(0, 1), ...of('Closure').slice(0, 1)]
  // Offsets 20 and 30 keep numbers of the same day apart: notices count from 0001, finished work
  // from 0021 and drafts from 0031. This holds for up to 20 notices.
  const found = [
    ...incoming,
    ...made.map((lines, i) => write([[lines[0]!, 1]], 20 + i)),
    ...drafts.map((lines, i) => write([[lines[0]!, 0.5]], 30 + i, '10000')),
  ]
  // steel was measured
  const plan = rows(book, 'Plan').find((row) => row.Plan_Product === 'YL-0005')!
  const isSteel = (line: Row) =>
    find(book, 'Material', line.InspectionEntry_Material)?.Material_Name === plan.Plan_Product
  // If no steel was inspected, the first line of the first inspection is measured instead, so
  // found must hold at least one row.
  const steel = found.find((row) => row.Details.some(isSteel)) ?? found[0]!
  // Changes the line in place, so the inspection already in found carries the plan.
  // InspectionEntry_SerialCount has to equal the number of samples passed to measured.
  Object.assign(steel.Details.find(isSteel) ?? steel.Details[0], {
    InspectionEntry_Plan: plan.Plan_Name,
    InspectionEntry_Method: entryId('Inspection_Type', 'SIP 方案抽检'),
    InspectionEntry_SerialCount: 3,
    Actuals: measured(plan, 3, dayjs(steel.Inspection_DateTime)),
  })
  // The times are text from year down to second, so comparing them as text sorts them by time,
  // newest first.
  return found.sort((a, b) => b.Inspection_DateTime.localeCompare(a.Inspection_DateTime))
}

/** Ids come in any case. */
const labelOf = (name: string, key: unknown): string =>
  dictionary(name).find((entry) => entry.F_Id.toLowerCase() === String(key).toLowerCase())?.Dictionary_Nick ??
  ''

/**
 * Gives the fields that callers spread over the stored line. Names are looked up at each call, so
 * a renamed material shows its present name on old inspections too.
 */
const namedLine = (book: string, line: Row): Row => {
  const material = find(book, 'Material', line.InspectionEntry_Material)
  const MUnit = material?.MaterialUnits[0].Unit_ToUnit
  const names = materialNames(book, 'InspectionEntry', { ...line, InspectionEntry_MUnit: MUnit })
  // The defaults keep these fields as empty text when the material is gone.
  const { Material_Name = '', Material_Nick = '', Material_Specifications = '' } = material ?? {}
  // less than when it was written, once some of it is inspected
  const source = inspectable(book).find((row) => row.rowId === line.InspectionEntry_ApplyEntryId)
  // What is left is known in main units; dividing by this brings it into the line's unit, so 600
  // left at 12 a box is shown as 50.
  const inUnit = perUnit(line, 'InspectionEntry')
  // Without a source no waiting quantity is added, and the one stored on the line remains.
  return {
    ...(source && {
      InspectionEntry_WaitQuantity: rounded(source.StockNoticeEntry_MQuantity / inUnit, 4),
    }),
    ...names,
    Material_Name,
    Material_Nick,
    Material_Specifications,
    Material_FullName: [Material_Name, Material_Nick, Material_Specifications].join(' '),
    InspectionEntry_MethodNick:
      labelOf('Inspection_Type', line.InspectionEntry_Method) || line.InspectionEntry_MethodNick,
  }
}

/** Refuses to inspect more than is left of something. */
function refuseMore(book: string, lines: Row[]) {
  // Sums per source, since several lines may draw on the same one: with 10 left, lines of 6 and 5
  // would each fit alone, but the second brings the sum to 11 and is refused.
  const wanted = new Map<string, number>()
  for (const line of lines) {
    const key = line.InspectionEntry_ApplyEntryId
    // A line that names no source has nothing to exceed.
    if (!key) continue
    // Added up in the main unit, because lines for one source may be written in different units.
    wanted.set(key, (wanted.get(key) ?? 0) + mainQuantity(line, 'InspectionEntry'))
    // Notices, reports and closures are sources just while they are approved, so one whose
    // approval was withdrawn isn't found here.
    const source = inspectable(book).find((row) => row.rowId === key) ?? refuse('源单未审核或已被删除')
    const left = source.StockNoticeEntry_MQuantity
    // The tolerance depends on the line's unit and keeps a line from being refused over a
    // difference that comes from rounding its quantity.
    if (wanted.get(key)! <= left + rounding(line, 'InspectionEntry')) continue
    // The remainder is told in the unit of the refused line, not in the main unit used for the
    // comparison.
    const rest = inOwnUnit(book, line, 'InspectionEntry', left)
    refuse(`${source.StockNotice_Name} 的 ${source.Material_Nick} 只剩 ${rest}待检，不能超出`)
  }
}

export const entities: Entity[] = [
  asDocument(
    {
      name: 'Inspection',
      modules: ['PSIInventory'],
      keeps: ['InspectionEntry_ApplyType'],
      lines: {
        Details: {
          prefix: 'InspectionEntry',
          keeps: ['Fault_Nick'],
          lines: { Actuals: { prefix: 'PlanActual' } },
        },
      },
      // The seed looks up the plan for YL-0005 and needs it to exist, which is asked of the parts
      // book alone.
      seed: (book) => (book === books.parts ? seed(book) : []),
      // Details are added just where the row has them, so a row without its lines passes through
      // as it is.
      view: (row, book) => ({
        Inspection_ApplyTypeNick: labelOf('InspectionApply_Type', row.Inspection_ApplyType),
        Inspection_DepartmentNick: nickOf(book, 'Department', row.Inspection_Department),
        Inspection_BillerNick: nickOf(book, 'User', row.Inspection_Biller),
        ...(row.Details && {
          Details: row.Details.map((line: Row) => ({ ...line, ...namedLine(book, line) })),
        }),
      }),
      before(action, row, stored, ask) {
        if (action !== 'Add' && action !== 'Edit') return
        // What was sent wins over what is stored, so the check sees the whole document even if an
        // edit leaves out its status or lines. On Add there may be nothing stored, and spreading
        // undefined adds nothing.
        const inspection = { ...stored, ...row }
        if (isApproved(inspection, 'Inspection')) refuseMore(ask.book, inspection.Details ?? [])
        // its name follows from the id
        for (const line of row.Details ?? []) delete line.InspectionEntry_ApplyTypeNick
      },
    },
    { title: '检验单', letters: 'JY' },
  ),
]

/**
 * One row for each line, with the line's id as rowId because lines of one inspection share the
 * document's id. Actuals is blanked so that the list doesn't carry the measured rows.
 */
const lines = derived((book): Row[] =>
  listed(book, 'Inspection', { lines: true }).map((row) => ({
    ...row,
    ...namedLine(book, row),
    rowId: row.InspectionEntry_Id,
    InspectionEntry_Inspection: row.Inspection_Id,
    InspectionEntry_Details: row.Fault_Nick ?? '',
    Actuals: undefined,
  })),
)

/**
 * The list's material filter is named after stock bills, yet it searches the three text fields
 * that namedLine put into the rows.
 */
export const functions: Functions = {
  'api/PSIInventory/Inspection/GetOrderNumber': ({ book }) => nextNumber(book, 'JY'),
  'api/PSIInventory/Inspection/GetList': (ask) =>
    page(ask, lines(ask.book), {
      filters: {
        StockBillEntry_Material: textIn('Material_Name', 'Material_Nick', 'Material_Specifications'),
      },
    }),
}
