// A radio for tests in Node: canvases that draw nothing, files from a record, keys by name.
import { vi } from 'vitest'
import { almacenFalso } from '../comun/almacen_falso'
import { lienzoMudo, ponerPagina } from '../comun/pagina_falsa'
import { servirArchivos } from '../comun/paquete_falso'
import type { FuenteVocast } from '../letras'
import { type Memoria, MemoriaRadio } from '../vocast_zsl'
import { P } from './botones'
import type { OpcionesVocast } from './tipos'
import { Vocast } from './vocast'

const FUENTE: FuenteVocast = {
  ascii: Array.from({ length: 96 }, () => [0, 0, 6]),
  zen: 0,
  zenY: 12,
  zenPaso: 12,
  europea: true,
  aw: 6,
  niv: new Uint8Array(6 * 24).fill(3),
}

export interface Banco {
  v: Vocast
  /** Effects that were played. */
  se: number[]
  /** So many ticks, one a frame; the call's task runs between them. */
  pasar(n?: number): Promise<void>
  /** Presses and releases, one tick each. */
  tocar(...botones: (keyof typeof P)[]): Promise<void>
  /** Goes on until it holds; fails after so many ticks. */
  hasta(que: () => boolean, ticks?: number): Promise<void>
}

export function bancoDeRadio(archivos: Record<string, unknown>, op: OpcionesVocast = {}): Banco {
  vi.stubGlobal('localStorage', almacenFalso())
  ponerPagina()
  vi.stubGlobal('fetch', servirArchivos(archivos))
  const se: number[] = []
  const v = new Vocast({ se: id => void se.push(id), ...op })
  v.fuente = v.tablero.f = v.tabMem.f = FUENTE
  v.listo = true
  v.leerGamepad = v.presentar = v.dibujarAviso = v.mostrarBoton = v.verBoton = () => {}
  v.mostrarCapa = v.acomodar = () => {}
  const x = Object(lienzoMudo()).getContext()
  v.dibujar = () => v.caras(x)

  const pasar = async (n = 1) => {
    for (let i = 0; i < n; i++) {
      v.update(1 / 30)
      await new Promise(setImmediate)
    }
  }
  return {
    v,
    se,
    pasar,
    async tocar(...botones) {
      for (const b of botones) {
        v.tecla(P[b], true)
        await pasar()
        v.tecla(P[b], false)
        await pasar()
      }
    },
    async hasta(que, ticks = 200) {
      for (let i = 0; i < ticks && !que(); i++) await pasar()
      if (!que()) throw new Error(`not within ${ticks} ticks: ${que}`)
    },
  }
}

export const conContactos = (n: number, actual: number): Memoria => {
  const m = new MemoriaRadio()
  m.lista = Array.from({ length: n }, (_, i) => ({ freq: 30000 + i, nombre: `C${i}` }))
  m.actual = actual
  return m
}
