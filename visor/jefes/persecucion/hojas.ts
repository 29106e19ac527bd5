// Smoke and fire of a chase: each is a handful of pictures that are used in turn, with the cells of a sheet one after
// the other. Places, sizes and speeds are chase millimetres and those a step.
import {
  AdditiveBlending,
  type Blending,
  Group,
  type Object3D,
  Sprite,
  SpriteMaterial,
  SubtractiveBlending,
} from 'three'
import { randU } from '../numeros'
import { type Efecto, efecto } from './efectos'
import { aVisor, copiar, MJ, mover, poner, trunc, type V, V3 } from './numeros'
import { HOJA, type Recursos, TEXTURA } from './recursos'
import type { Sistema } from './sistema'

const CUANTAS = 16
/** Steps between two puffs, less one. */
const CADA = 12

/** `vida`: life at its start. `cels`: cells that are shown in turn. */
const HUMO = { tam: 375, crece: 5, vida: 20, tope: 80, cels: 30, sube: 15 } as const
const FUEGO = { menor: 200, vida: 40, cels: 16, baja: 10, lejos: 512 } as const

interface Particula {
  s: Sprite
  /** Steps left; 0 it rests. */
  vida: number
  cel: number
  readonly p: V
  readonly v: V
  tam: number
  fade: number
}

type Hoja = readonly [cols: number, filas: number]

function particula(rec: Recursos, textura: string, [cols, filas]: Hoja, blending: Blending): Particula {
  const original = rec.textura(textura)
  const map = original.clone()
  map.repeat.set(1 / cols, 1 / filas)
  if (original.image) map.needsUpdate = true
  const s = new Sprite(
    new SpriteMaterial({
      map,
      color: 0,
      transparent: true,
      depthWrite: false,
      blending,
      premultipliedAlpha: blending === SubtractiveBlending,
    }),
  )
  s.userData.sinColision = true
  s.raycast = () => {}
  s.visible = false
  return { s, vida: 0, cel: 0, p: V3(), v: V3(), tam: 0, fade: 0 }
}

/** Cells count row by row from the top left. */
function celda({ s }: Particula, i: number, [cols, filas]: Hoja): void {
  s.material.map?.offset.set((i % cols) / cols, 1 - (Math.floor(i / cols) + 1) / filas)
}

function mostrar({ s, p, tam }: Particula, gris: number): void {
  s.material.color.setScalar(gris)
  s.scale.setScalar(tam * MJ)
  aVisor(p, s.position)
  s.visible = true
}

/** One effect with its pictures. `fn` runs in every step. */
function hoja(
  sis: Sistema,
  raiz: Object3D,
  ps: readonly Particula[],
  dur: number,
  fn: (e: Efecto) => void,
): void {
  const o = new Group()
  for (const { s } of ps) o.add(s)
  efecto(sis, raiz, o, dur, (_, e) => fn(e), {
    fin() {
      for (const { s } of ps) {
        s.material.map?.dispose()
        s.material.dispose()
      }
    },
  })
}

/** Grey puffs that darken what lies behind them; `dur`: steps in which they start at full strength. */
export function humo(sis: Sistema, rec: Recursos, raiz: Object3D, p: V, dur = 150): void {
  const ps = Array.from({ length: CUANTAS }, () =>
    particula(rec, TEXTURA.humo, HOJA.humo, SubtractiveBlending),
  )
  const boca = copiar(p)
  let emite = dur
  let tope: number = HUMO.tope
  let vida: number = HUMO.vida
  let falta = -1
  let k = 0
  const soplar = (q: Particula) => {
    q.vida = Math.min(vida, tope)
    q.cel = randU(CUANTAS)
    q.tam = HUMO.tam
    poner(q.p, boca)
    q.v.x = randU(8) - 4
    q.v.y = randU(8) - 4 + HUMO.sube
    q.v.z = randU(8) - 4
  }
  hoja(sis, raiz, ps, dur + HUMO.tope + 1, () => {
    mover(boca, sis.pos)
    if (falta < 0) {
      soplar(ps[k])
      falta = CADA
      k = (k + 1) % CUANTAS
    } else falta--
    for (const q of ps) {
      mover(q.p, sis.pos)
      if (q.vida <= 0) {
        q.s.visible = false
        continue
      }
      q.tam += HUMO.crece
      mover(q.p, q.v)
      celda(q, q.cel, HOJA.humo)
      q.cel = (q.cel + 1) % HUMO.cels
      mostrar(q, Math.min(2 * q.vida--, 255) / 255)
    }
    if (emite <= 0) tope = Math.max(0, tope - 1)
    emite--
    vida++
  })
}

/** Flames about a place; `dur`: steps until they get smaller. */
export function fuego(sis: Sistema, rec: Recursos, raiz: Object3D, p: V, dur = 30): void {
  const ps = Array.from({ length: CUANTAS }, () =>
    particula(rec, TEXTURA.fuego, HOJA.fuego, AdditiveBlending),
  )
  const pie = copiar(p)
  const { menor } = FUEGO
  const cerca = () => trunc((randU(FUEGO.lejos) - FUEGO.lejos / 2) / 2)
  let emite = dur
  let vida: number = FUEGO.vida
  let falta = -1
  let k = 0
  const prender = (q: Particula) => {
    q.vida = vida
    q.fade = 255
    q.cel = randU(CUANTAS)
    q.tam = Math.max(menor, 20 * vida - 200)
    q.p.x = pie.x + cerca()
    q.p.y = pie.y + q.tam
    q.p.z = pie.z + cerca()
  }
  hoja(sis, raiz, ps, dur + FUEGO.vida + 1, e => {
    mover(pie, sis.pos)
    if (falta < 0) {
      prender(ps[k])
      falta = CADA
      k = (k + 1) % CUANTAS
    } else falta--
    for (const q of ps) {
      mover(q.p, sis.pos)
      if (q.vida <= 0) {
        q.s.visible = false
        continue
      }
      celda(q, q.cel, HOJA.fuego)
      q.cel = (q.cel + 1) % FUEGO.cels
      let v = Math.min(255, 16 * q.vida)
      if (q.fade > 0) {
        v = Math.max(0, v - q.fade)
        q.fade >>= 1
      }
      q.tam = Math.max(menor, q.tam - FUEGO.baja)
      if (q.tam !== menor) q.p.y -= FUEGO.baja
      q.vida--
      mostrar(q, (v / 255) * 0.5)
    }
    if (emite <= 0) {
      if (vida === 0) e.t = e.dur
      else vida--
    }
    emite--
  })
}
