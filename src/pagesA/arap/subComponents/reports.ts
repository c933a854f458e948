/*
 * Describes the receivables and payables reports as data: which endpoint each asks, which filters
 * it knows and how a row becomes a card. Both sides have the shape of `ReportSide`, with a summary
 * and the details behind it, and `takes` links the two by renaming the summary's filters to those
 * of the details. The cells come from small helpers that work on the row they are given, so
 * decimals, colours and visibility can differ from row to row. Nothing is fetched or kept here.
 */
import { kindOfBill } from '@/document/kindOfBill'
import type { DocumentKind } from '@/document/kinds'
import type { Card, Cell } from '@/list'
import type { Path } from '@/routes'
import { lastDays } from '@/utils/dates'
import { formatNum, formatThousands, readNumber, signed } from '@/utils/numbers'
import type { Row } from '@/utils/records'

// Reports on what customers owe and what suppliers are owed: a summary, and what its balances are made of.

type Values = Record<string, unknown>

/**
 * One side of the reports. `receivables` and `payables` both fill it, so code that is handed a
 * side needn't ask which one it has; what only one of them needs is optional.
 */
export interface ReportSide {
  summary: {
    pageKey: 'arap/receiptreport/summary' | 'arap/paymentreport/summary'
    path: string
    view: string
    /**
     * Filter key of the source. Both sides list it in `details.takes` too, as they do `dates` and
     * `partner`; a key renamed here has to be renamed there.
     */
    source: string
    /**
     * Filter key of the date range, of the kind that `usualFilter` fills with the last 30 days.
     */
    dates: string
    /** The partner's name, as the details are told it and in the rows. */
    partner: string
    /**
     * The row field with the partner's name, the same that the card has as its title. It can
     * differ from `partner`: receivables have Customer_Nick here and CustomerNick there.
     */
    nick: string
    /** `asked` is what the list is asked by. */
    card(asked: () => Values): Card
    details: Path
  }
  details: {
    pageKey: 'arap/receiptreport/summarydetail' | 'arap/paymentreport/summarydetail'
    path: string
    view: string
    /** Further filters that the list begins with. */
    preset: Values
    /** Its names for the filters of the summary that it has, too. */
    takes: Record<string, string>
    /**
     * Reshapes the filter values where the endpoint wants them in another form; a side without it
     * has nothing to reshape.
     */
    filter?(values: Values): Values
    card: Card
    /**
     * The document behind a row. The kind may be undefined, so a caller has to expect rows that
     * open nothing.
     */
    opens?(row: Row): [DocumentKind | undefined, id: unknown]
  }
}

/**
 * Decimals of the row's own currency; a count that is missing or reads as 0 gives 2.
 */
const digitsOf = ({ CurrencyDecimalDigits }: Row) => readNumber(CurrencyDecimalDigits) || 2
/** A 0 is an amount here. */
const exact = (caption: string, field: string, shown?: Cell['shown']): Cell => ({
  caption,
  text: (row) => formatNum(row[field], digitsOf(row), 'round', false),
  shown,
})
/**
 * Like `exact`, but through `formatThousands`. With an empty caption it also serves as a card's
 * figure, spread into an object that adds the colour.
 */
const grouped = (caption: string, field: string, shown?: Cell['shown']): Cell => ({
  caption,
  text: (row) => formatThousands(row[field], digitsOf(row)),
  shown,
})
/**
 * Blue is for the figure of a summary, red for those of the details, orange for tags.
 */
const blue = '#1890ff'
const red = '#ee0a24'
const orange = '#ff8318'
const organization: Cell = { field: ['Organization_Nick', 'Department_Nick'], color: '#969799' }

/**
 * Rows that carry a balance instead of a movement: the opening one and the carried one.
 */
const isOpening = ({ Receivable_Name: name }: Row) => name === '期初' || name === '结存'
/**
 * Makes a `shown` test for a field: an amount of 0 hides its cell.
 */
const has = (field: string) => (row: Row) => !!readNumber(row[field])

