/*
 * Keeps the firm's customers with their contact persons and follow-up talks, and answers the calls
 * that list, show and change them. The starting set is generated on first use from the master
 * lists and the people and talks tables, then held in one array that all calls share and change in
 * place. Each customer is tied to its master item by object identity, so a saved change must reach
 * that same item for the pickers to see it. Saving checks the record first, throws a Refusal if
 * something is wrong, and touches the shared data only afterwards.
 */
import type { Firm, Module } from '../../firm.ts'
import { paged, Refusal, text, type Answer, type Row } from '../../answers.ts'
import { picked } from '../../bills/cites.ts'
import { words } from '../../bills/kinds.ts'
import { checkCodes, storedRow } from '../../bills/saves.ts'
import { matching } from '../../bills/search.ts'
import { itemOf, lists, listsChanged, named, type Item } from '../../masters.ts'
import { daysAfter, daysAgo, random } from '../../random.ts'
import { people, talks } from './people.ts'

/** To whom the firm sells, who works there, and what has been spoken with them. */

export const customerLists: Module['lists'] = {
  ClientLevel: ['客户等级', 'A级 B级 C级'],
  ClientStatus: ['客户状态', '意向 试样 合作中 停止合作'],
  ClientType: ['客户类型', '整机厂 终端用户 经销商'],
  ClientSource: ['客户来源', '展会 老客户介绍 网络询盘 上门开发'],
  ClientProperty: ['客户性质', '国有企业 民营企业 外资企业 个体工商户'],
  Trade: ['所属行业', '通用机械 工程机械 农业机械 包装机械 泵阀 电子装备 船舶'],
  ContactCategory: ['联系类别', '首次接洽 技术交流 报价跟进 订单跟催 售后回访'],
  ContactWay: ['联系方式', '电话 微信 邮件 视频会议 上门拜访 展会'],
}

/**
 * These lists work both ways: saved demands every field named here in a request and drops the
 * others. A field added here must therefore be sent by the form as well, or saving is refused.
 */
const FIELDS = {
  customer: `RelationDate CustomerID CustomerCode CustomerName CustomerFullName CustomerNickName CompanyID
    BusinessTypeID DeptCode PersonCode ClientLevelCode ClientStatusCode ClientSourceCode ClientTypeCode
    ClientPropertyCode ProvinceCode CityCode RegionCode TradeCode ContactAddress PostCode ContactPerson TelephoneCode
    MobileTeleCode PostAddress Fax WorkNet Email BankCode BranchBankName BankAccountNumber TaxRegistryNumber FictPerson
    EstablishMonth CompanyProperty EnterpriseScale FixedCaptial Persons Turnover FinanceStatus Remark`,
  person: `CustomerID RelatedID RelatedName SexCode RelatedTitle OfficePhone Department Position Birthday HomePhone
    TeleMobile Telefax Email ContactAddress PostCode QQNumber ICQNumber MSNNumber Remark`,
  touch: `CustomerID TouchID TouchTime RelatedID ContactCategoryCode ContactWayCode PersonCode TouchTxt Remark
    NextContactTime`,
}

/** What bills take over of a customer. */
const ON_BILLS = `ContactAddress ContactPerson TelephoneCode MobileTeleCode PostCode PostAddress Fax Email
  BankAccountNumber BranchBankName`

/**
 * Joins the master item with what only these pages know about the customer.
 */
interface Customer {
  /** By which the pickers know it. */
  item: Item
  /**
   * Replaced as a whole when the customer is updated, so fetch it anew instead of holding on to
   * it.
   */
  header: Row
  /**
   * Changed in place, like touches; the calls add to and cut from these very arrays.
   */
  people: Row[]
  touches: Row[]
  /** How far the salespeople have got, once they have spoken with somebody. */
  stage: string
}

/**
 * The name has to exist in the list, since a miss ends in a TypeError and not in a Refusal.
 */
