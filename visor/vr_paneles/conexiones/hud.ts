// What the page lays over the game: the life strip, short notices, the curtain and the flash of a hit.
import { letraLista, lienzoNuevo } from '../lienzos'
import { COLOR } from '../tablas'
import type { VRPaneles } from '../vr_paneles'
import { type ConPagina, capaDeJuego, opacidadDe } from './pagina'

export interface ConHud extends ConPagina {
  hud?: {
    readonly franja: HTMLCanvasElement | null
    /** Rises with each picture; 0 while there is none to show. */
    readonly versionFranja: number
  } | null
}

export function conectarHud(vr: VRPaneles, s: ConHud): void {
  const { hud } = s
  if (!hud || vr.panel('hud')) return
  const capa = capaDeJuego(s)
  vr.agregar({
    id: 'hud',
    tipo: 'hud',
    prio: 50,
    // A page without the game's layer counts as one whose layer shows.
    visible: () => hud.franja && hud.versionFranja > 0 && !capa?.hidden,
    lienzo: () => hud.franja,
    firma: () => hud.versionFranja,
  })
}

// ---------------------------------------------------------------- notices

const W = 640
const H = 40
/**
 * The canvas is twice as fine as the logical size, so these 24 pixels stand 12 logical ones high.
 */
const LETRA = '24px QVR'
/** Seconds in which a notice comes and goes. */
const APARECE = 0.4

export function conectarAviso(vr: VRPaneles, s: ConPagina): void {
  const e = s.dom?.getElementById('aviso')
  if (!e || vr.panel('aviso')) return
  const capa = capaDeJuego(s)
  const lienzo = lienzoNuevo(W, H)
  const texto = () => e.textContent ?? ''
  // Shared by two callbacks: opacidad moves it and visible reads it. opacidad therefore has to run
  // while the notice is still hidden, or it could never rise above 0.01.
  let alfa = 0
  // Asks for the font early, since drawing on a canvas doesn't wait for it. A failed load is
  // swallowed, and the fallback fonts serve.
  void document.fonts?.load(LETRA).catch(() => {})

  vr.agregar({
    id: 'aviso',
    tipo: 'aviso',
    prio: 55,
    pixel: false,
    logico: { w: W / 2, h: H / 2 },
    visible: () => alfa > 0.01 && texto() !== '',
    opacidad(dt) {
      const meta = capa?.hidden ? 0 : opacidadDe(e.style.opacity, 0)
      const paso = dt / APARECE
      // The step is a share of the full range: a frame of 0.1 s moves it by 0.25. Min and max end
      // it exactly on the target, from either side.
      alfa = meta > alfa ? Math.min(meta, alfa + paso) : Math.max(meta, alfa - paso)
      return alfa
    },
    lienzo: () => lienzo,
    firma: () => `${texto()}|${letraLista(LETRA)}`,
    preparar() {
      const c = lienzo.getContext('2d')
      if (!c) return
      c.clearRect(0, 0, W, H)
      c.font = `${LETRA}, Consolas, monospace`
      c.textAlign = 'center'
      c.textBaseline = 'middle'
      c.lineJoin = 'round'
      c.lineWidth = 5
      c.strokeStyle = 'rgba(0, 4, 2, 0.85)'
      c.fillStyle = COLOR.claro
      const t = texto().toUpperCase()
      // The outline goes first, or it would cover the inner edge of the letters. Text wider than
      // 630 pixels is squeezed, which leaves room for the outline at both ends.
      c.strokeText(t, W / 2, 21, W - 10)
      c.fillText(t, W / 2, 21, W - 10)
    },
  })
}

// ---------------------------------------------------------------- veils

/** Seconds that the page takes for a change of its opacity. */
function duracionDe(e: HTMLElement): number {
  // An inline "none" means a jump, and the computed style needn't be asked.
  if (e.style.transition.startsWith('none') || e.style.transitionProperty === 'none') return 0
  const { transitionProperty: que, transitionDuration: cuanto } = getComputedStyle(e)
  // Properties and durations are parallel lists, and a shorter list of durations repeats, hence
  // the remainder. "color, opacity" with "1s, 400ms" finds index 1 and gives 0.4. Without opacity
  // or all in the list the change is immediate.
  const i = que.split(',').findIndex(p => /^(opacity|all)$/.test(p.trim()))
  const tiempos = cuanto.split(',')
  const t = i < 0 ? '' : (tiempos[i % tiempos.length]?.trim() ?? '')
  return (Number.parseFloat(t) || 0) / (t.endsWith('ms') ? 1000 : 1)
}

const ROJO = '#cc0000'

/** The element's background as a plain colour. */
function colorDe(e: HTMLElement): string {
  let t = e.style.background || e.style.backgroundColor
  // A colour name or an empty text has no numbers to read, so the computed colour is asked
  // instead.
  if (!/\d/.test(t) && !t.startsWith('#')) t = getComputedStyle(e).backgroundColor
  const hex = /^#([\da-f]{3}|[\da-f]{6})$/i.exec(t.trim())
  if (hex) return hex[0]
  // The first three numbers are taken and an alpha is dropped, as the veil has its own. With fewer
  // than three the red stands in.
  const [r, g, b] = t.match(/[\d.]+/g) ?? []
  return b === undefined ? ROJO : `rgb(${r}, ${g}, ${b})`
}

const VELOS: readonly [id: string, color?: (e: HTMLElement) => string][] = [['fundido'], ['daño', colorDe]]

/** They follow the page's own, with a clock of the headset: the page's may stand still there. */
export function conectarVelos(vr: VRPaneles, s: ConPagina): void {
  const capa = capaDeJuego(s)
  for (const [id, color] of VELOS) {
    const e = s.dom?.getElementById(id)
    if (!e) continue
    // Null equals no opacity text, so the first frame always reads the element.
    let visto: string | null = null
    let desde = 0
    let meta = 0
    let t = 0
    let dura = 0
    const velo = { color: '', alfa: 0 }
    vr.velos.push(() => {
      if (capa?.hidden) {
        // Forgetting the text makes the veil start again from 0 when the layer returns.
        visto = null
        velo.alfa = meta = t = dura = 0
        return null
      }
      const { opacity } = e.style
      if (opacity !== visto) {
        visto = opacity
        // A change in the middle of a fade goes on from the strength reached so far, without a
        // jump.
        desde = velo.alfa
        meta = opacidadDe(opacity, 0)
        t = 0
        dura = desde === meta ? 0 : duracionDe(e)
        if (color) velo.color = color(e)
      }
      if (t < dura) {
        // Each call adds a frame's time, so this must run once a frame. The share is capped at 1,
        // since the last frame may overshoot the duration.
        t += vr.dt
        velo.alfa = desde + (meta - desde) * Math.min(1, t / dura)
      } else velo.alfa = meta
      if (velo.alfa <= 0.001) return null
      return velo
    })
  }
}
