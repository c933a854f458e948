/*
 * Supplies departments, users and roles of each account book, and the ids by which other code
 * refers to them. Ids of departments and roles, and of users without a demo account, are computed
 * from names, so a person or department can be pointed to without reading any rows. The seeds turn
 * the name tables into rows and replace names by these ids. Reading a user adds the nicks of
 * department and roles, and changes to users pass through checks of permission, deletion and phone
 * number.
 */
import { books, demoUser } from '../accounts'
import { find, id, refuse, refuseNamed, rows, table, type Entity, type Functions, type Row } from '../engine'
import { isInMenu } from '../logic/menu'

/** Id of a user by his name, the same in all account books; the demo users have their account's id. */
export const staff = (nick: string): string => demoUser(nick)?.User_Id ?? id('staff', nick)

/** Id of a department by its name. */
export const department = (nick: string) => id('Department', nick)

/**
 * Each entry has a code, a name, the name of the department above and whether it is a workshop.
 * The id comes from the name, so names must be unique within a book, and the one above must be
 * spelt exactly as in its own entry.
 */
const departments: Record<string, unknown[][]> = {
  [books.parts]: [
    ['01', '总经办', '', false],
    ['02', '销售部', '', false],
    ['0201', '国内销售组', '销售部', false],
    ['0202', '外贸组 (Export & OEM)', '销售部', false],
    ['03', '采购部', '', false],
    ['04', '生产中心', '', false],
    ['0401', '机加工车间', '生产中心', true],
    ['0402', '冲压车间', '生产中心', true],
    ['0403', '装配车间', '生产中心', true],
    ['0404', '表面处理与包装车间（三号楼一层）', '生产中心', true],
    ['05', '品质部', '', false],
    ['06', '仓储部', '', false],
    ['07', '财务部', '', false],
  ],
  [books.trade]: [
    ['01', '总经理室', '', false],
    ['02', '业务部', '', false],
    ['03', '采购 & 报关', '', false],
    ['04', '仓库', '', false],
  ],
}

/**
 * Each entry has a code, a name, an English name and a department, the last spelt as in the
 * departments above, since its id is computed from it. A person without a department has undefined
 * there.
 */
const people: Record<string, unknown[][]> = {
  [books.parts]: [
    ['A001', '陈雨', 'Yu Chen', '国内销售组'],
    ['A002', '周伟', 'Wei Zhou', '总经办'],
    ['A003', '林海燕', undefined, '财务部'],
    ['B011', '许佳宁', 'Janine Xu', '外贸组 (Export & OEM)'],
    ['B012', '何志强', undefined, '采购部'],
    ['C101', '孙大勇', undefined, '机加工车间'],
    ['C102', '刘春花', undefined, '机加工车间'],
    ['C103', '阿布都热合曼·买买提', undefined, '冲压车间'],
    ['C104', '王强', undefined, '冲压车间'],
    ['C105', '王强（小）', undefined, '装配车间'],
    ['C106', '罗秀英', undefined, '表面处理与包装车间（三号楼一层）'],
    ['D201', '方敏', undefined, '品质部'],
    ['E301', '董建军', undefined, '仓储部'],
    ['E302', '叶青', undefined, undefined],
    ['C107', '欧阳雪梅', undefined, '装配车间'],
    ['C108', '谭志远', undefined, '机加工车间'],
    ['D202', '崔嘉', undefined, '品质部'],
    ['F401', '沈若兰', 'Laura Shen', '财务部'],
    ['B013', '高鹏 (Sales & Service)', 'Peng Gao', '国内销售组'],
    ['X900', '张离职', undefined, '财务部'],
  ],
  [books.trade]: [
    ['001', '陈雨', 'Rain', '业务部'],
    ['002', '周伟', undefined, '总经理室'],
    ['003', '林海燕', undefined, '总经理室'],
    ['004', '黄少东', 'Eason', '采购 & 报关'],
    ['005', '邓丽', undefined, '仓库'],
    // like the first three they work for both companies
    ['006', '许佳宁', 'Janine Xu', '业务部'],
    ['007', '何志强', undefined, '采购 & 报关'],
    ['008', '董建军', undefined, '仓库'],
    ['009', '方敏', undefined, '仓库'],
    ['010', '谭志远', undefined, '业务部'],
    ['011', '张离职', undefined, '总经理室'],
  ],
}

/** Of those who have others than their work brings. */
const ownRoles: Record<string, string[]> = { 陈雨: ['管理员'], 董建军: ['只读用户', '车间工人'], 叶青: [] }

/**
 * The tests run in order, so management and finance win over sales and purchasing, and the rest
 * become workers. 采购 & 报关 gives 业务员, 仓库 gives 车间工人, and so does a missing department by way of the
 * empty default.
 */
const roleIn = (department = '') =>
  /总经|财务/.test(department) ? '审批人' : /销售|外贸|采购|业务/.test(department) ? '业务员' : '车间工人'

/**
 * Role ids are computed from these names. A name given by ownRoles or roleIn has to stand here
 * too, or rolesOf won't find its role.
 */
const roles = ['管理员', '业务员', '审批人', '车间工人', '只读用户']

