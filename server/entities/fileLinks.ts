/*
 * Seeds drawings and their links to materials, and finds files by material, process or product. A
 * link carries its own approval status, and `drawings` hands out linked files just for status
 * 11500. Seeding links also puts the files into FileInput, so the two entities are filled
 * together. The view joins link, file, material and process into one row, and the file list counts
 * the links of each drawing.
 */
import { day, find, id, page, refuse, rows, textIn, type Entity, type Functions, type Row } from '../engine'
import { picture } from '../logic/files'
import { material } from './materials'
import { staff } from './staff'
import { defaultCraft } from './workshop'

// Drawings and other papers, and the links by which a material's or a process's are found.

/** The type of files that are looked after by themselves; others belong to their documents. */
const drawing = '6D1128B7-137D-43EF-8CB2-349D93F49D6A'

/**
 * The id is made from the label, so it must be spelled exactly as in the BAS_MaterialFile_Type
 * dictionary.
 */
const paper = (nick: string) => id('BAS_MaterialFile_Type', nick)

/** Those that are for several materials, or for none yet. */
const common: [name: string, version: string, materials: string, type: string, remark?: string][] = [
  ['未注公差 GB/T 1804-m', '2000', 'CP-1001 CP-1002 CP-1003 CP-1020', '检验标准'],
  ['法兰尺寸表 PN16 & PN25', 'B', 'CP-1010 CP-1011 CP-1012', '图纸'],
  ['喷塑作业指导书', '3.1', 'CP-2001 CP-2004 CP-2005', '工艺文件', '2024 年起改用无铬前处理'],
  ['客户包装要求（外贸）', '', '', '客户资料'],
  ['新厂区工位布置图', '0.9', '', '工艺文件', '草案，尚未关联物料'],
]

/**
 * Taken in turn by position: the even ones are approved, so about half of the seeded links are
 * visible through `drawings`.
 */
const statuses = ['11500', '10000', '11500', '11100', '11500', '11400']

/**
 * Returns the links alone; the files they point at are added to FileInput on the way.
 */
function seed(book: string): Row[] {
  const makers = ['谭志远', '方敏', '陈雨'].map(staff)
  // The id comes from the name, so names must differ. A file at position i is created 3i + 2 days
  // ago and changed 2i + 1 days ago, so the change always follows the creation: 14 and 9 days for
  // position 4.
  const file = (name: string, i: number, FileInput_Version: string, Remark = ''): Row => ({
    F_Id: id('drawing', name),
    FileInput_Name: `${name}.svg`,
    FileInput_Extension: '.svg',
    FileInput_Path: picture(name),
    FileInput_Type: drawing,
    FileInput_Version,
    Create_User: makers[i % makers.length],
    Create_Time: day(-i * 3 - 2, '09:40:00'),
    Modify_User: makers[(i + 1) % makers.length],
    Modify_Time: day(-i * 2 - 1, '15:05:00'),
    Remark,
  })
  // File and material together make the id, which allows one seeded link per pair. If the material
  // has no craft, or the craft has no step at that position, the process is empty and the link
  // holds for all processes.
  const link = (to: Row, own: Row, i: number, type: string): Row => ({
    F_Id: id('FileInputObject', to.F_Id, own.F_Id),
    FileInputObject_File: to.F_Id,
    FileInputObject_Status: statuses[i % statuses.length],
    FileInputObject_Process: defaultCraft(book, own.F_Id)?.Details[i % 3]?.CraftEntry_Process ?? '',
    FileInputObject_Type: paper(type),
    FileInputObject_Drawing: i % 2 ? `GY-${own.Material_Name}-${i}` : '',
    MaterialHasFile_Material: own.F_Id,
    Create_User: to.Create_User,
    Modify_User: to.Modify_User,
    Modify_Time: to.Modify_Time,
    Remark: '',
  })

  const goods = rows(book, 'Material')
  const single = goods.map((own, i) => {
    const made = file(`${own.Material_Name} ${own.Material_Nick}`, i, `A.${i % 4}`)
    return { made, links: [link(made, own, i, '图纸')] }
  })
  // A code that this book lacks yields an empty array, which `flatMap` drops, so a file may end up
  // with fewer links or none. Adding k to the position gives the links of one file different
  // statuses: the four of the first file get 11500, 10000, 11500 and 11100.
  const shared = common.map(([name, version, codes, type, remark], i) => {
    const made = file(name, i, version, remark)
    const owners = codes.split(' ').flatMap((code) => find(book, 'Material', material(code)) ?? [])
    return { made, links: owners.map((own, k) => link(made, own, i + k, type)) }
  })
  const all = [...shared, ...single]
  // The files must be stored here, because the returned links hold just their ids and the view
  // would find no name, version or path for them.
  rows(book, 'FileInput').push(...all.map(({ made }) => made))
  return all.flatMap(({ links }) => links)
}

