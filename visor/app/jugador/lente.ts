// People before the lens. Whoever stands between it and the player is seen through; whoever stands right in it
// would be all that one sees, from inside, and isn't drawn meanwhile.
import { type Object3D, Vector3 } from 'three'
import { type Retoque, retoques } from '../../comun/retoques'
import { cam, enVR, mundo, rig } from '../escena_base'
import { E } from '../estado'
import { alCambiarLuz } from '../nivel/materiales'
import { PASOS } from '../orden'
import { velarPersona } from './velo'
import { terceraPersona } from './vistas'

/** How near is in the lens, m: a camera behind the player flies through people; his own eyes only meet them. */
const CERCA = { tercera: 0.8, propia: 0.45 } as const
/** A person, as wide as he hides the player, and his height; m. */
const ANCHO = 0.5
const ALTO = 1.9
/** Before the player's chest; behind this point nobody hides him. */
const PECHO = 1.1
const SUYO = 0.4
/** Opacity of those who hide him, and how fast it comes and goes. */
const VELO = 0.4
const RITMO = 9

const ojo = new Vector3()
/** Those in the lens of the last picture. */
const apartados: Object3D[] = []
/** Opacity of those who aren't wholly opaque. */
let velados = new WeakMap<Object3D, number>()

const esPersona = (o: Object3D): boolean => Boolean(o.userData.guardia || o.userData.muñeco)

/** He stands on the line from the lens to the player. */
function tapa({ x, y, z }: Vector3): boolean {
  const dx = rig.position.x - ojo.x
  const dz = rig.position.z - ojo.z
  const largo = Math.hypot(dx, dz)
  if (largo < SUYO) return false
  const lejos = ((x - ojo.x) * dx + (z - ojo.z) * dz) / largo
  if (lejos < 0 || lejos > largo - SUYO) return false
  if (Math.abs((x - ojo.x) * dz - (z - ojo.z) * dx) / largo > ANCHO) return false
  const alto = ojo.y + ((rig.position.y + PECHO - ojo.y) * lejos) / largo - y
  return alto > 0 && alto < ALTO
}

function velar(o: Object3D, meta: number, dt: number): void {
  const antes = velados.get(o) ?? 1
  if (antes === meta) return
  const a = antes + (meta - antes) * Math.min(1, dt * RITMO)
  const nueva = Math.abs(a - meta) < 0.03 ? meta : a
  if (nueva === 1) velados.delete(o)
  else velados.set(o, nueva)
  velarPersona(o, nueva)
}

const sinEllos: Retoque = () => {
  const vistos = apartados.filter(o => o.visible)
  for (const o of vistos) o.visible = false
  return () => {
    for (const o of vistos) o.visible = true
  }
}

/** Last before the picture. */
function apartar(_dt: number, dtReal: number): void {
  mostrar()
  apartados.length = 0
  if (enVR()) return
  cam.getWorldPosition(ojo)
  const tercera = terceraPersona()
  const cerca = tercera ? CERCA.tercera : CERCA.propia
  for (const o of mundo.children) {
    if (!o.visible || !esPersona(o)) continue
    const p = o.position
    velar(o, tercera && tapa(p) ? VELO : 1, dtReal)
    if ((ojo.x - p.x) ** 2 + (ojo.z - p.z) ** 2 > cerca ** 2 || ojo.y < p.y - 0.2 || ojo.y > p.y + ALTO)
      continue
    // Whom he holds stands in his arms.
    if (o === E.juego?.agarrado?.o && !tercera) continue
    // Rules and shadows still ask where he is, and the picture places only those who are in it.
    o.updateMatrixWorld()
    o.visible = false
    apartados.push(o)
  }
  if (apartados.length) retoques.add(sinEllos)
}

/** Right after the picture: the rules read who is to be seen. */
function mostrar(): void {
  if (retoques.delete(sinEllos)) for (const o of apartados) o.visible = true
}

/** Nobody is seen through, until the next frame of play. */
export function todosEnteros(): void {
  velados = new WeakMap()
  for (const o of mundo.children) if (esPersona(o)) velarPersona(o, 1)
}

export function conectarLente(): void {
  PASOS.pantalla.lente = apartar
  PASOS.despues.lente = mostrar
  // Everybody has other materials now; those that come back must not still be veiled.
  alCambiarLuz.push(todosEnteros)
}
