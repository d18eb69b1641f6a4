/*
 * Defines the customer pages: a list, a details page, two forms for a new customer, one for
 * changing a customer, and one for the people who work there. The details page is the hub, leading
 * to the others by their page names as strings. The new and the changed customer share one header
 * and one set of checks, and differ in where values come from and what follows saving. Contact
 * persons are saved through a controller of their own.
 */
import {
  after,
  belongingTo,
  byUser,
  carried,
  dated,
  dependent,
  folded,
  form,
  fromMaster,
  inserts,
  long,
  looked,
  number,
  onceGiven,
  remark,
  required,
  shown,
  trimmed,
  typed,
  unsent,
  updates,
  type Field,
  type Save,
} from '../kit'
import { itsCompany, pagesOf, unit } from '../bills/bill'
import { classes, customerList, ofCustomer, people, province, recordForm, region, seller } from './customers'

/**
 * Shared by list and details; the details page adds the id by which a customer is loaded.
 */
const bill = { name: '客户', controller: '/CRCustomer', status: 'Formal' }

/** To whom the firm sells. */
export const CRCustomer = customerList(bill, {
  tabs: { 潜在客户: '01', 正式客户: '02' },
  details: 'CRCustomerDetails',
})

/**
 * Page names and keys are plain strings here. The person form is reached in two ways: 修改 hands
 * over the whole person, whereas 添加联系人 passes just the CustomerID.
 */
export const CRCustomerDetails = pagesOf({ ...bill, id: 'CustomerID' }).details({
  header: [
    { 客户编码: 'CustomerCode', 公司机构: 'CompanyName' },
    { 客户名称: 'CustomerName' },
    { 客户全称: { ...long('CustomerFullName'), repeats: true } },
    { 销售部门: 'DeptName', 销售人员: 'PersonName' },
  ],
  sections: [
    people([{ label: '修改', page: 'CRCustomerPersonCreate', whole: true }], {
      more: [
        { 家庭电话: 'HomePhone', 传真: 'Telefax' },
        { 性别: 'SexName', Email: 'Email' },
        { 联系地址: long('ContactAddress') },
        { 邮政编码: 'PostCode', 生日: 'Birthday' },
        { QQ: 'QQNumber', ICQ: 'ICQNumber', MSN: 'MSNNumber' },
        { 备注: long('Remark') },
      ],
      action: {
        label: '删除',
        path: '/CRCustomerPerson/Delete',
        confirm: '确认要删除联系人{RelatedName}吗？',
        done: '删除成功!',
        names: ['RelatedID', 'RelatedID'],
      },
    }),
    {
      title: '客户资料',
      pairs: [
        { 客户别称: 'CustomerNickName', 建交日期: 'RelationDate' },
        { 客户等级: 'ClientLevelName', 客户状态: 'ClientStatusName' },
        { 客户类型: 'ClientTypeName', 客户来源: 'ClientSourceName' },
        { 客户性质: 'ClientPropertyName', 所属行业: 'TradeName' },
        { 省份: 'ProvinceName', 城市: 'CityName' },
        { 地区: 'RegionName', 业务单元: 'BusinessTypeName' },
        { 联系人: 'ContactPerson', 电话: 'TelephoneCode' },
        { 手机号: 'MobileTeleCode', 邮政编码: 'PostCode' },
        { 传真: 'Fax', Email: 'Email' },
        { 网址: 'WorkNet' },
        { 联系地址: long('ContactAddress') },
        { 邮政地址: long('PostAddress') },
        { 备注: long('Remark') },
      ],
    },
    {
      title: '企业信息',
      pairs: [
        { 开户银行: 'BankName' },
        { 开户支行: 'BranchBankName' },
        { 银行账号: 'BankAccountNumber' },
        { 税务登记号: 'TaxRegistryNumber' },
        { 法人代表: 'FictPerson', 成立年月: 'EstablishMonth' },
        { 企业性质: 'CompanyProperty', 企业规模: 'EnterpriseScale' },
        { 固定资产: 'FixedCaptial', 员工人数: 'Persons' },
        { 年营业额: 'Turnover', 财务状况: 'FinanceStatus' },
      ],
    },
  ],
  actions: [
    {
      label: '删除',
      kind: 'delete',
      path: '/CRCustomer/Delete',
      confirm: '确认要删除客户{CustomerCode}吗？',
      done: '删除成功!',
      then: 'close',
      // Deleting is offered whatever the status of the customer, as is editing below.
      when: () => true,
    },
  ],
  edit: { page: 'CRCustomerUpdate', when: () => true },
  opens: [
    { label: '新建客户', page: 'CRCustomerCreate-1', turns: true },
    { label: '添加联系人', page: 'CRCustomerPersonCreate', extras: ['CustomerID'] },
  ],
})

// --- the customer ------------------------------------------------------------------------------------

const [level, status, type, source, property] = classes
/**
 * The city is bound to the province twice: here, so that another province empties it, and in the
 * header through after. Both have to name the same province field. The helper returns a list, of
 * which the first entry is taken.
 */
const [city] = belongingTo(province)(dependent('City', '城市', 'ProvinceCode', 'Citys'))
/** An empty one is sent as 0. */
const orNought = <Key extends string>(field: Field<Key>): Field<Key> => ({ ...field, ifEmpty: 0 })

