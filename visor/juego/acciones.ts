// A guard's body: what he does with the brain's requests, one action at a time, each with its clip, its
// sight and its end.
import { CAJAS, IT } from '../comun/equipo'
import { RUIDO } from '../comun/ruidos'
import { MM } from '../comun/unidades'
import { difAbs, direccionDe, pasoCuartos } from './angulos'
import { rodear } from './apartar'
import { cuadroSuperpuesta, pedida, SUPERPUESTAS } from './clips'
import { A, CUERPO, PENSAR, PIDE } from './codigos'
import { MODO, VIB } from './constantes'
import type { Juego } from './juego'
import { sonido } from './sonido'
import type { Accion, EstadoGuardia, Guardia, OpcionesClip } from './tipos'
import { VARIANTES } from './variantes'

export { cuadrosClip, ponerClip, quitarSuperpuesta, superponer } from './clips'

/**
 * Either kind of aiming request passes a single test against this mask.
 */
const APUNTA = PIDE.apuntar | PIDE.apuntarFijo
/** Facing this near to where he wants to go, a guard sets off. */
const DE_FRENTE = 256
/** Running speed, m a step; and that of a suspect who always runs. */
export const CORRER = 0.1
const CORRER_SIEMPRE = 0.11
/** Flag bit of such a suspect. */
const SIEMPRE = 4
const UNA_VEZ: OpcionesClip = { loop: false }
const SIN_FUNDIR: OpcionesClip = { loop: false, fundido: 0 }
const VUELVE_A_APUNTAR: OpcionesClip = { fundido: 0, offset: 0 }

/** `vista`: the sight's length for this step, mm. */
export type Cuerpo = (juego: Juego, g: Guardia, vista: number) => void

/**
 * Starts an action from zero. `actuar` adds to `tAcc` before it calls the action, so the new one
 * sees 1 on its first step, which is the step after the change. A null `idx` leaves the present
 * clip playing, for actions that choose their own.
 */
export function cambiar(
  juego: Juego,
  g: Guardia,
  accion: Accion,
  idx: number | null,
  op?: OpcionesClip,
): void {
  g.accion = accion
  g.tAcc = 0
  g.vel = 0
  if (idx !== null) juego.ponerClip(g, idx, op)
}

/**
 * One step of the body. What the previous step reported is wiped first, so an action that doesn't
 * set `vision.len` leaves the guard blind, and `actend` lasts just until the next call. The action
 * then reads the requests in `g.pad` and may change to another action, which runs from the next
 * step.
 */
export function actuar(juego: Juego, g: Guardia): void {
  g.actStatus = 0
  g.vision.len = 0
  g.rSphere = -1
  g.actend = false
  // An action that breaks off a throw, such as a fall, doesn't have to deal with the grenade
  // itself.
  if (g.granadaMano && g.accion !== 'granada') juego.soltarGranadaMano(g)
  g.tAcc++
  cuadroSuperpuesta(g)
  const hacer = ACCIONES[g.accion]
  // A sight length of 0 or a missing one becomes 4000 mm.
  if (hacer) hacer(juego, g, juego.com.vista[juego.com.modo] || 4000)
  else juego.cambiar(g, 'quieto', A.PARADO)
  if (g.accion !== 'camina') g.vel = 0
  juego.estrellas(g)
  // Comes last, so that a change of action made in this step already shows.
  g.estado = resumen(g)
}

const POR_ACCION: Partial<Record<Accion, EstadoGuardia>> = {
  muerto: 'muerto',
  cuelloRoto: 'muerto',
  piso: 'desmayado',
  cae: 'desmayado',
  soltado: 'desmayado',
  levanta: 'desmayado',
  agarrado: 'agarrado',
}
/**
 * Counts only while `t1` is 0; in alert or evasion `animo` answers before it looks here.
 */
const INVESTIGA: ReadonlySet<number> = new Set([
  PENSAR.ruido,
  PENSAR.caja,
  3,
  PENSAR.golpeado,
  PENSAR.huellas,
  PENSAR.descubrir,
])

