import { Refusal, text, type Row } from '../answers.ts'
import { daysAgo, type Random } from '../random.ts'

/** One station of a document on its way through the firm. */
interface Step {
  NodeName: string
  NodeApprovalName: string
  /** Whether the user of the demo decides here, or somebody else. */
  own: boolean
  ApproveName: string
  ApproveText: string
  FinishApproveTime: string
  ApproveDuration: string
  verdict?: 'yes' | 'no'
}

export type Road = ReturnType<typeof createRoad>

/** The states of documents on which the user decides. */
export const walked = { '01': '待审批', '02': '审批中', '03': '已通过', '04': '未通过' }

const STATIONS: [string, string, string][] = [
  ['部门主管审核', '单人审批', '郑凯'],
  ['分管领导审批', '单人审批', '李建国'],
  ['财务部会签', '会签', '陈秀兰'],
  ['总经理批准', '单人审批', '周立群'],
]
const OWN = 1

const OPINIONS = [
  '同意',
  '同意，请按期交付',
  '价格已与历史采购价核对，同意；请采购部跟进付款节点并于月底前回传盖章合同',
]
const REFUSALS = ['不同意', '单价高于上次采购，请重新询价后再报']
const NAMES = { yes: '同意', no: '不同意' }

const PLACES = ['before', 'before', 'past', 'past', 'end', 'refused'] as const
type Place = (typeof PLACES)[number] | 'start'

/** A document somewhere on its way: at the start, before the user, past him, at the end, or refused. */
export function createRoad(id: string, { one, whole, likely }: Random, place: Place = one(PLACES)) {
  const passed = { start: 0, before: OWN, past: OWN + 1, end: STATIONS.length, refused: whole(0, 2) }[place]
  const days = whole(1, 6)
  // Now and then the station before was the user's as well.
  const twice = likely(0.25)

  const steps = STATIONS.map(([NodeName, NodeApprovalName, ApproveName], number): Step => {
    const decided = number < passed || (number === passed && place === 'refused')
    const no = decided && number === passed
    return {
      NodeName,
      NodeApprovalName,
      own: number === OWN || (twice && number === OWN - 1),
      ApproveName,
      ApproveText: decided ? one(no ? REFUSALS : OPINIONS) : '',
      FinishApproveTime: decided ? `${daysAgo(Math.max(days - number, 0))} 1${number}:2${number}` : '',
      ApproveDuration: `${whole(1, 20)}小时${whole(1, 59)}分`,
      verdict: decided ? (no ? 'no' : 'yes') : undefined,
    }
  })

  const refused = () => steps.some(step => step.verdict === 'no')
  const current = () => (refused() ? undefined : steps.find(step => !step.verdict))
  const last = () => steps.filter(step => step.verdict).at(-1)
  const mayApprove = () => !!current()?.own
  const mayRecall = () => !!current() && !!last()?.own

  /** Where the document stands on its way, and what the user may do there. */
  function status(): Row {
    const step = steps.indexOf(current() ?? last()!) + 1
    return {
      IsCanApprove: mayApprove(),
      IsCanUndoneApproval: mayRecall(),
      NodeID: `N${step}`,
      StepID: `${id}${step}`,
    }
  }

  return {
    /** By the codes of `walked`. */
    state: () => (refused() ? '04' : !current() ? '03' : mayApprove() ? '01' : '02'),
    status,
    rows: (): Row[] =>
      steps.map((step, number) => ({
        ApprovalOrderID: number + 1,
        NodeName: step.NodeName,
        NodeApprovalName: step.NodeApprovalName,
        ApproveName: step.ApproveName,
        ApproveText: step.ApproveText,
        FinishApproveTime: step.FinishApproveTime,
        ApproveDuration: step.ApproveDuration,
        IsPass: step.verdict === 'yes',
        StepStatusName: step.verdict
          ? NAMES[step.verdict]
          : step === current()
            ? '待审批'
            : refused()
              ? '已终止'
              : '待流转',
      })),
    approve({ NodeID, StepID, IsPass, ApproveText }: Row, name: string) {
      const step = current()
      const { NodeID: node, StepID: here } = status()
      if (!step?.own || text(NodeID) !== node || text(StepID) !== here)
        throw new Refusal('已由他人处理，请刷新后重试')
      if (IsPass !== 1 && IsPass !== 0) throw new Refusal('请选择同意或不同意')
      step.verdict = IsPass ? 'yes' : 'no'
      step.ApproveName = name
      step.ApproveText = text(ApproveText)
      step.FinishApproveTime = `${daysAgo(0)} ${new Date().toTimeString().slice(0, 5)}`
    },
    recall() {
      if (!mayRecall()) throw new Refusal('后续审批已开始，不能撤回')
      Object.assign(last()!, { verdict: undefined, ApproveText: '', FinishApproveTime: '' })
    },
  }
}
