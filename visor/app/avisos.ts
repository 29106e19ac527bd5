// What the page says to the player: toasts, veils, the black curtain, the loading screen.
import { terminoCarga } from '../comun/tras_carga'
import { preguntarVR } from './casco/listas'
import { ganchos } from './ganchos'

const el = (id: string) => document.getElementById(id)

let finAviso = 0
let hasta = 0

/** What a letter takes to be read, ms. */
export const LETRA = 45
let leido = 0
let alPerder: (() => void) | undefined

/** The one that stands there goes; who wrote it hears of it if nobody can have read it yet. */
function quitar(): void {
  const perdido = performance.now() < leido ? alPerder : undefined
  alPerder = undefined
  perdido?.()
}

/** A short notice; a newer one replaces it. `perdido` is called if that, or a screen over it, came too early to read it. */
export function aviso(texto: string, ms = 1800, perdido?: () => void): void {
  const e = el('aviso')
  if (!e) return
  quitar()
  e.textContent = texto
  e.style.opacity = '1'
  const ahora = performance.now()
  hasta = ahora + ms
  leido = ahora + Math.min(ms, texto.length * LETRA)
  alPerder = perdido
  clearTimeout(finAviso)
  finAviso = window.setTimeout(() => {
    e.style.opacity = '0'
  }, ms)
}

/** Somebody may still be reading one. */
export const hayAviso = (): boolean => performance.now() < hasta

/** What covers the place of notices ends the one that stands there. */
export function callarAviso(): void {
  quitar()
  hasta = 0
  const e = el('aviso')
  if (e) e.style.opacity = '0'
}

function velo(color: string, opacidad: number, ms: number): void {
  const e = el('daño')
  if (!e) return
  e.style.background = color
  e.style.opacity = String(opacidad)
  setTimeout(() => {
    e.style.opacity = '0'
  }, ms)
}

export const veloDaño = () => velo('#c00', 0.18, 60)
export const destello = () => velo('#fff', 0.85, 150)

/** The black curtain: 1 closed, 0 open. It takes its time, or is there `yaMismo`. */
export function telon(opacidad: number, yaMismo = false): void {
  const e = el('fundido')
  if (!e) return
  e.style.transition = yaMismo ? 'none' : ''
  e.style.opacity = String(opacidad)
}

let tapa = false

/** The headset's own loading screen goes by the inline style. */
function verCarga(si: boolean): void {
  tapa = si
  const e = el('pantalla-carga')
  if (!e) return
  e.hidden = !si
  e.style.display = si ? 'flex' : 'none'
  e.style.opacity = si ? '1' : '0'
}

/** Time between two steps of the bar, ms: with each the browser goes over the page again, and the load needs the time. */
const PASO_BARRA = 150
let parte = 0
let escrita = -1
let relojBarra = 0

function escribirParte(): void {
  relojBarra = 0
  if (parte === escrita) return
  escrita = parte
  const e = el('pantalla-carga')
  const texto = e?.querySelector('.pc-p')
  if (texto) texto.textContent = `${parte} %`
  e?.style.setProperty('--progreso', String(parte / 100))
}

export const pantallaCarga = {
  /** Called a little before it goes, and when it does: frames are wanted again. */
  alAcabar: (): void => {},
  get visible(): boolean {
    return tapa
  },
  mostrar(): void {
    parte = 0
    escribirParte()
    verCarga(true)
  },
  /** Percent; stops short of 100 until the stage can be played. */
  progreso(p: number): void {
    parte = Math.round(p)
    if (relojBarra === 0) relojBarra = window.setTimeout(escribirParte, PASO_BARRA)
  },
  ocultar(): void {
    verCarga(false)
    this.alAcabar()
    terminoCarga()
  },
}

/** Something can't go on by itself: says so, and offers to try again while `sigue` says that nothing else has begun. */
export async function fallo(texto: string, reintentar: () => void, sigue: () => boolean): Promise<void> {
  const salir = () => ganchos.irAlTitulo?.()
  const opciones = [
    { texto: 'REINTENTAR', en: 'TRY AGAIN', accion: reintentar },
    { texto: 'VOLVER AL TITULO', en: 'BACK TO THE TITLE', accion: salir, volver: true },
  ]
  if (await preguntarVR(texto, opciones, sigue)) return
  const dice = { en: 'Back to the title', es: 'Volver al título' }
  window.qvrOffline?.fallo(texto, reintentar, { dice, hacer: salir })
}
