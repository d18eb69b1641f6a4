const nextFrame =
  typeof requestAnimationFrame === 'undefined'
    ? (work: () => void) => void setTimeout(work)
    : requestAnimationFrame

/** Leaves the first frames to the page: what it needs a moment later can wait for them. */
export const afterDrawing = (work: () => void) => nextFrame(() => nextFrame(() => setTimeout(work)))
