// The stage's own camera, for the view from above: it follows the player at the angle and distance that the
// stage gives, and the stage switches it, place by place, to cameras of its own. This class holds the state
// and names the operations. Others replace some of them on the instance, so the camera always calls itself
// through it.
import { Vector3 } from 'three'
import { esRegistro } from '../comun/leer'
import type { Caja } from '../comun/tipos_nivel'
import { ANG, MM } from '../comun/unidades'
import * as cambios from './cambios'
import {
  type AccionCamara,
  type AtaduraCamara,
  type CajaDetras,
  type ComandoCamara,
  type DatosCamara,
  leerDatos,
} from './datos'
import { poner, type Vec, vec } from './enteros'
import * as movimiento from './movimiento'
import { type EntradaOrvek, infoOrvek, VistaOrvek } from './orvek'
import { INICIAL, LEJOS, ranura, registroG, registroS, registroU, registroW, ZOOM } from './registros'

export interface OpcionesCamara {
  /** The guards' phase: 0 normal, 1 alert, 2 evasion. */
  alerta?(): number
  /** The noise that sounds now: its power and the ticks that are left of it. */
  ruido?(): { p: number; len: number } | null | undefined
  /** A message to another actor: name hash and values. */
  alMensaje?(destino: number, valores: readonly number[]): void
}

/** What the camera shows; the same record every time. */
export interface TomaJuego {
  /** Metres. */
  pos: Vector3
  objetivo: Vector3
  /** Vertical field of view in degrees. */
  fov: number
  primeraPersona: boolean
  ocultarOrvek: boolean
  ducto: boolean
  /** Heading in which "forward" of the stick leads, radians. */
  rumboPad: number
  /** The event camera that is on, −1 for the one that follows. */
  camara: number
  /** A fixed shot is shown. */
  corte: boolean
  flag: number
}

interface Toma {
  ojo: Vec
  centro: Vec
  zoom: number
  cuadros: number
}

/** Rooms of the challenge mode keep their cameras elsewhere: stages whose id begins like this. */
export const SALAS = ['vr']

const MAX_TICKS = 4
const TICK = 1 / 30

export class CamaraJuego {
  /** Logical, following, event camera; and the one that is seen. */
  G = registroG()
  S = registroS()
  U = registroU()
  W = registroW()
  /** Rotation and distance of the following camera, kept while an event camera is on. */
  rotSave = vec(...INICIAL)
  trackSave = LEJOS
  /** The event cameras. */
  lista = Array.from({ length: 8 }, ranura)
  /** A bit for each event camera: switched on; as of the last choice; off during an alert. */
  evFlag = 0
  evPrev = 0
  mascaraAlerta = 0
  /** Camera number and what happens to it: sent in this tick, and read at the start of the next. */
  mensajes: [camara: number, evento: number][] = []
  buzon: [camara: number, evento: number][] = []
  /** Heading in which "forward" leads, 4096ths. */
  padOrg = 0
  /** While above 0 the camera jumps instead of gliding. Raise it when the player has been put elsewhere. */
  sinDibujo = 4
  camActual = -1

  datos: Required<DatosCamara> = leerDatos(null)
  /** Boxes of each zone, by name hash. */
  cajas = new Map<number, Caja[]>()
  binds: cambios.Atadura[] = []
  /** Zones that held the player in the last tick. */
  adentro: number[] = []
  /** Its spare list. */
  adentroAntes: number[] = []
  disparadas = new Set<number>()
  agenda: { cuando: number; acciones: readonly AccionCamara[] }[] = []
  /** Ticks since the camera was made. */
  cuadros = 0
  atras = { caja: null as CajaDetras | null, cuenta: 0 }
  /** A fixed shot: the one that runs; null ends it. */
  corteActivo: Toma | null = null
  corteVisible: Toma | null = null

  readonly orvek = new VistaOrvek()
  prevPos = vec()
  /** No tick since the last reset. */
  primero = true
  enDucto = false
  cuerpoOculto = false
  cuentaCuerpo = 0
  visto = { fp: 0, flag: 0 }
  sacudones: movimiento.Sacudon[] = []
  sacudon = 0
  /** Added to the height of the picture, mm. */
  temblor = 0

