/*
 * Declares the list, the details and the entry form for talks with customers, as plain data that
 * shared builders turn into pages. The list leads to the details of one customer, and these lead
 * to the form, either to change a talk or to add the next one. The pages know each other by
 * strings, so a renamed export needs the same change wherever its name is quoted.
 */
import { carried, dated, fromMaster, long, remark, required, shown, unsent, type Door } from '../kit'
import { pagesOf } from '../bills/bill'
import { customerList, ofCustomer, people, recordForm } from './customers'

/**
 * The details add the id CustomerID to this: they are about a customer, not about one talk, so
 * deleting a talk has to name its TouchID separately.
 */
const bill = { name: '客户跟进', controller: '/CRCustomerTouch', status: 'Touch' }

/**
 * Offered both on a talk and on a person. The two extras are the keys that the form lists under
 * `about`, so the two lists must change together.
 */
const followUp: Door = { label: '跟进', page: 'CRCustomerTouchCreate', extras: ['CustomerID', 'RelatedID'] }

/** Who has talked to a customer, and when somebody is to do so again. */
export const CRCustomerTouch = customerList(bill, {
  tabs: { 未联系: '01', 跟进中: '02', 已成交: '03', 已暂停: '04', 已流失: '05' },
  details: 'CRCustomerTouchDetails',
})

export const CRCustomerTouchDetails = pagesOf({ ...bill, id: 'CustomerID' }).details({
  header: [
    { 客户编码: 'CustomerCode', 客户等级: 'ClientLevelName' },
    { 客户名称: 'CustomerName' },
    { 销售部门: 'DeptName', 销售人员: 'PersonName' },
    { 联系地址: long('ContactAddress') },
  ],
  sections: [
    {
      title: '跟进记录',
      table: 'TouchTable',
      always: true,
      line: {
        title: '{TouchTime} {RelatedName}',
        pairs: [
          { 联系类别: 'ContactCategoryName', 联系方式: 'ContactWayName' },
          { 沟通内容: long('TouchTxt') },
          { 下次联系: 'NextContactTime', 销售人员: 'PersonName' },
          { 备注: long('Remark') },
        ],
      },
      opens: [{ label: '修改', page: 'CRCustomerTouchCreate', whole: true }, followUp],
      action: {
        label: '删除',
        path: '/CRCustomerTouch/Delete',
        confirm: '是否删除当前跟进记录?',
        done: '删除成功!',
        names: ['TouchID', 'TouchID'],
      },
    },
    { ...people([followUp]), optional: true },
  ],
  actions: [],
})

/**
 * The six `unsent` fields only show whom the talk is about; the ids that tie it to the customer
 * and the person stand outside that wrapper. A field made by `fromMaster` is checked under its
 * name with Code added, so ContactWay is checked as ContactWayCode.
 */
export const CRCustomerTouchCreate = recordForm({
  name: '跟进记录',
  controller: '/CRCustomerTouch',
  about: ['CustomerID', 'RelatedID'],
  fills: [...ofCustomer, 'RelatedID', 'RelatedName', 'RelatedTitle', 'Department', 'Position'],
  header: [
    ...unsent(
      shown('CustomerCode', '客户编码'),
      shown('CustomerName', '客户名称'),
      shown('RelatedName', '联系人'),
      shown('RelatedTitle', '称谓'),
      shown('Department', '部门'),
      shown('Position', '职务'),
    ),
    ...carried('CustomerID', 'TouchID'),
    dated('TouchTime', '联系日期'),
    ...carried('RelatedID'),
    fromMaster('ContactCategory', '联系类别'),
    fromMaster('ContactWay', '联系方式'),
    shown('PersonCode', '销售人员', 'PersonName'),
    remark('TouchTxt', '沟通内容', '输入'),
    remark('Remark', '备注', '输入'),
    dated('NextContactTime', '下次联系'),
  ],
  checks: {
    TouchTime: required,
    ContactCategoryCode: required,
    ContactWayCode: required,
    TouchTxt: required,
    NextContactTime: '请填写下次联系日期',
  },
})
