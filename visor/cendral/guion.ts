// A mission's own script: what it may do in the room, and what the room tells it.
import * as THREE from 'three'
import { Box3, type Object3D, Vector3 } from 'three'
import { CODIGO } from '../comun/codigos_sonido'
import { numeros, type Registro } from '../comun/leer'
import { PALABRA } from '../comun/palabras'
import { mensajeDe, registrarError } from '../comun/registro'
import type { Actor } from '../comun/tipos_nivel'
import { GuionDisco } from '../guion_disco'
import { paredDinamica } from '../guion_vivo'
import { type ActorSala, numerosDe, opcionN, procDe } from './actor_sala'
import { enMetros, girar, sigue, sinColision } from './actores'
import type { Cendral } from './cendral'
import { ALTO, H, SE, W } from './constantes'
import { ponerRuta } from './intro'
import type { Mision } from './reglas'
import type { Marco } from './tipos'

export type Opts = ActorSala['opts']

/**
 * A name may cover several boxes: one is in the zone while any of them holds the probe point, so
 * stepping between boxes that overlap tells nothing.
 */
export interface ZonaTrampa {
  nombre: number
  cajas: Box3[]
}

/** Black bars: ticks since they came, how long they stay, ticks since they began to go. */
export interface Cinema {
  nombre: number
  n: number
  total: number
  sale: number | null
}

/** Bars that stay until they are told to go. */
const SIEMPRE = 30_000
/**
 * `entra` is in ticks and serves for coming and going; the other two are shares of the full
 * height, a tenth above and a sixth below.
 */
const BARRAS = { entra: 15, arriba: 24 / 240, abajo: 40 / 240 } as const
/** Height at which zones look for somebody, above his feet, m. */
const SONDA = 0.5

/**
 * The form of the keys in modelosGuion: 0xab becomes '00ab', and bits above the low 16 are
 * dropped.
 */
const hash4 = (n: number): string => (n & 0xffff).toString(16).padStart(4, '0')

// ---------------------------------------------------------------- the load

export async function cargarGuion(c: Cendral, m: Mision): Promise<void> {
  // The last room's script, zones and record of who is inside go even when this mission has no
  // script; an old entry would otherwise count somebody as already inside a new zone of the same
  // name.
  c.guion = null
  c.zonasT = []
  c.dentro.clear()
  if (m.guion === undefined) return
  const { grupo } = c
  try {
    const guion = await GuionDisco.cargar(c.base + m.guion, m.vars, {
      chara: (tipo, nombre, opts) => c.charaGuion(tipo, nombre, opts),
      mesg: (a, que, resto) => c.mesgGuion(a, que, resto),
      se: id => c.sonar(id),
      pad: quita => c.padGuion(quita),
      camara: (ojo, mira) => c.camaraGuion(ojo, mira),
      camaraCmd: cmd => {
        if (c.camDatos) c.cj?.camera(cmd)
      },
      musica: op => c.musicaGuion(op),
      menu(op) {
        if (op.m) c.hudOculto = op.m[0] === 0
      },
    })
    // The room may have been left during the await, and a late script must not land in its
    // successor.
    if (!sigue(c, grupo)) return
    c.guion = guion
  } catch (e) {
    // The room is played without it: c.guion is null, which cuadroTrampas and procActor check
    // before they run anything.
    registrarError('vr', `sin guion de la sala: ${mensajeDe(e)}`)
    return
  }
  if (!c.guion || m.trampas.length === 0) return
  c.guion.atarTrampas(m.trampas)
  for (const [nombre, cajas] of m.zonas)
    c.zonasT.push({ nombre, cajas: cajas.map(([a, b]) => new Box3(enMetros(a), enMetros(b))) })
}

// ---------------------------------------------------------------- who is where

const sitio = new Vector3()
const contiene = (caja: Box3): boolean => caja.containsPoint(sitio)

/** False when the round has ended by it. */
function probar(c: Cendral, actor: number, pies: Vector3, bajo = 0): boolean {
  // Targets pass their centre with `bajo` equal to SONDA, which cancels the rise, so the centre
  // itself is tested. Feet at 0 are tested at 0.5 m.
  sitio.copy(pies).y += SONDA - bajo
  for (const { nombre, cajas } of c.zonasT) {
    // Actor and zone in one number, 0x21ca and 0x0a giving 0x21ca000a; distinct as long as both
    // fit in 16 bits, hence the masks in cuadroTrampas.
    const clave = actor * 0x10000 + nombre
    const esta = cajas.some(contiene)
    // Only a change is told. A missing entry means outside, so who begins inside is reported as
    // entering and who begins outside is not reported.
    if (esta === (c.dentro.get(clave) ?? false)) continue
    c.dentro.set(clave, esta)
    c.guion?.trampa(nombre, esta ? PALABRA.ENTRAR : PALABRA.SALIR, actor)
    // The script may have won or lost the round within the call; nothing further is told then.
    if (c.estado !== 'juego') return false
  }
  return true
}