  private resto = 0
  private readonly toma: TomaJuego = {
    pos: new Vector3(),
    objetivo: new Vector3(),
    fov: 0,
    primeraPersona: false,
    ocultarOrvek: false,
    ducto: false,
    rumboPad: 0,
    camara: -1,
    corte: false,
    flag: 0,
  }

  constructor(readonly op: OpcionesCamara = {}) {
    this.reset()
  }

  /** Everything back to its start; ticks go on counting. */
  reset(): void {
    this.G = registroG()
    this.S = registroS()
    this.U = registroU()
    this.W = registroW()
    poner(this.rotSave, ...INICIAL)
    this.trackSave = LEJOS
    this.lista = Array.from({ length: 8 }, ranura)
    this.evFlag = this.evPrev = this.mascaraAlerta = 0
    this.mensajes = []
    this.buzon = []
    this.padOrg = 0
    this.sinDibujo = 4
    this.camActual = -1
    this.adentro = []
    this.adentroAntes = []
    this.disparadas.clear()
    this.agenda = []
    this.atras = { caja: null, cuenta: 0 }
    this.corteActivo = this.corteVisible = null
    this.primero = true
    this.enDucto = this.cuerpoOculto = false
    this.cuentaCuerpo = 0
    this.visto = { fp: 0, flag: 0 }
    this.sacudones = []
    this.sacudon = this.temblor = 0
    this.sobreescribir()
  }

  // ---- Data and orders

  /** Loads the stage's cameras. */
  async cargar(st: string): Promise<this> {
    const falta = `sin camaras.json para ${st}`
    if (SALAS.some(p => st.startsWith(p))) throw new Error(falta)
    const r = await fetch(`assets/niveles/${st}/camaras.json`)
    if (!r.ok) throw new Error(falta)
    const datos: unknown = await r.json().catch(causa => {
      throw new Error(`${falta}: ${causa instanceof Error ? causa.message : causa}`)
    })
    if (!esRegistro(datos)) throw new Error(falta)
    this.usarDatos(datos)
    return this
  }

  usarDatos(d: DatosCamara | Record<string, unknown>): void {
    cambios.usarDatos(this, d)
  }
  camera(cmd: ComandoCamara): void {
    cambios.camera(this, cmd)
  }
  aplicar(acciones: readonly AccionCamara[]): void {
    cambios.aplicar(this, acciones)
  }
  /** The following camera takes the saved angle and distance, or those of the event camera that is on. */
  sobreescribir(): void {
    cambios.sobreescribir(this)
  }

  /** A fixed shot from `ojo` to `centro`, mm, for so many ticks. */
  corte(ojo: readonly number[], centro: readonly number[], zoom = ZOOM, cuadros = 90): void {
    const punto = (p: readonly number[]) =>
      vec(Math.trunc(p[0] ?? 0), Math.trunc(p[1] ?? 0), Math.trunc(p[2] ?? 0))
    this.corteActivo = { ojo: punto(ojo), centro: punto(centro), zoom, cuadros }
    this.corteVisible = null
  }

  /** The script's shake: place, radius, strength, ticks. */
  sacudir({ opts }: { opts: Record<string, readonly unknown[] | undefined> }): true {
    const n = (letra: string, i = 0) => {
      const v = opts[letra]?.[i]
      return typeof v === 'number' ? v : 0
    }
    const t = Math.max(1, n('l'))
    this.sacudones.push({
      p: vec(n('p'), n('p', 1), n('p', 2)),
      r: Math.max(1, n('r')),
      s: n('s'),
      t,
      c: t,
    })
    return true
  }

  alerta(): number {
    return this.op.alerta?.() ?? 0
  }

  // ---- Steps of one tick

