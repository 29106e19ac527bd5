// The room's own camera: it shows the briefing, the entry, the goal and scripted scenes, and leads back to the player's
// view after them.
import { type PerspectiveCamera, Quaternion, Vector3 } from 'three'
import { CamaraJuego, type EntradaOrvek } from '../camara_juego'
import { ANG, aMm, MM } from '../comun/unidades'
import { direccionDe } from '../juego'
import type { DatosSala } from './camara_datos'
import type { Cendral } from './cendral'
import { tomaIntro } from './foto'
import type { Toma } from './tipos'

/** The last picture of a scene. */
export interface TomaEscena {
  pos: Vector3
  giro: Quaternion
  fov: number
}
/** On the way back from there; seconds. */
export interface Mezcla {
  de: TomaEscena
  t: number
}

/** The view slides back to the player's for so long, s. */
const VUELTA = 1
const TRACK = 1000
/** A smaller change of the field of view, in degrees, isn't worth a new projection. */
const APENAS = 0.01

/** Until which tick of its state a room without a camera file shows each of its fixed shots. */
const FIJAS = { ventana: 10, intro: 40, clear: 90 } as const

export const escenaCam = (c: Cendral): boolean =>
  c.estado === 'juego' && !!c.J?.padVR && c.camEscena.size > 0 && c.vr?.disco != null

export const manejaCamara = (c: Cendral): boolean =>
  c.estado === 'ventana' || c.estado === 'intro' || c.estado === 'clear' || c.escenaCam

export const infoCam = (c: Cendral): EntradaOrvek => ({
  pos: c.ctx.jugador.position,
  postura: 0,
  dir: c.dirOrvek,
})

function paso(c: Cendral): void {
  if (!c.cj) return
  c.cj.cuadro(c.infoCam())
  c.cjCuadros = c.cj.cuadros
}

/** Cameras whose data have to pass through here. */
const vigiladas = new WeakSet<CamaraJuego>()

/** The page asks for the stage's own camera file, which may come later than the room's. */
function vigilar(c: Cendral, cj: CamaraJuego): void {
  if (vigiladas.has(cj)) return
  vigiladas.add(cj)
  const usar = cj.usarDatos.bind(cj)
  cj.usarDatos = d => usar(c.camDatos && !('ventana' in d) ? c.camDatos : d)
}

export function prepararCamara(c: Cendral, datos: DatosSala | null): void {
  c.camDatos = datos
  c.cj = null
  c.enEscenaCam = false
  c.ultimaToma = null
  c.mezcla = null
  if (!datos) return
  let cj = c.camaraApp()
  if (!cj) {
    c.cjPropia ??= new CamaraJuego({
      alerta: () => c.J?.com.modo ?? 0,
      ruido: () => c.J?.ruido,
    })
    cj = c.cjPropia
    cj.reset()
    c.ctx.ponerCamJuego?.(cj)
  }
  vigilar(c, cj)
  cj.usarDatos(datos)
  c.cj = cj
  paso(c)
}

export function cuadroCamara(c: Cendral): void {
  const escena = c.escenaCam
  if (escena && !c.enEscenaCam) c.sincronizarCamara()
  c.enEscenaCam = escena
  if (c.camDatos && c.manejaCamara) paso(c)
}

const ojo = new Vector3()
const frente = new Vector3()
const sitio = new Vector3()
const giro = new Quaternion()
const giroVista = new Quaternion()
const giroMadre = new Quaternion()

export function sincronizarCamara(c: Cendral): void {
  const { cj } = c
  if (!cj) return
  const { camara } = c.ctx
  camara.getWorldPosition(ojo)
  camara.getWorldDirection(frente)
  const pos = { x: aMm(ojo.x), y: aMm(ojo.y), z: aMm(ojo.z) }
  const trg = {
    x: Math.round(ojo.x * 1000 + frente.x * TRACK),
    y: Math.round(ojo.y * 1000 + frente.y * TRACK),
    z: Math.round(ojo.z * 1000 + frente.z * TRACK),
  }
  const rot = {
    x: Math.round(Math.atan2(-frente.y, Math.hypot(frente.x, frente.z)) / ANG),
    y: direccionDe(frente.x, frente.z),
    z: 0,
  }
  for (const r of [cj.G, cj.W]) {
    Object.assign(r.pos, pos)
    Object.assign(r.trg, trg)
    Object.assign(r.rot, rot)
    r.track = TRACK
  }
  Object.assign(cj.prevPos, pos)
}

