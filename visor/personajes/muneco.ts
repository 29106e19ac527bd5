// The route doll: somebody who walks a loop of points and does at each what its command word says. He has no mind of
// his own; the level record and the script give him one. Lengths in mm, directions in 4096ths of a turn.
import { Vector3 } from 'three'
import { hex4, strcode } from '../comun/hash'
import { PALABRA } from '../comun/palabras'
import { cada, type Sonoras } from '../comun/sonoras'
import type { Actor, NodoRuta, ValoresMensaje, ValorOpcion } from '../comun/tipos_nivel'
import { numeros } from '../dinamicos'
import type { Jefes } from '../jefes'
import * as marcha from './marcha'
import { Personaje } from './personaje'
import * as ruta from './ruta'
import type { Sistema } from './sistema'
import { HASH } from './tablas'

/** What dolls and look triggers hear beside the common words. */
export const H = {
  ...HASH,
  SOUND_ON: PALABRA.SOUND_ON,
  SOUND_OFF: PALABRA.SOUND_OFF,
  FIND2: PALABRA.VUELVE,
} as const

export interface PuntoRuta {
  p: Vector3
  /** See `ruta.ts`. */
  cmd: number
}

/** A sound of a motion: at this frame of it; `lejos` is heard from further away. */
export interface SonidoMov {
  cuadro: number
  se: number
  lejos: boolean
}

const FUSIL = 'armas/brannoc.glb'
const MOVIMIENTOS = 15
const SONIDOS = 4
const VOCES = 8
const PROCS = 8
const LINEAS = 16

/** The name or number that a value stands for. */
const valorDe = (v: ValorOpcion | undefined): number | undefined => {
  if (typeof v === 'number') return v
  if (typeof v !== 'object' || !v) return undefined
  return 'id' in v ? v.id : 'proc' in v ? v.proc : undefined
}

/** Id of the doll's motion archive; null when the record names none. */
export function archivoDe(a: Actor): string | null {
  const id = valorDe(a.opts.o?.[0])
  return id === undefined ? null : hex4(id & 0xffff)
}

function conFusil(a: Actor): boolean {
  const w = a.opts.w?.[0]
  return typeof w === 'object' && w !== null && 'id' in w && w.id === strcode('brannoc')
}

const procDe = (v: ValorOpcion | undefined): number =>
  typeof v === 'number' ? v : typeof v === 'object' && v && 'proc' in v ? v.proc : -1

/** Replaces entries of a table from `desde` on by what the option gives. */
function conOpcion(tabla: readonly number[], n: readonly number[], desde: number, max: number): number[] {
  const t = [...tabla]
  n.slice(0, max).forEach((v, i) => {
    t[desde + i] = v
  })
  return t
}

export class Muneco extends Personaje {
  /** Motion, frame and effect, whose upper bits tell how far it carries. */
  static readonly sonoras: Sonoras = { x: v => cada(3)(v).map(x => x & 0xff) }
  /** First values of what he was told since the last tick. */
  readonly msgs: number[] = []

  // ---- what the record says
  pts: PuntoRuta[] = []
  tablaEsperas: readonly number[] = ruta.ESPERAS
  tablaRumbos: readonly number[] = ruta.RUMBOS
  sonidosPorMov: SonidoMov[][] = []
  vocesRuta: readonly number[] = []
  /** Loads the next voice before its command comes. */
  precargaVoz = 1
  procsPunto: readonly number[] = []
  /** Numbers of subtitle lines that waits count to. */
  lineasVoz: readonly number[] = []
  procAlMorir = -1
  /** Nods with the voice, and breathes. */
  huesoCabeza = 6
  /** 1 to 3: when his breath shows; 0 never. */
  alientoFase = 0
  /** The other walk is motion `movAlterno` + 1. */
  movAlterno = -1

  // ---- where he is on his round
  estadoRuta: ruta.EstadoRuta = ruta.CAMINA
  punto = 0
  puntoActual: PuntoRuta = { p: new Vector3(), cmd: 0 }
  /** Wait of the target point, or ticks left of it. */
  esperaPunto = 0
  /** Request bits of the target's action, and the number that its wait counts to. */
  accionPunto = 0
  clavePunto = 0
  /** Last voice started or loaded. */
  vozIdx = -1

  // ---- what the round asks of the body in this tick
  /** −1: nowhere. */
  rumboDeseado = -1
  pedidoAccion = 0

  // ---- the body
  sonidoActivo = true
  caminarAlterno = false
  movActual = 0
  /** The action's motion has reached its end in this tick. */
  finMov = false
  movFn: marcha.Regla = 'quieto'
  /** Ticks since that rule holds. */
  movCuadros = 0
  /** mm a tick, negative downwards. */
  velCaida = 0

  constructor(actor: Actor, mgr: Jefes, sis: Sistema) {
    super(actor, mgr, sis)
    this.nombre = actor.nombre
  }

