import { belongingTo, folded, mostly, typed, type Field } from '../kit'

/** How the other party of a bill can be reached. */

/** Whatever a bill calls its partner. */
const partner = { key: 'BaccCode' }
/** Each has addresses, telephones and accounts of his own. */
export const ofPartner = belongingTo(partner)
/** Who else has to do with the bill is mostly the partner himself. */
export const mostlyPartner = mostly(partner)
/** The waybill and the driver are the carrier's. */
export const ofCarrier = belongingTo({ key: 'TrafficUnitCode' })
export const itsDriver = ofCarrier(
  typed('DriverCode', '司机编号'),
  typed('DriverName', '司机姓名'),
  typed('DriverPhoneCode', '司机电话'),
  typed('VehicleCode', '车牌号'),
)

/** The keys of the fields begin with `whose`. */
export const reach = <Whose extends string>(whose: Whose) =>
  ofPartner(
    typed(`${whose}ContactPerson`, '联系人'),
    typed(`${whose}TelephoneCode`, '电话'),
    typed(`${whose}MobileTeleCode`, '手机号'),
    typed(`${whose}PostCode`, '邮政编码'),
    typed(`${whose}PostAddress`, '邮政地址'),
    typed(`${whose}Fax`, '传真'),
    typed(`${whose}Email`, 'Email'),
  )

const contactAt = <Key extends string>(address: Field<Key>) =>
  folded('联系信息')(...ofPartner(address), ...reach(''))
export const contact = contactAt(typed('ArriveAddress', '送货地址'))
/** Scanned bills know where somebody sits, not where the goods go. */
export const officeContact = contactAt(typed('ContactAddress', '联系地址'))

/** How the firm's own seller is reached. */
export const sellerReach = folded('联系信息')(
  typed('SellingPhone', '销售电话'),
  typed('SellingMobile', '销售手机'),
  typed('SellingEmail', '销售Email'),
)

/** How the other party is reached, where a page has a part for that alone. */
export const contactRows = [
  { 联系人: 'ContactPerson', 电话: 'TelephoneCode' },
  { 手机号码: 'MobileTeleCode', 邮政编码: 'PostCode' },
  { 传真: 'Fax', Email: 'Email' },
] as const
