// Ties the player to the page: listeners, touch controller, view buttons, help text, and the camera's way
// back from the headset.

import { asomarse } from '../../asomarse'
import { alOcio } from '../../comun/ocio'
import { alCambiarOpcion } from '../../comun/opciones'
import { alCambiar, configurarVibracion, ponerCasco, TACTIL, tactil } from '../../controles'
import { ducto } from '../../ducto'
import { disposicionHud } from '../../hud'
import { alCambiarIdioma, decir, enIngles } from '../../idioma'
import { textoAyuda } from '../../nav_mando'
import { prepararRejillas } from '../../rayos_camara'
import { type BotonUtil, Tactil } from '../../tactil'
import { enVR, R } from '../escena_base'
import { E, enJuegoReal, modoDebug, postura, VISTAS } from '../estado'
import { ganchos } from '../ganchos'
import { alCambiarModo, menuAbierto, pantalla, puede } from '../modos'
import { PASOS, ponerComponente } from '../orden'
import { alternarMenu, girarVista, soltarDisparo } from './acciones'
import { conectarEntrada, pedirMouse } from './entrada'
import { conectarLente } from './lente'
import { alternarAgachado, golpearPared } from './posturas'
import { tecla } from './teclas'
import { alCambiarVista, cambiarVista, rotuloVista } from './vistas'
import { alternarVuelo, rotularVuelo, saltar, saltoPermitido, volar } from './vuelo'

/** Look by dragging a finger, rad a pixel. */
const DEDO = 0.006

/** Touch buttons that do something else in each view. */
const TACTILES = {
  apuntar: { en: 'AIM', es: 'APUNTAR' },
  vista: { en: 'VIEW', es: 'VISTA' },
  asomar: { en: 'LEAN', es: 'ASOMAR' },
  sacar: { en: 'DRAW', es: 'SACAR' },
}

const el = (id: string) => document.getElementById(id)
const alPulsar = (id: string, fn: () => void) => el(id)?.addEventListener('click', fn)

function ayuda(): void {
  const a = el('ayuda')
  if (a)
    a.textContent = textoAyuda(
      { catalogo: E.modo === 'catalogo', escenarios: E.modo === 'escenarios' },
      enIngles(),
    )
}

function rotularVista(): void {
  const b = el('opt-vista')
  if (b) b.textContent = rotuloVista()
  const t = document.querySelector('#tactil [data-b=triangulo] span')
  if (t) t.textContent = decir(E.vista === 'hombro' ? TACTILES.apuntar : TACTILES.vista)
  // Outside first person they take out, or put away, what he held last.
  for (const r of document.querySelectorAll(':is(#tactil [data-b=l1], #tactil [data-b=r1]) span'))
    r.textContent = decir(E.vista === 'primera' ? TACTILES.asomar : TACTILES.sacar)
}

/** Drags of a finger on the picture turn the view, beside the finger that holds the stick. */
function mirarConDedo(lienzo: HTMLElement): void {
  lienzo.addEventListener('pointerdown', e => {
    if (menuAbierto()) alternarMenu()
    if (E.modo === 'catalogo' || e.pointerType === 'mouse' || E.tac.mira) return
    E.tac.mira = { id: e.pointerId, x: e.clientX, y: e.clientY }
    lienzo.setPointerCapture(e.pointerId)
  })
  lienzo.addEventListener('pointermove', e => {
    const m = E.tac.mira
    if (m?.id !== e.pointerId) return
    const dx = e.clientX - m.x
    const dy = e.clientY - m.y
    m.x = e.clientX
    m.y = e.clientY
    if (E.camLibre?.activa || asomarse.bandera) return
    const k = DEDO * tactil.sensMirar
    girarVista(dx, dy, tactil.invertirX ? -k : k, tactil.invertirY ? -k : k)
  })
  const soltar = (e: PointerEvent) => {
    if (E.tac.mira?.id === e.pointerId) E.tac.mira = null
  }
  lienzo.addEventListener('pointerup', soltar)
  lienzo.addEventListener('pointercancel', soltar)
}

/** The quick buttons draw, or put away, something of this side. */
const saca = (lado: 0 | 1) => E.inventario?.puedeAlternar(lado) === true

