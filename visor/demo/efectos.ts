// The track of effects beside the frames: fades, captions, shadows, screen looks, sights, messages, vibration.
// It is stepped once for every frame of the scene, also for those that a slow display skips.
import { MiraScope } from '../mira_scope'
import type { TramoEfecto } from './datos'
import type { Demo } from './demo'
import { quitarSombra } from './sombras'
import type {
  ActorEfecto,
  Antiparras,
  Conmutado,
  Fundido,
  Nodo,
  Revelado,
  Sombra,
  Telop,
  Visor,
} from './tipos'

export const EF = {
  FADEIN: 3,
  FADEOUT: 4,
  TEXT: 5,
  SHADOW: 14,
  MESSAGE: 16,
  SCOPE: 19,
  DARKVISIBLEGOGGLE: 20,
  IRRAYSGOGGLE: 21,
  SEPIA: 27,
  UNSHAPEVIEW: 29,
  GUSMASK: 30,
  STOP: 31,
  BLUR: 34,
  MONOTONE: 36,
  PADVIBRATION: 54,
  PADVIBRATION2: 64,
  GHOST: 65,
  TEXT2: 74,
} as const

const VISORES = [EF.SCOPE, EF.DARKVISIBLEGOGGLE, EF.IRRAYSGOGGLE, EF.GUSMASK]

/** Frames before the goggles' picture comes up. */
const ENCIENDE = { nvg: 2, termica: 3 } as const
/** Captions rise and fall over so many frames, up to this brightness. */
const RAMPA = 16
export const PLENO = 128
/** Milliseconds between two vibrations. */
const ENTRE_VIBRAR = 250

/** Starts an effect; answers what its node holds from then on. */
type Empezar = (demo: Demo, tr: TramoEfecto, cuadro: number) => ActorEfecto | null

function fundir(demo: Demo, { tipo, d }: TramoEfecto): ActorEfecto | null {
  demo._matarTipo(EF.FADEOUT)
  const entra = tipo === EF.FADEIN
  const f: Fundido = {
    vivo: true,
    entra,
    blanco: d.blanco === true,
    total: Math.max(1, d.cuadros ?? 1),
    k: 0,
  }
  demo._fundidos.push(f)
  return entra ? null : f
}

const claveTextura = (id: number) => id.toString(16).padStart(4, '0')

function rotular(demo: Demo, { d }: TramoEfecto): null {
  const tex = d.tex ?? 0
  const t = demo.info?.texturas.get(claveTextura(tex))
  const s = d.tex2 === undefined || d.tex2 === tex ? null : demo.info?.texturas.get(claveTextura(d.tex2))
  demo._telops.push({
    estado: 0,
    timer: 0,
    reload: (d.reload ?? 0) - RAMPA,
    shade: 0,
    visible: false,
    x: d.x ?? 0,
    y: d.y ?? 0,
    png: t?.png ?? null,
    w: t?.w ?? 0,
    h: t?.h ?? 0,
    png2: s?.png ?? null,
    w2: s?.w ?? 0,
    h2: s?.h ?? 0,
  })
  return null
}

function avisar(demo: Demo, { d }: TramoEfecto, cuadro: number): null {
  const valores = (d.mensaje ?? []).filter(v => v !== 0)
  const destino = d.destino ?? 0
  if (demo.o.alMensaje) demo.o.alMensaje(destino, valores, cuadro)
  else if (demo.verbose) {
    const hex = [destino, ...valores.map(v => v & 0xffff)].map(v => `#${v.toString(16)}`)
    console.info(`demo: MESSAGE ${hex.join(' ')}`)
  }
  return null
}

function parar(demo: Demo): null {
  for (const n of demo._nodos.values()) matar(n)
  for (const k in demo._conm) demo._conm[k] = null
  return null
}

function sombrear(demo: Demo, { d }: TramoEfecto): ActorEfecto | null {
  const modelo = demo.modelos.findIndex(m => m.info.tipo === d.modelo)
  if (modelo < 0) return null
  for (const n of demo._nodos.values()) if (n.tr.tipo === EF.SHADOW && n.tr.d.modelo === d.modelo) matar(n)
  if (d.sacar) return null
  const huesos = [0, 1, 2, 3].map(i => d.huesos?.[i] ?? 0)
  const rgb = [0, 1, 2].map(i => d.rgb?.[i] ?? 72)
  const s = { vivo: true, modelo, huesos, rgb, malla: null }
  demo._sombras.push(s)
  return s
}