/** What his mind is about, whatever happens to his body. */
export function animo({ think }: Guardia): 'patrulla' | 'sospecha' | 'alerta' | 'evasion' {
  if (think.t1 !== 0) return think.t1 === 1 ? 'alerta' : 'evasion'
  return INVESTIGA.has(think.t2) ? 'sospecha' : 'patrulla'
}

/**
 * The body goes before the mind: a guard who faints during an alert reads as 'desmayado', not
 * 'alerta'.
 */
const resumen = (g: Guardia): EstadoGuardia => POR_ACCION[g.accion] ?? animo(g)

// ---------------------------------------------------------------- on his feet

function ponerse(juego: Juego, g: Guardia, accion: Accion, idx: number, op?: OpcionesClip): true {
  // The overlay and the sleep flag have to go with the old action. If `durmiendo` stayed set, the
  // guard would be asleep and blind again as soon as he came back to `quieto`.
  juego.quitarSuperpuesta(g)
  g.durmiendo = false
  juego.cambiar(g, accion, idx, op)
  return true
}

function apuntar(juego: Juego, g: Guardia): true {
  g.adjust.a2 = 0
  // A bullet left pending from an earlier aim would otherwise leave on the first step of this one.
  g.balaPendiente = false
  g.tDisp = null
  return ponerse(juego, g, 'apunta', A.APUNTAR)
}

/** Sight and cone while an overlay plays, and its end when nobody asks for it any more. */
function seguirSuperpuesta(juego: Juego, g: Guardia): void {
  const s = SUPERPUESTAS.get(g.sup)
  if (!s) return
  if (s.vista !== undefined) g.vision.len = s.vista
  if (g.sup === PIDE.mirarD || g.sup === PIDE.mirarI) {
    // The head turns 256 units a step up to 1024, a quarter of the 4096 circle: `tSup` 1 gives 0,
    // 2 gives 256, 5 and above give 1024. The mask wraps what falls below 0, so rot 100 looking
    // right by 256 becomes 3940.
    const giro = Math.min(1024, 256 * Math.max(0, g.tSup - 1))
    g.facedir = (g.rot + (g.sup === PIDE.mirarI ? giro : -giro)) & 4095
  }
  // An overlay with `fin` set plays until `supFin` even when its request is gone; the others stop
  // as soon as nobody asks.
  if (!(g.pad.press & g.sup) && (!s.fin || g.supFin)) juego.quitarSuperpuesta(g)
}

function quieto(juego: Juego, g: Guardia, vista: number): void {
  const { pad } = g
  const { press } = pad
  g.facedir = pasoCuartos(g.facedir, g.rot)
  g.vision.len = vista
  g.actStatus |= CUERPO.quieto
  // Falling asleep is an overlay for its first 110 steps; then the sleeping clip takes over the
  // whole body.
  if (g.sup === PIDE.dormir && g.tSup > 110) {
    juego.quitarSuperpuesta(g)
    juego.ponerClip(g, A.DORMIR)
    g.durmiendo = true
    g.tSueño = 0
  } else if (g.sup) seguirSuperpuesta(juego, g)

  if (g.durmiendo) {
    // Assigned, not added, so the standing bit set above is lost while he sleeps.
    g.actStatus = CUERPO.dormido
    g.vision.len = 0
    // He snores at counts 30, 120, 210 and so on.
    if (++g.tSueño % 90 === 30) sonido('v_ronca', g.o.position)
    if (!(press & PIDE.dormir)) {
      g.durmiendo = false
      juego.ponerClip(g, A.PARADO)
    }
  } else if (!g.sup) {
    const bit = pedida(press)
    if (bit) juego.superponer(g, bit)
  }

  // The first request that matches wins, so surprise goes before aiming and aiming before the box.
  // These also pull a sleeping guard out of his sleep; walking, further down, doesn't.
  if (press & PIDE.sorpresa) ponerse(juego, g, 'sorpresa', A.SORPRESA, UNA_VEZ)
  else if (press & PIDE.agacharse) ponerse(juego, g, 'agachadoRuido', A.AGACHADO_RUIDO)
  else if (press & PIDE.despertar) ponerse(juego, g, 'despertar', A.DESPERTAR, UNA_VEZ)
  else if (press & APUNTA) apuntar(juego, g)
  else if (press & PIDE.patearCaja) ponerse(juego, g, 'patea', A.PARADO)
  else if (!g.durmiendo) {
    if (pad.dir >= 0) {
      // 256 of 4096 is 22.5°. Facing further away than that, he stays here and turns on the spot
      // until he is near enough.
      if (difAbs(g.rot, pad.dir) < DE_FRENTE) {
        juego.quitarSuperpuesta(g)
        // No clip is given because `camina` chooses between walking and running on its first step.
        juego.cambiar(g, 'camina', null)
        return
      }
      g.turn = pad.dir
    }
    if (g.clipIdx !== A.PARADO) juego.ponerClip(g, A.PARADO)
  }
}

