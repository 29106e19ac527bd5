// Who casts a shadow in this frame: the player first, then the nearest characters, those in the picture before
// the others.
import { type Object3D, SkinnedMesh, Vector3 } from 'three'
import { GUARDADA } from '../../comun/guardadas'
import {
  type LuzPersonaje,
  luzDePersonaje,
  mostrarSombras,
  type Proyector,
  recibirSombra,
  Sombras,
  sombraU,
} from '../../cuerpo'
import { engancharDibujo } from '../../rendimiento'
import { enVR, mundo, R, rig, scene, TACTIL } from '../escena_base'
import { E } from '../estado'
import { CAPA_SOMBRA, parches } from '../nivel/materiales'
import { golpe } from '../nivel/rayos'
import { RES } from '../resolucion'
import { enPantalla } from './juego'

export const sombras = new Sombras(R, scene, TACTIL ? 512 : 1024)
mostrarSombras(R, 1 + RES.otrosSombra)
engancharDibujo(R, camara => sombras.antesDe(camara))

// First of all patches: atlases and modern light build on it.
parches.unshift((malla, material) => {
  if (!(malla instanceof SkinnedMesh)) recibirSombra(material)
})

/** The middle of a body is this far above its feet. */
const PECHO = 0.9
const LEJOS = 30
/** Who stands this near to somebody with a map of his own falls into that map. */
const COMPARTE = 4
/** Seconds between two searches for characters that came or went. */
const BUSCA = 0.25

sombraU.uSombraOn.value = GUARDADA.sombras.leer() ? 1 : 0

export const sombrasSi = (): boolean => sombraU.uSombraOn.value > 0.5

export function ponerSombras(si: boolean): void {
  sombraU.uSombraOn.value = si ? 1 : 0
  GUARDADA.sombras.guardar(si)
}

// ---------------------------------------------------------------- who is there

interface Personaje {
  o: Object3D
  /** May get a map; animals and other moving things only show in the maps of others. */
  propia: boolean
  pos: Vector3
  dist: number
  /** In the picture. */
  visto: boolean
}

const personajes: Personaje[] = []
/** Records of earlier searches, to be used again. */
const libres: Personaje[] = []
let hijos = -1
let desdeBusqueda = 0

const luces = new WeakMap<Object3D, LuzPersonaje>()

const conPiel = (o: Object3D): boolean => o instanceof SkinnedMesh && o.layers.isEnabled(CAPA_SOMBRA)

function anotar(o: Object3D): void {
  if (!o.children.length || o === E.cuerpo?.obj) return
  const { guardia, muñeco, personaje } = o.userData
  const propia = !!(guardia || muñeco || personaje)
  if (!propia && !o.children.some(conPiel)) {
    for (const h of o.children) anotar(h)
    return
  }
  const p = libres.pop() ?? { o, propia, pos: new Vector3(), dist: 0, visto: false }
  p.o = o
  p.propia = propia
  personajes.push(p)
}

function buscar(dt: number): void {
  desdeBusqueda += dt
  if (desdeBusqueda < BUSCA && hijos === mundo.children.length) return
  desdeBusqueda = 0
  hijos = mundo.children.length
  for (const p of personajes) libres.push(p)
  personajes.length = 0
  for (const h of mundo.children) anotar(h)
}

/** Still in the stage, not hidden, and in nothing hidden. */
function aLaVista(o: Object3D): boolean {
  for (let p: Object3D | null = o; p?.visible; p = p.parent) if (p === mundo) return true
  return false
}

// ---------------------------------------------------------------- who casts

const rayo = new Vector3()

/** A wall stands between a lamp and a character. */
export function lamparaTapada(lampara: Vector3, centro: Vector3): boolean {
  if (!E.colParedes.length) return false
  const d = rayo.subVectors(centro, lampara).length()
  if (d < 0.4) return false
  return golpe(lampara, rayo.divideScalar(d), d - 0.35, E.colParedes) !== null
}

const lista: Proyector[] = []
/** All whose shadow may show in a map. */
const enEscena: Object3D[] = []
const reserva: Proyector[] = Array.from({ length: 8 }, () => ({
  centro: new Vector3(),
  dir: new Vector3(),
  fuerza: 0,
}))

function agregar(o: Object3D, pos: Vector3, dt: number): void {
  const p = reserva[lista.length]
  p.centro.copy(pos).y += PECHO
  const luz = luzDePersonaje(luces.get(o) ?? null, p.centro, E.luzNivel, E.dirSombra, dt, lamparaTapada)
  luces.set(o, luz)
  p.dir.copy(luz.dir)
  p.fuerza = luz.fuerza
  lista.push(p)
}

const cercaDeOtro = ({ x, z }: Vector3): boolean =>
  lista.some(({ centro: c }) => Math.abs(c.x - x) < COMPARTE && Math.abs(c.z - z) < COMPARTE)

/** The most important character that hasn't had his turn: those in the picture first, then the nearest. */
function siguiente(): Personaje | null {
  let mejor: Personaje | null = null
  for (const p of personajes) {
    if (p.dist >= LEJOS) continue
    if (!mejor || (p.visto === mejor.visto ? p.dist < mejor.dist : p.visto)) mejor = p
  }
  return mejor
}

/** Once in every frame, after the body has taken its place. */
export function dibujarSombras(dt: number): void {
  const casco = enVR() ? E.casco : null
  if (!sombrasSi() || casco?.calidad?.sombraOrvek() === false) {
    sombraU.uSombraN.value = 0
    return
  }
  const otros = casco?.calidad?.maxOtrosSombra(RES.otrosSombra) ?? RES.otrosSombra
  lista.length = 0
  enEscena.length = 0
  const cuerpo = E.cuerpo
  if (cuerpo && !E.vuelo) {
    agregar(cuerpo.obj, rig.position, dt)
    cuerpo.obj.updateMatrixWorld()
    enEscena.push(cuerpo.obj)
  }
  if (!(casco?.atajos && lista.length >= 1 + otros)) {
    buscar(dt)
    agregarOtros(1 + otros, dt)
  }
  sombras.render(lista, enEscena)
}

function agregarOtros(maximo: number, dt: number): void {
  // By their numbers: an iterator leaves garbage for each of them.
  for (let i = 0; i < personajes.length; i++) {
    const p = personajes[i]
    p.dist = LEJOS
    p.visto = false
    if (!aLaVista(p.o)) continue
    // He has just appeared: while he was hidden nobody worked out where he is.
    if (p.o.matrixWorldNeedsUpdate) p.o.updateMatrixWorld()
    p.pos.setFromMatrixPosition(p.o.matrixWorld)
    const d = p.pos.distanceTo(rig.position)
    if (d >= LEJOS) continue
    enEscena.push(p.o)
    if (!p.propia) continue
    p.dist = d
    p.visto = enPantalla(p.pos)
  }
  while (lista.length < maximo) {
    const p = siguiente()
    if (!p) return
    p.dist = LEJOS
    if (!cercaDeOtro(p.pos)) agregar(p.o, p.pos, dt)
  }
}

/** A new stage: nobody of the old one is kept. */
export function olvidarSombras(): void {
  personajes.length = 0
  libres.length = 0
  hijos = -1
  lista.length = 0
  enEscena.length = 0
  sombraU.uSombraN.value = 0
}
