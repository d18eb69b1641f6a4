/**
 * Lies in every page of the walks: tells what goes wrong there, plays what the browser lacks, and finds what a walk
 * means. Before it stands `playwright()`, which gives Playwright's own script for pages.
 */
window.walks ??= (() => {
  const tell = (event, words) => navigator.sendBeacon('/-walks-/tell', JSON.stringify({ event, words }))
  const words = it => (it?.stack ? `${it}\n${it.stack}` : String(it))
  addEventListener('error', ({ error }) => error && tell('pageerror', words(error)))
  addEventListener('unhandledrejection', ({ reason }) => tell('pageerror', words(reason)))
  const { error } = console
  console.error = (...all) => {
    tell('console', all.map(words).join(' '))
    error.apply(console, all)
  }

  /** The camera sees the film that Chromium would be given: frames of a YUV4MPEG2 file, of which the light is enough. */
  if (window.MediaDevices)
    MediaDevices.prototype.getUserMedia = async () => {
      const film = new Uint8Array(await (await fetch('/-walks-/film')).arrayBuffer())
      const start = film.indexOf(10) + 1
      const head = new TextDecoder().decode(film.subarray(0, start))
      const [width, height, speed] = ['W', 'H', 'F'].map(key =>
        Number(new RegExp(` ${key}(\\d+)`).exec(head)[1]),
      )
      const MARK = 'FRAME\n'.length
      const size = MARK + width * height * 1.5
      const canvas = Object.assign(document.createElement('canvas'), { width, height })
      const paper = canvas.getContext('2d')
      const image = paper.createImageData(width, height)
      const dots = new Uint32Array(image.data.buffer)
      const begun = performance.now()
      const draw = () => {
        const frame = Math.floor(((performance.now() - begun) / 1000) * speed)
        const from = start + (frame % Math.floor((film.length - start) / size)) * size + MARK
        for (let dot = 0; dot < dots.length; dot++) dots[dot] = 0xff000000 | (film[from + dot] * 0x010101)
        paper.putImageData(image, 0, 0)
      }
      draw()
      setInterval(draw, 100)
      return canvas.captureStream(10)
    }

  /** A real file dialog could not be answered. */
  let chooser
  const { click } = HTMLInputElement.prototype
  HTMLInputElement.prototype.click = function () {
    if (this.type === 'file') chooser = new WeakRef(this)
    else click.call(this)
  }

  let helpers
  const pw = () =>
    (helpers ??= new (playwright())(window, {
      ...{ isUnderTest: false, sdkLanguage: 'javascript', testIdAttributeName: 'data-testid' },
      ...{ stableRafCount: 2, browserName: 'webkit', customEngines: [], isUtilityWorld: false },
    }))

  /** Thrown where a walk has to wait. */
  class NotYet extends Error {}
  const must = (is, lack) => {
    if (!is) throw new NotYet(lack)
  }
  const all = selector => pw().querySelectorAll(pw().parseSelector(selector), document)
  const only = selector => pw().querySelector(pw().parseSelector(selector), document, true)
  const is = (node, state) => pw().elementState(node, state, true).matches
  async function ready(node, ...states) {
    const lack = await pw().checkElementStates(node, states, true)
    must(!lack, 'is not ' + (lack?.missingState ?? 'there any more'))
  }

  /** Waits until the next picture is on the screen. */
  const drawn = () => new Promise(resolve => requestAnimationFrame(() => setTimeout(resolve)))

  return {
    ...{ NotYet, all, is },
    one(selector) {
      const node = only(selector)
      must(node, 'is not there')
      return node
    },
    await(selector, state) {
      const node = only(selector)
      must(node && is(node, state), 'is not ' + state)
    },
    /** Where a finger would touch it, once it lies still and nothing lies over it. */
    async point(node) {
      await ready(node, 'visible', 'enabled', 'stable')
      const middle = () => {
        const { left, right, top, bottom } = node.getClientRects()[0] ?? node.getBoundingClientRect()
        const inside = (one, other, end) => Math.floor((Math.max(one, 0) + Math.min(other, end)) / 2)
        return { x: inside(left, right, innerWidth), y: inside(top, bottom, innerHeight) }
      }
      const target = pw().retarget(node, 'button-link')
      const hit = () => pw().expectHitTarget(middle(), target)
      if (hit() !== 'done') {
        node.scrollIntoView({ block: 'center', inline: 'center', behavior: 'instant' })
        await drawn()
      }
      const covered = hit()
      must(covered === 'done', 'lies under ' + covered.hitTargetDescription)
      return middle()
    },
    async fill(node, text) {
      await ready(node, 'visible', 'enabled', 'editable')
      if (pw().fill(node, text) === 'done') return
      must(document.activeElement === pw().retarget(node, 'follow-label'), 'takes no cursor')
      document.execCommand(text ? 'insertText' : 'delete', false, text)
    },
    asked: () => must(chooser, 'asks for no file'),
    async choose(files) {
      // Who looks for a photo takes his time, in which an input that the app does not hold is thrown away.
      for (let turn = 0; turn < 10; turn++) {
        new Uint8Array(1 << 26).fill(turn)
        await new Promise(resolve => setTimeout(resolve, 20))
      }
      const input = chooser.deref()
      if (!input) throw new Error('The app has not held the input that it asked for files with')
      pw().setInputFiles(input, files)
      chooser = undefined
    },
  }
})()
