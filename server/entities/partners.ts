/*
 * Seeds customers, suppliers and customer levels, and answers requests for new codes and for the
 * supplier popup. The seed tables are keyed by book and hold values by position; a row's place in
 * its table also decides its code and many of its terms. When a customer is saved, a hook carries
 * a changed name over to the leads and merges the contacts sent with those stored.
 */
import { books } from '../accounts'
import { id, page, refuseNamed, rows, table, type Entity, type Functions, type Row } from '../engine'
import { nextCode } from '../logic/numbers'
import { currencies } from './finance'
import { staff } from './staff'

/** Ids of the customer levels, also of their dictionary entries. */
const level = (nick: string) => id('PSI_CustomerLevel', nick)

/**
 * Names the places of the arrays below, in order; a leading underscore stands for the table's
 * prefix, so _Nick becomes Customer_Nick, while Remark stays as it is. Arrays may stop early, but
 * a gap in the middle needs undefined, or later values would slide into the wrong field.
 */
const customerColumns = '_Nick _Short _Contact _Phone _Address Remark'

// names as they occur: long ones, brackets, quotes, and the characters that break addresses
const customers: Record<string, unknown[][]> = {
  [books.parts]: [
    [
      '上海宏力自动化设备有限公司',
      '宏力自动化',
      '王建国',
      '13916620318',
      '上海市松江区新桥镇民益路201号12幢',
    ],
    [
      'A&B 机电（中国）有限公司',
      'A&B',
      'Anna Berg',
      '13701883342',
      '苏州工业园区星湖街 328 号',
      '发票抬头要写全称',
    ],
    ['杭州萧山东海泵业有限公司', '东海泵业', '沈丽华', '13588012290', '杭州市萧山区临浦镇工业园'],
    [
      '中国船舶重工集团第七一五研究所海洋工程装备精密结构件事业部（杭州富阳分部）',
      '七一五所',
      '钱工',
      '13957118820',
      '杭州市富阳区鹿山街道依江路 36 号 3 号楼二层东侧收发室（请提前一天电话预约送货）',
      '送货需带出厂检验报告',
    ],
    ['宁波市北仑区小港永进五金厂', '永进五金', '胡永进', '13065678112', '宁波市北仑区小港街道'],
    ['无锡“恒信”密封件厂', '恒信', '周敏'],
    ['100%五金工具商行', '百分百'],
    ['C++ 机器人 #2 工厂', 'C++', '林工', '15867340021', '嘉兴市南湖区亚太路 705 号'],
    [
      '德国KUHLMANN GmbH & Co. KG',
      'KUHLMANN',
      'M. Kuhlmann',
      undefined,
      'Industriestr. 12, 58511 Lüdenscheid',
    ],
    ['台州黄岩精模塑胶有限公司', '精模', '章海', '13906576618', '台州市黄岩区新前街道'],
    ['常州市武进红旗机械厂', '红旗机械', '吴红旗', '13861023457', '常州市武进区湖塘镇'],
    ['南京金陵电梯配件有限公司', '金陵电梯', '徐芳', '13770321156', '南京市江宁区秣陵街道'],
    ['绍兴上虞风机有限公司', '上虞风机', '严军', '13867570098', '绍兴市上虞区章镇工业区'],
    ['温州瑞安汽配城3-118号', '瑞安汽配', '蔡老板', '13566170118', undefined, '现款现货'],
    ['青岛海纳阀门股份有限公司', '海纳阀门', '孙立', '13864208833', '青岛市城阳区流亭街道'],
    ['宁波杭州湾新区吉澜汽车部件有限公司', '吉澜', '郑采购', '13486651207', '宁波杭州湾新区滨海四路'],
    ['江苏扬立冲压机床销售有限公司', '扬立', '顾杰', '13952740016', '扬州市邗江区扬立路'],
    ['昆山鼎丰精密组件有限公司', '鼎丰', '廖俊贤', '13812654430', '昆山市玉山镇晨丰路'],
    ['厦门卫浴世家贸易有限公司', '卫浴世家', '陈晓燕', '13950012876', '厦门市集美区杏林'],
    ['合肥美岭家电配套厂', '美岭配套', '方明', '13855107762', '合肥市经开区莲花路'],
    ['东莞长安鑫达电子五金制品厂', '鑫达', '黎志强', '13712890045', '东莞市长安镇乌沙社区'],
    ['佛山顺德乐从钢铁世界老李档口', '老李', '李伟雄', '13925960011'],
    ['武汉中南轴承有限公司', '中南轴承', '夏雨', '13871450092', '武汉市东西湖区金银湖'],
    ['长沙三湘液压有限公司', '三湘液压', '彭勇', '13874811560', '长沙市星沙开发区'],
    // another one's name is a part of it
    ['无锡“恒信”密封件厂二车间', '恒信二车间', '裘芳', '13957502214', '无锡市惠山区'],
    ['成都西部智能制造研究院', '西智院', '何博士', '13981923304', '成都市郫都区现代工业港'],
    ['西安航天精工有限公司', '航天精工', '高原', '13992847715', '西安市长安区航天基地'],
    ['沈阳北方重型机床厂', '北重', '佟刚', '13904021183', '沈阳市铁西区'],
    ['大连瓦房店轴承经销处', '瓦轴经销', '于海', '13942601170'],
    ['天津滨海仪表有限公司', '滨海仪表', '韩雪', '13820447712', '天津市滨海新区'],
    ['北京中关村创客空间（个人）', '创客', '赵一', '13811021987', '北京市海淀区', '小批量打样'],
    ['石家庄冀中农机有限公司', '冀中农机', '贾宝', '13933801122', '石家庄市栾城区'],
    ['济南鲁东数控设备有限公司', '鲁东数控', '毕胜', '13869170045', '济南市章丘区'],
    ['郑州豫发磨具有限公司', '豫发', '侯斌', '13838119920', '郑州市高新区'],
    ['南昌赣江水泵厂', '赣江水泵', '熊伟', '13870057783', '南昌市小蓝经开区'],
    ['福州闽江电机有限公司', '闽江电机', '林榕', '13960712208', '福州市闽侯县'],
    ['昆明滇池包装机械厂', '滇池包装', '段云', '13888170092', '昆明市官渡区'],
    ['南宁八桂糖机有限公司', '八桂糖机', '韦兰', '13877104456', '南宁市江南区'],
    ['哈尔滨松花江锅炉配件厂', '松花江', '关东', '13936117780', '哈尔滨市道里区'],
    ['宁波镇海石安工程有限公司', '镇海石化', '毛建安', '13957409931', '宁波市镇海区蛟川街道'],
    ['余姚市塑料城金塑经营部', '金塑', '黄金', '13805840027', '余姚市中国塑料城'],
    [
      '慈溪市周巷小家电厂（已停止合作）',
      '周巷小家电',
      '马伟',
      '13646621105',
      '慈溪市周巷镇',
      '2023 年起停止合作',
    ],
    ['奉化气动元件一厂', '奉化气动', '竺平', '13757489920', '宁波市奉化区'],
    ['象山造船厂机修车间', '象山船厂', '俞海', '13586881170', '象山县石浦镇'],
    ['重庆两江摩托配件有限公司', '两江', '冉渝', '13883209917', '重庆市渝北区空港园'],
    ['义乌国际商贸城五区 B 区 2 楼 1186 号摊位', '义乌 1186', '楼小姐', '15857900118', '义乌市福田街道'],
  ],
  [books.trade]: [
    ['深圳市华强北新亚洲电子市场 2C018', '新亚洲 2C018', '郭志明', '13510102018', '深圳市福田区华强北路'],
    ['香港 R&G Components Ltd.', 'R&G', 'Grace Lau', '+852 9123 4567', '香港九龙观塘成业街 7 号'],
    ['惠州市德晟电池有限公司', '德晟电池', '曾小姐', '13502288760', '惠州市仲恺高新区'],
    ['中山市古镇星光灯饰厂', '星光灯饰', '欧阳星', '13924920077', '中山市古镇镇'],
    ['珠海格林配套服务中心', '格林配套', '梁采购', '13926900345', '珠海市香洲区前山'],
    ['广州市天河电脑城科技有限公司', '天河', '陈志华', '13609001122', '广州市天河区石牌西路'],
    ['东莞清溪光葆电子厂', '光葆', '张课长', '13790112233', '东莞市清溪镇'],
    ['长沙蓝思触控有限公司', '蓝思触控', '李慧', '13873100099', '长沙市浏阳经开区'],
    ['成都天府软件园创客工坊', '天府创客', '罗一', undefined, '成都市高新区'],
    ['杭州滨江海澜渠道部', '海澜渠道', '俞洁', '13738011234', '杭州市滨江区'],
    ['苏州汇泉代理', '汇泉代理'],
    ['厦门宏达继电器经销处', '宏达', '吴金龙', '13959211345', '厦门市集美区'],
  ],
}

