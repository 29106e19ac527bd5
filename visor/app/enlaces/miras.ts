// Which sight lies over the picture now, what it is told, and who else must make way for it.
import { CAJAS, IT, WP } from '../../comun/equipo'
import { aparato, B, mando, nombreDe } from '../../controles'
import { disposicionHud } from '../../hud'
import { decir, type Frase } from '../../idioma'
import { type EstadoMira, hayMiraRifleEscena, MiraArma, type TipoMira } from '../../mira_armas'
import { type EstadoScope, H0, MiraScope, W0 } from '../../mira_scope'
import type { VRPaneles } from '../../vr_paneles'
import { tapan } from '../arma/vista'
import { aviso, hayAviso } from '../avisos'
import { actualizarVentanaMira, MIRA_RIFLE, ventanaMira } from '../casco/ventana_mira'
import { cam, enVR, scene, TACTIL } from '../escena_base'
import { E, enJuegoReal, miraGrabacion } from '../estado'
import { ganchos } from '../ganchos'
import { apuntaHombro, camaraEnMisil, camaraJuegoActiva, miraPorAlgo } from '../jugador/vistas'
import { pantalla, puede } from '../modos'
import { PASOS } from '../orden'
import { sinDisplay } from '../pantalla'
import { registrarEnPagina } from '../registro_pagina'

const se = (id: number) => ganchos.seEn?.(id)
const binoculares = new MiraScope({ se })
const miras = new MiraArma({ se })
/** Their picture is complete: they turn and zoom. */
export const binocularesListos = (): boolean => binoculares.aceptaPad

const PLANO = 320
const LEJOS = 3200

/** A stage is played: a scene in it may ask for a sight, too. */
const enEscenario = () =>
  enJuegoReal() && !E.cargaNivel && !E.juego?.muerto && (puede('casco') || pantalla() === 'escena')
/** Nobody else has the picture. */
const mirando = () => enEscenario() && !sinDisplay()

/** Sights that belong to the weapon in hand, or to its missile. */
function deArma(arma: number, primera: boolean): TipoMira | null {
  const { armas } = E
  if (!armas) return null
  if (camaraEnMisil() || (armas.misil && enVR() && primera)) return 'wendrel'
  const desdeArriba = camaraJuegoActiva() && E.teclas.KeyE === true
  if (arma === WP.HARPOOL && (primera || desdeArriba || apuntaHombro())) return 'harpool'
  return arma === WP.OSTRID && !enVR() && primera && armas.zoom > MIRA_RIFLE ? 'rifle' : null
}

/** Sights of what he wears. */
function deItem(item: number, arma: number): TipoMira | null {
  if (CAJAS.includes(item)) return 'caja'
  if (item === IT.CAMERA) return 'camara'
  if (!enVR() && item === IT.NVG) return 'nvg'
  if (!enVR() && item === IT.THERMG) return 'termica'
  return item === IT.GASMASK && arma !== WP.OSTRID ? 'mascara' : null
}

function tipoDeMira(): TipoMira | null {
  const { inventario } = E
  if (!inventario || !enEscenario()) return null
  if (hayMiraRifleEscena()) return 'rifle'
  const { arma, item } = inventario
  const primera = miraPorAlgo()
  const tipo = deArma(arma, primera) ?? (primera ? deItem(item, arma) : null)
  if (!tipo || sinDisplay() || (E.cendral?.activo && !(E.cendral.conCamara && item === IT.CAMERA)))
    return null
  return tipo
}

/** The photo camera is before his eye. */
export const miraCamara = (): boolean => miras.tipo === 'camara'

/** He looks through a sight: the world comes nearer, and the music steps back. */
export const miraAlgo = (): boolean =>
  binoculares.activo ||
  miras.tipo === 'harpool' ||
  miras.tipo === 'camara' ||
  (miras.tipo === 'rifle' && !hayMiraRifleEscena())

// ---------------------------------------------------------------- zoom without a wheel

/** The zoom is in force, and its buttons are heard. */
const acerca = () => binoculares.aceptaPad || miras.tipo === 'camara'

/** Fingers and pads have no wheel: circle brings the picture nearer while it is held, cross takes it away. */
const sinRueda = () =>
  TACTIL || mando()?.buttons[B.CIRCULO]?.pressed === true || mando()?.buttons[B.CRUZ]?.pressed === true

