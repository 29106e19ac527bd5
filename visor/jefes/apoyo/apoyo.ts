// What an encounter's manager doesn't offer by itself, in one object that is made when an encounter first asks for
// it. Places are millimetres, times steps of 1/30 s.
import type { Mesh, Vector3 } from 'three'
import { mensajeDe } from '../../comun/registro'
import type { Actor, ValoresMensaje, Zqc } from '../../comun/tipos_nivel'
import { MM } from '../../comun/unidades'
import type { GuionVivo } from '../../guion_vivo'
import { ALT_ORVEK, type Juego, sonido, vidaMax } from '../../juego'
import type { Valor } from '../../vocast_zsl'
import type { Jefes } from '../jefes'
import type { ContextoJefes } from '../tipos'
import { Flujo } from '../voces'
import * as camara from './camara'
import * as cine from './cine'
import * as grandes from './grandes'
import * as paredes from './paredes'
import * as rectas from './rectas'

export interface XYZ {
  x: number
  y: number
  z: number
}

/** True when it took the message. */
type Oyente = (valores: ValoresMensaje) => boolean

interface Apunte {
  /** The manager's step. */
  f: number
  t: string
  [dato: string]: unknown
}

const REGISTRO = 600
/** After a bullet others fly through him for so long. */
const INVULNERABLE = 45

/** Who gets the messages, locks and missiles of this moment: the support that was made last. */
let actual: Apoyo | null = null
export const apoyoActual = (): Apoyo | null => actual

const deGestor = new WeakMap<Jefes, Apoyo>()

/** The manager's support, made on first request. */
export function apoyo(mgr: Jefes): Apoyo {
  const a = deGestor.get(mgr) ?? new Apoyo(mgr)
  deGestor.set(mgr, a)
  // Whoever asks after his stage has gone takes nothing from the next one.
  if (mgr.vivo) actual = a
  return a
}

// biome-ignore format: one operation a line
export class Apoyo {
  readonly J: Juego
  readonly ctx: ContextoJefes & {
    /** False leaves the game's own camera in place. */
    camaraEscena?: boolean
  }
  oyentes: { nombre: number; fn: Oyente }[] = []
  private readonly oidos = new WeakSet<ValoresMensaje>()
  camara: camara.Toma | null = null
  grandes: grandes.GrandePuesto[] = []
  balas: rectas.BalaRecta[] = []
  /** The record of the large target that the launcher has locked, and the middle of its box. */
  fijado: grandes.GrandePuesto['pseudo'] | null = null
  cFijado: Vector3 | null = null
  /** What happened last, for diagnostics. */
  readonly registro: Apunte[] = []
  /** The manager's step in which the player was last hurt from here. */
  orvekDañado = -99
  /** The game camera's angle and place, while a scene has others. */
  fovPrevio: number | null = null
  posPrevia: Vector3 | null = null
  /** Wall meshes by collision group, and the record that they were made from. */
  readonly mallasP = new Map<number, Mesh>()
  paredesDe: Zqc | null = null
  flujo: Flujo | null = null
  /** A voice was asked for and waits until it is loaded. */
  vozPend = false
  barras: [HTMLElement, HTMLElement] | null = null
  /** Steps left of the bars; whether the HUD was hidden before them. */
  tCine = 0
  hudPrevio: boolean | null = null

  constructor(readonly mgr: Jefes) {
    this.J = mgr.J
    this.ctx = mgr.ctx
    engancharGuion(this.guion)
    engancharReglas(this.J)
    if (this.ctx.armas) grandes.engancharArmas(this.ctx.armas, apoyoActual)
    const destruir = mgr.destruir.bind(mgr)
    mgr.destruir = () => {
      this.destruir()
      destruir()
    }
    const cuadro = mgr.cuadro.bind(mgr)
    mgr.cuadro = () => {
      cuadro()
      this.cuadro()
    }
  }

  apuntar(t: string, datos: Record<string, unknown> = {}): void {
    this.registro.push({ f: this.mgr.frame, t, ...datos })
    if (this.registro.length > REGISTRO) this.registro.shift()
  }

  // ---- the level script

  get guion(): GuionVivo | null { return this.ctx.guion ?? null }

  /** Hears the script's messages to this name; answers how to stop. */
  escuchar(nombre: number, fn: Oyente): () => void {
    const oyente = { nombre: nombre & 0xffff, fn }
    this.oyentes.push(oyente)
    return () => {
      this.oyentes = this.oyentes.filter(o => o !== oyente)
    }
  }

  /** Everybody who listens hears it; true when one of them took it. */
  mensaje(dest: number, v: ValoresMensaje): boolean {
    let tomado = false
    for (const { nombre, fn } of [...this.oyentes]) {
      if (nombre !== (dest & 0xffff)) continue
      this.oidos.add(v)
      if (fn(v)) tomado = true
    }
    if (tomado) this.apuntar('mensaje', { dest, msg: v[0] })
    return tomado
  }
  /** The same message once more, now that everybody is there: for those who have missed it. */
  repetir(dest: number, v: ValoresMensaje): boolean {
    return !this.oidos.has(v) && entregar(this, dest, v)
  }

  /** Runs what the actor's statement has under an option; false when there is nothing. */
  proc(actor: Actor, letra: string, args: readonly Valor[] = []): boolean {
    const { guion } = this
    let hecho = false
    try {
      const suyo = guion && (actor._k ?? actor.k) !== undefined
      hecho = suyo
        ? guion.eventoActor(actor, letra, args)
        : (this.ctx.alProc?.(actor, letra, procDe(actor, letra)) ?? false)
    } catch (e) {
      console.warn(`[jefes3] proc ${letra}: ${mensajeDe(e)}`)
    }
    this.apuntar('proc', { letra, hecho })
    return hecho
  }

