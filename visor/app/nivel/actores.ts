// Builds the actors of a stage: for the load, and for the script that makes one later. Asked in the order
// of the table; the first row that matches builds the actor.
import {
  BufferGeometry,
  DoubleSide,
  Euler,
  Float32BufferAttribute,
  Group,
  Mesh,
  MeshBasicMaterial,
  type Object3D,
  Quaternion,
  SkinnedMesh,
  Vector3,
} from 'three'
import { type Animador, animador, cargarAnims } from '../../anim'
import { mensajeDe, registrarError } from '../../comun/registro'
import type { Actor, Punto3 } from '../../comun/tipos_nivel'
import { ANG, MM } from '../../comun/unidades'
import { paredDinamica, TIPOS_SENSOR } from '../../guion_vivo'
import { crearGuardia } from '../../juego'
import { mundo } from '../escena_base'
import { E } from '../estado'
import { ganchos } from '../ganchos'
import { quitarPared } from './colisiones'
import { soltarTintes, teñir } from './materiales'
import { anotarPerdida, cargar, LlegaTarde } from './modelos'
import { SOLO_DATOS, type TipoPagina } from './tipos'

type Constructor = (a: Actor) => Promise<unknown> | unknown

export interface FilaActor {
  /** Actor types, or a test. A new type of the page's own joins `TIPOS_PAGINA` first. */
  tipos: readonly TipoPagina[] | ((a: Actor) => boolean)
  crear: Constructor
}

const puntoDe = (p: Punto3) => new Vector3(p[0] * MM, p[1] * MM, p[2] * MM)

/** Puts an object where the data says. */
export function ubicarObjeto(o: Object3D, p: Punto3, d: Punto3): void {
  o.position.set(p[0] * MM, p[1] * MM, p[2] * MM)
  o.quaternion.copy(giro.setFromEuler(angulos.set(d[0] * ANG, d[1] * ANG, d[2] * ANG, 'YXZ')))
}
const angulos = new Euler()
const giro = new Quaternion()

/** Adds an object to the stage as that actor. */
export function ponerEnMundo(o: Object3D, a: Actor): void {
  o.userData.actor = a
  mundo.add(o)
}

/**
 * Lets a model wait in a motion of its set, from a moment of its own: the named one, else the first. Null without the
 * set, which the log then names: it stands still.
 */
export async function esperar(o: Object3D, anims: string, reposo?: string): Promise<Animador | null> {
  const datos = await cargarAnims(anims).catch(() => null)
  if (!datos) return null
  const an = animador(o, datos, mx => E.mezcladores.push(mx))
  const accion =
    (reposo && an.tocar(reposo, { fundido: 0 })) ||
    an.tocar(Object.keys(datos.clips)[0] ?? '', { fundido: 0 })
  if (accion) accion.time = Math.random() * accion.getClip().duration
  return an
}

/** A model where its record says. People take the light of the place and stand in an idle motion. */
export async function estatico(a: Actor, reposo?: string): Promise<Object3D | null> {
  if (!a.modelo) return null
  const o = await cargar(a.modelo)
  ubicarObjeto(o, a.p, a.d)
  if (o.getObjectByName('hueso_15')) {
    teñir(o)
    o.userData.muñeco = true
    if (!o.getObjectByName('hueso_16') && a.anims) await esperar(o, a.anims, reposo)
  }
  ponerEnMundo(o, a)
  return o
}

async function copias(a: Actor): Promise<void> {
  if (!a.modelo) return
  for (const i of a.instancias ?? [{ p: a.p, d: a.d }]) {
    const o = await cargar(a.modelo)
    ubicarObjeto(o, i.p, i.d)
    ponerEnMundo(o, a)
  }
}

/** A guard on his round. Directions of the data look along +z, headings of the scene along −z. */
async function guardia(a: Actor): Promise<void> {
  const [o, datos] = await Promise.all([
    cargar(a.modelo ?? 'personajes/guardia.glb'),
    cargarAnims(a.anims ?? 'enemy'),
  ])
  if (a.escala) o.scale.multiplyScalar(a.escala)
  o.userData.guardia = a
  teñir(o)
  const pts = (a.puntos ?? []).map(n => puntoDe(n.p))
  ubicarObjeto(o, a.p, a.d)
  ponerEnMundo(o, a)
  const g = crearGuardia({
    o,
    an: animador(o, datos, mx => E.mezcladores.push(mx)),
    pts,
    puntosCmd: (a.puntos ?? []).map(n => n.cmd),
    nombre: a.nombre,
    opts: a.opts,
    inactivo: a.espera !== undefined,
    esperaAscensor: a.espera !== undefined,
  })
  o.visible = !g.inactivo
  E.guardias.push(g)
  E.juego?.prepararGuardia(g)
}