  async iniciar(): Promise<void> {
    const { actor } = this
    const archivo = archivoDe(actor)
    const anims = actor.anim_doll ?? `doll_${archivo}`
    await this.cargarCon(actor.modelo ?? '', anims, conFusil(actor) ? FUSIL : undefined)
    if (!this.vivo || !this.o) return
    this.o.userData.actor = actor
    this.adjOn = true
    this.leerOpciones()
    this.pts = this.leerRuta()

    this.puntoActual = this.pts[0]
    const { p, cmd } = this.puntoActual
    this.mov.copy(p)
    this.rot = this.turn = this.tablaRumbos[ruta.rumboDe(cmd)] & 0xfff
    this.interpCtrl = 4
    const voces = this.vocesRuta.filter(v => v !== 0)
    await this.sis.flujo.precargar(voces)
    if (!this.vivo) return

    marcha.primerMovimiento(this)
    this.mov.y += this.motor?.altura ?? 0
    this.rSphere = -1
    this.actControl()
    this.dibujar()
    this.log('inicio', { mov: archivo, puntos: this.pts.length, voces })
  }

  private leerOpciones(): void {
    const { actor } = this
    const n = (letra: string) => numeros(actor, letra)
    this.tablaEsperas = conOpcion(ruta.ESPERAS, n('f'), 1, 4)
    this.tablaRumbos = conOpcion(ruta.RUMBOS, n('v'), 0, 4)
    this.sonidosPorMov = Array.from({ length: MOVIMIENTOS }, () => [])
    const x = n('x')
    for (let i = 0; i + 2 < x.length; i += 3) {
      const suyos = this.sonidosPorMov[x[i]]
      if (suyos && suyos.length < SONIDOS)
        suyos.push({ cuadro: x[i + 1], se: x[i + 2] & 0xff, lejos: ((x[i + 2] >> 8) & 3) === 1 })
    }
    this.vocesRuta = n('s').slice(0, VOCES)
    this.precargaVoz = n('b')[0] ?? 1
    this.procsPunto = (actor.opts.a ?? []).slice(0, PROCS).map(procDe)
    this.lineasVoz = n('n').slice(0, LINEAS)
    this.procAlMorir = this.procDe('e')
    this.huesoCabeza = n('k')[0] ?? 6
    this.alientoFase = n('h')[0] ?? 0
    this.movAlterno = n('i')[0] ?? -1
  }

  private leerRuta(): PuntoRuta[] {
    const { actor } = this
    const enMm = ({ p, cmd }: NodoRuta): PuntoRuta => ({ p: new Vector3(...p), cmd: cmd | 0 })
    if (actor.puntos?.length) return actor.puntos.map(enMm)
    const suya = this.ruta(numeros(actor, 'r')[0] ?? 0)
    return suya.length ? suya : [{ p: new Vector3(...actor.p), cmd: 0 }]
  }

  /** One tick. The last one's step and turn are carried out before the round goes on. */
  override cuadro(): void {
    const { msgs } = this
    // What a procedure of his own tells him from here on is for the next tick.
    const oidos = msgs.length
    if (msgs.includes(H.KILL)) {
      this.morir()
      return
    }
    for (const m of msgs) if (m === H.SOUND_ON || m === H.SOUND_OFF) this.sonidoActivo = m === H.SOUND_ON
    this.actControl()
    this.actMotion()
    this.cerebroRuta()
    if (this.vivo) this.pasoMovimiento()
    if (oidos) msgs.splice(0, oidos)
  }

  cerebroRuta() {
    ruta.cerebroRuta(this)
  }
  pasoMovimiento() {
    marcha.pasoMovimiento(this)
  }

  recibir(v: ValoresMensaje): boolean {
    this.msgs.push(v[0])
    return true
  }

  /** His end in the story. Whoever only takes him away calls `destruir`. */
  morir(): void {
    if (!this.vivo) return
    this.log('fin')
    if (this.procAlMorir > 0) this.execProc(this.procAlMorir)
    this.destruir()
  }

  log(t: string, extra: Record<string, unknown> = {}): void {
    this.sis.log(`doll ${t}`, { ...extra, nombre: this.nombre })
  }

  /** For tests and diagnostics. */
  estadoPrueba() {
    const { x, y, z } = this.mov
    return {
      nombre: this.nombre,
      pos: [Math.round(x), Math.round(y), Math.round(z)],
      rot: this.rot,
      punto: this.punto,
      cmd: this.puntoActual.cmd,
      estadoRuta: this.estadoRuta,
      esperaPunto: this.esperaPunto,
      accionPunto: this.accionPunto,
      clavePunto: this.clavePunto,
      mov: this.movActual,
      anim: this.motor?.action,
      cuadroAnim: this.motor?.info1.frame,
      voz: this.vozIdx,
      sonido: this.sonidoActivo,
    }
  }
}
