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
