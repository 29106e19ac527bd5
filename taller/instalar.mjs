// Installs the project's packages when they are missing or older than the lock file. Uses only what
// Node.js brings, since it runs before anything is installed.
import { spawnSync } from 'node:child_process'
import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import { RAIZ } from './rutas.mjs'

/** Runs a program of the project with the terminal's own output; a failure ends this process with its code. */
export function correr(orden, args, opciones = {}) {
  const r = spawnSync(orden, args, { cwd: RAIZ, stdio: 'inherit', ...opciones })
  if (r.error) {
    console.error(`${orden}: ${r.error.message}`)
    process.exit(1)
  }
  if (r.status !== 0) process.exit(r.status ?? 1)
}

/** Path of a command-line program that a package of ours brings. */
export const herramienta = nombre =>
  join(RAIZ, 'node_modules', '.bin', process.platform === 'win32' ? `${nombre}.cmd` : nombre)

function paquetes(archivo) {
  try {
    return JSON.parse(readFileSync(join(RAIZ, archivo), 'utf8')).packages
  } catch {
    return {}
  }
}

/** Whoever installs leaves a list of what he installed; packages for other systems are missing from it. */
function alDia() {
  const hay = paquetes('node_modules/.package-lock.json')
  return Object.entries(paquetes('package-lock.json')).every(
    ([ruta, p]) =>
      !ruta ||
      (hay[ruta] ? hay[ruta].integrity === p.integrity && hay[ruta].version === p.version : p.optional),
  )
}

export function instalar() {
  const [mayor, menor] = process.versions.node.split('.').map(Number)
  if (mayor < 20 || (mayor === 20 && menor < 19)) {
    console.error(`Harrowmark needs Node.js 20.19 or newer; this is ${process.versions.node}.`)
    process.exit(1)
  }
  if (alDia()) return
  console.log('Installing packages…')
  correr(process.platform === 'win32' ? 'npm.cmd' : 'npm', ['ci', '--no-audit', '--no-fund'], {
    shell: process.platform === 'win32',
  })
}