let girando = false
function zoomConBotones(): void {
  const { armas, teclas } = E
  if (!armas) return
  const pide = acerca() && sinRueda() ? (teclas.KeyG ? LEJOS : teclas.KeyC ? PLANO : 0) : 0
  if (pide) armas.zoomPedido = pide
  // It stays where it was let go.
  else if (girando) armas.zoomPedido = armas.zoomItem
  girando = pide > 0
}

let enseñado = false
function enseñarZoom(): void {
  if (enseñado || !acerca() || hayAviso() || miraGrabacion()) return
  enseñado = true
  const [cerca, lejos] = [nombreDe('circulo'), nombreDe('cruz')]
  const frase: Frase =
    aparato() === 'teclado'
      ? { en: 'The wheel or + and − zoom', es: 'La rueda o + y − acercan y alejan' }
      : { en: `${cerca} zooms in, ${lejos} zooms out`, es: `${cerca} acerca, ${lejos} aleja` }
  aviso(decir(frase), 3500, () => {
    enseñado = false
  })
}

// ---------------------------------------------------------------- every frame

const punto = document.getElementById('mira')

/** The dot in the middle: where the shot goes. Sights have marks of their own. */
function mostrarPunto(): void {
  const si =
    mirando() &&
    pantalla() === 'juego' &&
    !enVR() &&
    E.vista !== 'arriba' &&
    !binoculares.activo &&
    !miras.ocultaArma
  if (punto && punto.hidden === si) punto.hidden = !si
}

/** Height of the weapon's box, and the row on which the camera's readout begins. */
const CAJA_ARMA = 42
const ROTULO = 25

/** On a phone the weapon's box stands where the camera writes. */
function baja(): number {
  const { abreAbajo, arma, kcss, iw, ih } = disposicionHud()
  if (!abreAbajo) return 0
  const escala = Math.min(iw / W0, ih / H0)
  const marco = (ih / escala - H0) / 2
  return Math.max(0, Math.ceil(((arma[1] + CAJA_ARMA) * kcss) / escala - marco) - ROTULO)
}

const dato: EstadoScope = { activo: false, escena: scene, camara: cam }
const mira: EstadoMira = { tipo: null, camara: cam }

/** Also once after he has taken it from his eye. */
function mostrarMira(dt: number): void {
  const { tipo } = mira
  mira.armas = tipo === 'harpool' || tipo === 'wendrel' ? E.armas : null
  mira.vr = enVR()
  // The missile's picture is the window's.
  mira.camara = mira.vr && tipo === 'wendrel' ? ventanaMira.cam : cam
  mira.ventana = ventanaMira.ancho
  mira.zoom = E.armas?.zoomItem ?? PLANO
  mira.rapida = hayMiraRifleEscena()
  mira.baja = tipo === 'camara' ? baja() : 0
  miras.actualizar(dt, mira)
  miras.dibujar()
}

/** In the headset they hang before the eyes. */
export function conectarMirasCasco(paneles: VRPaneles): void {
  ventanaMira.conectar(paneles)
  miras.conectarVR(paneles)
  binoculares.conectarVR(paneles)
}

export function conectarMiras(): void {
  const quieto = () => pantalla() !== 'juego'
  PASOS.siempre.ventanaMira = () =>
    actualizarVentanaMira(
      enVR() && mirando() && !quieto() && (!E.cendral?.activo || E.inventario?.item === IT.CAMERA),
    )
  PASOS.siempre.binoculares = dt => {
    const { inventario, armas } = E
    dato.activo =
      inventario?.item === IT.SCOPE && mirando() && !E.cendral?.activo && miraPorAlgo() && !camaraEnMisil()
    if (!dato.activo && !binoculares.activo) return
    dato.zoom = armas?.zoomItem ?? PLANO
    dato.vr = enVR()
    binoculares.actualizar(quieto() ? 0 : dt, dato)
    binoculares.dibujar()
  }
  PASOS.siempre.miras = dt => {
    mira.tipo = tipoDeMira()
    if (mira.tipo || miras.tipo) mostrarMira(quieto() ? 0 : dt)
    zoomConBotones()
    enseñarZoom()
    mostrarPunto()
  }
  ganchos.botonMira = () => acerca() && sinRueda()
  tapan.push(
    () => binoculares.activo,
    () => miras.ocultaArma,
  )
  registrarEnPagina('miras', () => ({ binoculares, armas: miras }))
}
