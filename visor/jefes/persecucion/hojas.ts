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

/** A sheet, and how its pictures live. */
interface Clase {
  que: keyof typeof HOJA
  cels: number
  blending: Blending
  /** Gives one its life where the smoke or the fire comes from. */
  soltar(q: Particula, boca: V): void
  /** A step of a living one; answers how bright it is, 0..1. */
  paso(q: Particula): number
  /** The step is over. */
  fin(e: Efecto): void
}

/** Lets the pictures go one after the other and leads them through their cells. */
function emitir(sis: Sistema, rec: Recursos, raiz: Object3D, p: V, dur: number, clase: Clase): void {
  const { cels, blending } = clase
  const cuadricula = HOJA[clase.que]
  const textura = TEXTURA[clase.que]
  const ps = Array.from({ length: CUANTAS }, () => particula(rec, textura, cuadricula, blending))
  const o = new Group()
  for (const { s } of ps) o.add(s)
  const boca = copiar(p)
  let falta = -1
  let k = 0
  const paso = (e: Efecto) => {
    mover(boca, sis.pos)
    if (falta < 0) {
      clase.soltar(ps[k], boca)
      falta = CADA
      k = (k + 1) % CUANTAS
    } else falta--
    for (const q of ps) {
      mover(q.p, sis.pos)
      if (q.vida <= 0) {
        q.s.visible = false
        continue
      }
      celda(q, q.cel, cuadricula)
      q.cel = (q.cel + 1) % cels
      mostrar(q, clase.paso(q))
    }
    clase.fin(e)
  }
  efecto(sis, raiz, o, dur, (_, e) => paso(e), {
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
  let emite = dur
  let tope: number = HUMO.tope
  let vida: number = HUMO.vida
  emitir(sis, rec, raiz, p, dur + HUMO.tope + 1, {
    que: 'humo',
    cels: HUMO.cels,
    blending: SubtractiveBlending,
    soltar(q, boca) {
      q.vida = Math.min(vida, tope)
      q.cel = randU(CUANTAS)
      q.tam = HUMO.tam
      poner(q.p, boca)
      q.v.x = randU(8) - 4
      q.v.y = randU(8) - 4 + HUMO.sube
      q.v.z = randU(8) - 4
    },
    paso(q) {
      q.tam += HUMO.crece
      mover(q.p, q.v)
      return Math.min(2 * q.vida--, 255) / 255
    },
    fin() {
      if (emite <= 0) tope = Math.max(0, tope - 1)
      emite--
      vida++
    },
  })
}

/** Flames about a place; `dur`: steps until they get smaller. */
export function fuego(sis: Sistema, rec: Recursos, raiz: Object3D, p: V, dur = 30): void {
  const { menor } = FUEGO
  const cerca = () => trunc((randU(FUEGO.lejos) - FUEGO.lejos / 2) / 2)
  let emite = dur
  let vida: number = FUEGO.vida
  emitir(sis, rec, raiz, p, dur + FUEGO.vida + 1, {
    que: 'fuego',
    cels: FUEGO.cels,
    blending: AdditiveBlending,
    soltar(q, pie) {
      q.vida = vida
      q.fade = 255
      q.cel = randU(CUANTAS)
      q.tam = Math.max(menor, 20 * vida - 200)
      q.p.x = pie.x + cerca()
      q.p.y = pie.y + q.tam
      q.p.z = pie.z + cerca()
    },
    paso(q) {
      let v = Math.min(255, 16 * q.vida)
      if (q.fade > 0) {
        v = Math.max(0, v - q.fade)
        q.fade >>= 1
      }
      q.tam = Math.max(menor, q.tam - FUEGO.baja)
      if (q.tam !== menor) q.p.y -= FUEGO.baja
      q.vida--
      return (v / 255) * 0.5
    },
    fin(e) {
      if (emite <= 0) {
        if (vida === 0) e.t = e.dur
        else vida--
      }
      emite--
    },
  })
}
