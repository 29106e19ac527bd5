// A bare scene for tests and benchmarks: its files as the pack would serve them, and a sound that only says where
// it is.
import { gzipSync } from 'node:zlib'
import { Group, Object3D } from 'three'
import type { Archivos } from '../comun/paquete_falso'
import { BLOQUE, CAMARA, VERSION } from './datos'

/** Frames as the pack stores them: each value as its difference from the frame before. */
export function codificar(cuadros: readonly (readonly number[])[], comprimir = true): Uint8Array {
  const stride = cuadros[0].length
  const v = new Int16Array(cuadros.length * stride)
  cuadros.forEach((c, i) => {
    for (let k = 0; k < stride; k++) v[i * stride + k] = c[k] - (cuadros[i - 1]?.[k] ?? 0)
  })
  const crudos = new Uint8Array(v.buffer)
  return comprimir ? new Uint8Array(gzipSync(crudos)) : crudos
}

/** A camera at (0, 1.6, 4) that looks at the origin, and one model with `huesos` bones that walks along x. */
export const cuadrosDe = (n: number, huesos = 1): number[][] =>
  Array.from({ length: n }, (_, i) => {
    const c = new Array<number>(CAMARA.valores + BLOQUE.huesos + 3 * huesos).fill(0)
    c[CAMARA.ojo + 1] = 1600
    c[CAMARA.ojo + 2] = 4000
    c[CAMARA.mira + 1] = 1000
    c[CAMARA.valores + BLOQUE.visible] = 1
    c[CAMARA.valores + BLOQUE.lugar] = i * 10
    return c
  })

export const cabecera = (n: number, cambios: Record<string, unknown> = {}, huesos = 1) => ({
  version: VERSION,
  n_cuadros: n,
  cuadros: { archivo: 'cuadros.bin', stride: CAMARA.valores + BLOQUE.huesos + 3 * huesos },
  modelos: [
    {
      glb: 'a.glb',
      nombre: 'orvek',
      tipo: 1,
      visible_cuadros: n,
      offset: CAMARA.valores,
      huesos,
      t0: [0, 0, 0],
    },
  ],
  mapas: [],
  contexto: null,
  efectos: [],
  subtitulos: [],
  texturas: {},
  ...cambios,
})

/** A scene's two files. */
export const archivosDe = (sector: number, n: number, cambios?: Record<string, unknown>): Archivos => ({
  [`assets/demos/${sector}/demo.json`]: cabecera(n, cambios),
  [`assets/demos/${sector}/cuadros.bin`]: codificar(cuadrosDe(n)),
})

/** A body with so many bones, each hanging on the one before. */
export function cuerpo(huesos: number): Object3D {
  const raiz = new Group()
  let padre: Object3D = raiz
  for (let i = 0; i < huesos; i++) {
    const h = new Object3D()
    h.name = `hueso_${i}`
    padre.add(h)
    padre = h
  }
  return raiz
}

/** A media element whose time the test moves. */
export class Parlante extends EventTarget {
  src = ''
  volume = 1
  preload = ''
  currentTime = 0
  duration = 10
  paused = true
  ended = false
  readyState = 4
  cargas = 0
  /** What a start answers. */
  empieza: () => Promise<void> = () => Promise.resolve()

  setAttribute(): void {}
  removeAttribute(): void {
    this.src = ''
  }
  load(): void {
    if (this.src) this.cargas++
  }
  play(): Promise<void> {
    this.paused = false
    return this.empieza().catch(e => {
      this.paused = true
      throw e
    })
  }
  pause(): void {
    this.paused = true
  }
}