// of the customer who has several of everything
const moreContacts = [
  [
    '倪国强',
    '质量部 & 来料检验',
    '男',
    '13588013347',
    'ni.guoqiang@example.com',
    '0571-8234 1160',
    '出厂报告发给他',
  ],
  ['小潘', '仓库', undefined, undefined, undefined, '0571-82341162 转 8'],
]
/**
 * Goes with the contacts above to the one customer whose short name customerRows compares; the
 * others start with an empty address list.
 */
const addresses = [
  ['工厂', '杭州市萧山区临浦镇工业园 18 号（东门卸货）'],
  ['开票', '杭州市萧山区市心中路 819 号绿都世贸广场 2 幢 1203 室'],
]

/**
 * Much here follows from the position i: code, type, level, employee, payment terms and the sex
 * and title of the first contact. Inserting a customer in the middle of a table therefore changes
 * all of these for those after it, while appending leaves the existing ones as they are.
 */
function customerRows(book: string): Row[] {
  // The undefined at the end is the fourth case: positions 3, 7, 11 and so on get none of the
  // fields in the conditional spread, neither currency nor tax rate.
  const levels = ['一级代理商', '二级代理商', '零售客户', undefined]
  // A name with five capitals in a row or with Ltd marks a foreign customer, billed in dollars at
  // a tax rate of 0; others get 13. The customer at position 8 has such a name and, as 8 % 4 is 0,
  // also has terms. The table's own values are spread after these defaults and win over them, but
  // contacts, addresses and IsEnabled come later still.
  return table('Customer', customerColumns, customers[book] ?? []).map((row, i) => ({
    Customer_Name: `KH${String(i + 1).padStart(4, '0')}`,
    Customer_Type: id('PSICustomer_Type', ['制造商', '经销商', '终端用户'][i % 3]!),
    // one in four has no terms of its own
    ...(levels[i % 4] && {
      Customer_Level: level(levels[i % 4]!),
      Customer_Label: level(levels[i % 4]!),
      Customer_Employee: staff(i % 2 ? '陈雨' : '许佳宁'),
      Customer_Currency: /[A-Z]{5}|Ltd/.test(row.Customer_Nick) ? currencies.usd : currencies.cny,
      Customer_TaxRate: /[A-Z]{5}|Ltd/.test(row.Customer_Nick) ? 0 : 13,
      Finance_Payment: id('PSIFinance_Payment', ['月结', '款到发货'][i % 2]!),
      Customer_Interval: id(book, 'Interval', i % 4),
    }),
    ...row,
    Contact: table('Contact', '_Nick _Title _Sex _Mobile _EMail _Phone Remark', [
      ...(row.Customer_Contact
        ? [[row.Customer_Contact, i % 3 ? '采购' : '总经理', i % 2 ? '女' : '男', row.Customer_Phone]]
        : []),
      ...(row.Customer_Short === '东海泵业' ? moreContacts : []),
    ]),
    Address: row.Customer_Short === '东海泵业' ? table('Address', '_Nick _Content', addresses) : [],
    Finance: [{ F_Id: id(book, 'finance', i) }],
    Material: [],
    IsEnabled: !/停止合作/.test(row.Customer_Nick),
  }))
}

