/*
 * Brings whatever can be inspected in a book into one shape and works out how much of it is left.
 * Four readers turn calls, stock notices, finished work and reported inspection steps into Source
 * records, and sources joins them. inspectable then sets the quantities already taken by
 * inspections against them, looks up names and answers rows under the field names of a stock
 * notice. A source's entry is the key throughout: inspected quantities are found by it, and
 * inspections find their source again by the same id in rowId.
 */
import { derived, find, page, rows, type Functions, type Row } from '../engine'
import { drawings } from './fileLinks'
import { conversionOf, materialNames, nickOf } from '../logic/lines'
import { goodPieces, isApproved, mainQuantity, progress, taken } from '../logic/links'
import { isEnded } from './notices'

// What is to be inspected: goods that suppliers have announced, reports of workshops, and calls from machines.

/** One thing that can be inspected; a line's id, or the document's where it has none. */
export interface Source {
  /**
   * For calls it differs from name: a patrol call has the kind 'Call_2', but its fields still
   * start with 'Call'.
   */
  kind: string
  /**
   * What was inspected is looked up by this id, so two sources with the same entry would share one
   * inspected quantity.
   */
  entry: string
  document: Row
  /** what the document's field names start with */
  name: string
  /**
   * Can be undefined at run time, when finished work finds no product or a call matches no
   * material.
   */
  material: string
  unit: string
  /** in its unit, and in the main unit */
  quantity: number
  /**
   * Equals quantity for finished work and calls, which are counted in the main unit already.
   */
  main: number
  /** it waits, unless all of it was inspected */
  isOpen: boolean
  /** where the document doesn't tell it */
  biller?: string
  /**
   * Set for announced goods, where it is the sender, and for calls.
   */
  supplier?: string
  /**
   * Set for reports and calls; with the material and product it decides which drawings are
   * counted.
   */
  process?: string
  /**
   * Id of a child row of an Assign document.
   */
  product?: string
}

/**
 * Takes approved notices of one type and makes a source of each line, so lines of one notice are
 * inspected and used up separately. The type is compared as text, so it matches whether it is
 * stored as a number or a string.
 */
const announced = (book: string): Source[] =>
  rows(book, 'StockNotice')
    .filter((row) => isApproved(row, 'StockNotice') && String(row.StockNotice_Type) === '200200')
    .flatMap((document) =>
      (document.Details as Row[]).map((line) => ({
        kind: 'StockNotice',
        entry: line.F_Id,
        document,
        name: 'StockNotice',
        material: line.StockNoticeEntry_Material,
        unit: line.StockNoticeEntry_Unit,
        quantity: line.StockNoticeEntry_Quantity,
        main: mainQuantity(line, 'StockNoticeEntry'),
        isOpen: !isEnded(book, document, line),
        supplier: document.StockNotice_Sender,
      })),
    )

/** Steps that are themselves an inspection. */
export const isInspection = (processNick: string) => /检/.test(processNick)

/**
 * One approved report may give several sources or none, depending on how many of its lines are for
 * a process with 检 in its name.
 */
const reported = (book: string): Source[] =>
  rows(book, 'Report')
    .filter((row) => isApproved(row, 'Report'))
    .flatMap((document) =>
      (document.Details as Row[])
        .filter((line) => isInspection(nickOf(book, 'Process', line.ReportEntry_Process)))
        .map((line) => {
          const [material, unit] = [line.ReportEntry_Material, line.ReportEntry_Unit]
          // A missing or unreadable quantity becomes 0; NaN would spread into main and into what
          // is left.
          const quantity = Number(line.ReportEntry_Quantity) || 0
          // With a conversion of 12, a quantity of 3 gives a main of 36. The biller stands on the
          // line here, so it is passed along for inspectable to fall back on.
          return {
            kind: 'Report',
            entry: line.F_Id,
            document,
            name: 'Report',
            material,
            unit,
            quantity,
            main: quantity * conversionOf(book, material, unit),
            isOpen: true,
            biller: line.ReportEntry_Biller,
            process: line.ReportEntry_Process,
            product: line.ReportEntry_AssignProduct,
          }
        }),
    )

/**
 * Relies on the main unit being the first of a material's units. An unknown material gives an
 * empty string, but a known one must have at least one unit.
 */
const mainUnit = (book: string, material?: string): string =>
  find(book, 'Material', material)?.MaterialUnits[0].Unit_ToUnit ?? ''

/**
 * Finished work has no lines, so the document's own id serves as the entry and its good pieces as
 * the quantity in both units.
 */
const completed = (book: string): Source[] => {
  // Flattened once before the loop, so that each closure just searches the list.
  const products: Row[] = rows(book, 'Assign').flatMap((row) => row.Children)
  return rows(book, 'Closure')
    .filter((row) => isApproved(row, 'Closure'))
    .map((document) => {
      // The closure holds the product's id; the material is known through that product alone.
      // Without a match both stay undefined and the unit is empty.
      const product = products.find((row) => row.F_Id === document.Closure_AssignProduct)
      return {
        kind: 'Closure',
        entry: document.F_Id,
        document,
        name: 'Closure',
        material: product?.AssignProduct_Material,
        unit: mainUnit(book, product?.AssignProduct_Material),
        quantity: goodPieces(document),
        main: goodPieces(document),
        isOpen: true,
        product: product?.F_Id,
      }
    })
}

