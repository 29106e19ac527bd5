// A small program in the place of the sample game's: only what a change reaches is made anew, and a fault leaves what was.
import { EventEmitter } from 'node:events'
import { mkdirSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { dirname, join } from 'node:path'
import type { Worker } from 'node:worker_threads'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { seguirMuestra } from './muestra_viva.mjs'

let raiz: string
let carpeta: string
let vigia: EventEmitter
let obrero: Worker | undefined

beforeEach(() => {
  raiz = mkdtempSync(join(tmpdir(), 'hw-muestra-'))
  // The pack lies inside the temporary root, so removing the root clears both.
  carpeta = join(raiz, 'paquete')
  vigia = new EventEmitter()
})
afterEach(async () => {
  // The thread must have ended before its folder is removed, or it could still be reading or
  // writing there.
  await obrero?.terminate()
  rmSync(raiz, { recursive: true })
})

const todo = () => readFileSync(join(carpeta, 'todo'), 'utf8')

/**
 * Writes the file, then reports it as a real watcher would. Before seguirMuestra listens, the
 * report goes nowhere and only the file counts.
 */
function escribir(ruta: string, texto: string): void {
  const archivo = join(raiz, 'muestra', ruta)
  mkdirSync(dirname(archivo), { recursive: true })
  writeFileSync(archivo, texto)
  vigia.emit('all', 'change', archivo)
}
/** Says how often it was loaded. */
const parte = (nombre: string, valor: string) =>
  `globalThis.${nombre} = (globalThis.${nombre} ?? 0) + 1\nexport const ${nombre} = \`${valor} \${globalThis.${nombre}}\`\n`

/** A program of two parts. */
function escribirPrograma(): void {
  // The worker imports this module to word a failure, so the small program needs it too.
  escribir('revisar/lugar.ts', 'export const explicar = e => e.message\n')
  // guardar names one changed file at every build, so each build that succeeds calls alCambiar.
  escribir(
    'armar.ts',
    `import { mkdirSync, writeFileSync } from 'node:fs'
import { una } from './una'
import { otra } from './otra'
export const armar = () => ({
  async guardar(carpeta) {
    mkdirSync(carpeta, { recursive: true })
    writeFileSync(carpeta + '/todo', una + ', ' + otra)
    return ['todo']
  },
})\n`,
  )
}

test('a change makes only its own part anew; what fails says why, and is built when it is mended', async () => {
  escribir('una.ts', parte('una', 'sal'))
  escribir('otra.ts', parte('otra', 'agua'))
  escribirPrograma()
  const alCambiar = vi.fn()
  const decir = vi.fn<(texto: string) => void>()
  obrero = await seguirMuestra({ vigia, alCambiar, decir, raiz, carpeta })
  expect(todo()).toBe('sal 1, agua 1')

  // The load counters live on the worker's globalThis and outlast a reload: otra goes to 2, while
  // una stays at 1 because it isn't run again.
  escribir('otra.ts', parte('otra', 'barro'))
  await vi.waitFor(() => expect(todo()).toBe('sal 1, barro 2'), 20_000)
  // One call came from the first build, one from this. The file is written before the worker's
  // message arrives, hence the wait.
  await vi.waitFor(() => expect(alCambiar).toHaveBeenCalledTimes(2))

  // The import fails before guardar is reached, so the pack keeps its text and alCambiar its count
  // of two.
  escribir('una.ts', "import { nada } from './nueva'\nexport const una = nada\n")
  await vi.waitFor(() => expect(decir.mock.lastCall?.[0]).toContain('nueva'), 20_000)
  expect(todo()).toBe('sal 1, barro 2')
  expect(alCambiar).toHaveBeenCalledTimes(2)

  // No loaded module belongs to this file; it starts a build only because the last one failed. una
  // is still listed as changed and is read again with it.
  escribir('nueva.ts', "export const nada = 'arena'\n")
  await vi.waitFor(() => expect(todo()).toBe('arena, barro 2'), 20_000)
})

test('a module that is missing from the start is found when it comes', async () => {
  escribirPrograma()
  escribir('una.ts', "import { nada } from './hondo/nueva'\nexport const una = nada\n")
  escribir('otra.ts', parte('otra', 'agua'))
  const decir = vi.fn<(texto: string) => void>()
  // The promise resolves after a failed first build as well, so the complaint has already been
  // passed on.
  obrero = await seguirMuestra({ vigia, alCambiar: () => {}, decir, raiz, carpeta })
  expect(decir.mock.lastCall?.[0]).toContain('nueva')

  // Even the folder is new here. otra must still read 1 afterwards: the failed build doesn't make
  // it run twice.
  escribir('hondo/nueva.ts', "export const nada = 'arena'\n")
  await vi.waitFor(() => expect(todo()).toBe('arena, agua 1'), 20_000)
})
