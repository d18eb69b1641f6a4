/** The browser tests need Chromium, and a font with Chinese letters; both are installed where apt can. */
import { execFileSync, spawnSync } from 'node:child_process'

/**
 * spawnSync does not throw when a program is missing: status is then null, so the check below
 * simply says no.
 */
const on = (program, ...options) => spawnSync(program, options, { encoding: 'utf8' })
const found = name => on(name, '--version').status === 0
const browsers = ['chromium', 'chromium-browser', 'google-chrome']

const missing = []
if (!process.env.CHROMIUM && !browsers.some(found)) missing.push('chromium')
// fc-list prints the fonts that cover Chinese, so blank output means there is none. Where fc-list
// itself is missing stdout is null, hence the question mark.
if (!on('fc-list', ':lang=zh').stdout?.trim()) missing.push('fontconfig', 'fonts-wqy-microhei')

if (missing.length && found('apt-get')) {
  console.error(`Installing ${missing.join(', ')} ...`)
  // Reached after apt-get was found, so getuid is not called on Windows, where Node has none. With
  // -n sudo fails at once instead of waiting for a password.
  const [apt, first] = process.getuid() === 0 ? ['apt-get', []] : ['sudo', ['-n', 'apt-get']]
  const options = {
    stdio: ['ignore', 'ignore', 2],
    env: { ...process.env, DEBIAN_FRONTEND: 'noninteractive' },
  }
  try {
    execFileSync(apt, [...first, 'update'], options)
    execFileSync(apt, [...first, 'install', '-y', '--no-install-recommends', ...missing], options)
  } catch {
    console.error(
      `Not installed: ${missing.join(', ')}. Install them, or name a Chromium in the setting CHROMIUM.`,
    )
  }
}