function camina(juego: Juego, g: Guardia, vista: number): void {
  const { pad } = g
  const { press } = pad
  const aLaVista = juego.ctx.enPantalla(g.o.position)
  // On screen the look follows the body by degrees; off screen it is set at once, as is the body's
  // own turn at the end.
  g.facedir = aLaVista ? pasoCuartos(g.facedir, g.rot) : g.rot
  g.vision.len = vista
  g.actStatus |= CUERPO.camina
  if (!g.sup) {
    const bit = pedida(press, PIDE.dormir)
    if (bit) juego.superponer(g, bit)
  }
  if (g.sup) seguirSuperpuesta(juego, g)

  if (press & PIDE.sorpresa) {
    ponerse(juego, g, 'sorpresa', A.SORPRESA, UNA_VEZ)
    return
  }
  if (press & APUNTA) {
    apuntar(juego, g)
    return
  }
  if (press & PIDE.patearCaja) {
    ponerse(juego, g, 'patea', A.PARADO)
    return
  }
  if (pad.dir < 0) {
    juego.cambiar(g, 'quieto', A.PARADO)
    return
  }

  const siempre = ((g.myst?.k ?? 0) & SIEMPRE) !== 0
  // Who has begun to run goes on running until he stops.
  if (pad.mode & 1 || siempre) {
    // The running clip is itself the memory that he runs. When `pad.mode` drops to 0 the clip
    // stays, and only leaving this action ends the run.
    if (g.clipIdx !== A.CORRER) juego.ponerClip(g, A.CORRER)
  } else if (g.clipIdx !== A.CAMINAR && g.clipIdx !== A.CORRER) juego.ponerClip(g, A.CAMINAR)
  // Speed follows the clip and not the request, so a guard who is still in the running clip keeps
  // the running speed.
  g.vel = g.clipIdx !== A.CORRER ? g.pasoCaminar : siempre ? CORRER_SIEMPRE : CORRER

  // The first step just points him at `pad.dir`; going round others and sliding along walls begin
  // with the second.
  if (g.tAcc > 1) juego.deslizarPared(g, rodear(juego, g, pad.dir))
  else {
    g.turn = pad.dir
    g.rSphere = 1
  }
  if (!aLaVista) g.rot = g.turn
}

function sorpresa(juego: Juego, g: Guardia, vista: number): void {
  g.vision.len = vista
  g.turn = g.ovDir
  // The brain has to repeat the request each step. `thDescubrir` does so for 20 steps, and the
  // limit here ends the action even if it goes on.
  if (!(g.pad.press & PIDE.sorpresa) || g.tAcc > 20) juego.cambiar(g, 'quieto', A.PARADO)
}

function agachadoRuido(juego: Juego, g: Guardia, vista: number): void {
  g.vision.len = vista
  if (!(g.pad.press & PIDE.agacharse)) juego.cambiar(g, 'quieto', A.PARADO)
}

function despertar(juego: Juego, g: Guardia): void {
  // He sees nothing for these 36 steps, since no sight length is set.
  if (g.tAcc <= 35) return
  g.supFin = true
  juego.cambiar(g, 'quieto', A.PARADO)
}

// ---------------------------------------------------------------- weapons

