import type { Dictionaries } from '../engine'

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
  InspectionApply_Type: ['来料检验', '过程检验', '成品检验', '委外检验'],
  Inspection_Type: ['免检', '抽检', '全检'],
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