/** Buttons without anything behind them stay away. */
function sirve(boton: BotonUtil): boolean {
  if (boton === 'saltar') return saltoPermitido()
  if (boton === 'vuelo') return !enJuegoReal() || modoDebug()
  if (boton === 'camara') return ganchos.modoCamara !== null && (E.camLibre?.activa || puede('foto'))
  if (boton === 'l2' || boton === 'r2') return E.inventario !== null
  if (E.vista === 'primera' && !ducto.activo) return true
  return saca(boton === 'l1' ? 0 : 1)
}

function conectarTactil(): void {
  mirarConDedo(R.domElement)
  // What was chosen there is to be seen.
  const plegar = () => menuAbierto() && alternarMenu()
  el('esc-sel')?.addEventListener('change', plegar)
  const mando = new Tactil({
    tac: E.tac,
    teclas: E.teclas,
    tecla,
    get inventario() {
      return E.inventario
    },
    jugando: () => enJuegoReal() && puede('cuerpo'),
    postura,
    golpe: golpearPared,
    agachar: () => puede('cuerpo') && alternarAgachado(),
    disparar: () => {
      E.cuadradoTactil = true
      ganchos.disparar?.()
    },
    soltar: () => {
      E.cuadradoTactil = false
      soltarDisparo()
    },
    saltar,
    vuelo: alternarVuelo,
    asomar: (boton, abajo) => tecla(boton === 1 ? 'Digit1' : 'Digit2', abajo),
    agarra: () => ganchos.agarra?.() === true,
    ahorca: () => Boolean(E.juego?.agarrado),
    disposicion: disposicionHud,
    sirve,
  })
  alCambiarVista.push(() => mando.mostrarUtiles())
  let sacaba = 0
  PASOS.siempre.tactil = () => {
    const ahora = Number(saca(0)) + 2 * Number(saca(1))
    if (ahora !== sacaba) {
      sacaba = ahora
      mando.mostrarUtiles()
    }
    const quien = pantalla()
    mando.cuadro({
      // In a scene only the camera's button has a use.
      cine: quien === 'escena',
      titulo: !puede('dedos'),
      xr: enVR(),
      camara: quien === 'foto',
      catalogo: E.modo === 'catalogo',
      juego: enJuegoReal(),
      museo: E.modo === 'museo',
    })
  }
}

/** Once, before any other component adds key listeners of its own. */
export function conectarJugador(): void {
  conectarEntrada()
  ponerCasco(enVR)
  conectarLente()
  if (TACTIL) conectarTactil()
  else
    R.domElement.addEventListener('click', () => {
      if (E.modo === 'catalogo' || enVR()) return
      // Beside the menu he clicks to play on. A captured mouse alone would be taken from him again.
      if (menuAbierto()) alternarMenu()
      void pedirMouse()
    })
  alPulsar('opt-vista', () => cambiarVista())
  alPulsar('esc-vuelo', alternarVuelo)
  alPulsar('esc-caminar', () => {
    if (menuAbierto()) alternarMenu()
    if (!TACTIL) void pedirMouse()
  })
  alCambiarVista.push(rotularVista)
  alCambiarOpcion((clave, valor) => {
    const vista = VISTAS.find(v => v === valor)
    if (clave === 'vista' && vista) cambiarVista(vista)
  })
  rotularVista()
  rotularVuelo()
  alCambiarIdioma(() => {
    rotularVista()
    rotularVuelo()
    ayuda()
  })

  alCambiar(ayuda)
  alCambiarModo.push(ayuda)
  addEventListener('gamepadconnected', ayuda)
  addEventListener('gamepaddisconnected', ayuda)
  ayuda()
  configurarVibracion({
    sesion: () => R.xr.getSession(),
    manoArma: () => E.casco?.manoArma() ?? 'right',
  })
  // No ray has to wait in play for a grid that isn't built yet. What can only be seen has time: those near the player
  // are built by the first rays.
  ponerComponente('jugador', {
    entrar() {
      // Who has flown through the museum walks again.
      if (enJuegoReal()) volar(false)
      for (const mallas of [E.colParedes, E.colPisos]) prepararRejillas(mallas)
    },
    empezar(nivel) {
      const faltan = [...E.colisiones]
      const una = () => {
        if (E.nivel !== nivel || !faltan.length) return
        prepararRejillas(faltan.splice(0, 1))
        alOcio(una)
      }
      alOcio(una)
    },
  })
}