/** Calls for a first piece (1), on patrol (2) and for a last piece (3). Some name their material alone. */
const called = (book: string): Source[] =>
  rows(book, 'Call')
    .filter((row) => Number(row.Call_Nature) === 2)
    .map((document) => {
      // An empty id falls through to the search by code as well, which ?? would not allow.
      const material =
        document.Call_Material ||
        rows(book, 'Material').find((row) => row.Material_Name === document.Call_MaterialName)?.F_Id
      // A call without a usable quantity counts as one piece; with 0 it would have nothing left to
      // inspect and would not be listed as waiting.
      const quantity = Number(document.Call_Quantity) || 1
      const nick = document.Call_ProcessNick
      // A call without a type counts as type 1. Process and product are matched by their names
      // where the call has no id for them, and the first match wins.
      return {
        kind: `Call_${document.Call_Type ?? 1}`,
        entry: document.F_Id,
        document,
        name: 'Call',
        material,
        unit: mainUnit(book, material),
        quantity,
        main: quantity,
        isOpen: String(document.Call_Status) !== '11500',
        supplier: document.Call_Supplier,
        process:
          document.Call_Process || rows(book, 'Process').find((row) => row.Process_Nick === nick)?.F_Id,
        product: rows(book, 'Assign')
          .flatMap((row): Row[] => row.Children)
          .find((row) => row.AssignProduct_Name === document.Call_AssignProductName)?.F_Id,
      }
    })

/**
 * The sort in inspectable is stable, so sources with the same time stay in this order.
 */
export const sources = (book: string): Source[] => [
  ...called(book),
  ...announced(book),
  ...completed(book),
  ...reported(book),
]

/** All of it with what is left to inspect, newest first; quantities are those that are left. */
export const inspectable = derived((book): Row[] => {
  const inspected = taken(book, 'inspected')
  return sources(book)
    .map((source): Row => {
      const { kind, entry, document, name, process, product } = source
      // Puts the document's prefix before the field, so one row builder serves the four kinds:
      // head('DateTime') reads Call_DateTime on a call and Report_DateTime on a report.
      const head = (field: string) => document[`${name}_${field}`]
      const material = find(book, 'Material', source.material)
      // progress finds quantities by prefixed field names, so the two numbers are put under the
      // prefix that the next line passes.
      const all = { Source_Quantity: source.quantity, Source_MQuantity: source.main }
      const { done, waiting, waitingMain } = progress(all, 'Source', inspected.get(entry))
      const ids = { StockNoticeEntry_Material: source.material, StockNoticeEntry_Unit: source.unit }
      const names = materialNames(book, 'StockNoticeEntry', {
        ...ids,
        StockNoticeEntry_MUnit: mainUnit(book, source.material),
      })
      // Where a kind of document lacks a field, the next candidate steps in. The name uses ||, so
      // an empty one falls through to the product or station; the material's fields use ??, so a
      // known material with an empty specification keeps it empty and the text on the document
      // serves unknown materials.
      return {
        ...ids,
        rowId: entry,
        isOpen: source.isOpen,
        StockNotice_Source: kind,
        StockNotice_Id: document.F_Id,
        StockNotice_Name: head('Name') || head('AssignProductName') || head('StationNick') || '',
        StockNotice_DateTime: head('DateTime') ?? document.Create_Time,
        StockNotice_BillerNick: nickOf(book, 'User', head('Biller') || source.biller || document.Create_User),
        Supplier_Nick: nickOf(book, 'Supplier', source.supplier) || head('SupplierNick') || '',
        StockNoticeEntry_Id: entry,
        StockNoticeEntry_UnitNick: names.StockNoticeEntry_UnitNick,
        StockNoticeEntry_MUnitNick: names.StockNoticeEntry_MUnitNick,
        StockNoticeEntry_MQuantity: waitingMain,
        StockNoticeEntry_InspectionLeft: waiting,
        StockNoticeEntry_InspectionQuantity: done,
        StockNoticeEntry_AssignProduct: product ?? '',
        StockNoticeEntry_MaterialFileCount: drawings(book, { material: source.material, process, product })
          .length,
        Material_Name: material?.Material_Name ?? head('MaterialName') ?? '',
        Material_Nick: material?.Material_Nick ?? head('MaterialNick') ?? '',
        Material_Specifications: material?.Material_Specifications ?? head('MaterialSpecifications') ?? '',
        Material_Drawing: material?.Material_Drawing ?? '',
        Process_Id: process ?? '',
        Process_Name: find(book, 'Process', process)?.Process_Name ?? '',
        Process_Nick: nickOf(book, 'Process', process),
      }
    })
    .sort((a, b) => String(b.StockNotice_DateTime).localeCompare(a.StockNotice_DateTime))
})

/**
 * Rows that are closed or used up are dropped here and not in inspectable, because inspections
 * still look up their source there after nothing is left of it.
 */
export const functions: Functions = {
  'api/PSIInventory/Inspection/GetWaitInspectionList': (ask) =>
    page(
      ask,
      inspectable(ask.book).filter((row) => row.isOpen && row.StockNoticeEntry_InspectionLeft),
    ),
}
