/**
 * Draws the pictures of the three guide slides as SVG path data, each path paired with the name of
 * a paint. Two helpers turn plain measures into paths, and the phone outline they build is spread
 * into every slide. The order within a slide matters: what is listed before the phone lies behind
 * it, what follows lies on top.
 */
type Paint = 'deep' | 'soft' | 'pale' | 'warm' | 'good' | 'ink' | 'line' | 'mark'

/**
 * Runs clockwise from the end of the top left corner, in relative steps. With (99, 17, 102, 40,
 * 12) it starts at 111 17, goes 78 right, rounds the corner and goes 16 down. A round above half
 * the shorter side would turn the straight parts backwards.
 */
const rectangle = (x: number, y: number, width: number, height: number, round = 0) =>
  `M${x + round} ${y}h${width - 2 * round}a${round} ${round} 0 01${round} ${round}v${height - 2 * round}` +
  `a${round} ${round} 0 01-${round} ${round}h${2 * round - width}a${round} ${round} 0 01-${round}-${round}` +
  `v${2 * round - height}a${round} ${round} 0 01${round}-${round}z`

/**
 * A square whose corners take up the whole side: the straight parts shrink to 0 and four quarter
 * arcs remain.
 */
const circle = (x: number, y: number, radius: number) =>
  rectangle(x - radius, y - radius, 2 * radius, 2 * radius, radius)

/**
 * The screen lies 7 units inside the frame on every side.
 */
const phone: [Paint, string][] = [
  ['ink', rectangle(92, 10, 116, 232, 18)],
  ['pale', rectangle(99, 17, 102, 218, 12)],
]

/**
 * Left edges of the bars, counted from x 118. Every third bar is 5 wide, the others 3, so the last
 * ends at 118 + 63 + 5 = 186. Those at 21 and 26 touch and look like one.
 */
const bars = [0, 7, 12, 21, 26, 36, 41, 50, 58, 63]

/** What the guide shows: drawn, so that a slow network has nothing to fetch. */
export default [
  {
    title: '扫一扫，货就入账',
    text: '对准条码，物料、批次、数量自动带出',
    shapes: [
      ['soft', 'M14 168l52-24 52 24v54l-52 24-52-24z'],
      ['warm', 'M14 168l52 24v54l-52-24zM58 148l8-4 52 24-8 4z'],
      ['soft', 'M196 186l44-20 44 20v44l-44 18-44-18z'],
      ['deep', 'M196 186l44 19v43l-44-18z'],
      ...phone,
      ['deep', 'M112 68V54h14v5h-9v9zM188 68V54h-14v5h9v9zM112 146v14h14v-5h-9v-9zM188 146v14h-14v-5h9v-9z'],
      ...bars.map((at, place) => ['ink', rectangle(118 + at, 74, place % 3 ? 3 : 5, 66)]),
      ['warm', rectangle(108, 105, 84, 4, 2)],
      ['good', rectangle(112, 178, 76, 34, 8)],
      ['mark', 'M140 195l7 7 14-14'],
    ],
  },
  {
    title: '单据随身带',
    text: '入库、出库、采购、销售，手机上就能办',
    shapes: [
      ['soft', rectangle(26, 62, 116, 150, 12)],
      ['line', 'M46 94h60M46 118h76M46 142h50'],
      ['soft', rectangle(158, 62, 116, 150, 12)],
      ['line', 'M196 94h58M216 118h38M216 142h38'],
      ...phone,
      ['deep', rectangle(99, 17, 102, 40, 12)],
      ...[0, 1, 2, 3].flatMap(row => [
        [row === 1 ? 'warm' : 'soft', rectangle(110, 70 + row * 40, 24, 24, 6)],
        ['line', `M145 ${77 + row * 40}h42M145 ${89 + row * 40}h${row % 2 ? 30 : 20}`],
      ]),
    ],
  },
  {
    title: '审批不等人',
    text: '待办一目了然，点开就能批',
    shapes: [
      ['soft', circle(60, 96, 38)],
      ['pale', circle(60, 84, 13)],
      ['pale', 'M36 120c2-16 12-20 24-20s22 4 24 20c-12 12-36 12-48 0z'],
      ['soft', circle(244, 150, 34)],
      ['pale', circle(244, 139, 12)],
      ['pale', 'M222 171c2-14 11-18 22-18s20 4 22 18c-12 11-32 11-44 0z'],
      ...phone,
      ['line', 'M116 52h50M116 72h68M116 92h40'],
      ['good', circle(150, 150, 34)],
      ['mark', 'M134 151l11 11 21-22'],
      ['deep', rectangle(114, 202, 72, 18, 9)],
      ['warm', circle(206, 24, 15)],
      ['mark', 'M206 17v8M206 31v.1'],
    ],
  },
] as { title: string; text: string; shapes: [Paint, string][] }[]