export const receivables: ReportSide = {
  summary: {
    pageKey: 'arap/receiptreport/summary',
    path: 'api/PSISales/Receipt/GetReceiptTotalReport',
    view: 'receiptReportSummary',
    source: 'ReceiptSource',
    dates: 'ReceiptSourceDateRange',
    partner: 'CustomerNick',
    nick: 'Customer_Nick',
    details: '/pagesA/arap/receiptreport/summarydetail',
    card(asked) {
      // Asked anew whenever a cell's `shown` runs, so a card that is already built follows the
      // filter. Only a real `true` counts; an unset filter means no.
      const inBase = () => asked().baseCurrency === true
      // The exact opposite of `inBase`, so a card has either the four plain cells or the eight in
      // both currencies. By the captions, the fields with "Ori" are the ones in base currency
      // (本币), and those without are in the original one (原币).
      const plain = () => !inBase()
      return {
        title: 'Customer_Nick',
        figure: { ...grouped('', 'Receivable_Smount'), color: blue },
        cells: [
          { caption: '币别', field: 'Currency_Nick' },
          grouped('期初余额', 'Receivable_Bmount', plain),
          grouped('应收', 'Receivable_Imount', plain),
          grouped('收款', 'Receivable_Omount', plain),
          grouped('余额', 'Receivable_Smount', plain),
          exact('期初余额(原币)', 'Receivable_Bmount', inBase),
          exact('应收(原币)', 'Receivable_Imount', inBase),
          exact('实收(原币)', 'Receivable_Omount', inBase),
          exact('余额(原币)', 'Receivable_Smount', inBase),
          exact('期初余额(本币)', 'Receivable_OriBmount', inBase),
          exact('应收(本币)', 'Receivable_OriImount', inBase),
          exact('实收(本币)', 'Receivable_OriOmount', inBase),
          exact('余额(本币)', 'Receivable_OriSmount', inBase),
        ],
      }
    },
  },
  details: {
    pageKey: 'arap/receiptreport/summarydetail',
    path: 'api/PSISales/Receipt/GetReceiptDetailsReport',
    view: 'receiptReportDetails',
    preset: { ShowStockBill: false, Show11500: false },
    takes: {
      CustomerNick: 'Customer_Nick',
      ReceiptSource: 'Receivable_Nature',
      ReceiptSourceDateRange: 'ReceiptSourceDateRange',
      ShowStockBill: 'ShowStockBill',
      Show11500: 'Show11500',
    },
    card: {
      title: 'Customer_Nick',
      lines: [
        [
          { icon: 'calendar-o', field: 'Receivable_DateTime', day: true, ifFilled: true },
          { field: 'Receivable_SourceNick', tag: true, color: orange },
          {
            field: 'Receivable_Name',
            tag: true,
            copy: true,
            // Orange sets a balance row apart from the grey movements.
            color: (row) => (isOpening(row) ? orange : '#969799'),
          },
        ],
        organization,
      ],
      figure: [
        { ...grouped('', 'Receivable_OriSmount', isOpening), color: red },
        {
          // What was received is Receivable_OriPOmount in the details, while the summary has it in
          // Receivable_OriOmount. The field is formatted before `signed` gets it, so `signed`
          // works on text.
          text: (row) => signed('-', formatThousands(row.Receivable_OriPOmount, digitsOf(row))),
          shown: has('Receivable_OriPOmount'),
          color: red,
        },
        {
          text: (row) => signed('+', formatThousands(row.Receivable_OriImount, digitsOf(row))),
          shown: has('Receivable_OriImount'),
          color: red,
        },
      ],
      cells: [
        exact('应收(本币)', 'Receivable_OriImount'),
        exact('实收(本币)', 'Receivable_OriPOmount'),
        exact('余额(本币)', 'Receivable_OriSmount'),
        exact('应收(原币)', 'Receivable_Imount'),
        exact('实收(原币)', 'Receivable_POmount'),
        exact('余额(原币)', 'Receivable_Smount'),
      ],
    },
  },
}

/**
 * The payables endpoint marks its opening row by BillName, so `isOpening` can't be used for it.
 */
const isOpeningPayable = ({ BillName }: Row) => BillName === '期初余额'
/**
 * A movement's figure: shown when the amount isn't 0 and the row isn't the opening one, which has
 * its balance as a figure instead.
 */
const arises = (field: string) => (row: Row) => !isOpeningPayable(row) && has(field)(row)