const codeIn = (list: string, name: unknown) => lists[list]!.find(item => item.name === name)!.code

/**
 * One counter numbers persons and talks alike, so their ids never coincide. It starts afresh with
 * the module.
 */
let last = 0
const newId = () => String(++last)

// --- who there is at the start -----------------------------------------------------------------------

const tableOf = (lines: string) =>
  lines
    .trim()
    .split('\n')
    .map(line => line.split('|'))

/**
 * Place counts through customers and then prospects, and it picks the row of the people table.
 * That table needs a row for each of them in the same order, or taking it apart fails.
 */
function customerOf(item: Item, place: number): Customer {
  const { one, whole, digits, likely } = random('customer ' + item.code)
  const isNew = lists.Prospect!.includes(item)
  const [nickName, ...staff] = tableOf(people)[place]!
  // The city is found by its name at the start of the address, and the province and region follow
  // from it. An address that begins with no known city breaks the generation.
  const city = lists.City!.find(({ name }) => text(item.more.ContactAddress).startsWith(name + '市'))!
  const province = itemOf('ProvinceCode', city.more.ProvinceCode)!
  const unit = one(lists.BusinessType!)
  const seller = one(lists.Person!.filter(({ more }) => more.DeptCode === codeIn('Dept', '销售部')))
  const classes = ['ClientLevel', 'ClientSource', 'ClientType', 'ClientProperty', 'Trade', 'Bank']
  // Ids follow the place: the first customer gets 2001, the eleventh 2011.
  const CustomerID = String(2001 + place)
  const site = `www.${item.code.toLowerCase()}.example.com`
  // Starts from the address data of the master item; fields set further down override those of the
  // same name. What FIELDS.customer does not name is dropped at the end.
  const header: Row = {
    ...item.more,
    RelationDate: daysAgo(isNew ? whole(5, 60) : whole(400, 3000)),
    ...{ CustomerID, CustomerCode: item.code, CustomerName: item.name, CustomerFullName: item.name },
    CustomerNickName: nickName,
    ...{ BusinessTypeID: unit.code, CompanyID: unit.more.CompanyID },
    ...{ PersonCode: seller.code, DeptCode: seller.more.DeptCode },
    ...Object.fromEntries(classes.map(list => [list + 'Code', one(lists[list]!).code])),
    ClientStatusCode: codeIn('ClientStatus', isNew ? '意向' : '合作中'),
    ...{ CityCode: city.code, ProvinceCode: province.code, RegionCode: province.more.RegionCode },
    WorkNet: site,
    TaxRegistryNumber: `91${digits(6)}MA${digits(8)}`,
    FictPerson: one(['沈伯年', '程凤仪', '陆远航', '尤建业']),
    EstablishMonth: `${whole(1985, 2019)}-0${whole(1, 9)}`,
    CompanyProperty: one(['有限责任公司', '股份有限公司', '集体企业']),
    EnterpriseScale: one(['大型', '中型', '小型']),
    ...{ FixedCaptial: whole(3, 400) * 100, Persons: whole(20, 1800), Turnover: whole(8, 900) * 100 },
    FinanceStatus: one(['良好', '一般', '付款偏慢']),
    Remark: likely(0.4) ? '每年12月15日至次年1月5日停止收货；发票须注明对方订单号，随货附出厂检验报告。' : '',
  }

  const workers = staff.map((person, place): Row => {
    // A person is five words parted by blanks, so none of the five may contain a blank itself.
    const [RelatedName, sex, RelatedTitle, Department, Position] = person.split(' ')
    return {
      ...{ CustomerID, RelatedID: newId(), RelatedName, RelatedTitle, Department, Position },
      SexCode: codeIn('Sex', sex),
      OfficePhone: `${text(item.more.TelephoneCode)}-8${place + 1}0${whole(1, 9)}`,
      TeleMobile: place ? `1380000${digits(4)}` : item.more.MobileTeleCode,
      Telefax: item.more.Fax,
      Email: `${item.code.toLowerCase()}.${place + 1}@example.com`,
      ...{ ContactAddress: item.more.ContactAddress, PostCode: item.more.PostCode },
      ...{ Birthday: likely(0.3) ? `198${digits(1)}-0${whole(1, 9)}-1${digits(1)}` : '' },
      HomePhone: place ? '' : text(item.more.TelephoneCode).replace(/.{4}$/, '0716'),
      QQNumber: `${place + 1}0${item.more.PostCode}`,
      ...(place
        ? { ICQNumber: '', MSNNumber: '' }
        : { ICQNumber: '20716', MSNNumber: `${item.code}@example.com` }),
      Remark: likely(0.3) ? '上午开会，下午两点以后联系' : '',
    }
  })

  // The newest firms have not been called yet.
  const spoken = place % 9 === 8 || (isNew && place % 2) ? 0 : whole(1, 4)
  // The talks lie 17 days apart plus a draw of 1 to 12: the first is 1 to 12 days old, the second
  // 18 to 29. The ranges do not overlap, so the array begins with the latest talk.
  const touches = Array.from({ length: spoken }, (_, turn): Row => {
    const [category, way, TouchTxt, Remark] = one(tableOf(talks))
    const TouchTime = daysAgo(turn * 17 + whole(1, 12))
    return {
      ...{ CustomerID, TouchID: newId(), RelatedID: one(workers).RelatedID, PersonCode: seller.code },
      ContactCategoryCode: codeIn('ContactCategory', category),
      ContactWayCode: codeIn('ContactWay', way),
      ...{ TouchTime, TouchTxt, Remark, NextContactTime: daysAfter(TouchTime, whole(7, 30)) },
    }
  })
  // Established customers run through eight stages by place, so place 10 takes index 2 and gets
  // 02. The stage shows in the follow-up list only if there are talks; otherwise the customer
  // counts as 01.
  const stage = isNew ? '02' : ['03', '03', '02', '03', '04', '03', '03', '05'][place % 8]!
  return { item, header: picked(FIELDS.customer, header), people: workers, touches, stage }
}