function userRows(book: string): Row[] {
  // The words name the columns in the order of the table's entries. A book without people gives no
  // users.
  return table('User', '_Code _Nick _EnName _Department', people[book] ?? []).map((row, i) => {
    // Undefined for those without a demo account. They get a login from their code, so A001
    // becomes ua001, an empty mail address, and a phone number whose last four digits are 1000 + i
    // * 37, which differ from row to row.
    const demo = demoUser(row.User_Nick)
    // The returned User_Department is an id, but row still holds the department's name. The role
    // is worked out from row for that reason; from the id, no word would match. An empty list in
    // ownRoles counts as given and leaves the user without a role.
    return {
      ...row,
      F_Id: staff(row.User_Nick),
      User_Name: demo?.User_Name ?? `u${row.User_Code}`.toLowerCase(),
      User_FullName: row.User_Nick,
      User_Phone: demo?.User_Phone ?? `1395740${String(1000 + i * 37)}`,
      User_Mail: demo ? `${demo.User_Name}@example.com` : '',
      User_Department: row.User_Department && department(row.User_Department),
      User_IsWebUser: !!demo,
      User_Skin: 'blue',
      UserRole: (ownRoles[row.User_Nick] ?? [roleIn(row.User_Department)]).map((nick) => ({
        Role_Id: id('Role', nick),
        User_Id: staff(row.User_Nick),
      })),
      IsEnabled: !/离职/.test(row.User_Nick),
    }
  })
}

export const entities: Entity[] = [
  {
    name: 'Department',
    modules: ['SystemManager'],
    // The level is half the length of the code, as each level adds two digits: 04 is on level 1
    // and 0401 on level 2. An empty parent stays empty and isn't turned into an id.
    seed: (book) =>
      table('Department', '_Name _Nick ParentDepartment _IsWorkshop', departments[book] ?? []).map((row) => ({
        ...row,
        F_Id: department(row.Department_Nick),
        ParentDepartment: row.ParentDepartment && department(row.ParentDepartment),
        Department_Level: row.Department_Name.length / 2,
      })),
    actions: {
      GetList: { as: 'page', plain: true },
      GetAll: { as: 'all', plain: true },
    },
  },
  {
    name: 'User',
    modules: ['SystemManager'],
    search: ['User_Nick', 'User_Code', 'User_Phone'],
    seed: userRows,
    // A missing department gives an empty text, and roles that aren't found are left out. rolesOf
    // is defined further down, which works because view is called after the module has loaded.
    view: (row, book) => ({
      UserDepartmentNick: find(book, 'Department', row.User_Department)?.Department_Nick ?? '',
      UserRoleNick: rolesOf(book, row)
        .map((role) => role.Role_Nick)
        .join('，'),
    }),
    filters: { Enabled: (row, withLeft) => !!withLeft || row.IsEnabled, UseMemory: () => true },
    // Permission is asked before anything else, and it hangs on whether the page for users is in
    // the menu of this book. A removal returns before the phone number is looked at, since it
    // brings no data to compare.
    before(action, row, stored, { book, user }) {
      if (!isInMenu(book, '/settings/settings-group/user-permissions')) refuse('您没有维护用户的权限')
      if (action === 'Remove') {
        if (stored!.F_Id === user) refuse('不能删除自己')
        return refuseNamed(book, stored!)
      }
      // If the change doesn't send a phone number, the stored one is compared. An emptied number
      // isn't undefined, so it stays empty, and the check below lets it pass.
      const { User_Phone: phone = stored?.User_Phone } = row
      // The user himself is left out by comparing objects, not ids, so stored must be the very
      // object that rows returns. For a new user stored is undefined, and each row is compared.
      const other = rows(book, 'User').find((one) => one !== stored && one.User_Phone === phone)
      if (phone && other) refuse(`手机号码 ${phone} 已被 ${other.User_Nick} 使用`)
      // without them he keeps those that he has
      if (row.UserRole) row.UserRole = row.UserRole.filter((role: Row) => role.Role_Id)
      else if (!stored) row.UserRole = []
      // The department is kept in User_Department and the roles in UserRole; these two fields of
      // the request are taken off so that they don't remain on the row.
      delete row.UserDepartment
      delete row.Role_Id
    },
    actions: { GetList: { as: 'page', plain: true } },
    option: (row) => ({ usercode: row.User_Code, IsEnabled: row.IsEnabled }),
  },
  {
    name: 'Role',
    modules: ['SystemManager'],
    seed: roles.map((nick) => ({ F_Id: id('Role', nick), Role_Nick: nick })),
    actions: { GetAll: { as: 'all', plain: true } },
  },
]

/**
 * Works without a user and without roles, giving an empty list. A role that no longer exists
 * vanishes, because flatMap drops the empty array put in its place.
 */
const rolesOf = (book: string, user?: Row) =>
  (user?.UserRole ?? []).flatMap((role: Row) => find(book, 'Role', role.Role_Id) ?? []) as Row[]

export const functions: Functions = {
  // for choosing, and not for the names of those who have left
  'api/SystemManager/User/GetUserToSelectList': ({ book }) =>
    rows(book, 'User').flatMap(({ F_Id, User_Nick, IsEnabled }) =>
      IsEnabled ? { value: F_Id, label: User_Nick } : [],
    ),
  'api/SystemManager/UserRole/GetUserRoleByUserId'({ book, param }) {
    // An unknown user and one without roles end alike: the answer is null and not an empty list.
    const roles = rolesOf(book, find(book, 'User', param('UserId')))
    return roles.length ? roles.map((role) => ({ RoleId: role.F_Id })) : null
  },
  'api/SystemManager/Department/GetWorkshopToSelectedItem': ({ book }) =>
    rows(book, 'Department')
      .filter((row) => row.Department_IsWorkshop)
      .map((row) => ({ value: row.F_Id, label: row.Department_Nick })),
}
