// What a target's record says, and the model that shows it.
import { Box3, Mesh, type Object3D, Vector3 } from 'three'
import { esNumero, esRegistro, lista, numeros, punto3, registro } from '../comun/leer'
import type { Punto3 } from '../comun/tipos_nivel'
import { FPS, MM } from '../comun/unidades'
import type { ActorBlanco, Blanco, Eje } from './tipos'

/** Route points on the floor are meant so high. */
const ALZA = { normal: 0.5, alto: 1 } as const
/** A wall panel's centre lies so far above its point. */
const ALZA_PANEL = 1
/** Nothing comes back sooner. */
const VUELVE_MIN = 30 // ticks
const RADIO = { sinModelo: 0.45, panel: 1, minimo: 0.3, parte: 0.8 } as const
/** Models are boxes of 1 m. */
const ESTIRA = { x: [2, 2, 0.2], z: [0.2, 2, 2] } as const

export const enMetros = ([x, y, z]: Punto3): Vector3 => new Vector3(x, y, z).multiplyScalar(MM)

/** Its number, which may be written as hexadecimal text. */
function proc(opcion: unknown): number | null {
  const p = lista(opcion).find(v => esRegistro(v) && 'proc' in v)
  const { proc } = registro(p)
  const n = typeof proc === 'string' ? Number.parseInt(proc, 16) : proc
  return esNumero(n) ? n : null
}

function ejePanel(opcion: unknown): Eje | null {
  if (!Array.isArray(opcion)) return null
  const [k = 0] = numeros(opcion)
  return k < 2 && k % 2 !== 0 ? 'z' : 'x'
}

function vuelve(t: unknown, u: unknown): number {
  const [ticks] = numeros(t)
  const [segundos] = numeros(u)
  const n = segundos === undefined ? ticks : segundos * FPS
  return n === undefined ? 0 : Math.max(VUELVE_MIN, Math.round(n))
}

/** Null for a target that stands nowhere. `obj`: its model, not yet in the scene. */
export function nuevoBlanco(a: ActorBlanco, obj: Object3D | null): Blanco | null {
  const o = registro(a.opts)
  const fijo = a.tipo === 'VRBOX2'
  const cae = a.tipo === 'VRBOX4'
  const alto = 'h' in o ? ALZA.alto : ALZA.normal
  const ruta = lista(a.puntos).flatMap(q => {
    const p = punto3(registro(q).p)
    return p ? [enMetros([p[0], p[1] || alto / MM, p[2]])] : []
  })
  const dado = fijo ? punto3(numeros(o.p)) : null
  const centro = dado ? enMetros(dado) : ruta[0]?.clone()
  if (!centro) return null
  const panel = fijo ? ejePanel(o.k) : null
  if (panel) for (const p of [centro, ...ruta]) p.y += ALZA_PANEL
  const muñeco = a.vrbox3 === true
  const { medio, radio } = medir(obj, panel, muñeco)
  return {
    nombre: a.nombre & 0xffff,
    centro,
    inicio: centro.clone(),
    ruta,
    punto: 0,
    vel: (numeros(o.s)[0] ?? 0) * MM,
    vivo: true,
    obj,
    medio,
    radio,
    panel,
    muñeco,
    proc: proc(o.e),
    vuelve: vuelve(o.t, o.u),
    falta: 0,
    espera: cae && !('i' in o),
    vida: cae ? (numeros(o.l)[0] ?? null) : null,
    procCae: cae ? proc(o.c) : null,
    cae: 0,
    pared: null,
  }
}

/** Whether the target stands in the player's way. */
export const conPared = ({ tipo, opts }: ActorBlanco, b: Blanco): boolean =>
  tipo === 'VRBOX2' && (b.panel !== null || numeros(opts?.w)[0] !== 0)

function medir(obj: Object3D | null, panel: Eje | null, muñeco: boolean): { medio: Vector3; radio: number } {
  const medio = new Vector3()
  if (!obj) return { medio, radio: RADIO.sinModelo }
  obj.traverse(o => {
    if (!(o instanceof Mesh)) return
    o.userData.sinColision = true
    o.raycast = () => {}
  })
  if (panel) obj.scale.fromArray(ESTIRA[panel])
  const caja = new Box3().setFromObject(obj)
  if (!muñeco) caja.getCenter(medio)
  const grueso = caja.getSize(new Vector3()).length() / 2
  return { medio, radio: panel ? RADIO.panel : Math.max(RADIO.minimo, grueso * RADIO.parte) }
}
