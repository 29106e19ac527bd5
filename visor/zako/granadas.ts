// Hand grenades of soldiers: they fly, bounce, lie and go off.
import { Mesh, MeshBasicMaterial, SphereGeometry, type Vector3 } from 'three'
import { DURA_EXPLOSION, RUIDO } from '../comun/ruidos'
import { alturaEn } from '../comun/suelos'
import { PARED } from '../comun/tipos_nivel'
import { GRAVEDAD, MM } from '../comun/unidades'
import { GRANADA_QUIETA, MODO, sonido } from '../juego'
import type { Zakos } from './zakos'

/**
 * Carries each thrown grenade from the hand to the blast. `lanzar` puts a mesh in the world and an
 * entry in the manager's list; `cuadroGranadas` then moves every entry once a step, through
 * `volar`, until its fuse runs out and `explotar` takes over. Position and speed live in the
 * entry, and the mesh merely follows.
 */
export interface GranadaZako {
  p: Vector3
  /** m a step. */
  paso: Vector3
  espoleta: number
  rebotes: number
  obj: Mesh
}

const RADIO = 0.05
const SE_REBOTE = 0x2b
const REBOTES_OIDOS = 2
/** Without weapons: what the blast takes, and from whom; m. */
const ONDA = { daño: 64, lejos: 2.3, alto: 2.5 }

/**
 * Shared by all grenades, so removing one must not dispose of it.
 */
const forma = new SphereGeometry(RADIO, 8, 6)
const color = new MeshBasicMaterial({ color: 0x3a4a2a })

export function lanzar({ ctx, granadas }: Zakos, p: Vector3, paso: Vector3, espoleta: number): void {
  const obj = new Mesh(forma, color)
  obj.userData.sinColision = true
  obj.position.copy(p)
  ctx.mundo.add(obj)
  granadas.push({ p: p.clone(), paso: paso.clone(), espoleta, rebotes: 0, obj })
}

export function cuadroGranadas(mgr: Zakos): void {
  const { granadas } = mgr
  // The index moves on only past a grenade that stays, because `splice` shifts the next one into
  // this place.
  for (let i = 0; i < granadas.length; ) {
    const e = granadas[i]
    volar(mgr, e)
    e.obj.position.copy(e.p)
    if (--e.espoleta > 0) {
      i++
      continue
    }
    e.obj.removeFromParent()
    granadas.splice(i, 1)
    const { x, y, z } = e.p
    mgr.log('explosion', { p: [x, y, z].map(v => Math.round(v / MM)) })
    explotar(mgr, e.p)
  }
}

function volar({ J, torre }: Zakos, e: GranadaZako): void {
  const { p, paso } = e
  const muros = torre?.muros ?? J.muros
  const largo = Math.hypot(paso.x, paso.z)
  // A wall stops it; it drops at its foot.
  if (
    largo > 0 &&
    muros.rayo(p.x, p.y, p.z, paso.x / largo, 0, paso.z / largo, largo + RADIO, PARED.jugador) !== Infinity
  )
    paso.x = paso.z = 0
  p.add(paso)
  const tope = p.y + 0.3
  const piso = J.alturaPiso(p.x, p.z, tope) ?? (torre && alturaEn(torre.suelo, p.x, p.z, tope)) ?? -Infinity
  if (p.y > piso + RADIO || paso.y > 0) {
    paso.y -= GRAVEDAD
    return
  }
  p.y = piso + RADIO
  if (paso.lengthSq() === 0) return
  // A fall of 0.16 m a step rebounds at 0.02, while the level speed drops to a quarter; below the
  // threshold everything stops.
  paso.y /= -8
  paso.x /= 4
  paso.z /= 4
  if (paso.y < GRANADA_QUIETA) paso.set(0, 0, 0)
  if (++e.rebotes <= REBOTES_OIDOS) sonido(SE_REBOTE, p)
}

function explotar({ J, ctx }: Zakos, p: Vector3): void {
  if (ctx.explosion?.(p)) return
  J.setRuido(RUIDO.EXPLOSION, DURA_EXPLOSION, p)
  const o = J.ctx.rig.position
  // A square reaching 2.3 m to each side, not a circle; within it the damage is the full 64,
  // however near.
  if (Math.abs(o.x - p.x) >= ONDA.lejos || Math.abs(o.z - p.z) >= ONDA.lejos) return
  if (Math.abs(o.y + 0.5 - p.y) < ONDA.alto) J.dañoOrvek(ONDA.daño, MODO.derribo)
}
