import { text, type Row } from './answers.ts'
import { goodsOf, goodsRow, lists, named } from './masters.ts'
import { rounded } from './packages.ts'

/** How goods of the firm's own make are made; everything that production tells of them follows from here. */
interface Recipe {
  branch: string
  /** Process | minutes a piece | what is done | 检 when it is inspected, 外 when others do it. */
  steps: string
  /** Goods | model | how much of them goes into one piece. */
  parts: string
}

const recipes: Record<string, Recipe> = {
  传动主轴: {
    branch: '主轴',
    steps: `
下料|4|锯切棒料，两端各留2
车削|18|粗车外圆及端面，留磨量0.3|检
铣削|9|铣键槽 8×7×40
磨削|15|精磨轴承位 Φ40k6|检`,
    parts: `
45#圆钢|Φ50×6000|12.6`,
  },
  减速机从动齿轮: {
    branch: '减速机',
    steps: `
下料|3|锯切棒料
车削|14|车齿坯，内孔留磨量0.2
滚齿|22|滚齿 M3 Z48|检
去毛刺|3|齿端倒角并去毛刺`,
    parts: `
40Cr圆钢|Φ65×6000|5.4`,
  },
  行星架组件: {
    branch: '减速机',
    steps: `
铣削|25|铣三处行星轮轴孔端面
钻孔|12|钻孔攻丝 4×M8
去毛刺|4|去毛刺并清洗|检`,
    parts: `
Q235B钢板|10×1500×6000|8.2
内六角圆柱头螺钉|M8×30|4`,
  },
  丝杠螺母座: {
    branch: '主轴',
    steps: `
铣削|16|精铣底面及两侧面|检
钻孔|8|钻沉孔 4×Φ9`,
    parts: `
铝棒6061|Φ40×3000|1.8`,
  },
  数控车床主轴单元: {
    branch: '主轴',
    steps: `
热处理|12|主轴轴颈高频淬火 HRC50-55|检外
磨削|35|精磨锥孔及轴承位|检
装配|90|压装轴承，注入油脂
检验|45|4500转跑合2小时，测温升与跳动|检
包装|10|涂防锈油后装箱`,
    parts: `
传动主轴|HX500-01-03|1
角接触球轴承|7008AC|2
骨架油封|TC 40×62×8|2
锂基润滑脂|2号|0.15
熏蒸木箱|1200×800×900|1`,
  },
  行星减速机: {
    branch: '减速机',
    steps: `
热处理|8|齿轮渗碳淬火 HRC58-62|检外
装配|40|装配行星架及齿圈
检验|12|加载试验，测回程间隙|检
包装|5|装纸箱`,
    parts: `
行星架组件|HX-XJ-120|1
减速机从动齿轮|M3 Z48|3
深沟球轴承|6204-2RS|2
O型圈|<Φ20×2.4> 丁腈 & 耐油|2`,
  },
  齿轮减速电机: {
    branch: '减速机',
    steps: `
装配|35|电机与齿轮箱对接，左出线
检验|15|通电空载试转30分钟|检
包装|6|装木箱`,
    parts: `
减速机从动齿轮|M3 Z48|2
圆锥滚子轴承|30207|2
交流伺服电机|130ST-M10025|1
46号抗磨液压油|L-HM46|1.2`,
  },
  '出口型全自动高速枕式包装机专用伺服驱动中封及端封组合传动箱总成（含联轴器与防护罩）': {
    branch: '减速机',
    steps: `
清洗|15|箱体及零件超声波清洗
装配|240|装配中封及端封两路传动，调整同步相位后锁固联轴器并安装防护罩
检验|60|双伺服联动试车4小时，记录噪声与温升|检
包装|25|出口木箱，贴防潮标识`,
    parts: `
传动主轴|HX500-01-03|2
丝杠螺母座|HX500-02-11|2
交流伺服电机|130ST-M10025|2
接近开关|LJ12A3-4-Z/BX|4
熏蒸木箱|1200×800×900|1`,
  },
  多级泵转子部件: {
    branch: '泵类',
    steps: `
车削|30|精车轴套及平衡盘|检
装配|55|叶轮热套，螺母锁紧
检验|30|动平衡 G2.5|检`,
    parts: `
传动主轴|HX500-01-03|1
锡青铜套料|Φ60/Φ40×500|3.6
机械密封|MG1-32|2`,
  },
}

/** Where each process is done: the line and its work centre, how it is done there, and the hours to prepare it. */
const stations: Record<string, [line: string, center: string, technics: string, hours: number]> = {
  下料: ['车削一线', '数控车削中心', '带锯下料', 0.2],
  车削: ['车削一线', '数控车削中心', '数控车削', 0.5],
  铣削: ['铣削一线', '立式加工中心', '立式加工', 0.5],
  钻孔: ['铣削一线', '立式加工中心', '钻孔攻丝', 0.3],
  滚齿: ['齿轮线', '滚齿中心', '滚齿', 0.8],
  磨削: ['齿轮线', '磨削中心', '外圆磨削', 0.6],
  去毛刺: ['齿轮线', '磨削中心', '手工打磨', 0.1],
  热处理: ['热处理线', '热处理中心', '淬火', 1],
  清洗: ['装配一线', '总装中心', '超声波清洗', 0.2],
  装配: ['装配一线', '总装中心', '部件装配', 0.4],
  检验: ['装配二线', '总装中心', '加载试验', 0.3],
  包装: ['装配二线', '总装中心', '包装', 0.1],
}