/**
 * The places are nick, contact, phone, address and remark, as listed in supplierRows; there is no
 * short name as with customers. Wording matters: supplierType looks for words in remark and nick,
 * and the currency depends on the nick, so rephrasing an entry can move it to another type or
 * currency.
 */
const suppliers: Record<string, unknown[][]> = {
  [books.parts]: [
    ['甬港宁波钢材配送中心', '程刚', '13805741120', '宁波市北仑区'],
    ['宁波江北铜材市场王记', '王阿毛', '13566010078'],
    ['苏州创元电镀有限公司', '陆斌', '13862108821', '苏州市相城区', '委外电镀'],
    ['余姚热处理厂（真空淬火 & 氮化）', '史师傅', '13968210097', '余姚市阳明街道', '委外热处理'],
    ['上海固安高强度紧固件有限公司', '戴丽', '13916558870', '上海市嘉定区'],
    ['东莞市联冠轴承有限公司', '钟先生', '13712347781', '东莞市虎门镇'],
    ['宁波田丰铝业', '汪洋', '13867890044', '宁波市江北区'],
    ['慈溪宏业包装纸箱厂', '岑女士', '13606741125', '慈溪市观海卫镇', '纸箱、托盘'],
    ['KORVEK 刀具宁波代理', '方舟', '15968000271', '宁波市鄞州区'],
    ['NORDHARD Heat Treatment Ltd.', 'Ole Berg', '+852 9455 1120', '香港葵涌', '委外热处理'],
    ['OSTERVALD Anodizing Ltd.', '鲍勇', '13588290014', '杭州市余杭区', '委外阳极氧化'],
    ['无锡不锈钢市场 100% 正品行', '强总', '13706180099', '无锡市东方钢材城'],
    ['温岭齿轮厂', '江涛', '13968660017', '温岭市大溪镇'],
    ['宁波海澄润滑油经营部', '翁波', '13805890033'],
    ['昆山米立（MILIX）精密零件', '客服', '4000000012', undefined, '网上下单'],
    // its name is a part of another one's
    ['永康喷塑加工点', '老应', '13516997700', '永康市', '委外喷塑'],
    ['永康喷塑加工点 #3', '应师傅', '13516997702', '永康市', '委外喷塑'],
  ],
  [books.trade]: [
    ['台湾亿晖电子 (YIHUI)', '林副理', '+886 2 2685 6688'],
    ['深圳顺连电子股份有限公司', '邓经理', '13823700091', '深圳市龙华区'],
    ['枫桦高科 & 代理商 安达电子', '安总', '13902560078', '深圳市宝安区'],
    ['江苏长澄科技股份有限公司', '朱小姐', '13921235566', '江阴市'],
    ['TX 仪器授权分销', '在线客服'],
    ['东莞市快捷 PCB 打样', '彭生', '13798812345', '东莞市塘厦镇'],
  ],
}

