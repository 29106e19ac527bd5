// What happens before the eye: the zoom of rifle, binoculars and camera, hands that sway, the heart that beats.
import { cargarAnims } from '../anim'
import { IT, WP } from '../comun/equipo'
import { ANG, FPS, limitar } from '../comun/unidades'
import type { Armas } from './armas'
import { SE_ARMA } from './constantes'

const NORMAL = 320

// ---------------------------------------------------------------- the scoped rifle

/** Steps of aiming before it zooms in, and how far; a wall nearer than this leaves the plain view (mm). */
const MIRA = { espera: 9, max: 3000, cerca: 1000 } as const
/** Steps from one sway of the hands to the next; of one without a table. */
const TEMBLOR = { cada: 90, dura: 130 } as const
/** Steps between heartbeats: as he is, and with a sedative; until the sound follows. */
const LATIDO = { cada: 32, calmo: 48, suena: 2 } as const

/** Distance to a wall on the way of the aim, mm; `max` without one. */
function hastaPared(armas: Armas, max: number): number {
  const m = armas.ctx.mira?.()
  const golpe = m && armas.pared(m.o, m.d, max / 1000)
  return golpe ? golpe.distance * 1000 : max
}

export function cuadroMira(armas: Armas): void {
  // In a duct no weapon is in his hands.
  if (armas.inv.arma !== WP.OSTRID || !armas.enPrimera() || armas.juego?.ctx.enDucto?.()) {
    armas.tApunta = armas.tebure = armas.tTebure = 0
    armas.zoom = NORMAL
    return
  }
  if (armas.tApunta++ >= MIRA.espera) acercar(armas)
  const calmo = armas.inv.calvedin > 0
  temblar(armas, calmo)
  latir(armas, calmo)
}

function acercar(armas: Armas): void {
  let limite = hastaPared(armas, MIRA.max)
  if (limite < MIRA.cerca) limite = NORMAL
  if (armas.zoom < limite) armas.zoom = Math.min(limite, armas.zoom + Math.floor(armas.zoom / 3))
  else armas.zoom += (limite - armas.zoom) / 4
}

function temblar(armas: Armas, calmo: boolean): void {
  if (calmo) armas.tTebure = 0
  else if (armas.tTebure > 0) {
    if (++armas.tTebure > (armas.tebureRot?.n ?? TEMBLOR.dura)) armas.tTebure = 0
  } else if (++armas.tebure >= TEMBLOR.cada) {
    armas.tebure = 0
    armas.tTebure = 1
  }
}

function latir(armas: Armas, calmo: boolean): void {
  if (armas.latidoPend > 0 && --armas.latidoPend === 0) armas.se(SE_ARMA.LATIDO)
  if (++armas.latido < (calmo ? LATIDO.calmo : LATIDO.cada)) return
  armas.latido = 0
  armas.latidoPend = LATIDO.suena
  armas.ctx.vibrar?.(2)
}

/** The player's motion that tells how hands sway. */
const CLIP = 'anim 122'

export function leerTemblor(armas: Armas): void {
  if (typeof document === 'undefined') return
  cargarAnims('orvek').then(
    ({ clips, huesos }) => {
      const c = Object.hasOwn(clips, CLIP) ? clips[CLIP] : null
      if (!c?.cuadros) return
      const eje = (k: 0 | 1) =>
        Array.from({ length: c.cuadros }, (_, f) => c.rot[f * huesos * 3 + k] - c.rot[k])
      armas.tebureRot = { rx: eje(0), ry: eje(1), n: c.cuadros }
    },
    // The loader has told of it; the hands sway by rule.
    () => {},
  )
}

const sale = { yaw: 0, pitch: 0 }

export function balanceo({ tTebure: t, tebureRot: r, patadaHarpool: k }: Armas): typeof sale {
  sale.yaw = sale.pitch = 0
  if (t > 0 && r) {
    const f = Math.min(r.n - 1, t - 1)
    sale.yaw = r.ry[f] * ANG
    sale.pitch = -r.rx[f] * ANG
  } else if (t > 0) {
    const s = t / FPS
    const a = Math.min(1, s)
    sale.yaw = 0.01 * a * Math.sin((2 * Math.PI * s) / 2.2) + 0.004 * a * Math.sin(5.1 * s)
    sale.pitch = 0.007 * a * Math.sin((2 * Math.PI * s) / 1.4 + 0.7)
  }
  // The homing launcher throws the view up, and lets it sink.
  if (k >= 27) sale.pitch += (30 - k) * 36 * ANG
  else if (k > 14) sale.pitch += (k - 12) * 12 * ANG
  return sale
}

// ---------------------------------------------------------------- binoculars and camera

const ITEM = { max: 3200, tecla: 1.25, menos: 0.8 } as const

export const itemConZoom = (armas: Armas): boolean =>
  (armas.inv.item === IT.SCOPE || armas.inv.item === IT.CAMERA) && armas.enPrimera()

export function cuadroZoomItem(armas: Armas): void {
  if (!armas.itemConZoom()) {
    armas.zoomItem = armas.zoomPedido = NORMAL
    return
  }
  const meta = Math.min(armas.zoomPedido, Math.max(NORMAL, hastaPared(armas, ITEM.max)))
  const paso = Math.max(1, armas.zoomItem / 32)
  armas.zoomItem += limitar(meta - armas.zoomItem, -paso, paso)
}

const TECLAS: Readonly<Record<string, number | undefined>> = {
  Equal: ITEM.tecla,
  NumpadAdd: ITEM.tecla,
  Minus: ITEM.menos,
  NumpadSubtract: ITEM.menos,
}

/** Wheel and keys ask for more or less of it; answers how to stop listening. */
export function conectarZoom(armas: Armas): () => void {
  if (typeof window === 'undefined') return () => {}
  const pedir = (k: number | undefined) => {
    if (k && armas.itemConZoom()) armas.zoomPedido = limitar(armas.zoomPedido * k, NORMAL, ITEM.max)
  }
  const fin = new AbortController()
  const op = { signal: fin.signal, passive: true }
  addEventListener('wheel', e => pedir(e.deltaY < 0 ? ITEM.tecla : e.deltaY > 0 ? ITEM.menos : 0), op)
  addEventListener('keydown', e => pedir(TECLAS[e.code]), op)
  return () => fin.abort()
}