/**
 * Filled at the first call and kept, since saved changes live in this array alone. Building it
 * again would lose them and give out new ids. It belongs to the module and not to a firm, so a
 * change made through one firm shows in the others.
 */
let known: Customer[] | undefined
/** Like all master data they are the same for every server. */
export const customers = () => (known ??= [...lists.Customer!, ...lists.Prospect!].map(customerOf))

// --- what can be asked -------------------------------------------------------------------------------

function find(id: unknown) {
  // Ids are kept as text and compared strictly, hence the conversion of what was asked for.
  const customer = customers().find(({ header }) => header.CustomerID === text(id))
  if (!customer) throw new Refusal('客户不存在或已被删除')
  return customer
}

function findIn(rows: Row[], key: string, id: unknown, title: string) {
  const row = rows.find(row => row[key] === text(id))
  if (!row) throw new Refusal(`${title}不存在或已被删除`)
  return row
}

/** What everything that is kept about a customer tells of the customer. */
const about = ({ header }: Customer) =>
  named(picked('CustomerID CustomerCode CustomerName PersonCode', header))

/**
 * The record itself is spread last, so its own fields win over those of the customer, such as
 * PersonCode on a talk.
 */
const peopleAt = (customer: Customer) => customer.people.map(row => named({ ...about(customer), ...row }))

/**
 * Refuses a person who is not with this customer, and savedTouch calls it for that refusal alone.
 */
const aboutPerson = (customer: Customer, id: unknown) =>
  picked(
    'RelatedID RelatedName RelatedTitle Department Position',
    findIn(customer.people, 'RelatedID', id, '联系人'),
  )

