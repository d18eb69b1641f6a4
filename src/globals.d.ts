/** The version of the app's resources, from package.json. */
declare const __APP_VERSION__: string

/*
 * What browsers have learnt since the oldest phones of the README came is unknown to the compiler, which has the
 * language from `lib` and the browsers of September 2022 from @typescript/lib-dom. This much is used where it is there.
 */
interface Navigator {
  readonly userActivation?: { readonly isActive: boolean }
}
interface HTMLElement {
  popover?: 'auto' | 'manual'
  showPopover?(): void
}
declare class OffscreenCanvas {
  constructor(width: number, height: number)
  getContext(kind: '2d', settings?: CanvasRenderingContext2DSettings): CanvasRenderingContext2D | null
  convertToBlob(as?: { type?: string; quality?: number }): Promise<Blob>
}

/** As much of it as the build keeps. */
declare module 'big.js' {
  export default class Big {
    static DP: number
    static RM: number
    static readonly roundHalfUp: number
    constructor(value: string | number | bigint)
    plus(other: Big | number): Big
    minus(other: Big): Big
    times(other: Big): Big
    div(by: Big | number): Big
    round(decimals: number): Big
    eq(other: Big | number): boolean
    gt(other: Big | number): boolean
    lt(other: Big | number): boolean
    toFixed(decimals?: number): string
  }
}