function conmutar(demo: Demo, { tipo, n, d }: TramoEfecto): ActorEfecto | null {
  demo._matarTipo(tipo)
  if (!d.prender) return null
  const c: Conmutado = { vivo: true, nombre: n, d }
  demo._conm[tipo] = c
  return c
}

function mirar(demo: Demo, { tipo, p }: TramoEfecto): ActorEfecto | null {
  for (const k of VISORES) demo._matarTipo(k)
  demo._visor = null
  if (p[0] === 1) return null
  if (tipo === EF.SCOPE) {
    demo._mira ??= new MiraScope({ base: demo.base, lienzo: false })
    demo._mira.reiniciar()
  }
  const v: Visor = { vivo: true, tipo, k: 0, hud: (p[1] ?? 0) !== 0 }
  demo._visor = v
  return v
}

/** Phones only, and only after the first touch: browsers refuse before. */
function puedeVibrar(): boolean {
  if (typeof navigator === 'undefined' || !('vibrate' in navigator)) return false
  return (navigator.userActivation?.hasBeenActive ?? true) && matchMedia('(pointer: coarse)').matches
}

function vibrar(demo: Demo, { d }: TramoEfecto): null {
  const { v1 = 0, v2 = 0 } = d
  const ahora = performance.now()
  if (!demo.vibrar || !(v1 || v2) || !demo.activa || demo.pausada) return null
  if (ahora - demo._ultimaVibracion <= ENTRE_VIBRAR || !puedeVibrar()) return null
  demo._ultimaVibracion = ahora
  navigator.vibrate(v2 ? Math.min(400, 4 * v2) : 60)
  return null
}

const EMPEZAR: Record<number, Empezar | undefined> = {
  [EF.FADEIN]: fundir,
  [EF.FADEOUT]: fundir,
  [EF.TEXT]: rotular,
  [EF.TEXT2]: rotular,
  [EF.SHADOW]: sombrear,
  [EF.MESSAGE]: avisar,
  [EF.STOP]: parar,
  [EF.SCOPE]: mirar,
  [EF.DARKVISIBLEGOGGLE]: mirar,
  [EF.IRRAYSGOGGLE]: mirar,
  // It has no view of its own.
  [EF.GUSMASK]: () => null,
  [EF.BLUR]: conmutar,
  [EF.GHOST]: conmutar,
  [EF.MONOTONE]: conmutar,
  [EF.SEPIA]: conmutar,
  [EF.UNSHAPEVIEW]: conmutar,
  [EF.PADVIBRATION]: vibrar,
  [EF.PADVIBRATION2]: vibrar,
}

function matar(n: Nodo): void {
  if (!n.actor) return
  n.actor.vivo = false
  n.actor = null
}

/** Ends what the nodes of an effect hold. */
export function matarTipo(demo: Demo, tipo: number): void {
  for (const n of demo._nodos.values()) if (n.tr.tipo === tipo) matar(n)
  if (demo._conm[tipo]) demo._conm[tipo] = null
}

function empezar(demo: Demo, nodo: Nodo, cuadro: number): void {
  const { tr } = nodo
  const fn = EMPEZAR[tr.tipo]
  if (fn) nodo.actor = fn(demo, tr, cuadro)
  else if (demo.verbose && !demo.avisados.has(tr.tipo)) {
    demo.avisados.add(tr.tipo)
    console.info(`demo: efecto ${tr.n} (${tr.tipo}) sin implementar`)
  }
}

/** Keeps those that pass, in their order and in the same list. */
function quedarse<T>(todos: T[], pasa: (x: T) => boolean): void {
  let n = 0
  for (const x of todos) if (pasa(x)) todos[n++] = x
  todos.length = n
}

const viveFundido = (f: Fundido): boolean => {
  f.k++
  if (f.entra && f.k > f.total) f.vivo = false
  return f.vivo
}