/** Customers by the state in which somebody looks at them. */
const listed = (
  controller: string,
  status: string,
  states: string[],
  stateOf: (customer: Customer) => string,
): NonNullable<Module['calls']> => ({
  // Counts over all customers, whatever the list is filtered by. The codes go out padded to four
  // characters: 01 is followed by two blanks.
  [controller + '/getStatusDetail']: () => ({
    code: 200,
    data: states.map(state => ({
      [status + 'StatusCode']: state.padEnd(4),
      [status + 'StatusCount']: customers().filter(customer => stateOf(customer) === state).length,
    })),
  }),
  // Without a wanted state all customers pass; the other conditions are then matched against the
  // header, and names are added just for the rows of the page.
  [controller + '/getList'](body) {
    const wanted = text(body[status + 'StatusCode'])
    const found = customers().filter(customer => !wanted || stateOf(customer) === wanted)
    return paged(
      matching(found, body, ({ header }) => [header]),
      body.page,
      ({ header }) => named(header),
    )
  },
  [controller + '/OverviewDetail']: ({ id }) => ({
    code: 200,
    data: { OverviewDetailTable: peopleAt(find(id)) },
  }),
})

const one = (row: Row): Answer => ({ code: 200, data: { MainTable: [row] } })
/**
 * One object shared by all calls that have nothing to tell, so it must not be changed.
 */
const done: Answer = { code: 200 }

// --- what is saved -----------------------------------------------------------------------------------

const isDate = (value: unknown) => /^\d{4}-\d\d-\d\d$/.test(text(value))

/** A record that comes whole, with all that it needs: each field with what the user calls it. */
function saved({ map }: Row, fields: string, required: Record<string, string>, dates: string[]): Row {
  // Object turns a missing map into an empty record, so the request ends in a refusal about a
  // missing field.
  const row = storedRow(Object(map) as Row)
  // A missing key and an empty value are different matters: the first is refused here for every
  // field, the second below and just for the required ones.
  for (const field of words(fields)) if (!(field in row)) throw new Refusal(`缺少字段${field}`)
  for (const [field, title] of Object.entries(required)) if (!row[field]) throw new Refusal(`请填写${title}`)
  // An empty date passes, as with a birthday nobody knows; required dates have been caught before.
  for (const field of dates)
    if (row[field] && !isDate(row[field])) throw new Refusal(`“${text(row[field])}”不是日期`)
  // The customer's own id and code are blanked for this check alone; the returned row keeps them,
  // and the callers look them up or compare them themselves.
  checkCodes({ ...row, CustomerID: '', CustomerCode: '' })
  return picked(fields, row)
}

/**
 * The item is given on an update, so that the customer does not collide with itself; a new
 * customer has none.
 */
function savedCustomer(body: Row, item?: Item): Row {
  const row = saved(
    body,
    FIELDS.customer,
    {
      ...{ CustomerName: '客户名称', CustomerFullName: '客户全称', CustomerNickName: '客户别称' },
      ...{
        DeptCode: '销售部门',
        PersonCode: '销售人员',
        BusinessTypeID: '业务单元',
        ContactPerson: '联系人',
      },
    },
    ['RelationDate'],
  )
  // Digits with an optional fraction pass, such as 12 or 12.5. An empty value or -3 is refused,
  // which makes these three fields required too.
  for (const field of ['FixedCaptial', 'Persons', 'Turnover'])
    if (!/^\d+(\.\d+)?$/.test(text(row[field]))) throw new Refusal(`“${text(row[field])}”不是数字`)
  // Has to come after saved, which has refused an empty unit by then; the lookup here does not
  // allow for a miss.
  if (itemOf('BusinessTypeID', row.BusinessTypeID)!.more.CompanyID !== row.CompanyID)
    throw new Refusal('业务单元不属于所选公司机构')
  // Code and name must both be unique among customers and prospects.
  for (const other of customers()) {
    if (other.item === item) continue
    if (other.item.code === row.CustomerCode) throw new Refusal(`客户编码“${other.item.code}”已被使用`)
    if (other.item.name === row.CustomerName) throw new Refusal(`客户“${other.item.name}”已经存在`)
  }
  return row
}