function apunta(juego: Juego, g: Guardia, vista: number): void {
  const { press } = g.pad
  g.vision.len = vista
  g.facedir = g.rot
  g.turn = g.ovDir
  juego.apuntarBrazo(g)
  // The bullet leaves one step after the trigger, and before the aim is checked, so a shot already
  // fired isn't lost when the request to aim ends.
  if (g.balaPendiente) {
    g.balaPendiente = false
    juego.bala(g)
  }
  if (!(press & APUNTA)) {
    juego.cambiar(g, 'quieto', A.PARADO)
    return
  }
  // Each trigger restarts the clip and the count. Seven steps after the last shot the aiming clip
  // returns; a burst with a shot each second step never gets that far.
  if (press & PIDE.disparar) {
    juego.ponerClip(g, A.DISPARAR, SIN_FUNDIR)
    g.balaPendiente = true
    g.tDisp = 0
  } else if (g.tDisp !== null && ++g.tDisp > 6) {
    juego.ponerClip(g, A.APUNTAR, VUELVE_A_APUNTAR)
    g.tDisp = null
  }
  if (press & PIDE.granada) juego.cambiar(g, 'granada', null)
  else if (press & PIDE.culatazo) {
    // The brain takes `supFin` as the end of the blow, so an old one must be cleared before it
    // starts.
    g.supFin = false
    juego.cambiar(g, 'culatazo', A.CULATAZO, SIN_FUNDIR)
  }
}

/** Trigger bits of the grenade in hand. */
const EN_MANO = 1
/**
 * Added to the hand bit for a single step: 1 | 2 = 3 is the high throw, 1 | 4 = 5 the low one.
 */
const ALTA = 2
const BAJA = 4

/**
 * Everything is timed from `t`, 0 on the first step: the grenade is in hand from 5 on and thrown
 * at 45. Whether the whole body plays the throw or an overlay does is settled at 0 and kept, so
 * the clip and the kind of throw agree.
 */
function granada(juego: Juego, g: Guardia, vista: number): void {
  g.vision.len = vista
  g.rSphere = 1
  const t = g.tAcc - 1
  if (t === 0) {
    g.granadaTodo = juego.ctx.enDucto?.() ?? false
    juego.nuevaGranadaMano(g)
    if (g.granadaTodo) juego.ponerClip(g, A.GRANADA, UNA_VEZ)
    else {
      juego.ponerClip(g, A.PARADO)
      juego.superponer(g, PIDE.granada)
    }
  }
  if (t === 17) sonido(44, g.o.position)
  const tira = t === 45 ? (g.granadaTodo ? BAJA : ALTA) : 0
  juego.cuadroGranadaMano(g, (t > 4 ? EN_MANO : 0) | tira)
  // Without a clip length 60 is used, so the last step is t = 59.
  if (t < (juego.cuadrosClip(A.GRANADA) || 60) - 1) return
  // Tells `thAtacar` that the throw is over, in place of its own time limit.
  g.actend = true
  juego.quitarSuperpuesta(g)
  juego.soltarGranadaMano(g)
  juego.cambiar(g, 'apunta', A.APUNTAR)
}

/**
 * One object serves each blow, so its values hold until the next.
 */
const empujon = { x: 0, z: 0 }

function culatazo(juego: Juego, g: Guardia, vista: number): void {
  g.vision.len = vista
  g.rSphere = 1
  // The blow can land on this one step alone.
  if (g.tAcc === 3 && !juego.ctx.vuelo()) {
    const s = Math.sin((g.rot * Math.PI) / 2048)
    const c = Math.cos((g.rot * Math.PI) / 2048)
    const p = g.o.position
    const o = juego.ctx.rig.position
    // The box is centred 0.6 m ahead of him, but its sides stay along x and z. With rot 0 the
    // player is hit between 0.1 and 1.1 m ahead and less than 0.5 m to either side.
    if (
      Math.abs(o.x - p.x - 0.6 * s) < 0.5 &&
      Math.abs(o.z - p.z - 0.6 * c) < 0.5 &&
      Math.abs(o.y - p.y) < 1
    ) {
      // Mostly forward, with a slight push sideways: rot 0 gives x = 5, z = 100.
      empujon.x = 100 * s + 5 * c
      empujon.z = 100 * c - 5 * s
      if (juego.dañoOrvek(32, MODO.derribo, empujon)) sonido('golpe')
    }
  }
  if (g.tAcc <= 17) return
  g.supFin = true
  juego.cambiar(g, 'quieto', A.PARADO)
}

