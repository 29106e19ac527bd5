// Photo mode: the game or a scene stands still, and a camera flies through it. Whoever leaves finds all as it was.
import { Vector3 } from 'three'
import { zonaEn } from '../../agua'
import { CamaraLibre } from '../../camara_libre'
import { CODIGO } from '../../comun/codigos_sonido'
import { ocultarCuerpo } from '../../cuerpo_cerca'
import { texturasPixel } from '../../texturas_pixel'
import { actualizarLaser } from '../arma/laser'
import { callarAviso } from '../avisos'
import { bajoAgua, dibujarDemo, zonasAgua } from '../enlaces/agua'
import { cam, enVR, R, scene, TACTIL } from '../escena_base'
import { E } from '../estado'
import { ganchos } from '../ganchos'
import { mostrarPanel } from '../jugador/acciones'
import { todosEnteros } from '../jugador/lente'
import { alfaCuerpo, repintarCuerpo } from '../jugador/velo'
import { pantalla, puede } from '../modos'
import { enPausa } from '../pausa'
import { ayuda, fotoOp, pintarFotoOp } from './opciones'

export const libre = new CamaraLibre()

/** Puts back what entering has changed. */
type Volver = () => void
let volver: Volver | null = null
/** It was a scene that stood still. */
let cine = false
export const enCine = (): boolean => cine

// ---------------------------------------------------------------- in and out

/** The scene waits; its camera, its captions and its course come back. */
function pararEscena(): Volver | null {
  const { demo } = E
  // It loads, or the next one of its chain does.
  if (!demo?.activa) return null
  const { camara, pausada } = demo
  const antes = { p: camara.position.clone(), q: camara.quaternion.clone(), fov: camara.fov }
  const capa = demo._ui?.raiz.style
  const { visibility = '', pointerEvents = '' } = capa ?? {}
  demo.pausar(true)
  libre.entrar(camara)
  if (capa) Object.assign(capa, { visibility: 'hidden', pointerEvents: 'none' })
  return () => {
    camara.position.copy(antes.p)
    camara.quaternion.copy(antes.q)
    camara.fov = antes.fov
    demo._modoPuesto = null
    if (capa) Object.assign(capa, { visibility, pointerEvents })
    if (!pausada) demo.pausar(false)
  }
}

/** So near his own eyes the player would be seen from within, m. */
const CERCA = 0.7
const ojos = new Vector3()

function mostrarCuerpo(si: boolean): void {
  const { cuerpo } = E
  if (!cuerpo || cuerpo.oculto === !si) return
  ocultarCuerpo(cuerpo, !si)
  repintarCuerpo()
}

/**
 * An open menu of what he carries would take the keys and the stick that fly the camera. Those pressed meanwhile
 * aren't meant for it.
 */
function apartarMenu(): Volver {
  const { inventario } = E
  if (!inventario) return () => {}
  const { menu, teclasPuestas: teclas } = inventario
  const antes = new Set(teclas)
  inventario.menu = -1
  return () => {
    inventario.menu = menu
    for (const t of teclas) if (!antes.has(t)) teclas.delete(t)
  }
}

/** The stage waits; the player is seen from outside. */
function pararJuego(): Volver | null {
  if (E.modo !== 'escenarios' || !E.nivel) return null
  const { cuerpo, armaVista, juego } = E
  const pausa = enPausa() || !!E.inventario?.abierto
  const devolverMenu = apartarMenu()
  const oculto = cuerpo?.oculto ?? false
  const conArma = armaVista?.grupo.visible
  libre.entrar(cam)
  alfaCuerpo(null)
  todosEnteros()
  // From his own eyes he comes into view with the first step away from them.
  if (oculto) ojos.copy(libre.camara.position)
  else ojos.setY(Number.POSITIVE_INFINITY)
  if (armaVista) armaVista.grupo.visible = false
  actualizarLaser()
  const musica = juego !== null && !pausa
  if (musica) ganchos.codigoSonido?.(CODIGO.calla)
  mostrarPanel(false)
  return () => {
    mostrarCuerpo(!oculto)
    if (armaVista && conArma !== undefined) armaVista.grupo.visible = conArma
    if (musica) ganchos.codigoSonido?.(CODIGO.sigue)
    devolverMenu()
    mostrarPanel(false)
  }
}

export function alternarModoCamara(): void {
  if (libre.activa) {
    salirModoCamara()
    return
  }
  if (enVR() || !puede('foto')) return
  cine = pantalla() === 'escena'
  volver = cine ? pararEscena() : pararJuego()
  if (!volver) return
  fotoOp.pixelPrevio = texturasPixel.pixel
  if (fotoOp.suave) texturasPixel.poner(false, false)
  pintarFotoOp()
  ayuda()
  callarAviso()
  document.body.classList.add('modo-camara')
  document.body.classList.toggle('cam-tactil', TACTIL)
}

export function salirModoCamara(): void {
  if (!libre.activa) return
  libre.salir()
  document.body.classList.remove('modo-camara', 'cam-tactil')
  if (fotoOp.pixelPrevio !== null) texturasPixel.poner(fotoOp.pixelPrevio, false)
  fotoOp.pixelPrevio = null
  volver?.()
  volver = null
}

// ---------------------------------------------------------------- every frame

const vuelo = { f: 0, s: 0, up: 0, rapido: false, lento: false }

const una = (a: string, b = a) => (E.teclas[a] || E.teclas[b] ? 1 : 0)

function leer(): typeof vuelo {
  const { tac } = E
  vuelo.f = una('KeyW', 'ArrowUp') - una('KeyS', 'ArrowDown') + tac.y
  vuelo.s = una('KeyD', 'ArrowRight') - una('KeyA', 'ArrowLeft') + tac.x
  vuelo.up = una('KeyE') - una('KeyQ')
  vuelo.rapido = una('ShiftLeft', 'ShiftRight') > 0
  vuelo.lento = una('ControlLeft', 'ControlRight') > 0
  return vuelo
}

const dibujarEscenario = () => R.render(scene, libre.camara)

/** In place of the game's own picture; `dt` in seconds. */
export function dibujarModoCamara(dt: number): void {
  libre.update(Math.min(dt, 0.1), leer())
  const { demo } = E
  if (cine && demo) {
    libre.copiarA(demo.camara)
    // It frames the picture anew for the other lens.
    demo._modoPuesto = null
    dibujarDemo(demo, dt)
    return
  }
  mostrarCuerpo(libre.camara.position.distanceTo(ojos) > CERCA)
  const zona = zonaEn(libre.camara.position, zonasAgua())
  if (zona) bajoAgua(dt, zona, dibujarEscenario)
  else dibujarEscenario()
}