/**
 * Player, guards and targets in that order, and the first probar that returns false ends the tick.
 * Skipped guards keep their last entry, so one who comes back outside his zone is reported as
 * leaving only then.
 */
export function cuadroTrampas(c: Cendral): void {
  if (!c.guion || c.zonasT.length === 0) return
  if (!probar(c, PALABRA.ORVEK, c.ctx.jugador.position)) return
  for (const g of c.guardias)
    if (!g.inactivo && !g.faseout && !probar(c, g.nombre & 0xffff, g.o.position)) return
  if (!c.blancos) return
  for (const b of c.blancos.todos)
    if (b.vivo && b.nombre && !probar(c, b.nombre & 0xffff, b.centro, SONDA)) return
}

// ---------------------------------------------------------------- actors that the script makes

type Crear = (c: Cendral, nombre: number, opts: Opts, tipo: string) => void

function blanco(c: Cendral, nombre: number, opts: Opts, tipo: string): void {
  const { vr, blancos } = c
  if (!blancos || !vr) return
  const { vrbox4, blanco: comun } = vr.items
  // A VRBOX4 looks its model up by `m`, the others take the common one; failing that, the goal's
  // path serves with 'b466' changed to 'box_01'. With no goal either, the key is left out below.
  const modelo =
    (tipo === 'VRBOX4' ? vrbox4.get(String(opcionN(opts, 'm', 0))) : comun) ??
    vr.meta?.goal?.modelo.replace('b466', 'box_01')
  void blancos.agregar({
    tipo,
    nombre,
    opts,
    puntos: vr.rutas.get(String(opcionN(opts, 'r', 0))) ?? [],
    ...(modelo !== undefined && { modelo }),
  })
}

/** Loads a model that the script knows by number; nothing without it, or when the room has gone meanwhile. */
function conModelo(c: Cendral, opts: Opts, hacer: (o: Object3D) => void): void {
  const ruta = c.vr?.modelosGuion.get(hash4(opcionN(opts, 'm', 0)))
  const { grupo } = c
  if (ruta === undefined) return
  c.ctx.cargarGlb(ruta).then(
    o => {
      if (sigue(c, grupo)) hacer(sinColision(o))
    },
    (e: unknown) => registrarError('vr', mensajeDe(e)),
  )
}

const CREAR: Record<string, Crear | undefined> = {
  GOAL(c, _nombre, opts) {
    if (opcionN(opts, 'v', 1) !== 0 && c.meta) c.meta.visible = true
  },
  VRBOX: blanco,
  VRBOX2: blanco,
  VRBOX4: blanco,
  DYNWALL(c, nombre, opts) {
    const [x0 = 0, y0 = 0, z0 = 0, x1 = 0, y1 = 0, ...mas] = numerosDe(opts, 'p')
    // It stands on the lower of its two ends.
    const y = Math.min(y0, y1)
    // `mas` begins with the second end's z; without it the wall gets no points. [0, 500, 0, 1000,
    // 200, 0] becomes [0, 200, 0, 1000, 200, 0].
    const p = mas.length > 0 ? [x0, y, z0, x1, y, ...mas] : []
    const pared = paredDinamica(
      { tipo: 'DYNWALL', nombre, p: [0, 0, 0], d: [0, 0, 0], opts: { ...opts, p } },
      THREE,
    )
    if (!pared) return
    // Shown in the group, in the way through `paredes`, and listed by name so that quitarPared can
    // undo the other two.
    c.grupo?.add(pared)
    c.ctx.paredes().push(pared)
    c.paredesGuion.push({ nombre, pared })
  },
  VRWINDOW: c => c.abrirVentanaTrampa(),
  CINEMA(c, nombre, opts) {
    c.cinema = { nombre, n: 0, total: opcionN(opts, 't', SIEMPRE), sale: null }
  },
  /** What the results offer stands in the room's rules. */
  VRCLEAR() {},
  BELONG(c, _nombre, opts) {
    conModelo(c, opts, o => {
      // The owner is looked up after the load, so the body is the one present by then. Bone 6
      // serves when `u` is missing.
      const dueno = opcionN(opts, 'c', 0) & 0xffff
      const cuerpo =
        dueno === PALABRA.ORVEK ? c.ctx.cuerpo?.() : c.guardias.find(g => (g.nombre & 0xffff) === dueno)?.o
      const hueso = cuerpo?.getObjectByName(`hueso_${opcionN(opts, 'u', 6)}`)
      if (!hueso) return
      hueso.add(o)
      // It hangs on a body and not directly in the room's group, so it is listed to be taken off
      // with the room.
      c.colgados.push(o)
    })
  },
  WALL(c, _nombre, opts) {
    const [x, y, z] = numerosDe(opts, 'p')
    if (x === undefined || y === undefined || z === undefined) return
    conModelo(c, opts, o => {
      o.position.copy(enMetros([x, y, z]))
      const [a = 0, b = 0, d = 0] = numerosDe(opts, 'd')
      girar(o, [a, b, d])
      c.grupo?.add(o)
    })
  },
}

