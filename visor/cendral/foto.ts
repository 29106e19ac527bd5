// A photo session in place of a round: what it gets of the mode, and how it begins and ends.
import { Vector3 } from 'three'
import { entero, esRegistro, lista, type Registro, registro } from '../comun/leer'
import { MM } from '../comun/unidades'
import { FOV, leerBloque, SesionFoto } from '../foto_vr'
import type { Cendral } from './cendral'
import type { Toma } from './tipos'

/** Ticks of the fade after a session, and until the menu comes. */
const APAGA = 40
const VUELVE = 45
/** Loudness of its effects. */
const VOL = 0x30

/** Sessions change as the player clears missions: the last category that he has reached wins over the block. */
export function conCategoria(foto: Registro, superadas: number): Registro {
  const suya = lista(foto.categorias)
    .map(registro)
    .findLast(k => entero(k.desde, 0) <= superadas && esRegistro(k.foto))
  return { ...foto, ...registro(suya?.foto) }
}

/** Rejects when a file is missing: half a session would never end. */
export async function armarFoto(c: Cendral, foto: Registro): Promise<void> {
  const { ctx, grupo } = c
  if (!grupo) return
  // Known from now on, so that whoever leaves meanwhile frees it.
  c.foto = new SesionFoto({
    grupo,
    cargarGlb: ctx.cargarGlb,
    base: c.base,
    foto: leerBloque(conCategoria(foto, c.superadas.length)),
    sonar: id => c.sonar(id, VOL),
    jugador: ctx.jugador,
  })
  await c.foto.cargar()
}

export function empezarFoto(c: Cendral): void {
  c.hud = null
  c.limite = null
  c.metaLista = false
  c.causaFoto = null
  c.agendaIntro = []
  c.fovAntes = c.ctx.camara.fov
  c.estado = 'intro'
}

/** True when the session has had the tick for itself. */
export function cuadroFoto(c: Cendral): boolean {
  const { foto } = c
  if (!foto) return false
  if (c.estado === 'fin') {
    foto.cuadro(false)
    if (++c.fc === VUELVE) void c.abrirMenu()
    return true
  }
  if (c.estado !== 'intro' && c.estado !== 'juego') return false
  const fin = foto.cuadro(c.estado === 'juego')
  if (c.estado === 'intro' && foto.estado === 'juego') {
    c.restaurarFov()
    c.tomarControl()
  }
  if (fin) terminar(c, fin)
  return true
}

function terminar(c: Cendral, causa: 'tiempo' | 'salida'): void {
  c.estado = 'fin'
  c.causaFoto = causa
  c.fc = 0
  if (c.J) c.J.activo = false
  c.ctx.sonido?.cancion(0)
  c.fade = { modo: 'sale', n: 0, total: APAGA }
  c.emit('derrota', { st: c.st, modo: c.modo, causa })
}

export function soltarFoto(c: Cendral): void {
  if (!c.foto) return
  c.foto.soltar()
  c.foto = null
  c.restaurarFov()
}

/** The field of view that the player had before the session. */
export function restaurarFov(c: Cendral): void {
  const { camara } = c.ctx
  if (c.fovAntes === null || Math.abs(camara.fov - c.fovAntes) <= 0.01) return
  camara.fov = c.fovAntes
  camara.updateProjectionMatrix()
}

const toma: Toma = { pos: new Vector3(), mira: new Vector3(), fov: FOV, verOrvek: true }

/** The way in. */
export function tomaIntro(foto: SesionFoto): Toma {
  const { pos, mira, fov } = foto.camaraIntro()
  toma.pos.copy(pos)
  toma.mira.copy(mira)
  toma.fov = fov
  return toma
}

const EN_EL_SET: ReadonlySet<string> = new Set(['juego', 'pausa', 'fin'])

/** The set from above, for as long as one is on it. */
export function tomaSet({ foto, estado }: Cendral): Toma | null {
  if (!foto || !EN_EL_SET.has(estado)) return null
  const { ojo, mira } = foto.camJuego()
  toma.pos.fromArray(ojo).multiplyScalar(MM)
  toma.mira.fromArray(mira).multiplyScalar(MM)
  toma.fov = FOV
  return toma
}
