/** Installs the dependencies where they are missing or older than package-lock.json. */
import { execFileSync } from 'node:child_process'
import { statSync, utimesSync } from 'node:fs'
import { fileURLToPath } from 'node:url'

process.chdir(fileURLToPath(new URL('..', import.meta.url)))

const INSTALLED = 'node_modules/.package-lock.json'
const age = file => statSync(file, { throwIfNoEntry: false })?.mtimeMs ?? 0

if (age(INSTALLED) < Math.max(age('package-lock.json'), age('package.json'))) {
  console.error('Installing the dependencies ...')
  // npm's own report goes where no other program reads it.
  execFileSync('npm', ['install'], { stdio: ['ignore', 2, 2], shell: process.platform === 'win32' })
  utimesSync(INSTALLED, new Date(), new Date())
}