export function charaGuion(c: Cendral, tipo: string, nombre: number, opts: Opts): void {
  CREAR[tipo]?.(c, nombre & 0xffff, opts, tipo)
}

export function padGuion(c: Cendral, quita: boolean): void {
  if (c.J) c.J.padVR = quita ? 1 : 0
  c.padT = 0
}

export function camaraGuion(c: Cendral, [x = 0, y = 0, z = 0]: readonly number[]): void {
  c.camMira = [x, y, z]
}

// ---------------------------------------------------------------- bars

export function barrasCine({ cinema, estado }: Cendral): number {
  if (!cinema || estado === 'off') return 0
  const { n, sale } = cinema
  return sale === null ? Math.min(1, n / BARRAS.entra) : Math.max(0, 1 - sale / BARRAS.entra)
}

export function cuadroCinema(c: Cendral): void {
  const { cinema } = c
  if (!cinema) return
  cinema.n++
  // The tick that reaches the total is also the first of leaving: with 45, tick 45 sets 0 here and
  // the next line makes it 1, so tick 59 ends it. A total of SIEMPRE or more never runs out.
  if (cinema.sale === null && cinema.total < SIEMPRE && cinema.n >= cinema.total) cinema.sale = 0
  if (cinema.sale !== null && ++cinema.sale >= BARRAS.entra) c.cinema = null
}

export function dibujarCinema(c: Cendral, x: CanvasRenderingContext2D, M: Marco): void {
  const k = c.barrasCine
  if (k <= 0) return
  // Margins are part of the height, so the bars reach the outer edges and not just those of the W
  // by ALTO area.
  const alto = ALTO + 2 * M.margenY
  const ancho = W + 2 * M.margenX
  x.fillStyle = `rgb(0 0 0 / ${k})`
  x.fillRect(-M.margenX, -M.margenY, ancho, alto * BARRAS.arriba)
  x.fillRect(-M.margenX, ALTO + M.margenY - alto * BARRAS.abajo, ancho, alto * BARRAS.abajo)
}

// ---------------------------------------------------------------- music, routes

export function musicaGuion(c: Cendral, { b, n, s, c: orden, x }: Registro): void {
  const { sonido } = c.ctx
  if (!sonido) return
  try {
    const [calma, alerta] = numeros(b)
    if (calma !== undefined && alerta !== undefined) {
      const [antes, antesAlerta] = sonido.canciones
      sonido.canciones = [calma, alerta]
      // `n` asks for the change at once, and only another pair gets it, so a repeated message does
      // not start the same song anew.
      if (n && (antes !== calma || antesAlerta !== alerta)) sonido.cancion(sonido.modo ? alerta : calma)
    }
    if (typeof s === 'number') sonido.cancion(s)
    if (typeof orden === 'number') sonido.codigo((orden | CODIGO.orden) >>> 0)
    if (typeof x === 'number') sonido.codigo(x >>> 0)
  } catch (e) {
    registrarError('vr', mensajeDe(e))
  }
}

export function cambiarRuta(c: Cendral, nombre: number, [cual]: readonly number[]): void {
  const ruta = c.vr?.rutas.get(String(cual))
  if (!c.J || !ruta?.length) return
  const g = c.guardias.find(g => (g.nombre & 0xffff) === nombre && !g.faseout)
  if (g) ponerRuta(c, g, ruta)
}

// ---------------------------------------------------------------- messages

