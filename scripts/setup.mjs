// npm runs this before start, build and test, on a fresh clone too: it uses nothing but Node.
// It installs the packages when they are missing or older than the lock file; with --browser also what the tests
// need: Chromium, and a Chinese font, without which all texts are boxes and every width is wrong.
import { execFileSync } from 'node:child_process'
import { existsSync, statSync } from 'node:fs'
import { findChromium } from './chromium.mjs'

const windows = process.platform === 'win32'
const run = (command, ...args) => execFileSync(command, args, { stdio: 'inherit', shell: windows })
const changed = (file) => statSync(file, { throwIfNoEntry: false })?.mtimeMs ?? 0

// Where NODE_ENV says production, as on many build servers, npm leaves out what builds the app unless told otherwise.
if (
  changed('node_modules/.package-lock.json') < changed('package-lock.json') ||
  !existsSync('node_modules/vite')
)
  run('npm', 'ci', '--include=dev', '--no-audit', '--no-fund')

if (process.argv.includes('--browser')) {
  const missing = []
  if (!findChromium()) missing.push('chromium')
  if (process.platform === 'linux' && !hasChineseFont()) missing.push('fonts-wqy-zenhei')
  if (missing.length) install(missing)
}

/** Only Linux machines lack one; a machine without fontconfig has no fonts at all. */
function hasChineseFont() {
  try {
    return execFileSync('fc-list', [':lang=zh', 'family']).length > 0
  } catch {
    return false
  }
}

function install(packages) {
  if (!existsSync('/etc/debian_version') || process.getuid?.() !== 0) {
    console.error(`The tests need ${packages.join(' and ')}: install it (or run them as root on Debian).`)
    process.exit(1)
  }
  process.env.DEBIAN_FRONTEND = 'noninteractive'
  run('apt-get', 'update', '-qq')
  run('apt-get', 'install', '-y', '-qq', '--no-install-recommends', ...packages, 'fontconfig')
}
