// Boxes that kill at once: molten metal, boiling brine, the bottom of a shaft.
import { Vector3 } from 'three'
import { registrar } from '../comun/registro'
import type { Actor } from '../comun/tipos_nivel'
import { MM } from '../comun/unidades'
import { ALTO_CONTROL, caderaEn } from '../escaleras'
import { decir } from '../idioma'
import { rig } from './escena_base'
import { E, postura } from './estado'
import { ganchos } from './ganchos'
import type { Carga } from './nivel/cargador'
import { PASOS, ponerComponente } from './orden'

interface Horno {
  /** Metres: x0, y0, z0, x1, y1, z1. */
  b: readonly number[]
  /** Procedure of the stage script, 0 for none. */
  e: number
}

const MUERTE = { en: 'Nobody climbs out of there', es: 'De ahí no sale nadie' }
const SONIDO = 186
/** Ticks for which he melts. */
const FUNDE = 60
/** Flags of a motion that keeps the control point at the feet's height. */
const SIN_CADERA = 0x4002

let hornos: readonly Horno[] = []

/** The kill volumes among a stage's actors. */
export function leerHornos(actores: readonly Actor[]): Horno[] {
  return actores.flatMap(({ tipo, opts }) => {
    const b = (opts.b ?? []).filter(v => typeof v === 'number').map(v => v * MM)
    if (tipo !== 'FURNACE' || b.length < 6) return []
    const eje = [0, 1, 2]
    const v = opts.e?.[0]
    const e = typeof v === 'object' && v && 'proc' in v ? v.proc : typeof v === 'number' ? v : 0
    return [{ b: [...eje.map(i => Math.min(b[i], b[i + 3])), ...eje.map(i => Math.max(b[i], b[i + 3]))], e }]
  })
}

/** Height of the point that must not get into a box: on a ladder it climbs with the hip. */
function alto(): number {
  const m = E.orvekScript.motion
  if (m?.fis && !((m.v[5] ?? 0) & SIN_CADERA)) return m.fis.ref + caderaEn(m.fis, m.t)
  return rig.position.y + ALTO_CONTROL[postura()]
}

const lugar = new Vector3()

export function revisarHorno(): void {
  const { juego } = E
  if (hornos.length === 0 || !juego || juego.muerto || E.muerteOrvek || E.gameOver?.activo) return
  const { x, z } = rig.position
  const y = alto()
  const h = hornos.find(({ b }) => x > b[0] && x < b[3] && y > b[1] && y < b[4] && z > b[2] && z < b[5])
  if (!h) return
  lugar.set(x, h.b[4], z)
  ganchos.derretir?.(lugar, FUNDE)
  ganchos.seEn?.(SONIDO, lugar)
  juego.muerto = true
  juego.vida = 0
  E.inventario?.setVida?.(0)
  if (h.e > 0) ganchos.correrProc?.(h.e, [0])
  registrar('juego', 'Orvek cae en el acero fundido')
  ganchos.gameOver?.(decir(MUERTE))
}

ponerComponente('hornos', {
  construir({ nivel }: Carga): void {
    hornos = leerHornos(nivel.actores)
  },
  soltar(): void {
    hornos = []
  },
})

export function conectarHornos(): void {
  PASOS.reglas.hornos = () => {
    if (E.modo === 'escenarios' && E.nivel) revisarHorno()
  }
}