const table = (lines: string) =>
  lines
    .split('\n')
    .filter(Boolean)
    .map(line => line.split('|'))

const codeOf = (list: string, name: string) => lists[list]!.find(item => item.name === name)!.code
const ofLine = (list: string, line: unknown) =>
  lists[list]!.find(({ more }) => more.ProductLineCode === line)!.code

/** The first area and machine that a line has in a work centre. */
function placeOf(line: string, center: string) {
  const WorkCenterCode = codeOf('WorkCenter', center)
  const ProductLineCode = codeOf('ProductLine', line)
  const CapacityCode = `C${ProductLineCode}${WorkCenterCode}`
  const [area, machine] = ['BusyworkCenter', 'Resource'].map(
    list => lists[list]!.find(({ more }) => more.CapacityCode === CapacityCode)!.code,
  )
  return { ProductLineCode, WorkCenterCode, CapacityCode, BusyworkCenterCode: area, ResourceCode: machine }
}

const recipeOf = (innerCode: unknown) => recipes[goodsOf(innerCode)?.name ?? '']

function stepsOf(innerCode: string): Row[] {
  const { UnitCode } = goodsRow(goodsOf(innerCode)!)
  const steps = table(recipeOf(innerCode)?.steps ?? '')
  return steps.map(([process = '', minutes, ProcessContent, marks = ''], place) => {
    const [line, center, TechnicsName, PrepareDuration] = stations[process]!
    const station = placeOf(line, center)
    const SequenceID = (place + 1) * 10
    return named({
      SequenceID,
      ProcessCode: codeOf('Process', process),
      ProcessName: process,
      ProcessNumber: String(SequenceID),
      ProcessContent,
      TechnicsName,
      ...station,
      ProductTeamCode: ofLine('ProductTeam', station.ProductLineCode),
      PartyEntryCode: ofLine('PartyEntry', station.ProductLineCode),
      WIPCode: `ZZ${innerCode}-${SequenceID}`,
      MeasureUnitCode: UnitCode,
      PrepareDuration,
      ProcessDuration: rounded(Number(minutes) / 60),
      IsQualityVerify: marks.includes('检'),
      IsExecCommission: marks.includes('外'),
      IsDestinationOutput: place === steps.length - 1,
      IsRepareBucket: place === 0,
    })
  })
}

/** What is found out about each goods once. */
function remembered<Found>(find: (innerCode: string) => Found) {
  const found = new Map<string, Found>()
  return (innerCode: unknown) => {
    const code = text(innerCode)
    if (!found.has(code)) found.set(code, find(code))
    return found.get(code)!
  }
}
const steps = remembered(stepsOf)

/** The processes of some goods in their order, with the hours that so many pieces take. */
export const processesOf = (innerCode: unknown, quantity: number): Row[] =>
  steps(innerCode).map(step => ({
    ...step,
    WorkDuration: rounded(quantity * Number(step.ProcessDuration) + Number(step.PrepareDuration)),
  }))

/** The goods that go into so many pieces, each with how much of it. */
export const partsOf = (innerCode: unknown, quantity: number): [goods: Row, quantity: number][] =>
  table(recipeOf(innerCode)?.parts ?? '').map(([name, model, each]) => {
    const goods = lists.Material!.find(item => item.name === name && item.more.SpeciModel === model)!
    return [goodsRow(goods), rounded(quantity * Number(each))]
  })

function described(innerCode: string): Row {
  const goods = goodsRow(goodsOf(innerCode)!)
  const { MaterialName, SpeciModel, UnitCode, MatInCode } = goods
  const shared = {
    ...goods,
    MatInName: MaterialName,
    MaterialDescribe: `${text(MaterialName)} ${text(SpeciModel)}`,
    MeasureUnitCode: UnitCode,
  }
  const [last] = processesOf(MatInCode, 1).slice(-1)
  if (!last) return shared
  const { branch } = recipeOf(MatInCode)!
  const bom = lists.BOM!.find(({ more }) => more.MatInCode === MatInCode)!
  return {
    ...shared,
    ...bom.more,
    ProductBranchCode: codeOf('ProductBranch', branch),
    CostObjectCode: lists.CostObject!.find(({ name }) => name.startsWith(branch))!.code,
    BOMCode: bom.code,
    BOMOfRoutingDescribe: bom.more.RoutingDescribe,
    ProductLineCode: last.ProductLineCode,
    WorkCenterCode: last.WorkCenterCode,
    ProductTeamCode: last.ProductTeamCode,
    PartyEntryCode: last.PartyEntryCode,
    ShopStoreCode: ofLine('ShopStore', last.ProductLineCode),
  }
}

/** All that the firm knows of some goods: what they are, and how and where they are made. */
export const productRow = remembered(described)