/**
 * The remark is tested before the name, so an outsourcer stays one whatever it is called. A
 * missing remark is tested as the text "undefined", which doesn't match, and the name decides.
 * What neither pattern catches counts as raw material.
 */
const supplierType = ({ Supplier_Nick, Remark }: Row) =>
  /委外/.test(Remark) ? '委外加工商' : /纸箱|润滑油/.test(Supplier_Nick) ? '辅料 & 包装' : '原材料'

/**
 * Position sets the rest: 1, 6, 11 and 16 are taxed at 3 instead of 13, and every fourth, starting
 * with the first, has no interval. Position 13, code GYS014, is disabled, which happens in the
 * longer table alone, as the other has six entries.
 */
const supplierRows = (book: string): Row[] =>
  table('Supplier', '_Nick _Contact _Phone _Address Remark', suppliers[book] ?? []).map((row, i) => ({
    Supplier_Name: `GYS${String(i + 1).padStart(3, '0')}`,
    Supplier_Type: id('PSISupplier_Type', supplierType(row)),
    // some are paid in dollars, and of one nobody has said it
    Supplier_Currency: /KORVEK|Ltd/.test(row.Supplier_Nick)
      ? currencies.usd
      : /王记/.test(row.Supplier_Nick)
        ? ''
        : currencies.cny,
    Supplier_TaxRate: i % 5 === 1 ? 3 : 13,
    Supplier_Interval: i % 4 ? id(book, 'Interval', i % 4) : '',
    ...row,
    IsEnabled: i !== 13,
  }))

/** A new one can be chosen at once. */
function enableNew(action: string, row: Row) {
  // Fills the flag just when it is null or missing, so a new row sent with false stays disabled.
  // Edits are left alone.
  if (action === 'Add') row.IsEnabled ??= true
}