export const payables: ReportSide = {
  summary: {
    pageKey: 'arap/paymentreport/summary',
    path: 'api/PSIPurchase/Payment/GetPaymentTotalReport',
    view: 'paymentReportSummary',
    source: 'PaymentSource',
    dates: 'PaymentSourceDateRange',
    partner: 'Supplier_Nick',
    nick: 'Supplier_Nick',
    details: '/pagesA/arap/paymentreport/summarydetail',
    card(asked) {
      // Like `inBase` above, read when a cell is shown. It adds the two prepaid cells (预付) and
      // leaves the others as they are.
      const isSplit = () => asked().split === true
      return {
        title: 'Supplier_Nick',
        figure: { ...grouped('', 'Payable_OriSmount'), color: blue },
        cells: [
          { caption: '币别', field: 'Currency_Nick' },
          exact('期初应付(本币)', 'Payable_OriBmount'),
          exact('应付(本币)', 'Payable_OriImount'),
          exact('实付(本币)', 'Payable_OriOmount'),
          exact('预付(本币)', 'Payable_OriPmount', isSplit),
          exact('余额(本币)', 'Payable_OriSmount'),
          exact('期初应付(原币)', 'Payable_Bmount'),
          exact('应付(原币)', 'Payable_Imount'),
          exact('实付(原币)', 'Payable_Omount'),
          exact('预付(原币)', 'Payable_Pmount', isSplit),
          exact('余额(原币)', 'Payable_Smount'),
        ],
      }
    },
  },
  details: {
    pageKey: 'arap/paymentreport/summarydetail',
    path: 'api/Psipurchase/Payment/GetPaymentDetailReport',
    view: 'paymentReportDetails',
    preset: {},
    takes: {
      Supplier_Nick: 'SupplierNick',
      PaymentSource: 'PaymentSource',
      PaymentSourceDateRange: 'PaymentSourceDateRange',
      CurrencyNick: 'CurrencyNick',
    },
    // Takes the range and the switch out of the values and passes the rest on unchanged. A range
    // of [a, b] with HideIfEmpty true becomes startTime a, endTime b and HideIfEmpty ['check'];
    // with the switch off it becomes an empty list.
    filter({ PaymentSourceDateRange: dates, HideIfEmpty, ...values }) {
      // Without a range both ends are empty strings, so the two keys are there in any case.
      const [startTime = '', endTime = ''] = (dates ?? []) as string[]
      return { ...values, startTime, endTime, HideIfEmpty: HideIfEmpty ? ['check'] : [] }
    },
    // `kindOfBill` finds the kind from the bill's name, so the row has to keep BillName and Id as
    // they came.
    opens: ({ BillName, Id }) => [kindOfBill(BillName), Id],
    card: {
      head: { field: 'BillNo', copy: 'open' },
      title: 'SupplierNick',
      lines: [
        [
          { icon: 'calendar-o', field: 'BillDate', day: true, ifFilled: true },
          { field: 'BillName', tag: true, color: orange },
        ],
        organization,
      ],
      // as the server sends them
      figure: [
        { text: ({ Balance1 }) => `${Balance1 ?? 0}`, shown: isOpeningPayable, color: red },
        { text: ({ Payable2 }) => signed('+', Payable2), shown: arises('Payable2'), color: red },
        {
          // The details number their amounts: by the captions, a 2 at the end is base currency and
          // a 1 the original one.
          text: ({ RealPayTotal2 }) => signed('-', RealPayTotal2),
          shown: arises('RealPayTotal2'),
          color: red,
        },
      ],
      cells: [
        exact('应付(本币)', 'Payable2'),
        exact('实付(本币)', 'RealPayTotal2'),
        exact('余额(本币)', 'Balance2'),
        exact('应付(原币)', 'Payable1'),
        exact('实付(原币)', 'RealPayTotal1'),
        exact('余额(原币)', 'Balance1'),
        { caption: '币别', field: 'Currency' },
        { caption: '凭证号', field: 'VoucherId' },
        { caption: '制单人', field: 'Biller' },
      ],
    },
  },
}

/** What a report begins with. */
export const usualFilter = (source: string, dates: string): Values => ({
  [source]: 'Invoice',
  [dates]: lastDays(30),
})