/**
 * The business unit is a parameter because it can be chosen freely for a new customer, but for an
 * existing one only while it has none. CustomerCode is trimmed since the server may pad it: 'K1  '
 * becomes 'K1', and typing doesn't continue behind the blanks.
 */
const header = (businessUnit: typeof unit) => [
  dated('RelationDate', '建交日期'),
  ...carried('CustomerID'),
  trimmed(typed('CustomerCode', '客户编码')),
  typed('CustomerName', '客户名称'),
  typed('CustomerFullName', '客户全称'),
  typed('CustomerNickName', '客户别称'),
  itsCompany,
  businessUnit,
  ...seller,
  ...folded('客户分类')(
    level,
    status,
    source,
    type,
    property,
    province,
    ...after(province)(city),
    region,
    fromMaster('Trade', '所属行业'),
  ),
  ...folded('联系信息')(
    typed('ContactAddress', '联系地址'),
    typed('PostCode', '邮政编码'),
    typed('ContactPerson', '联系人'),
    typed('TelephoneCode', '电话'),
    typed('MobileTeleCode', '手机号'),
    typed('PostAddress', '邮政地址'),
    typed('Fax', '传真'),
    typed('WorkNet', '网址'),
    typed('Email', 'Email'),
  ),
  ...folded('银行与税务')(
    looked('Bank', '开户银行', 'Bank'),
    typed('BranchBankName', '开户支行'),
    typed('BankAccountNumber', '银行账号'),
    typed('TaxRegistryNumber', '税务登记号'),
  ),
  ...folded('企业信息')(
    typed('FictPerson', '法人代表'),
    typed('EstablishMonth', '成立年月'),
    typed('CompanyProperty', '企业性质'),
    orNought(typed('EnterpriseScale', '企业规模')),
    orNought(number('FixedCaptial', '固定资产')),
    orNought(number('Persons', '员工人数')),
    orNought(number('Turnover', '年营业额')),
    typed('FinanceStatus', '财务状况'),
  ),
  remark('Remark', '备注', '输入'),
]

/**
 * Both the new and the changed customer are held to these. A customer stored without a business
 * unit is therefore asked for one when changed, which is why the field is editable in that case.
 */
const checks = {
  CustomerName: required,
  CustomerFullName: required,
  CustomerNickName: required,
  DeptCode: required,
  PersonCode: required,
  BusinessTypeID: required,
  ContactPerson: required,
}

/**
 * The two forms for a new customer are the same except for what happens once it has been saved.
 */
const create = (then: Save['then']) =>
  form({
    title: '新建客户',
    header: header(unit),
    sources: byUser,
    checks,
    saves: inserts('/CRCustomer/Insert', then),
  })

/**
 * After saving, the new customer's details page is shown, found by its CustomerID.
 */
export const CRCustomerCreate = create({ shows: 'CRCustomerDetails', by: 'CustomerID' })

/** For whoever looks at another customer, and goes on with the new one. */
const createBeside = create('hand over')
/**
 * The hyphen makes the name impossible for a variable, so it is given as a string in the export.
 * It has to match the page named under 新建客户 on the details page.
 */
export { createBeside as 'CRCustomerCreate-1' }

/**
 * Starts from the stored record instead of the user's own defaults, hence no sources. CustomerID
 * is carried in the header without being shown as something to fill in, so that the update tells
 * which customer is meant.
 */
export const CRCustomerUpdate = form({
  title: '修改客户',
  corrects: '/CRCustomer/getOne',
  header: header(onceGiven(unit)),
  checks,
  saves: updates('/CRCustomer/Update'),
})

// --- the people there --------------------------------------------------------------------------------

/** They are records of their own, with a controller of their own. */
export const CRCustomerPersonCreate = recordForm({
  name: '联系人',
  controller: '/CRCustomerPerson',
  about: ['CustomerID'],
  // Renames the key: a CustomerID of '7' becomes { id: '7' }.
  by: ({ CustomerID }) => ({ id: CustomerID }),
  fills: ofCustomer,
  header: [
    ...unsent(
      shown('CustomerCode', '客户编码'),
      shown('CustomerName', '客户名称'),
      shown('PersonCode', '销售人员', 'PersonName'),
    ),
    ...carried('CustomerID', 'RelatedID'),
    typed('RelatedName', '联系人'),
    looked('Sex', '性别', 'Sex'),
    typed('RelatedTitle', '称谓'),
    typed('OfficePhone', '办公电话'),
    typed('Department', '部门'),
    typed('Position', '职务'),
    dated('Birthday', '生日'),
    typed('HomePhone', '家庭电话'),
    typed('TeleMobile', '手机'),
    typed('Telefax', '传真'),
    typed('Email', 'Email'),
    typed('ContactAddress', '联系地址'),
    typed('PostCode', '邮政编码'),
    typed('QQNumber', 'QQ'),
    typed('ICQNumber', 'ICQ'),
    typed('MSNNumber', 'MSN'),
    remark('Remark', '备注', '输入'),
  ],
  checks: { RelatedName: required },
})
