// The picture and the sound under water: for the player's eye, and for the camera of a scene.
import { type Texture, Vector3, type WebGLRenderer, type WebGLRenderTarget } from 'three'
import { VistaAgua, type ZonaAgua, zonaEn, zonasAguaDe } from '../../agua'
import { CODIGO } from '../../comun/codigos_sonido'
import type { Actor } from '../../comun/tipos_nivel'
import type { Demo } from '../../demo'
import type { AguaQueSube } from '../../jefes'
import { DIBUJAN } from '../dibujo'
import { cam, enVR, R, scene, TACTIL } from '../escena_base'
import { E } from '../estado'
import { ganchos } from '../ganchos'
import { ponerComponente } from '../orden'
import { filtro } from './imagen'

export const vistaAgua = new VistaAgua({ muestras: TACTIL ? 0 : 4 })

/** Effect of going under; what is heard there ends with the loops. */
const SUMERGE = 0xb2

let zonas: readonly ZonaAgua[] = []
/** Where the eye was in the last frame. */
let antes: ZonaAgua | null = null
const ojo = new Vector3()

/** The headset tints the view instead of waving it; it is told in every frame. */
export const aguaVR = { poner: null as ((zona: ZonaAgua | null) => void) | null }

export const zonasAgua = (): readonly ZonaAgua[] => zonas

function mirar(zona: ZonaAgua | null): void {
  if (zona && !antes) ganchos.seEn?.(SUMERGE)
  else if (!zona && antes) ganchos.codigoSonido?.(CODIGO.cortaBucles)
  antes = zona
}

/** Whatever `dibujar` draws on the screen is seen from within a zone. */
export function bajoAgua(dt: number, zona: ZonaAgua, dibujar: () => void): void {
  filtro.hacia(vistaAgua.preparar(R), dibujar)
  vistaAgua.mostrar(R, dt, zona)
}

/** Two lights are compared under water, too. */
const escenario = () => {
  if (!DIBUJAN.comparador?.(0)) R.render(scene, cam)
}

/** The water round the game's eye; the player hears when he goes under. */
function zonaDelOjo(): ZonaAgua | null {
  const zona = zonaEn(cam.getWorldPosition(ojo), zonas)
  mirar(zona)
  return zona
}

/** The headset's big screen waves as a screen does. */
export function aguaEnPantalla(imagen: WebGLRenderTarget): Texture | null {
  if (!zonas.length) return null
  const zona = zonaDelOjo()
  aguaVR.poner?.(null)
  return zona && vistaAgua.sobre(R, imagen, zona, E.paneles?.dt ?? 0).texture
}

DIBUJAN.agua = dt => {
  if (!zonas.length) return false
  const zona = zonaDelOjo()
  if (enVR()) aguaVR.poner?.(zona)
  if (!zona || enVR()) return false
  bajoAgua(dt, zona, escenario)
  return true
}

// ---------------------------------------------------------------- scenes

/** The zones of a running scene and what they were made from. */
const zonasDemo = { de: null as unknown, zonas: [] as readonly ZonaAgua[] }

/**
 * The zone round a point of a running scene. `actores` are those of the stage in which it plays, when that isn't the
 * player's own.
 */
export function zonaAguaDemo(p: Vector3 | null, actores: readonly Actor[] | null): ZonaAgua | null {
  const de = actores ?? zonas
  if (zonasDemo.de !== de) {
    zonasDemo.de = de
    zonasDemo.zonas = actores ? zonasAguaDe(actores) : zonas
  }
  return p && zonaEn(p, zonasDemo.zonas)
}

const SIN_AGUA: readonly Actor[] = []

/** The same, for whoever knows only the scene. */
export const zonaAguaDeDemo = (demo: Demo, p: Vector3 | null): ZonaAgua | null =>
  zonaAguaDemo(p, demo.escena === scene ? null : (demo.aguaNivel ?? SIN_AGUA))

/** A frame of a scene, through the water that its camera is in. */
export function dibujarDemo(demo: Demo, dt: number): void {
  const zona = zonaAguaDeDemo(demo, demo.activa ? demo.camara.getWorldPosition(ojo) : null)
  if (zona) bajoAgua(dt, zona, () => demo.render(R))
  else demo.render(R)
}

/** For the headset's cinema. */
export function aguaCine(R: WebGLRenderer, imagen: WebGLRenderTarget, demo: Demo): Texture | null {
  const zona = demo.activa ? zonaAguaDeDemo(demo, demo.camara.getWorldPosition(ojo)) : null
  return zona && vistaAgua.sobre(R, imagen, zona, E.paneles?.dt ?? 0).texture
}

// ---------------------------------------------------------------- stages

/** Water that comes after the stage's own, and may rise. */
export function agregarAgua(a: Actor): AguaQueSube | null {
  const [zona] = zonasAguaDe([a])
  if (!zona) return null
  zonas = [...zonas, zona]
  return {
    subir(y) {
      zona.caja.max.y = y
    },
    soltar() {
      zonas = zonas.filter(z => z !== zona)
      // Without any water left nobody looks round the eyes again.
      aguaVR.poner?.(null)
    },
  }
}

ponerComponente('agua', {
  preparar({ nivel }): void {
    zonas = zonasAguaDe(nivel.actores)
  },
  soltar(): void {
    mirar(null)
    zonas = []
    zonasDemo.de = null
    zonasDemo.zonas = zonas
    vistaAgua.soltar()
    if (E.casco) aguaVR.poner?.(null)
  },
})
