/** Lines on a field of 24 by 24. */
export const icons = {
  home: 'M4 11l8-7 8 7v9h-5.500v-6h-5v6H4z',
  star: 'M12 3.500l2.6 5.4 5.9.8-4.3 4.1 1 5.900L12 16.900l-5.2 2.8 1-5.9-4.3-4.1 5.9-.8z',
  person: 'M12 12a4 4 0 100-8 4 4 0 000 8zM4.5 20c.5-4 3.5-5.5 7.5-5.500s7 1.5 7.5 5.500z',
  box: 'M12 3l8 4.500v9L12 21l-8-4.500v-9zM4 7.500l8 4.5 8-4.500M12 12v9M8 5.300l8 4.5',
  handshake: 'M3 8h4l3-2h4l3 2h4M3 16h3l4 3.500c1 .6 2 .4 2.7-.4L18 14M7 8v8M17 8v7M10 10.500l2-2 5 5',
  truck:
    'M3 6h11v11H3zM14 10h4l3 3.500V17h-7M7.5 19.500a2 2 0 100-4 2 2 0 000 4zM17.5 19.500a2 2 0 100-4 2 2 0 000 4z',
  cart: 'M3 4h2.500l2.3 11h9.700L20 7H6.200M9 20a1 1 0 100-2 1 1 0 000 2zM16.5 20a1 1 0 100-2 1 1 0 000 2z',
  tag: 'M4 4h7.500l8.5 8.500L12.5 20 4 11.500zM8 8h.01',
  factory: 'M3 20V9l6 3.500V9l6 3.500V4h5l1 16zM8 16.500h1.500M14 16.500h1.5',
  scan: 'M4 8V4h4M16 4h4v4M20 16v4h-4M8 20H4v-4M8 8.500v7M11 8.500v7M13.5 8.500v7M16 8.500v7',
  stamp:
    'M9.5 10.500C10.5 8.5 8.5 7 9 5.200a3.1 3.1 0 016 0c.5 1.8-1.5 3.3-.5 5.3 1 2.5 5 1.5 5 5h-15c0-3.5 4-2.5 5-5zM4.5 19.500h15',
  receipt:
    'M5.5 3.500h13v17l-2.2-1.5-2.1 1.5-2.2-1.5-2.2 1.5-2.1-1.5-2.2 1.500zM9 8l3 3.500L15 8M12 11.500V16M9.5 13h5',
  document: 'M6 3.500h8l4.5 4.500v12.500H6zM14 3.500V8h4.500M9 12.500h6M9 16h6',
  grid: 'M4 4h6.500v6.500H4zM13.5 4H20v6.500h-6.500zM4 13.500h6.500V20H4zM13.5 13.500H20V20h-6.500z',
  settings: 'M4 7h9M17 7h3M15 9a2 2 0 100-4 2 2 0 000 4zM4 17h3M11 17h9M9 19a2 2 0 100-4 2 2 0 000 4z',
  clean: 'M5 7h14M9.5 7V4h5v3M6.5 7l1 13h9l1-13M10 11v5M14 11v5',
  leave: 'M14 4H5v16h9M10 12h10M16.5 8l4 4-4 4',
  lock: 'M6 11h12v9H6zM8.5 11V8a3.5 3.5 0 017 0v3M12 14.500v2',
  building: 'M5 20.500v-17h9v17M14 9h5v11.500M3 20.500h18M8 7.500h3M8 11.500h3M8 15.500h3',
  info: 'M12 20.500a8.5 8.5 0 100-17 8.5 8.5 0 000 17zM12 11v5M12 8h.01',
  plus: 'M12 5v14M5 12h14',
} as const

/**
 * The keys form a union of literal names, so a misspelt picture in the table below does not
 * compile, and a drawing added above becomes a valid name at once.
 */
export type IconName = keyof typeof icons

/** Which picture fits a module, by what its name speaks of. */
const pictures: [RegExp, IconName][] = [
  [/审批/, 'stamp'],
  [/条码|扫码/, 'scan'],
  [/受托|委外/, 'handshake'],
  [/仓|库/, 'box'],
  [/采购/, 'cart'],
  [/销售|客户/, 'tag'],
  [/车间|生产|报工/, 'factory'],
  [/合同/, 'document'],
  [/报销|收付|财务|费用|借款/, 'receipt'],
  [/配送|发货|转移|调拨/, 'truck'],
]

/**
 * The first row that matches wins, so the order of the rows is a rule: 采购入库 speaks of both 库 and
 * 采购 and gets 'box', since the row with 库 stands above the one with 采购. A new row must therefore
 * go above those whose words may stand in the same name. A name that matches no row gets 'grid'.
 * The expressions carry no g flag, so test() keeps no position between calls.
 */
export const pictureOf = (name: string): IconName =>
  pictures.find(([words]) => words.test(name))?.[1] ?? 'grid'