/** Looks down at the player's box, kicks it off him, and waits. */
function patea(juego: Juego, g: Guardia, vista: number): void {
  g.vision.len = vista
  g.actStatus |= CUERPO.quieto
  g.facedir = g.rot
  const t = g.tAcc
  const { com, ctx } = juego
  const interrumpido = !(g.pad.press & PIDE.patearCaja) || g.dañoFrame === juego.frame
  if (interrumpido || t > 150) {
    // Just a kick that ran its full 150 steps counts as done; a hit in this frame or a dropped
    // request doesn't.
    g.actend = !interrumpido
    // Another guard may hold the claim by now, so he gives up only his own.
    if (com.danbowl === g) com.danbowl = null
    juego.quitarSuperpuesta(g)
    juego.cambiar(g, 'quieto', A.PARADO)
    return
  }
  // The look down lasts to step 60, the box is kicked at 78 and leaves the player's hands at 130.
  // If he is interrupted before that, the player keeps it.
  if (t === 1) juego.superponer(g, PIDE.mirarAbajo)
  else if (t === 60) {
    juego.quitarSuperpuesta(g)
    juego.ponerClip(g, A.PATEAR, UNA_VEZ)
  } else if (t === 78) juego.alCajaPateada?.(g)
  else if (t === 100) juego.ponerClip(g, A.PATEADO, UNA_VEZ)
  else if (t === 130 && ctx.inventario && CAJAS.includes(ctx.inventario.item))
    ctx.inventario.item = IT.NINGUNO
}

// ---------------------------------------------------------------- hurt

function sacudon(juego: Juego, g: Guardia, vista: number): void {
  g.vision.len = vista
  g.actStatus |= CUERPO.reaccion
  g.rSphere = 1
  if (g.tAcc > 22) juego.cambiar(g, 'quieto', A.PARADO)
}

function cubrirse(juego: Juego, g: Guardia): void {
  g.actStatus |= CUERPO.reaccion
  if (g.tAcc < 10) return
  juego.quitarSuperpuesta(g)
  // These three tell `cae` how to treat the fall: how he lies, the step he hits the ground and the
  // step after which he may lie still.
  g.caida = 1
  g.caidaImpacto = 37
  g.caidaDur = 66
  juego.cambiar(g, 'cae', A.CAE, UNA_VEZ)
  sonido('v_piña', g.o.position)
}

/** Steps of a long faint begin here. */
export const DESMAYO = 90

/** The lying time depends on where he lies. */
function tiempoPiso({ o, faint }: Guardia): number {
  const x = Math.abs(Math.round(o.position.x / MM))
  // At x = 1234 a guard with no `faint` left lies 34 + 90 = 124 steps, another 4 + 10 = 14. The
  // ranges, 90 to 149 and 10 to 39, don't meet, so `piso` can tell a long faint by the time alone.
  return faint <= 0 ? (x % 60) + DESMAYO : (x % 30) + 10
}

function cae(juego: Juego, g: Guardia): void {
  g.actStatus |= CUERPO.reaccion
  g.rSphere = 1
  if (g.tiroVR) juego.cuadroTiroVR(g)
  const enElAire = g.yCae !== null
  // A push lasts 16 steps, or as long as he is in the air.
  if (g.empujeVR && (g.tAcc <= 16 || enElAire)) g.o.position.add(g.empujeVR)
  if (g.tAcc === g.caidaImpacto) {
    sonido('cae', g.o.position)
    juego.setRuido(RUIDO.LLAMA, 4, g.o.position)
  }
  // In the air he can't come to rest, however long the clip has been over.
  if (g.tAcc <= g.caidaDur || enElAire) return
  g.tiroVR = g.empujeVR = null
  // A deadly hit also plays the whole fall; death waits until he is down.
  if (g.vital <= 0) {
    juego.morir(g)
    return
  }
  g.tPiso = tiempoPiso(g)
  if (g.caida === 1) juego.cambiar(g, 'piso', g.poseMsj ? A.POSE_I : A.PISO_CARA)
  else juego.cambiar(g, 'piso', g.caida >= 3 ? A.PISO_ARRIBA : A.PISO_ABAJO)
}