/** Whoever chooses the customer for a bill finds what has been saved. */
function tellPickers({ item, header }: Customer) {
  // The item is changed and not replaced, because the master lists hold the same object. The lists
  // are reported as changed once it has its new values.
  Object.assign(item, { code: header.CustomerCode, name: header.CustomerName })
  Object.assign(item.more, picked(ON_BILLS, header))
  listsChanged()
}

/**
 * Quotes refer to a customer by code, so a customer with a quote made since the start may neither
 * change its code nor be deleted. Quotes marked as began do not count; established customers count
 * as trading in any case.
 */
const isTrading = ({ item }: Customer, firm: Firm) =>
  lists.Customer!.includes(item) ||
  firm.book('XSQuote').bills.some(({ began, header }) => !began && header.BaccCode === item.code)

const customerCalls: Module['calls'] = {
  ...listed('/CRCustomer', 'Formal', ['01', '02'], ({ item }) =>
    lists.Customer!.includes(item) ? '02' : '01',
  ),
  '/CRCustomer/getOne'({ id }) {
    const customer = find(id)
    return { code: 200, data: { MainTable: [named(customer.header)], SubTable: peopleAt(customer) } }
  },
  '/CRCustomer/Insert'(body) {
    // The checks run before anything is added, so a refusal leaves the lists as they were.
    const row = savedCustomer(body)
    if (row.CustomerID) throw new Refusal('客户已保存，请勿重复保存')
    // The new id is one above the highest: after 2040 comes 2041, and without a code of its own
    // the customer becomes K2041.
    const CustomerID = String(Math.max(...customers().map(({ header }) => Number(header.CustomerID))) + 1)
    const CustomerCode = text(row.CustomerCode) || 'K' + CustomerID
    const item: Item = { code: CustomerCode, name: text(row.CustomerName), more: {} }
    const header = { ...row, CustomerID, CustomerCode }
    const customer: Customer = { item, header, people: [], touches: [], stage: '02' }
    // The newcomer goes to the front of both lists with the same item in each. It enters as a
    // prospect, so its formal state is 01.
    customers().unshift(customer)
    lists.Prospect!.unshift(item)
    tellPickers(customer)
    return { code: 200, data: { CommonReturnInfoTable: [{ ReturnBillCode: CustomerID }] } }
  },
  '/CRCustomer/Update'(body, firm) {
    const customer = find(Object(body.map).CustomerID)
    const row = savedCustomer(body, customer.item)
    // Compares with the code still on the item, so it must run before tellPickers overwrites that.
    if (row.CustomerCode !== customer.item.code && isTrading(customer, firm))
      throw new Refusal('已有业务往来，客户编码不能修改')
    customer.header = row
    tellPickers(customer)
    return done
  },
  '/CRCustomer/Delete'({ CustomerID }, firm) {
    const customer = find(CustomerID)
    const { item } = customer
    // Besides protecting bills, this ensures that the item is a prospect. Otherwise indexOf below
    // would give -1 and splice would cut the last prospect instead.
    if (isTrading(customer, firm)) throw new Refusal(`客户${item.code}已有业务往来，不能删除`)
    customers().splice(customers().indexOf(customer), 1)
    lists.Prospect!.splice(lists.Prospect!.indexOf(item), 1)
    listsChanged()
    return done
  },
}

const savedPerson = (body: Row) =>
  saved(body, FIELDS.person, { CustomerID: '客户', RelatedName: '联系人' }, ['Birthday'])

