// Finds the browser that the tests drive: the setting HW_CHROMIUM, else one on the PATH.
import { spawnSync } from 'node:child_process'
import { accessSync, constants } from 'node:fs'
import { delimiter, join } from 'node:path'

const NOMBRES = ['chromium', 'chromium-browser', 'google-chrome', 'google-chrome-stable', 'chrome']

export function buscarChromium() {
  if (process.env.HW_CHROMIUM) return process.env.HW_CHROMIUM
  for (const carpeta of (process.env.PATH ?? '').split(delimiter))
    for (const nombre of NOMBRES) {
      const ruta = join(carpeta, nombre)
      try {
        accessSync(ruta, constants.X_OK)
        return ruta
      } catch {
        // not in this folder
      }
    }
  return null
}

/** The browser's path; installs it where this process may, else ends with a line that says what to do. */
export function exigirChromium() {
  const hay = buscarChromium()
  if (hay) return hay
  if (process.getuid?.() === 0 && spawnSync('apt-get', ['--version']).status === 0) {
    console.log('Installing Chromium for the browser tests…')
    spawnSync('apt-get', ['update', '-qq'], { stdio: 'inherit' })
    spawnSync('apt-get', ['install', '-y', '-qq', 'chromium'], {
      stdio: ['ignore', 'ignore', 'inherit'],
      env: { ...process.env, DEBIAN_FRONTEND: 'noninteractive' },
    })
    const ahora = buscarChromium()
    if (ahora) return ahora
  }
  console.error(
    'The browser tests need Chromium. Install it (Debian: apt-get install chromium), or set HW_CHROMIUM to the path of a Chromium or Chrome.',
  )
  process.exit(1)
}