async function item(a: Actor): Promise<void> {
  const obj = new Group()
  obj.position.copy(puntoDe(a.p))
  if (a.modelo) obj.add(await cargar(a.modelo))
  obj.userData.sinColision = true
  obj.traverse(o => {
    o.userData.sinColision = true
  })
  ponerEnMundo(obj, a)
  E.items.push({ obj, nombre: a.item ?? 'ITEM', actor: a, alTomar: () => ganchos.alTomarItem?.(a) })
}

const TRES = { BufferGeometry, DoubleSide, Float32BufferAttribute, Mesh, MeshBasicMaterial }

/** A wall that the script put up: it stops the player and is not seen. */
function paredGuion(a: Actor): boolean {
  const m = paredDinamica(a, TRES)
  if (!m) return false
  ponerEnMundo(m, a)
  E.colParedes.push(m)
  return true
}

/** Rows of components that build their own actors; asked before the general ones. */
export const FILAS: FilaActor[] = []

const GENERALES: FilaActor[] = [
  { tipos: SOLO_DATOS, crear: a => E.juego?.actoresJuego([a]) },
  // The devices' manager has them already.
  { tipos: a => TIPOS_SENSOR.has(a.tipo), crear: () => {} },
  { tipos: ['WATCHER'], crear: guardia },
  { tipos: ['ITEM'], crear: item },
  { tipos: ['DYNWALL'], crear: paredGuion },
  { tipos: ['PUT_OBJECT'], crear: copias },
  // One that the script makes has to say where.
  { tipos: a => a.modelo !== undefined && !('sinLugar' in a), crear: estatico },
]

const cumple = ({ tipos }: FilaActor, a: Actor) =>
  typeof tipos === 'function' ? tipos(a) : tipos.some(t => t === a.tipo)

/** Builds one actor. False when no row knows its type or when its model failed, which the log then names. */
export async function crearActor(a: Actor): Promise<boolean> {
  const fila = FILAS.find(f => cumple(f, a)) ?? GENERALES.find(f => cumple(f, a))
  if (!fila) return false
  const { nivel } = E
  try {
    const hecho = (await fila.crear(a)) !== false
    if (E.nivel === nivel) return hecho
    // The stage changed while its script was still waiting for this one.
    quitarActor(a)
    return false
  } catch (e) {
    if (e instanceof LlegaTarde) return false
    if (E.nivel === nivel) anotarPerdida(e)
    registrarError('carga', `actor ${a.tipo}${a.modelo ? ` (${a.modelo})` : ''}: ${mensajeDe(e)}`)
    return false
  }
}

function quitarGuardia(a: Actor): void {
  const i = E.guardias.findIndex(g => g.o.userData.guardia === a)
  if (i < 0) return
  const [g] = E.guardias.splice(i, 1)
  // Whoever still holds him leaves him alone.
  g.inactivo = true
  g.borrado = true
  g.marca?.removeFromParent()
  g.marcaQ?.removeFromParent()
  E.juego?.soltarGranadaMano(g)
  const m = E.mezcladores.indexOf(g.an.mx)
  if (m >= 0) E.mezcladores.splice(m, 1)
}

/** Takes out everything that was built for a record. */
export function quitarActor(a: Actor): void {
  E.din?.quitar(a)
  quitarGuardia(a)
  const i = E.items.findIndex(item => item.actor === a)
  if (i >= 0) E.items.splice(i, 1)
  for (const o of mundo.children.filter(o => o.userData.actor === a)) {
    mundo.remove(o)
    quitarPared(o)
    soltarFigura(o)
  }
}

/** Frees what belongs to a model that has left the world: its motions, its colours, the texture of its bones. */
export function soltarFigura(o: Object3D): void {
  o.traverse(m => {
    if (m instanceof SkinnedMesh) m.skeleton.dispose()
  })
  soltarTintes(new Set([o]))
  const i = E.mezcladores.findIndex(mx => mx.getRoot() === o)
  if (i < 0) return
  const [mx] = E.mezcladores.splice(i, 1)
  mx.stopAllAction()
  mx.uncacheRoot(o)
}
