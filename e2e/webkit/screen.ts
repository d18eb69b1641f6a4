import { spawn } from 'node:child_process'
import { mkdirSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { text } from 'node:stream/consumers'
import type { Readable } from 'node:stream'
import type { TestProject } from 'vitest/node'

declare module 'vitest' {
  interface ProvidedContext {
    /** The environment in which browsers find their screen, and a folder for what they write. */
    screen: Record<string, string>
  }
}

/** The browser's own buttons would keep its window wider than a phone. */
const NARROW = `
  button, entry, entry *, button *, image, box {
    min-width: 0; min-height: 0; padding: 0; margin: 0; border-width: 0; font-size: 3px;
  }
  image { -gtk-icon-transform: scale(0.3); margin-left: -6px; margin-right: -6px; }`

/** A screen that nobody sees, for browsers that open only with one. */
export async function setup(project: TestProject) {
  const folder = mkdtempSync(join(tmpdir(), 'webkit-'))
  const looks = join(folder, '.config/gtk-3.0')
  mkdirSync(looks, { recursive: true })
  writeFileSync(join(looks, 'gtk.css'), NARROW)

  const options = ['-displayfd', '3', '-screen', '0', '1280x1280x24', '-nolisten', 'tcp']
  const screen = spawn('Xvfb', options, { stdio: ['ignore', 'ignore', 'ignore', 'pipe'] })
  const number = await text(screen.stdio[3] as Readable)
  if (!number) throw new Error('Xvfb does not start')
  project.provide('screen', { DISPLAY: ':' + number.trim(), HOME: folder, XDG_RUNTIME_DIR: folder })
  return () => {
    screen.kill()
    rmSync(folder, { recursive: true, force: true })
  }
}
