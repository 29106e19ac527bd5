// The HUD and the menu panel of the page, and what they are told each frame.
import { ducto } from '../ducto'
import { type DatosHud, Hud, type MuroRadar } from '../hud'
import { Interfaz } from '../interfaz'
import { PASOS } from './bucle'
import { enVR, rig, TACTIL } from './escena_base'
import { E, enJuegoReal } from './estado'
import { ganchos } from './ganchos'
import { alDañar } from './juego_nivel'
import { pedirMouse } from './jugador/entrada'
import { camaraJuegoActiva, terceraPersona } from './jugador/vista'

const lienzo = document.getElementById('hudcv')
const hud = new Hud(lienzo instanceof HTMLCanvasElement ? lienzo : null)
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

/** What the level script does to the screen: no radar at all, or a jammed one; the black bars of a scene. */
export const menuGuion = { jamming: false, radarApagado: false, cine: () => false }

const datos: DatosHud = { vida: 1, sonar: id => ganchos.seEn?.(id) }

function dibujarHud(dt: number): void {
  const j = E.juego
  const cine = menuGuion.cine()
  const visible = enJuegoReal() && j !== null && !E.cargaNivel && !cine
  document.body.classList.toggle('en-cine', cine)
  if (capa) capa.hidden = !visible
  if (!visible) return
  datos.modo = j.modo
  datos.tiempo = j.tiempo
  datos.vida = j.vida
  datos.vidaMax = j.ctx.inventario?.vidaMax
  datos.segs = murosRadar(j.segs)
  datos.yo = rig.position
  datos.yaw = camaraJuegoActiva() ? 0 : E.yaw
  datos.pitch = E.pitch
  const aparatos = E.sensores?.conosRadar?.()
  datos.guardias = aparatos ? [...j.conosRadar(), ...aparatos] : j.conosRadar()
  datos.arma = E.armas ? null : j.arma
  datos.o2 = j.o2Hud()
  datos.sinRadar = (j.ctx.dificultad?.() ?? 0) >= 3 || ducto.activo
  datos.jamming = menuGuion.jamming
  datos.radarApagado = menuGuion.radarApagado
  datos.menuAbierto = E.inventario?.abierto ?? false
  datos.primeraPersona = !terceraPersona()
  datos.nivelAlerta = j.modo === 2 ? Math.min(256, j.com.evasion) : j.modo === 1 ? j.com.alerta : 0
  datos.sinPantalla = enVR()
  hud.dibujar(datos, dt)
}

/** The pack's fonts by family; the browser fetches one when something is first written with it. */
const LETRAS = { QVR: 'qvr', QVR8: 'qvr8' }

export function conectarPantalla(): void {
  for (const [familia, archivo] of Object.entries(LETRAS))
    document.fonts.add(new FontFace(familia, `url(assets/hud/${archivo}.woff)`, { display: 'block' }))
  const interfaz = new Interfaz({
    tactil: TACTIL,
    alCerrar: () => {
      if (!TACTIL && !enVR() && !E.camLibre?.activa && enJuegoReal()) void pedirMouse()
    },
  })
  void hud.cargar()
  alDañar.push(() => hud.daño())
  document.getElementById('mostrar')?.addEventListener('click', () => interfaz.alternarMenu())
  document.getElementById('cerrar')?.addEventListener('click', () => interfaz.cerrarMenu())
  ganchos.alternarMenu = () => interfaz.alternarMenu()
  PASOS.siempre.push(() =>
    interfaz.cuadro({
      cine: E.enDemo || E.demo?.ocupada,
      titulo: E.titulo?.activo,
      vocast: E.vocast?.abierto,
      gameOver: E.gameOver?.activo,
    }),
  )
  PASOS.pantalla.push(dibujarHud)
}