/** For the room itself, by message. */
const SALA: Readonly<Record<number, ((c: Cendral) => void) | undefined>> = {
  [PALABRA.CHANGE](c) {
    const meta = c.vr?.meta
    if (meta?.h) meta.p = [...meta.h]
  },
  [PALABRA.PLUS](c) {
    c.cuenta++
  },
  [PALABRA.RELOJ_PARA](c) {
    c.relojPausa = true
  },
  [PALABRA.RELOJ_SIGUE](c) {
    c.relojPausa = false
  },
  [H.RELOJ](c) {
    c.relojCorre = true
  },
  [H.CLEAR]: c => c.ganar(),
  [PALABRA.GOAL](c) {
    const proc = c.vr?.tiro?.proc
    // procTiro lets the procedure run once, however often the message comes.
    if (proc === undefined || c.procTiro) return
    c.procTiro = true
    c.correrProcVR(proc)
  },
  [PALABRA.VROVER]: perderPorGuion,
  [PALABRA.VOICEOVER](c) {
    c.vozOver = c.vr?.voz ?? null
    perderPorGuion(c)
  },
}

function perderPorGuion(c: Cendral): void {
  c.sonar(SE.FIN_TIEMPO)
  c.perder('tiempo')
}

const AL_JUGADOR: ReadonlySet<number> = new Set([
  PALABRA.PUNTO_CONTROL,
  PALABRA.RUN_MOVE,
  PALABRA.STANCE,
  PALABRA.MOTION,
])

function alJugador(c: Cendral, que: number, resto: readonly number[]): void {
  c.ctx.mensajeOrvek?.(que, resto)
  const [x, , z] = resto
  if (que !== PALABRA.PUNTO_CONTROL || !c.camMira || x === undefined || z === undefined) return
  // He looks where the scene looked.
  const dx = c.camMira[0] - x
  const dz = c.camMira[2] - z
  const largo = Math.hypot(dx, dz)
  // Within one unit there is no direction worth turning to, and at 0 the division would give NaN.
  if (largo > 1) c.emit('girar', { dx: dx / largo, dz: dz / largo })
}

function alCinema(c: Cendral, que: number): void {
  // `??=` keeps a departure that has begun, so a second message does not restart it.
  if (que === PALABRA.CINE_FIN && c.cinema) c.cinema.sale ??= 0
  else if (que === PALABRA.KILL || que === PALABRA.CINE_BORRA) c.cinema = null
}

function aCamara(c: Cendral, toma: number, [que]: readonly number[]): void {
  // For the camera, the message word is the shot and the first argument is the order.
  if (!c.cj || !c.camDatos || que === undefined) return
  if (que === PALABRA.ENTRAR) c.camEscena.add(toma)
  else c.camEscena.delete(toma)
  c.cj.mensajes.push([toma, que])
}

/**
 * The first branch that fits takes the message, so their order is a ranking: the room's own
 * contenido.mensaje comes before player, routes, targets and walls, and the bars catch their name
 * only while they exist.
 */
export function mesgGuion(c: Cendral, a: number, que: number, resto: readonly number[]): void {
  if (a === PALABRA.CAMARA) aCamara(c, que, resto)
  else if (c.cinema && a === c.cinema.nombre) alCinema(c, que)
  else if (a === PALABRA.META && que === PALABRA.META_ABRE) {
    // It may be open already, and only its sign is missing.
    if (c.meta) c.meta.visible = true
    c.mostrarMeta(false)
  } else if (a === H.VR && SALA[que]) SALA[que](c)
  else if (c.contenido.mensaje?.(c, a, que, resto)) return
  else if (a === PALABRA.ORVEK && AL_JUGADOR.has(que)) alJugador(c, que, resto)
  else if (que === PALABRA.RUTA) c.cambiarRuta(a, resto)
  else {
    c.blancos?.mensaje(a, que)
    if (que === PALABRA.OFF2 || que === PALABRA.KILL) quitarPared(c, a)
  }
}

function quitarPared(c: Cendral, nombre: number): void {
  const paredes = c.ctx.paredes()
  c.paredesGuion = c.paredesGuion.filter(({ nombre: n, pared }) => {
    if (n !== nombre) return true
    const i = paredes.indexOf(pared)
    // indexOf gives -1 for a wall no longer listed, and splice(-1) would take off the last one
    // instead.
    if (i >= 0) paredes.splice(i, 1)
    pared.removeFromParent()
    pared.geometry.dispose()
    return false
  })
}

export function procActor(c: Cendral, actor: Pick<Actor, 'opts'>, letra: string): boolean {
  if (!c.vr?.disco || !c.guion) return false
  const proc = procDe(actor.opts, letra)
  // Only null means that there is no procedure; number 0 would be run.
  if (proc === null) return false
  c.guion.correr(proc)
  return true
}