const personCalls: Module['calls'] = {
  '/CRCustomerPerson/Initialize': ({ id }) => one(about(find(id))),
  '/CRCustomerPerson/Insert'(body) {
    const row = savedPerson(body)
    if (row.RelatedID) throw new Refusal('联系人已保存，请勿重复保存')
    // The customer is looked up before the push, so a person for an unknown customer is refused.
    // The new id overrides the empty one that was sent.
    find(row.CustomerID).people.push({ ...row, RelatedID: newId() })
    return done
  },
  '/CRCustomerPerson/Update'(body) {
    const row = savedPerson(body)
    // The person keeps its object and its place in the list. It is sought among the people of the
    // customer named in the record, so an update cannot move it to another one.
    Object.assign(findIn(find(row.CustomerID).people, 'RelatedID', row.RelatedID, '联系人'), row)
    return done
  },
  '/CRCustomerPerson/Delete'({ CustomerID, RelatedID }) {
    const { people, touches } = find(CustomerID)
    const person = findIn(people, 'RelatedID', RelatedID, '联系人')
    // A talk shows the person it was held with, and getOne refuses the whole customer if that
    // person is gone. Hence somebody with talks has to stay.
    if (touches.some(touch => touch.RelatedID === person.RelatedID))
      throw new Refusal(`联系人${text(person.RelatedName)}已有跟进记录，不能删除`)
    people.splice(people.indexOf(person), 1)
    return done
  },
}

function savedTouch(body: Row) {
  const row = saved(
    body,
    FIELDS.touch,
    {
      ...{ CustomerID: '客户', RelatedID: '联系人', TouchTime: '联系日期', ContactCategoryCode: '联系类别' },
      ...{ ContactWayCode: '联系方式', TouchTxt: '沟通内容', NextContactTime: '下次联系日期' },
    },
    ['TouchTime', 'NextContactTime'],
  )
  // Beyond the form, both the customer and the person must exist, and the person must work there.
  // The touches returned are the customer's own array, so callers change the stored talks
  // directly.
  const customer = find(row.CustomerID)
  aboutPerson(customer, row.RelatedID)
  return { row, touches: customer.touches }
}

const touchCalls: Module['calls'] = {
  ...listed('/CRCustomerTouch', 'Touch', ['01', '02', '03', '04', '05'], ({ touches, stage }) =>
    touches.length ? stage : '01',
  ),
  '/CRCustomerTouch/getOne'({ id }) {
    const customer = find(id)
    // The map makes a new array, so sorting the latest first leaves the stored order alone.
    const TouchTable = customer.touches
      .map(row => named({ ...about(customer), ...aboutPerson(customer, row.RelatedID), ...row }))
      .sort((one, other) => text(other.TouchTime).localeCompare(text(one.TouchTime)))
    return {
      code: 200,
      data: { MainTable: [named(customer.header)], SubTable: peopleAt(customer), TouchTable },
    }
  },
  '/CRCustomerTouch/Initialize'({ CustomerID, RelatedID }) {
    // Gives a new talk its customer and person filled in, and refuses if either is unknown.
    const customer = find(CustomerID)
    return one({ ...about(customer), ...aboutPerson(customer, RelatedID) })
  },
  '/CRCustomerTouch/Insert'(body) {
    const { row, touches } = savedTouch(body)
    if (row.TouchID) throw new Refusal('跟进记录已保存，请勿重复保存')
    touches.push({ ...row, TouchID: newId() })
    return done
  },
  '/CRCustomerTouch/Update'(body) {
    const { row, touches } = savedTouch(body)
    Object.assign(findIn(touches, 'TouchID', row.TouchID, '跟进记录'), row)
    return done
  },
  '/CRCustomerTouch/Delete'({ CustomerID, TouchID }) {
    const { touches } = find(CustomerID)
    // The talk is looked up before splice runs, so an unknown id is refused and nothing is cut.
    touches.splice(touches.indexOf(findIn(touches, 'TouchID', TouchID, '跟进记录')), 1)
    return done
  },
}

/**
 * The three groups have different path prefixes, so no spread overrides a call of another.
 */
export const calls: Module['calls'] = { ...customerCalls, ...personCalls, ...touchCalls }
