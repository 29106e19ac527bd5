// What a scripted scene costs: the step and the drawing of a frame with one character and with ten, in a short scene
// and in one of ten minutes; and how long its page stands still while those ten minutes are decoded.
import { readFile } from 'node:fs/promises'
import { join } from 'node:path'
import type { Page } from 'playwright-core'
import { TELEFONO } from '../pruebas/navegador'
import { PAQUETE } from '../taller/rutas.mjs'
import { BLOQUE, CAMARA } from '../visor/demo/datos'
import { cabecera, codificar } from '../visor/demo/maqueta'
import { conModulos } from './comun/paginas'
import type * as Modulo from './pagina/escenas'

declare const ModuloEscenas: typeof Modulo

const HUESOS = 16
const BLOQUE_MODELO = BLOQUE.huesos + 3 * HUESOS
/** Ten minutes of 30 frames a second. */
const LARGA = 18_000
const CORTA = 900
const CASOS = [
  { sector: 1, n: CORTA, modelos: 1 },
  { sector: 2, n: CORTA, modelos: 10 },
  { sector: 3, n: LARGA, modelos: 10 },
]

/** Everybody stands in a row before the camera and moves all his bones. */
function archivos({ n, modelos }: (typeof CASOS)[number]): { demo: object; cuadros: Uint8Array } {
  const stride = CAMARA.valores + modelos * BLOQUE_MODELO
  const cuadros = Array.from({ length: n }, (_, f) => {
    const c = new Array<number>(stride).fill(0)
    c[1] = 1600
    c[2] = 7000
    c[4] = 1000
    for (let m = 0; m < modelos; m++) {
      const o = CAMARA.valores + m * BLOQUE_MODELO
      c[o + BLOQUE.visible] = 1
      c[o + BLOQUE.lugar] = (m - modelos / 2) * 700
      for (let k = 0; k < 3 * HUESOS; k++) c[o + BLOQUE.huesos + k] = Math.round(60 * Math.sin(f / 9 + k + m))
    }
    return c
  })
  const fila = (_: unknown, m: number) => ({
    ...{
      glb: 'personajes/orvek.glb',
      nombre: `m${m}`,
      tipo: m,
      visible_cuadros: n,
      huesos: HUESOS,
      t0: [0, 0, 0],
    },
    offset: CAMARA.valores + m * BLOQUE_MODELO,
  })
  const demo = cabecera(n, {
    cuadros: { archivo: 'cuadros.bin', stride },
    modelos: Array.from({ length: modelos }, fila),
  })
  return { demo, cuadros: codificar(cuadros) }
}

/** Milliseconds: loading, the longest time without a turn for the page, a step, a drawing; then what stays. */
const medirEscena = (pagina: Page, sector: number) =>
  pagina.evaluate(async (sector: number) => {
    const { Demo, WebGLRenderer } = ModuloEscenas
    const R = new WebGLRenderer()
    R.setSize(innerWidth, innerHeight)
    document.body.append(R.domElement)
    const demo = new Demo({ encuadre: 'auto' })
    const canal = new MessageChannel()
    let antes = performance.now()
    let quieta = 0
    canal.port1.onmessage = () => {
      const ahora = performance.now()
      // The first turns belong to the models.
      if (demo.progreso > 0.05 && demo.progreso < 1) quieta = Math.max(quieta, ahora - antes)
      antes = ahora
      if (demo.estado !== 'lista') canal.port2.postMessage(0)
    }
    const inicio = performance.now()
    canal.port2.postMessage(0)
    await demo.preparar(sector, { contexto: null })
    const carga = performance.now() - inicio
    demo.reproducir({ sinAudio: true })
    demo.render(R)
    const pasos: number[] = []
    const dibujos: number[] = []
    for (let i = 0; i < 200; i++) {
      const t = performance.now()
      demo.update(1 / 30)
      const u = performance.now()
      demo.render(R)
      pasos.push(u - t)
      dibujos.push(performance.now() - u)
      if (i % 10 === 0) await new Promise(requestAnimationFrame)
    }
    const media = (l: number[]) => l.reduce((a, b) => a + b) / l.length
    const llamadas = R.info.render.calls
    demo.liberar()
    R.dispose()
    R.domElement.remove()
    return { carga, quieta, paso: media(pasos), dibujo: media(dibujos), llamadas }
  }, sector)

export async function medir(): Promise<Record<string, number | string>> {
  const escenas = new Map(CASOS.map(c => [String(c.sector), archivos(c)]))
  const leer = async (ruta: string) => {
    const [, sector, archivo] = /demos\/(\d+)\/(.+)/.exec(ruta) ?? []
    const escena = escenas.get(sector)
    if (!escena) return readFile(join(PAQUETE, ruta)).catch(() => null)
    return archivo === 'demo.json' ? Buffer.from(JSON.stringify(escena.demo)) : escena.cuadros
  }
  const modulos = { ModuloEscenas: 'medidas/pagina/escenas.ts' }
  return conModulos({ modulos, leer, opciones: TELEFONO }, async pagina => {
    const r: Record<string, number | string> = {}
    // The first scene brings the models and their shaders.
    await medirEscena(pagina, CASOS[0].sector)
    for (const { sector, n, modelos } of CASOS) {
      const { carga, quieta, paso, dibujo, llamadas } = await medirEscena(pagina, sector)
      const caso = `${modelos} modelos, ${n / 30} s`
      r[`${caso}: ms de update`] = paso
      r[`${caso}: ms de render`] = dibujo
      r[`${caso}: llamadas de dibujo`] = llamadas
      r[`${caso}: ms de carga`] = carga
      r[`${caso}: ms sin turno para la página, lo más`] = quieta
    }
    return r
  })
}
