/*
 * Holds the choices of the selection lists as plain data, keyed by dictionary name. Other modules
 * refer to an entry by its id, so an entry's key and label matter beyond what is displayed.
 */
import type { Dictionaries } from '../engine'

/**
 * An entry is a label alone, or a pair of fixed key and label where the key must stay the same.
 * The form with `root` and `entries` gives the dictionary itself a fixed id as well. Labels are
 * not free to change: `paper` in fileLinks.ts makes ids from the labels of BAS_MaterialFile_Type,
 * such as 图纸, so renaming one here without changing the texts there would leave its links pointing
 * at an entry that doesn't exist.
 */
export const dictionaries: Dictionaries = {
  PSIAssign_Type: ['普通生产', '返工', '试制 & 打样', '委外加工'],
  PSIReportCraft_Type: ['正常', '返工', '补报'],
  PSIMaterial_Unit: ['个', '件', '套', '箱', '千克', '吨', '米', '根', '张', '卷', 'PCS'],
  PSIMaterial_Differ: [
    ['AC411ED5-4213-4771-B462-0C00BE1AFCCA', '自制件'],
    ['B2F0A6C1-0B52-4C5E-9E0F-2D3B6A7C8101', '采购件'],
    ['B2F0A6C1-0B52-4C5E-9E0F-2D3B6A7C8102', '委外件'],
    ['B2F0A6C1-0B52-4C5E-9E0F-2D3B6A7C8103', '虚拟件'],
  ],
  ExceptionType: ['设备故障', '模具异常', '来料不良', '安全 & 环境'],
  InspectionApply_Type: [
    ['684AF88C-9D1B-4AB1-BB90-622FA1A82BEA', '来料检验'],
    '过程检验',
    '成品检验',
    '委外检验',
    ['E76619E7-4F2C-4481-A9C4-DFA37E409B82', '工序汇报检验'],
    ['5989DCF7-987B-480E-8EE4-3B78F82751D8', '完工入库'],
    ['94F97E84-48BA-48C6-AACC-B3D02C17CA5C', '首检'],
    ['37184CEB-0D12-4214-845B-AB1B3F8C4C6A', '巡检'],
    ['996E1A72-158A-4DDD-8F70-5430DF1EC2A1', '末检'],
    ['66D60ECB-8B7D-4DDA-B98D-DC5E1000A40D', '销售出库检验'],
    ['89475305-3471-4E28-A203-0C5EB5E159D0', '自检'],
  ],
  Inspection_Type: [
    '免检',
    '抽检',
    ['93D59F71-A066-4D74-87AD-C56F32F12D40', '全检'],
    ['06466DA0-E5C9-47F2-ACFC-EDAE1734731C', 'SIP 方案抽检'],
  ],
  Inspection_Item: {
    root: 'F69D9E76-81E2-491B-AB6D-C1D1328D8FC0',
    entries: ['外径', '内径', '长度', '平面度 & 同轴度', '表面粗糙度', '硬度', '外观', '材质', '跌落试验'],
  },
  Inspection_Tool: {
    root: '26D879A0-7528-42C7-AA4C-9F2D6710AA34',
    entries: ['游标卡尺', '千分尺 (0–25 mm)', '百分表 & 平板', '粗糙度仪', '洛氏硬度计', '目视', '光谱仪'],
  },
  PSICustomer_Type: ['制造商', '经销商', '终端用户'],
  PSISupplier_Type: ['原材料', '委外加工商', '辅料 & 包装'],
  PSI_CustomerLevel: ['一级代理商', '二级代理商', '零售客户'],
  PSIFinance_Payment: ['月结', '款到发货', '预付 30%，余款发货前付清'],
  PSISalesOrder_Type: [['3B8D6654-1475-4A4B-B6FE-DE5B25E73AE3', '标准销售'], '样品', '备货 & 寄售'],
  PSIStockBill_OutType: {
    root: '04EB0283-E38B-40DB-AE68-D144BC5D00E8',
    entries: ['样品领用', '报废', '研发试制', '盘亏 & 其他'],
  },
  PSIStockBill_InType: {
    root: 'A996EB2C-08A9-46E0-A504-54F34342755E',
    entries: ['期初入库', '退料入库', '赠品 & 样品'],
  },
  BAS_MaterialFile_Type: ['图纸', '工艺文件', '检验标准', '客户资料'],
  Material_Color: ['本色', '黑色', '银白', 'RAL 7035 & 哑光', '红色（100% 不透明）'],
  Material_Grade: ['6061-T6', '6063-T5', '7075-T651'],
}
