/** The walks need browsers, and a font with Chinese letters; they are installed where apt can. */
import { execFileSync, spawnSync } from 'node:child_process'

const on = (program, ...options) => spawnSync(program, options, { encoding: 'utf8' })
const found = name => on(name, '--version').status === 0
/** Some programs know no such question. */
const stands = name => on('which', name).status === 0
const hasChromium = () =>
  !!process.env.CHROMIUM || ['chromium', 'chromium-browser', 'google-chrome'].some(found)
/** The engine of iPhones, and a screen, without which it does not open. */
export const hasWebKit = () => stands('WebKitWebDriver') && stands('Xvfb')

const [apt, first] = process.getuid?.() === 0 ? ['apt-get', []] : ['sudo', ['-n', 'apt-get']]
const options = { stdio: ['ignore', 'ignore', 2], env: { ...process.env, DEBIAN_FRONTEND: 'noninteractive' } }

function install(...missing) {
  if (!found('apt-get')) return
  console.error(`Installing ${missing.join(', ')} ...`)
  try {
    execFileSync(apt, [...first, 'update'], options)
    execFileSync(apt, [...first, 'install', '-y', '--no-install-recommends', ...missing], options)
  } catch {
    console.error(`Not installed: ${missing.join(', ')}.`)
  }
}

// One that cannot be had keeps no other away.
if (!hasChromium()) install('chromium')
if (!hasWebKit()) install('webkit2gtk-driver', 'xvfb')
if (!on('fc-list', ':lang=zh').stdout?.trim()) install('fontconfig', 'fonts-wqy-microhei')
if (!hasChromium()) console.error('Install Chromium, or name one in the setting CHROMIUM.')