function ponerFov(cam: PerspectiveCamera, fov: number): void {
  if (Math.abs(cam.fov - fov) <= APENAS) return
  cam.fov = fov
  cam.updateProjectionMatrix()
}

const toma: Toma = { pos: new Vector3(), mira: new Vector3(), verOrvek: true }

/** A room without a camera file may name a few fixed shots. */
function fija(c: Cendral): Toma | null {
  const { estado, fi, fc } = c
  let n: string | null = null
  if (estado === 'ventana' || (estado === 'intro' && fi < FIJAS.ventana)) n = '0'
  else if (estado === 'intro' && fi < FIJAS.intro) n = '1'
  else if (estado === 'clear' && fc < FIJAS.clear) n = '4'
  const datos = n === null ? undefined : c.vr?.camaras.get(n)
  if (!datos || datos.length < 9 || datos[2] !== 0) return null
  const [, , , x = 0, y = 0, z = 0, mx = 0, my = 0, mz = 0] = datos
  toma.pos.set(x, y, z).multiplyScalar(MM)
  toma.mira.set(mx, my, mz).multiplyScalar(MM)
  delete toma.fov
  return toma
}

export function camaraEspecial(c: Cendral): Toma | null {
  if (c.estado === 'off') return null
  if (c.foto && c.estado === 'intro') return tomaIntro(c.foto)
  if (!c.cj || !c.camDatos) return fija(c)
  if (!c.manejaCamara) return null
  const r = c.cj.resultado()
  toma.pos.copy(r.pos)
  toma.mira.copy(r.objetivo)
  toma.fov = r.fov
  return toma
}

/** `cam` hangs on the player, and the page has just placed it. */
export function mezclarSalida(c: Cendral, cam: PerspectiveCamera, conCamaraSala: boolean, dt: number): void {
  const madre = cam.parent
  if (!madre) return
  if (c.escenaCam && !c.enCasco) {
    c.ultimaToma ??= { pos: new Vector3(), giro: new Quaternion(), fov: 0 }
    cam.getWorldPosition(c.ultimaToma.pos)
    cam.getWorldQuaternion(c.ultimaToma.giro)
    c.ultimaToma.fov = cam.fov
    c.mezcla = null
    return
  }
  const libre = !conCamaraSala && !c.enCasco && c.estado === 'juego'
  if (c.ultimaToma) {
    if (libre) c.mezcla = { de: c.ultimaToma, t: 0 }
    c.ultimaToma = null
  }
  const { mezcla } = c
  if (!mezcla) return
  mezcla.t += Math.max(0, dt)
  const k = mezcla.t / VUELTA
  if (k >= 1 || !libre) {
    c.mezcla = null
    return
  }
  const { de } = mezcla
  cam.getWorldPosition(ojo)
  cam.getWorldQuaternion(giro)
  sitio.lerpVectors(de.pos, ojo, k)
  cam.position.copy(madre.worldToLocal(sitio))
  giro.slerpQuaternions(de.giro, giroVista.copy(giro), k)
  cam.quaternion.copy(madre.getWorldQuaternion(giroMadre).invert().multiply(giro))
  ponerFov(cam, de.fov + (cam.fov - de.fov) * k)
}

const donde = { casco: false }

/** What moves between two ticks, also while the game stands. */
export function animar3D(c: Cendral, dt: number): void {
  donde.casco = c.enCasco
  c.fondo?.actualizar(dt, donde)
  c.materia?.actualizarMallas()
  const cuerpo = c.ctx.cuerpo?.()
  if (cuerpo) c.warp?.enganchar(cuerpo)
  c.moverHaces()
}
