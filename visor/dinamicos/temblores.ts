// Machines that shake: their vertices swing along one axis, those at one place together.
import { type BufferAttribute, DoubleSide, Mesh, MeshBasicMaterial, type Object3D } from 'three'
import { PALABRA } from '../comun/palabras'
import type { Actor } from '../comun/tipos_nivel'
import { ANG, MM } from '../comun/unidades'
import { esMalla, numero } from './opciones'

/** Defaults of `-a` (axis: 0 x, 1 y, 2 z) and `-s` (amplitude in mm). */
const EJE = 1
const AMPLITUD = 50
/** As many rhythms; each advances by its own step a tick, 4096ths of a turn. */
const FASES = 16
const VELOCIDAD = { min: 16, max: 80 } as const

export const MENSAJE_TEMBLOR = { tiembla: PALABRA.TIEMBLA, para: PALABRA.FIRME, mata: PALABRA.KILL } as const

interface Parte {
  posiciones: BufferAttribute
  /** Rest place along the axis, and the rhythm of each vertex. */
  base: Float32Array
  fase: Uint8Array
}

export interface Temblor {
  nombre: number
  /** Amplitude now, the one that it goes to, and the change a tick; metres. */
  escala: number
  objetivo: number | null
  paso: number
  /** Frozen as it is. */
  quieto: boolean
  o: Object3D
  eje: number
  fases: Float32Array
  partes: Parte[]
  mallas: Mesh[]
}

const invisible = new MeshBasicMaterial({ side: DoubleSide, visible: false })

export function crearTemblor(a: Actor, o: Object3D): Temblor {
  const t: Temblor = {
    nombre: a.nombre,
    escala: numero(a, 's', AMPLITUD) * MM,
    objetivo: null,
    paso: 0,
    quieto: false,
    o,
    eje: Math.min(2, Math.max(0, numero(a, 'a', EJE))),
    fases: Float32Array.from({ length: FASES }, (_, i) => i * (4096 / FASES)),
    partes: [],
    mallas: [],
  }
  const grupos = new Map<string, number>()
  const mallas: Mesh[] = []
  o.traverse(m => {
    if (esMalla(m)) mallas.push(m)
  })
  for (const m of mallas) {
    // The model's own shape is shared with other copies, and rays keep meeting it.
    const firme = new Mesh(m.geometry, invisible)
    m.add(firme)
    m.geometry = m.geometry.clone()
    m.userData.sinColision = true
    m.userData.propio = true
    t.mallas.push(m)
    const p = m.geometry.attributes.position as BufferAttribute
    const base = new Float32Array(p.count)
    const fase = new Uint8Array(p.count)
    for (let i = 0; i < p.count; i++) {
      base[i] = p.getComponent(i, t.eje)
      const lugar = [p.getX(i), p.getY(i), p.getZ(i)].map(v => Math.round(v / MM)).join()
      let g = grupos.get(lugar)
      if (g === undefined) grupos.set(lugar, (g = grupos.size))
      fase[i] = g % FASES
    }
    t.partes.push({ posiciones: p, base, fase })
  }
  return t
}

const senos = new Float32Array(FASES)

export function ticTemblor(t: Temblor): void {
  if (t.quieto || !t.o.visible) return
  if (t.objetivo !== null) {
    const falta = t.objetivo - t.escala
    t.escala = Math.abs(falta) <= t.paso ? t.objetivo : t.escala + Math.sign(falta) * t.paso
    if (t.escala === 0 && t.objetivo === 0) {
      t.quieto = true
      t.objetivo = null
    }
  }
  for (let i = 0; i < FASES; i++) {
    t.fases[i] = (t.fases[i] + VELOCIDAD.min + ((VELOCIDAD.max - VELOCIDAD.min) * i) / (FASES - 1)) % 4096
    senos[i] = Math.sin(t.fases[i] * ANG) * t.escala
  }
  for (const { posiciones: p, base, fase } of t.partes) {
    for (let i = 0; i < base.length; i++) p.setComponent(i, t.eje, base[i] + senos[fase[i]])
    p.needsUpdate = true
  }
}

export function mensajeTemblor(t: Temblor, m: number, v: readonly number[]): boolean {
  if (m === MENSAJE_TEMBLOR.tiembla) {
    t.objetivo = Math.trunc(v[1] ?? 0) * MM
    t.paso = Math.abs(Math.trunc(v[2] ?? 0)) * MM
    t.quieto = false
  } else if (m === MENSAJE_TEMBLOR.para) t.quieto = true
  else if (m === MENSAJE_TEMBLOR.mata) Object.assign(t, { escala: 0, objetivo: 0, paso: 1, quieto: false })
  else return false
  return true
}

export function soltarTemblor(t: Temblor): void {
  for (const m of t.mallas) m.geometry.dispose()
}
