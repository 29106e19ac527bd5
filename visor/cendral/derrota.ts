// A room is lost: seen, out of time, dead. And how it begins again.
import { AdditiveBlending, CylinderGeometry, Mesh, MeshBasicMaterial, Vector3 } from 'three'
import { OverVR } from '../pantallas_vr'
import { sinColision } from './actores'
import type { Cendral } from './cendral'
import { MODO } from './constantes'
import type { Causa } from './tipos'

/** Who has seen the player, from where, and the ticks until he turns round to that place. */
export interface Visto {
  quien: 'guardia' | 'camara'
  desde: Vector3
  t: number
}

/** Ticks until he turns, and until the failed screen comes: after being seen, and otherwise; until a death is told. */
const T = { gira: 6, visto: 10, otra: 4, muerte: 30 } as const

/** Heights of a guard's eyes above his feet, and of what they have found; m. */
const ALTO = { ojos: 1.5, jugador: 1.1 } as const
const ARRIBA = new Vector3(0, 1, 0)
const ojos = new Vector3()
const hasta = new Vector3()
/** One line of sight for all failures. */
let mirada: Mesh | null = null

/** A red line from whoever has seen the player: he knows at once why. */
function mostrarMirada(c: Cendral, { quien, desde }: Visto): void {
  mirada ??= sinColision(
    new Mesh(
      new CylinderGeometry(0.06, 0.015, 1, 5, 1, true),
      new MeshBasicMaterial({
        color: 0xff3018,
        transparent: true,
        opacity: 0.85,
        blending: AdditiveBlending,
        depthTest: false,
      }),
    ),
  )
  ojos.copy(desde)
  if (quien === 'guardia') ojos.y += ALTO.ojos
  hasta.copy(c.ctx.jugador.position).y += ALTO.jugador
  mirada.position.lerpVectors(ojos, hasta, 0.5)
  mirada.scale.y = ojos.distanceTo(hasta)
  mirada.quaternion.setFromUnitVectors(ARRIBA, hasta.sub(ojos).normalize())
  c.grupo?.add(mirada)
}

export function descubierto(c: Cendral, quien: Visto['quien'], desde: Vector3): void {
  if (c.estado !== 'juego' || c.visto || !c.vr?.vistoFalla) return
  c.visto = { quien, desde: desde.clone(), t: T.gira }
  mostrarMirada(c, c.visto)
  c.perder('visto')
}

export function perder(c: Cendral, causa: Causa): void {
  if (c.estado !== 'juego' && c.estado !== 'intro') return
  if (c.J) c.J.activo = false
  c.estado = 'derrota'
  c.fc = 0
  c.causa = causa
  c.esperaOver = 0
  c.agendaLista = causa === 'muerte' ? [{ t: T.muerte, fn: () => preguntar(c) }] : []
  if (causa !== 'muerte') c.esperaOver = causa === 'visto' ? T.visto : T.otra
  if (c.carrera?.modo === MODO.supervivencia) c.carrera.acumulado = c.tiempo
  c.emit('derrota', { st: c.st, modo: c.modo, causa })
}

/** The page's own screen tells of a death. */
function preguntar(c: Cendral): void {
  const { gameOver } = c.ctx
  if (!gameOver) {
    c.crearOver()
    return
  }
  c.estado = 'gameover'
  gameOver({ alSeguir: () => c.reintentar(), alSalir: () => void c.abrirMenu() })
}

export function girarHacia(c: Cendral, p: Vector3): void {
  const { x, z } = c.ctx.jugador.position
  c.emit('girar', { dx: p.x - x, dz: p.z - z })
}

export function cuadroDerrota(c: Cendral): void {
  const { visto } = c
  if (visto && visto.t > 0 && --visto.t === 0) c.girarHacia(visto.desde)
  if (c.esperaOver > 0 && --c.esperaOver === 0) c.crearOver()
}

export function crearOver(c: Cendral): void {
  const { vozOver: voz, causa } = c
  c.over = new OverVR({
    lineas: c.logoOver,
    goC: c.img.get('goC'),
    goE: c.img.get('goE'),
    sinContinue: c.modo === MODO.supervivencia && causa === 'tiempo',
    quien: causa === 'visto' ? (c.visto?.quien ?? null) : null,
    voz: voz === null ? null : () => c.reproducirVoz(voz),
    sonar: id => c.sonar(id),
    sonido: c.ctx.sonido,
    alSeguir() {
      c.over = null
      c.reintentar({ mantenerTiempo: true })
    },
    alSalir() {
      c.over = null
      void c.abrirMenu()
    },
  })
}

export function reintentar(c: Cendral, { mantenerTiempo = false }: { mantenerTiempo?: boolean }): void {
  if (c.mision) {
    void c.cargarMision(c.mision, { reintento: true })
    return
  }
  const hasta = c.carrera?.modo === MODO.supervivencia ? c.carrera.acumulado : null
  c.carrera = structuredClone(c.carreraEntrada)
  if (mantenerTiempo && hasta !== null && c.carrera?.modo === MODO.supervivencia) c.carrera.acumulado = hasta
  void c.cargarSala(c.st, c.modo, { continuar: true })
}

export function reintentarPausa(c: Cendral): void {
  if (c.modo !== MODO.supervivencia) {
    c.reintentar()
    return
  }
  c.carrera = null
  void c.cargarSala(c.orden[0], MODO.supervivencia)
}