export const entities: Entity[] = [
  {
    name: 'FileInputObject',
    modules: ['SystemManager'],
    seed,
    search: [
      'FileInput_Name',
      'Material_Name',
      'Material_Nick',
      'Material_Specifications',
      'Process_Fuzzy',
      'FileInputObject_Drawing',
      'Remark',
    ],
    filters: { Material_Fuzzy: textIn('Material_Name', 'Material_Nick', 'Material_Specifications') },
    actions: { QryList: { as: 'page' }, QryEntity: { as: 'one', omits: ['FileInputObject_Id'] } },
    // A link whose file, material or process is gone still gives a row, with those fields
    // undefined or empty.
    view(row, book) {
      const file = find(book, 'FileInput', row.FileInputObject_File)
      const own = find(book, 'Material', row.MaterialHasFile_Material)
      return {
        // its row is the file's, with the link beside it
        F_Id: file?.F_Id,
        FileInputObject_Id: row.F_Id,
        FileInput_Name: file?.FileInput_Name,
        FileInput_Version: file?.FileInput_Version,
        FileInput_Path: file?.FileInput_Path,
        MaterialFile_DateTime: file?.Create_Time,
        Material_Name: own?.Material_Name ?? '',
        Material_Nick: own?.Material_Nick ?? '',
        Material_Specifications: own?.Material_Specifications ?? '',
        Process_Fuzzy: find(book, 'Process', row.FileInputObject_Process)?.Process_Nick ?? '',
      }
    },
    // An approved link can't be removed, and the one change it accepts is back to status 10000. On
    // Add there is no stored row, so the check is passed over.
    before(action, row, stored, { user }) {
      if (String(stored?.FileInputObject_Status) === '11500') {
        if (action === 'Remove' || String(row.FileInputObject_Status) !== '10000')
          refuse('关联已审核，请先反审核')
        // Taking back the approval must not carry other edits along, so everything but the status
        // is dropped from the incoming row.
        for (const name in row) if (name !== 'FileInputObject_Status') delete row[name]
      }
      // Set after the loop above, which would otherwise delete it.
      row.Modify_User = user
    },
  },
]

/**
 * What people work from at a process of a material: the files of its approved links, and those that belong to the
 * product of an order. A link without a process is for all of them; without a process all are asked for.
 */
export function drawings(
  book: string,
  { material, process, product }: Partial<Record<'material' | 'process' | 'product', string>>,
): Row[] {
  // Without a material no link fits, so a request that names just a product gets that product's
  // files and nothing else.
  const linked = rows(book, 'FileInputObject').filter(
    (link) =>
      String(link.FileInputObject_Status) === '11500' &&
      !!material &&
      link.MaterialHasFile_Material === material &&
      (!process || !link.FileInputObject_Process || link.FileInputObject_Process === process),
  )
  // Linked files come first and carry the process of their link; files of the product follow
  // without one. Nothing removes duplicates, so a file with two fitting links appears twice.
  return [
    ...linked.flatMap((link) => {
      const file = find(book, 'FileInput', link.FileInputObject_File)
      return file ? [{ ...file, Process_Id: link.FileInputObject_Process }] : []
    }),
    ...(product ? rows(book, 'FileInput').filter((file) => file.Object_Id === product) : []),
  ]
}

export const functions: Functions = {
  'api/SystemManager/FileInputObject/GetFileList': (ask) => ({
    list: drawings(ask.book, {
      material: ask.param('MaterialId'),
      process: ask.param('ProcessId'),
      product: ask.param('AssignProduct_Id'),
    }),
  }),
  'api/SystemManager/FileInputObject/QryFileList'(ask) {
    const links = rows(ask.book, 'FileInputObject')
    const files = rows(ask.book, 'FileInput').filter((file) => file.FileInput_Type === drawing)
    const counted = files.map((file) => {
      const own = links.filter((link) => link.FileInputObject_File === file.F_Id)
      // Counts distinct values and skips empty ones: links with processes P1, P1 and none count as
      // one process. Links of any status are included, unlike in `drawings`.
      const count = (field: string) => new Set(own.flatMap((link) => link[field] || [])).size
      return {
        ...file,
        FileInput_Id: file.F_Id,
        FileInput_ProcessCount: count('FileInputObject_Process'),
        FileInput_MaterialCount: count('MaterialHasFile_Material'),
      }
    })
    return page(ask, counted, { search: ['FileInput_Name'], omits: ['FileInput_Type'] })
  },
}