function piso(juego: Juego, g: Guardia): void {
  g.actStatus |= CUERPO.piso
  if (g.tAcc <= g.tPiso) return
  // Refilled before he rises, so the next faint starts from the full amount.
  g.faint = g.faintMax
  const largo = g.tPiso >= DESMAYO
  const deCara = g.caida <= 2
  g.tLevanta = largo ? 70 : 25
  let idx: number = largo ? A.LEVANTA_GOLPE_ESPALDA : A.LEVANTA_ESPALDA
  if (deCara) idx = largo ? A.LEVANTA_GOLPE_ABAJO : A.LEVANTA_CARA
  // A length of 0 means the special clip isn't there, and he gets up in the usual way.
  const pose = g.poseMsj ? juego.cuadrosClip(A.LEVANTA_MSJ) : 0
  if (pose) {
    idx = A.LEVANTA_MSJ
    g.tLevanta = pose
  }
  g.poseMsj = false
  juego.cambiar(g, 'levanta', idx, UNA_VEZ)
}

function levanta(juego: Juego, g: Guardia): void {
  g.actStatus |= CUERPO.reaccion
  if (g.tAcc <= g.tLevanta) return
  if (g.derriba) g.derriba.base = g.vital
  juego.cambiar(g, 'quieto', A.PARADO)
}

/** Stands before the player, a little to his left, and looks where he looks. */
function agarrado(juego: Juego, g: Guardia): void {
  g.actStatus |= CUERPO.preso
  // With no `faint` left he isn't given the struggling clip, and so never causes the vibration
  // below.
  if (g.tAcc === 50 && g.faint > 0) juego.ponerClip(g, A.ARRASTRADO)
  if (g.clipIdx === A.ARRASTRADO && (g.tAcc & 7) === 0) juego.vibrar(VIB.forcejeo)
  const { rig, yawOrvek } = juego.ctx
  const yaw = yawOrvek?.() ?? 0
  const s = Math.sin(yaw)
  const c = Math.cos(yaw)
  const p = rig.position
  g.o.position.set(p.x - 0.3 * s - 0.15 * c, p.y, p.z - 0.3 * c + 0.15 * s)
  // All three angles are set together, so he doesn't lag behind while the player turns.
  g.rot = g.turn = g.facedir = direccionDe(-s, -c)
  g.o.rotation.y = (g.rot * Math.PI) / 2048
}

function cuelloRoto(juego: Juego, g: Guardia): void {
  g.actStatus |= CUERPO.preso
  if (g.tAcc > 67) juego.morir(g)
}

function soltado(juego: Juego, g: Guardia): void {
  g.actStatus |= CUERPO.reaccion
  if (g.tAcc <= 15) return
  // Any value from 3 up makes `piso` choose a clip for rising from the back.
  g.caida = 5
  g.tPiso = tiempoPiso(g)
  juego.cambiar(g, 'piso', A.PISO_ARRIBA)
}

/** The body blinks and is gone. */
function muerto(juego: Juego, g: Guardia): void {
  g.actStatus |= CUERPO.muerto
  if (g.tAcc < 10) {
    // Hidden on steps 2, 3, 6 and 7, and gone from 10 on.
    g.o.visible = (g.tAcc & 2) === 0
    return
  }
  g.o.visible = false
  // Set before the callback, which so finds him already out of play.
  g.faseout = g.inactivo = true
  juego.ctx.alMorir?.(g)
}

/**
 * The record type demands an entry for each action. `VARIANTES` is spread last, so an entry there
 * would win over one of the same name here.
 */
const ACCIONES: Record<Accion, Cuerpo> = {
  quieto,
  camina,
  sorpresa,
  agachadoRuido,
  despertar,
  apunta,
  granada,
  culatazo,
  patea,
  sacudon,
  cubrirse,
  cae,
  piso,
  levanta,
  agarrado,
  cuelloRoto,
  soltado,
  muerto,
  // `actuar` still does its work around this, including setting the speed to 0.
  jefe() {},
  ...VARIANTES,
}