  correrAgenda(): void {
    cambios.correrAgenda(this)
  }
  trampas(sn: VistaOrvek): void {
    cambios.trampas(this, sn)
  }
  evento(zona: number, modo: 0 | 1 | 2, sn: VistaOrvek): void {
    cambios.evento(this, zona, modo, sn)
  }
  condicion(b: AtaduraCamara, sn: VistaOrvek): boolean {
    return cambios.condicion(b, sn)
  }
  detrasCuadro(sn: VistaOrvek): void {
    cambios.detrasCuadro(this, sn)
  }
  /** What is known of the player before the camera steps. */
  helper3(sn: VistaOrvek): void {
    movimiento.helper3(this, sn)
  }
  checkMessage(): void {
    cambios.checkMessage(this)
  }
  checkEvents(): boolean {
    return cambios.checkEvents(this)
  }
  cambiarCamara(nueva: number, vieja: number): void {
    cambios.cambiarCamara(this, nueva, vieja)
  }
  syncDesdeVista(): void {
    cambios.syncDesdeVista(this)
  }
  cambioPrimeraPersona(): void {
    movimiento.cambioPrimeraPersona(this)
  }
  primeraPersonaCuadro(): void {
    movimiento.primeraPersonaCuadro(this)
  }
  terceraPersonaCuadro(): number {
    return movimiento.terceraPersonaCuadro(this)
  }
  seguirObjetivo(): void {
    movimiento.seguirObjetivo(this)
  }
  logica(): number {
    return movimiento.logica(this)
  }

  /** One tick of 1/30 s. */
  cuadro(s: EntradaOrvek): void {
    movimiento.cuadro(this, infoOrvek(this, s))
  }

  // ---- For the page

  /** Runs the ticks that a frame brings; a slow frame doesn't pile up more. */
  update(dt: number, s: EntradaOrvek): TomaJuego {
    this.resto += dt
    let n = 0
    // A little less than a tick counts as one: frames of 1/60 s don't add up exactly.
    for (; this.resto >= TICK - 1e-6 && n < MAX_TICKS; n++) {
      this.resto -= TICK
      this.cuadro(s)
    }
    if (n === MAX_TICKS) this.resto = 0
    return this.resultado()
  }

  /**
   * In place of `update` while the player sees through other eyes. What is sent meanwhile keeps its order, and
   * shots and shakes don't wait for him to come back.
   */
  descansar(): void {
    for (const m of this.mensajes) this.buzon.push(m)
    this.mensajes.length = 0
    this.checkMessage()
    this.corteActivo = null
    this.sacudones.length = 0
  }

  /** Part of the next tick that has passed: for drawing between ticks. */
  get fraccion(): number {
    return Math.min(1, Math.max(0, this.resto / TICK))
  }

  get primeraPersona(): boolean {
    return this.G.fp === 1
  }

  resultado(aspecto = aspectoVentana()): TomaJuego {
    const { W, G, toma } = this
    const corte = this.corteVisible ?? this.corteActivo
    const pos = corte?.ojo ?? W.pos
    const trg = corte?.centro ?? W.trg
    toma.pos.set(pos.x, pos.y + (corte ? 0 : this.temblor), pos.z).multiplyScalar(MM)
    toma.objetivo.set(trg.x, trg.y, trg.z).multiplyScalar(MM)
    toma.fov = movimiento.campo(corte?.zoom ?? W.zoom, aspecto)
    toma.primeraPersona = this.primeraPersona
    toma.ocultarOrvek = this.cuerpoOculto
    toma.ducto = this.enDucto
    toma.rumboPad = this.padOrg * ANG
    toma.camara = this.camActual
    toma.corte = corte !== null
    toma.flag = G.flag
    return toma
  }

  /** For diagnostics. */
  estado() {
    const { G, W, evFlag, padOrg } = this
    const nombre = (zona: number) => this.binds.find(b => b.zona === zona)?.nombre ?? zona
    return {
      camara: this.camActual,
      flag: G.flag,
      evFlag,
      pos: { ...W.pos },
      trg: { ...W.trg },
      rot: { ...W.rot },
      track: W.track,
      zonas: this.adentro.map(nombre),
      transicion: { modo: G.interpMode, ticks: G.interp },
      padOrg,
    }
  }
}

const aspectoVentana = () =>
  typeof innerWidth === 'number' && innerHeight > 0 ? innerWidth / innerHeight : 4 / 3