  // ---- the scene's camera
  /** Holds until it is let go. Zoom 320 is a plain view, more is nearer. */
  ponerCamara(ojo: XYZ, centro: XYZ, zoom = 320) { camara.ponerCamara(this, ojo, centro, zoom) }
  soltarCamara() { if (this.camara) camara.soltarCamara(this) }
  posCamara() { return camara.posCamara(this) }

  // ---- walls
  mallaParedes(grupo = -1) { return paredes.mallaParedes(this, grupo) }
  paredEntre(a: XYZ, b: XYZ, grupo = -1) { return paredes.paredEntre(this, a, b, grupo) }

  // ---- large targets and the player's missiles
  agregarGrande(b: grandes.Grande) { return grandes.agregarGrande(this, b) }
  quitarGrande(b: grandes.Grande): void {
    this.grandes = this.grandes.filter(g => g !== b)
    if (this.fijado?.__grande === b) this.fijado = null
  }
  /** Where the guided missile flies, unless it is lost; where the first homing one does. */
  wendrel() { return grandes.wendrel(this) }
  harpool() { return grandes.harpool(this) }
  derribarWendrel() { grandes.derribarWendrel(this) }
  derribarHarpool() { grandes.derribarHarpool(this) }

  // ---- the player
  bala(op: rectas.OpcionesBala) { return rectas.bala(this, op) }

  /** His control point. */
  orvek(): Vector3 {
    const p = this.J.ctx.rig.position.clone().divideScalar(MM)
    p.y += ALT_ORVEK[this.J.postura()] ?? ALT_ORVEK[0]
    return p
  }
  orvekVivo(): boolean {
    const { J } = this
    return !J.muerto && J.activo && !J.ctx.vuelo() && this.mgr.gameOverTimer() === 0
  }
  orvekInvencible(): boolean { return this.mgr.frame - this.orvekDañado <= INVULNERABLE }
  vidaMaxOrvek(): number { return vidaMax(this.J) }

  /** `daño` in life points. */
  dañarOrvek(daño: number, tipo: 'bala' | 'blast' = 'bala'): void {
    const { J } = this
    const { inventario } = J.ctx
    const puntos = tipo === 'bala' && inventario ? inventario.dañoBala(daño) : daño
    J.vida = Math.max(0, J.vida - puntos / this.vidaMaxOrvek())
    J.ov.causa = tipo === 'bala' ? 'bala' : 'explosion'
    J.ctx.daño?.()
    sonido('daño')
    this.orvekDañado = this.mgr.frame
  }

  // ---- speech

  voces(): Flujo {
    if (!this.flujo) {
      this.flujo = new Flujo({ voces: this.ctx.voces, simulado: this.ctx.vocesSimuladas })
      // The display shows the lines of that one.
      this.mgr.flujo ??= this.flujo
    }
    return this.flujo
  }
  precargarVoces(ids: readonly unknown[]): Promise<void> {
    return this.voces().precargar(ids.filter(id => typeof id === 'number').filter(id => id > 0))
  }
  estadoVoz(): -1 | 0 | 1 | 2 { return this.flujo?.estado ?? -1 }
  /** It starts as soon as it is loaded. */
  hablar(id: number): void {
    if (!(id > 0)) return
    this.voces().vox(id)
    this.vozPend = true
    this.apuntar('voz', { id })
  }
  callar(): void {
    this.flujo?.parar()
    this.vozPend = false
  }

  // ---- black bars
  cine(cuadros: number) { cine.cine(this, cuadros) }
  finCine() { cine.finCine(this) }

  // ---- the step, after the manager's

  cuadro(): void {
    this.flujo?.tick()
    if (this.vozPend && this.flujo?.estado === 1) {
      this.flujo.empezar()
      this.vozPend = false
    }
    rectas.cuadroBalas(this)
    if (this.tCine > 0 && --this.tCine === 0) this.finCine()
  }

  /** Before the manager goes. */
  destruir(): void {
    for (const b of this.balas.splice(0)) b.mesh?.removeFromParent()
    this.soltarCamara()
    if (this.barras) {
      this.finCine()
      for (const b of this.barras) b.remove()
      this.barras = null
    }
    this.callar()
    this.oyentes = []
    this.grandes = []
    this.fijado = this.cFijado = null
    paredes.soltarMallas(this)
    if (actual === this) actual = null
  }
}

/** The procedure that an actor's option names; 0 none. */
function procDe({ opts }: Actor, letra: string): number {
  const v = opts[letra]?.[0]
  return typeof v === 'object' && v && 'proc' in v ? v.proc : 0
}

// ---------------------------------------------------------------- hooks that outlive a stage

/** A listener that fails leaves the message to whoever comes next. */
function entregar(a: Apoyo | null, dest: number, valores: ValoresMensaje): boolean {
  try {
    return a?.mensaje(dest, valores) ?? false
  } catch (e) {
    console.warn(`[jefes3] mesg: ${mensajeDe(e)}`)
    return false
  }
}

const enganchados = new WeakSet<object>()

/** Encounters are asked first; what they leave goes on as before. */
function engancharGuion(guion: GuionVivo | null): void {
  const op = guion?.op
  if (!op || enganchados.has(op)) return
  enganchados.add(op)
  const seguir = op.mensaje
  op.mensaje = (dest, valores, info) =>
    entregar(actual, dest, valores) || (seguir?.call(op, dest, valores, info) ?? false)
}

/** The game has placed its camera before its rules run: a scene's camera goes over it here. */
function engancharReglas(J: Juego): void {
  if (enganchados.has(J)) return
  enganchados.add(J)
  const update = J.update.bind(J)
  J.update = dt => {
    update(dt)
    if (actual) camara.aplicarCamara(actual)
  }
}