/** One frame of a caption; false once it is over. */
function pasoTelop(t: Telop): boolean {
  t.timer -= t.estado === 0 || t.estado === 2 ? 2 : 1
  if (t.estado === 1) t.shade = Math.min(t.shade + 8, PLENO)
  else if (t.estado === 3) t.shade = Math.max(t.shade - 8, 0)
  if (t.timer > 0) return true
  t.estado++
  if (t.estado === 1) {
    t.timer = RAMPA
    t.shade = 0
    t.visible = true
  } else if (t.estado === 2) t.timer = 2 * t.reload
  else if (t.estado === 3) {
    t.timer = RAMPA
    t.shade = PLENO
  } else t.visible = false
  return t.estado < 4
}

const MIRA = { activo: true, zoom: 320, sinPad: true, angulo: 0 }

function pasoVisor({ _visor: v, _mira: mira }: Demo): void {
  if (v?.vivo) {
    v.k++
    if (v.tipo === EF.SCOPE) mira?.paso(MIRA)
  } else if (mira?.activo) mira.reiniciar()
}

function viveSombra(s: Sombra): boolean {
  if (!s.vivo) quitarSombra(s)
  return s.vivo
}

const NINGUNO: readonly TramoEfecto[] = []

/** Steps the track for frame `cuadro`. */
export function pasoCuadro(demo: Demo, cuadro: number): void {
  const { _nodos: nodos } = demo
  for (const n of nodos.values()) n.usado = false
  for (const tr of demo._porCuadro[cuadro] ?? NINGUNO) {
    const hay = nodos.get(tr.id)
    if (hay) {
      hay.usado = true
      continue
    }
    const nodo: Nodo = { tr, usado: true, actor: null }
    nodos.set(tr.id, nodo)
    empezar(demo, nodo, cuadro)
  }
  // What an effect has started may outlive its span.
  for (const [id, n] of nodos) if (!n.usado && !n.actor?.vivo) nodos.delete(id)
  quedarse(demo._fundidos, viveFundido)
  pasoVisor(demo)
  quedarse(demo._telops, pasoTelop)
  quedarse(demo._sombras, viveSombra)
}

/** Which spans are present in each frame. */
export function indice(tramos: readonly TramoEfecto[]): (TramoEfecto[] | undefined)[] {
  const porCuadro: (TramoEfecto[] | undefined)[] = []
  for (const tr of tramos) for (let c = tr.c0; c <= tr.c1; c++) (porCuadro[c] ??= []).push(tr)
  return porCuadro
}

/** Every start, seek and stop begins with an empty track. */
export function reiniciarEfectos(demo: Demo): void {
  for (const s of demo._sombras) quitarSombra(s)
  demo._sombras.length = 0
  demo._fundidos.length = 0
  demo._telops.length = 0
  demo._nodos.clear()
  demo._conm = {}
  demo._visor = null
  demo._mira?.reiniciar()
}

// ---------------------------------------------------------------- what others read

/** How much of its tile a fade draws, 0..1. */
export function fuerza({ k, total, entra }: Fundido): number {
  const s = Math.min(Math.max(k, 1), total) / total
  return entra ? 1 - s : s
}

/** How dark the fades leave the picture, 0..1. */
export function fundidoFinal(fundidos: readonly Fundido[]): number {
  let mayor = 0
  for (const { vivo, blanco, k, total, entra } of fundidos) {
    if (!vivo || blanco) continue
    const s = Math.min(k, total) / total
    mayor = Math.max(mayor, entra ? 1 - s : s)
  }
  return mayor
}

export function antiparrasDe({ activa, _visor: v }: Demo): Antiparras | null {
  if (!activa || !v?.vivo) return null
  if (v.tipo === EF.DARKVISIBLEGOGGLE) return v.k > ENCIENDE.nvg ? 'nvg' : null
  return v.tipo === EF.IRRAYSGOGGLE && v.k > ENCIENDE.termica ? 'termica' : null
}

/** The look of the whole picture: goggles first, then grey, then sepia. */
export const reveladoDe = (demo: Demo): Revelado | null =>
  antiparrasDe(demo) ?? (demo._conm[EF.MONOTONE] ? 'gris' : demo._conm[EF.SEPIA] ? 'sepia' : null)

/** How much of the last picture stays, 0..1. */
export const estela = (conm: Demo['_conm']): number => (conm[EF.GHOST] ? 0.62 : conm[EF.BLUR] ? 0.5 : 0)
