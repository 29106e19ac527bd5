// The HUD: what it is told in each frame.
import { IT } from '../../comun/equipo'
import { ducto } from '../../ducto'
import { type DatosHud, Hud, hayModoHud, type MuroRadar, ponerModoHud } from '../../hud'
import { CASCO, calidadCasco } from '../../rendimiento_casco'
import { vr } from '../casco/ajustes'
import { enVR, NAVEGADOR_CASCO, rig, TACTIL } from '../escena_base'
import { E, enJuegoReal } from '../estado'
import { ganchos } from '../ganchos'
import { camaraJuegoActiva, terceraPersona } from '../jugador/vista'
import { menuGuion } from '../modos'
import { PASOS } from '../orden'
import { alDañar } from './juego'
import { torre } from './torres'

const lienzo = document.getElementById('hudcv')
export const hud = new Hud(lienzo instanceof HTMLCanvasElement ? lienzo : null)
const capa = document.getElementById('hud')

/** The rules' walls in the radar's form, made again only when the rules built new ones. */
let muros: MuroRadar[] = []
let murosDe: unknown = null
function murosRadar(segs: NonNullable<typeof E.juego>['segs']): MuroRadar[] {
  if (murosDe !== segs) {
    murosDe = segs
    muros = segs.map(s => ({ a: s.a.toArray(), b: s.b.toArray(), h: s.h, flags: s.flags }))
  }
  return muros
}

const datos: DatosHud = { vida: 1, sonar: id => ganchos.seEn?.(id) }

let seVe = false

/** The life strip for the headset. */
export const franjaHud = {
  franja: hud.franja,
  get versionFranja(): number {
    return seVe ? hud.versionFranja : 0
  },
}

/** Life and radar for the headset; drawn once somebody has asked for the canvas. */
export const radarCasco = {
  get lienzo(): HTMLCanvasElement {
    return hud.muñeca
  },
  get visible(): boolean {
    return seVe
  },
  get version(): number {
    return hud.versionMuñeca
  },
}

/** Where up is on the map. The stage's own camera never turns; in the headset it's the head that does. */
function orientar(enCasco: boolean): void {
  const fija = camaraJuegoActiva()
  const mirada = enCasco ? E.casco?.mirada : null
  datos.yaw = fija ? 0 : mirada ? Math.atan2(-mirada.x, -mirada.z) : E.yaw
  datos.giroRadar = mirada && vr.radar ? datos.yaw : 0
}

let enCine = false
let visibilidad = ''

/** Writes only what changes: the browser would go over the page again. */
function mostrarEnPagina(cine: boolean): void {
  if (cine !== enCine) document.body.classList.toggle('en-cine', (enCine = cine))
  if (!capa) return
  // Curtain, hit flash and notices of the headset go by this element, also while one stage follows another.
  const hay = E.modo === 'escenarios' && Boolean(E.nivel || E.cargaNivel)
  if (capa.hidden === hay) capa.hidden = !hay
  const v = seVe ? '' : 'hidden'
  if (v !== visibilidad) capa.style.visibility = visibilidad = v
}

function dibujarHud(dt: number): void {
  const j = E.juego
  const cine = menuGuion.cine()
  seVe = enJuegoReal() && j !== null && !E.cargaNivel && !cine && !E.cendral?.ocultaHud
  mostrarEnPagina(cine)
  if (!seVe || !j) return
  const enCasco = enVR()
  const paso = enCasco ? calidadCasco.dtHud(dt) : dt
  if (paso === null) return
  datos.modo = j.modo
  datos.tiempo = j.tiempo
  datos.vida = j.vida
  datos.vidaMax = j.ctx.inventario?.vidaMax
  datos.segs = murosRadar(torre.torvane?.segs ?? j.segs)
  datos.yo = rig.position
  orientar(enCasco)
  datos.pitch = E.pitch
  const aparatos = E.sensores?.conosRadar() ?? []
  const puntos = E.din?.extras?.puntosRadar() ?? []
  datos.guardias = [...j.conosRadar(), ...aparatos, ...puntos]
  datos.arma = E.armas ? null : j.arma
  datos.o2 = j.o2Hud()
  datos.sinRadar = (j.ctx.dificultad?.() ?? 0) >= 3 || ducto.activo
  datos.jamming = menuGuion.jamming
  datos.radarApagado = menuGuion.radarApagado
  datos.menuAbierto = E.inventario?.abierto ?? false
  datos.camaraFotos = E.inventario?.item === IT.CAMERA
  datos.minas = E.inventario?.minasRadar(E.armas?.minas ?? [])
  datos.chaff = (E.armas?.chaff ?? 0) > 0
  datos.primeraPersona = !terceraPersona()
  datos.nivelAlerta = j.modo === 2 ? Math.min(256, j.com.evasion) : j.modo === 1 ? j.com.alerta : 0
  datos.sinPantalla = enCasco && CASCO.atajos && NAVEGADOR_CASCO
  hud.dibujar(datos, paso)
}

/** Wider than this the console's frame leaves bars at its sides, and its radar in the middle of what one watches. */
const ANCHA = 1.5

/** Whoever hasn't chosen gets the display's pieces in the corners of a wide window. */
function apartar(): void {
  if (!TACTIL && !hayModoHud() && innerWidth > ANCHA * innerHeight) ponerModoHud('adaptado')
}

export function conectarHud(): void {
  apartar()
  void hud.cargar()
  alDañar.push(() => hud.daño())
  PASOS.pantalla.hud = dibujarHud
}