/** A contact goes when he is marked, not when he is missing: a colleague may have added him meanwhile. */
const contactsAfter = (stored: Row[] = [], sent: Row[]) =>
  [
    ...stored.map((one) => sent.find(({ F_Id }) => F_Id === one.F_Id) ?? one),
    ...sent.filter(({ F_Id }) => !F_Id),
  ].filter(({ IsDelete }) => !IsDelete)

/**
 * Names given to lines serve as their prefixes too, so a customer's contact fields start with
 * Contact_. Levels get their ids from the same helper as the seeded customers, which is what makes
 * Customer_Level point at an existing row.
 */
export const entities: Entity[] = [
  {
    name: 'Customer',
    modules: ['PSIBase'],
    search: ['Customer_Name', 'Customer_Nick', 'Customer_Short', 'Customer_Phone'],
    seed: customerRows,
    lines: Object.fromEntries(
      ['Contact', 'Address', 'Finance', 'Material'].map((name) => [name, { prefix: name }]),
    ),
    unique: { Customer_Nick: '客户名称' },
    // Leads are matched by the stored name, the old one, so this has to happen while it is still
    // at hand. Matching leads are changed in place; an edit that sends no name touches none.
    before(action, row, stored, ask) {
      enableNew(action, row)
      // leads know him by his name alone
      if (row.Customer_Nick && stored)
        for (const clue of rows(ask.book, 'Clue'))
          if (clue.Clue_Company === stored.Customer_Nick) clue.Clue_Company = row.Customer_Nick
      // Removal is checked against the stored row. Otherwise contacts are merged: with A and B
      // stored, sending a changed A and a C without id gives the changed A, B and C. B goes only
      // if it is sent with IsDelete. A sent contact whose id matches nothing stored is left out,
      // and a save without contacts skips the merge.
      if (action === 'Remove') refuseNamed(ask.book, stored!)
      else if (row.Contact) row.Contact = contactsAfter(stored?.Contact, row.Contact)
    },
  },
  {
    name: 'Supplier',
    modules: ['PSIBase'],
    seed: supplierRows,
    // Hands out the whole row under Data, so currency, tax rate and interval come along with the
    // choice.
    option: (row) => ({ Data: row }),
    before: enableNew,
  },
  {
    name: 'Level',
    modules: ['PSIBase'],
    seed: table('Level', 'F_Id _Name _Nick _Discount', [
      [level('一级代理商'), 'A', '一级代理商', 85],
      [level('二级代理商'), 'B', '二级代理商', 92],
      [level('零售客户'), 'C', '零售客户', 100],
    ]),
  },
]

/**
 * Prefix and width repeat those of the seeded codes, KH0001 and GYS001; change them in both places
 * or new codes will look different from the old.
 */
export const functions: Functions = {
  'api/PSIBase/Customer/GetCustomerName': (ask) => ({
    Customer_Name: nextCode(ask.book, 'Customer', 'KH', 4),
  }),
  'api/PSIBase/Supplier/GetSupplierNumber': (ask) => ({
    SupplierNumber: nextCode(ask.book, 'Supplier', 'GYS', 3),
  }),
  'api/PSIBase/Supplier/GetPopupDataList': (ask) => {
    // Disabled suppliers are dropped before paging, so they take no places on a page. Contact and
    // phone may be missing in a stored row and become empty text here.
    const suppliers = rows(ask.book, 'Supplier')
      .filter((row) => row.IsEnabled)
      .map((row) => ({
        rowId: row.F_Id,
        Name: row.Supplier_Name,
        Nick: row.Supplier_Nick,
        Contact: row.Supplier_Contact ?? '',
        Phone: row.Supplier_Phone ?? '',
        Currency: row.Supplier_Currency,
        TaxRate: row.Supplier_TaxRate,
      }))
    // Searches the short names just given, not the Supplier_ fields of the stored rows.
    const found = page(ask, suppliers, { search: ['Name', 'Nick', 'Contact'] })
    // This answer calls its paging part pagi, unlike what page returns, hence the renaming.
    return { list: found.list, pagi: found.pagination }
  },
}
