// What all scripted characters of a stage share: their voice, the fades, the player's lock, procedures that wait for
// the script, and who hears which message. It stands first in the manager's list and so steps before each of them.
import { type AnimationMixer, type Object3D, Vector3 } from 'three'
import { hex4 } from '../comun/hash'
import { mensajeDe, registrarError } from '../comun/registro'
import type { ValoresMensaje } from '../comun/tipos_nivel'
import { FPS } from '../comun/unidades'
import type { GuionVivo } from '../guion_vivo'
import { Flujo, Jefes, type SubJefe, subDeLinea } from '../jefes'
import { type Juego, vidaMax } from '../juego'
import * as agarre from './agarre'
import * as balas from './balas'
import { engancharCapa } from './capa'
import * as fundidos from './fundidos'
import * as jugador from './jugador'
import type { Mando } from './mando'
import { engancharGuion } from './mensajes'
import type { Personaje } from './personaje'
import { engancharRadar } from './radar'
import { NOMBRE, STATE } from './tablas'
import type {
  Carrera,
  ContextoPersonajes,
  DibujoExtra,
  Fundido,
  InfoRecibido,
  Receptor,
  Suceso,
} from './tipos'
import { trasMain } from './tras_main'
import { FLUJO, Vox } from './vox'

const MAX_REGISTRO = 600
const TODOS = -1
/** A voice waits no longer than this for a loose one, ticks: where no sound runs that would never end. */
const CEDE = 300
/** Flag of a voice that waits for `streamPlayStart`. */
export const VOZ_ESPERA = 0x40000000
/** Entry of a mouth track that says nothing. */
const BOCA_NADA = 4
const SIN_DIRECCION = 0xffff

const sistemas = new WeakMap<Jefes, Sistema>()

/** The system of a manager; null when the stage has no characters. */
export const sistemaDe = (mgr: Jefes | null | undefined): Sistema | null => (mgr && sistemas.get(mgr)) ?? null

// biome-ignore format: one operation a line
export class Sistema {
  /** Made last, and not yet destroyed: the script's messages go to it. */
  static actual: Sistema | null = null

  readonly J: Juego
  readonly ctx: ContextoPersonajes
  vivo = true
  readonly listo = true
  readonly blanco = false
  readonly barras = []
  readonly o: Object3D | null = null
  readonly actor = { tipo: 'SISTEMA_PERSONAJES' }

  readonly flujo: Flujo
  readonly vox: Vox
  /** The voice starts as soon as it has loaded. */
  autoVoz = false
  /** Ticks for which it has let a loose voice go first. */
  private cedidos = 0
  /** Bits of `STATE`. */
  estado = 0
  /** Actors that keep the player without control. */
  readonly bloqueos = new Set<object>()
  /** The characters took the player's control away; they darkened the screen. */
  private congelado = false
  oscurecido = false
  readonly fundidos: Fundido[] = []
  cineAbierta = false

  /** Those whose body has loaded. */
  readonly personajes: Personaje[] = []
  readonly receptores: Receptor[] = []
  /** More work for each tick. */
  readonly tareas: { cuadro(): void }[] = []
  private readonly pasada: { cuadro(): void }[] = []
  readonly mezcladores: Pick<AnimationMixer, 'update'>[] = []
  readonly hudExtras: DibujoExtra[] = []
  readonly alDestruir: (() => void)[] = []
  readonly balas: balas.BalaPersonaje[] = []
  /** Asked for before the script was ready. */
  procsPendientes: [pid: number, args: readonly number[]][] = []
  /** One character says here where he is, mm, and others read it. */
  readonly invitado = { pos: new Vector3(), flag: 0 }
  correr: Carrera | null = null
  /** Zone address of the player. */
  playerAddress: number | undefined

  mando?: Mando
  padMask = TODOS
  mascaraPad = false
  /** Left by characters: a receiver of camera shots, and bits of camera events. */
  progcam?: { activo: boolean; buzon: unknown[] }
  camEv?: { bits: number }

  readonly registro: Suceso[] = []

  /** The system of these rules. Later calls bring what the context lacked. */
  static de(J: Juego, ctx: ContextoPersonajes = {}): Sistema {
    const mgr = Jefes.de(J, ctx)
    return sistemaDe(mgr) ?? new Sistema(mgr)
  }

  constructor(readonly mgr: Jefes) {
    this.J = mgr.J
    this.ctx = mgr.ctx
    const { voces, vocesSimuladas } = this.ctx
    this.flujo = new Flujo({ voces, simulado: vocesSimuladas === true })
    this.vox = new Vox(this)
    sistemas.set(mgr, this)
    mgr.lista.unshift(this)
    Sistema.actual = this
    // An encounter's line goes first.
    const subtitulo = mgr.subtitulo
    mgr.subtitulo = () => subtitulo.call(mgr) ?? this.subtitulo()
    engancharCapa(this)
    this.engancharRadar()
    this.engancharAgarre()
    this.engancharGuion()
  }

  // ---- the manager's protocol

  cuadro(): void {
    const { J, flujo } = this
    if (J.zonas.length)
      this.playerAddress = J.direccion(J.ctx.rig.position, this.playerAddress ?? SIN_DIRECCION)
    if (this.procsPendientes.length && this.guionListo()) {
      const lista = this.procsPendientes
      this.procsPendientes = []
      for (const [pid, args] of lista) this.proc(pid, args)
    }
    this.cuadroFundidos()
    flujo.tick()
    if (this.autoVoz) this.streamPlayStart()
    this.balasEnemigas()
    this.balasCuadro()
    this.cuadroTareas()
    for (const m of this.mezcladores) m.update(1 / FPS)
    jugador.cuadroCarrera(this)
  }

  /** Over a copy: a task may take itself out of the list. */
  private cuadroTareas(): void {
    const { pasada } = this
    pasada.length = 0
    for (const t of this.tareas) pasada.push(t)
    for (const t of pasada) t.cuadro()
  }

  dibujar(): void {}

  destruir(): void {
    if (!this.vivo) return
    if (Sistema.actual === this) Sistema.actual = null
    this.vivo = false
    this.flujo.parar()
    balas.soltarBalas(this)
    this.bloqueos.clear()
    this.aplicarCongelar()
    fundidos.aclarar(this)
    this.procsPendientes = []
    this.hudExtras.length = 0
    for (const quien of [...(this.mando?.usuarios ?? [])]) this.mando?.desactivar(quien)
    for (const f of this.alDestruir.splice(0)) {
      try {
        f()
      } catch (e) {
        registrarError('personajes', `tear-down: ${mensajeDe(e)}`)
      }
    }
  }

  // ---- messages

  engancharGuion(): boolean { return engancharGuion(this.ctx.guion, () => Sistema.actual) }

  private repartir(destino: number, v: ValoresMensaje, info: InfoRecibido): boolean {
    let tomado = false
    // Who hears it may make others, or go.
    for (const r of this.receptores.filter(r => r.nombre === destino))
      if (r.vivo && r.recibir(v, info)) tomado = true
    return tomado
  }

  /** From the script. True when somebody took it; all of that name hear it. */
  mensaje(destino: number, v: ValoresMensaje, info: InfoRecibido = {}): boolean {
    const tomado = this.repartir(destino, v, info)
    if (tomado) this.log('mesg', { destino, h: v[0] })
    return tomado
  }

  /** From one actor to another, past the script. */
  enviar(destino: number, v: ValoresMensaje): boolean {
    this.log('enviar', { destino, h: v[0] })
    if (destino === NOMBRE.fundidos) {
      this.mensajeFundidos(v)
      return true
    }
    if (this.repartir(destino, v, { interno: true })) return true
    if (destino === NOMBRE.orvek) return this.mensajeOrvek(v)
    return this.ctx.mensaje?.(destino, v) ?? false
  }

  /** Bit 0 of `modo`: from black; else to black. */
  fundido(modo: number, cuadros: number) { return fundidos.fundido(this, modo, cuadros) }
  mensajeFundidos(v: ValoresMensaje) { fundidos.mensajeFundidos(this, v) }
  cuadroFundidos() { fundidos.cuadroFundidos(this) }

  // ---- the stage script

  /** While a stage loads, the interpreter may still hold the script of the last one. */
  guionListo(): boolean {
    const { guion, nivel, proc } = this.ctx
    if (!guion || !nivel?.id || !proc) return true
    return guion.st === nivel.id && guion.script !== null && guion.fase === 'juego'
  }

  /** Runs a procedure, or keeps it until the script is ready. */
  proc(pid: number, args: readonly number[] = []): boolean {
    if (!(pid > 0)) return false
    if (!this.guionListo()) {
      this.procsPendientes.push([pid, args])
      this.log('proc en espera', { pid })
      return true
    }
    this.log('proc', { pid, args })
    this.ctx.proc?.(pid, args)
    return this.ctx.proc !== undefined
  }

  trasMain(guion: GuionVivo, reinicio: boolean) { trasMain(this, guion, reinicio) }

  /** The script begins anew: picture, voice and control are the player's again. */
  reiniciar(): void {
    fundidos.aclarar(this)
    this.cineAbierta = false
    this.streamPlayStop()
    this.vox.init(true)
    if (this.progcam) {
      this.progcam.activo = false
      this.progcam.buzon = []
    }
    if (this.camEv) this.camEv.bits = 0
    this.padMask = TODOS
    this.mascaraPad = false
    this.estado = 0
    for (const r of this.receptores) r.alReiniciar?.()
    this.aplicarCongelar()
    // The page lets go of everybody when the script restarts.
    if (this.congelado) this.mgr.congelar(true, 'personajes')
    this.redibujar()
    this.log('reinicio')
  }

  /** A scene may follow at once, and nobody draws the encounters' layer under it. */
  private redibujar(): void {
    const { hud, lista, mostrarBarras } = this.mgr
    try {
      hud.sub = this.mgr.subtitulo()
      hud.dibujar(lista.filter(j => j.vivo && j.listo), mostrarBarras)
    } catch {
      // The next step draws it.
    }
  }

  // ---- state and control

  ponerEstado(bits: number) { this.cambiar(this.estado | bits) }
  sacarEstado(bits: number) { this.cambiar(this.estado & ~bits) }
  private cambiar(estado: number): void {
    const antes = this.estado
    this.estado = estado
    this.alCambiar(antes)
  }
  /** After every change of `estado`, with its value before. */
  alCambiar(_antes: number) { this.aplicarCongelar() }

  bloquear(quien: object, si: boolean): void {
    if (si) this.bloqueos.add(quien)
    else this.bloqueos.delete(quien)
    this.aplicarCongelar()
  }

  aplicarCongelar(): void {
    const si = this.vivo && ((this.estado & STATE.PADRELEASE) !== 0 || this.bloqueos.size > 0)
    if (si === this.congelado) return
    this.congelado = si
    this.mgr.congelar(si, 'personajes')
    this.log(si ? 'orvek sin control' : 'orvek con control')
  }

  /** Cinema bars. `abrirCine` and `cerrarCine` ask only for a change. */
  cine(si: boolean): void {
    this.ctx.cine?.(si)
    this.log(si ? 'cine' : 'fin cine')
  }
  abrirCine() { this.alternarCine(true) }
  cerrarCine() { this.alternarCine(false) }
  private alternarCine(si: boolean): void {
    if (this.cineAbierta === si) return
    this.cineAbierta = si
    this.cine(si)
  }

  // ---- the player: mm, 4096ths of a turn, life units

  orvek(p = new Vector3()) { return jugador.orvek(this, p) }
  /** Bits of `PLAYER`. */
  estadoOrvek() { return jugador.estadoOrvek(this) }
  vida() { return this.J.vida * this.vidaMax() }
  vidaMax() { return vidaMax(this.J) }
  dirOrvekRot() { return jugador.dirOrvekRot(this) }
  girarOrvek(dir: number) { jugador.girarOrvek(this, dir) }
  /** He runs there at `vel` mm a tick. */
  correrOrvek(x: number, z: number, vel = 100): void {
    this.correr = { x, z, vel }
    this.log('run_move', { x, z })
  }
  mensajeOrvek(v: ValoresMensaje) { return jugador.mensajeOrvek(this, v) }
  dañarOrvek(d: number) { jugador.dañarOrvek(this, d) }

  // ---- voice

  /** Loads a voice; with `VOZ_ESPERA` it waits for `streamPlayStart`. */
  voxStream(codigo: number, flags = 0): void {
    if (!(codigo > 0)) return
    this.flujo.vox(codigo)
    this.autoVoz = (flags & VOZ_ESPERA) === 0
    this.log('voz', { codigo })
  }
  /** −1 idle, 0 loading, 1 loaded, 2 playing. */
  streamStatus() { return this.flujo.estado }
  streamPlayStart(): void {
    if (this.flujo.estado !== FLUJO.cargada) return
    // Two at once are understood by nobody: it starts when the other one has finished.
    this.autoVoz = this.ctx.vozSuelta?.() === true && ++this.cedidos < CEDE
    if (this.autoVoz) return
    this.cedidos = 0
    this.flujo.empezar()
  }
  streamPlayStop(): void {
    this.flujo.parar()
    this.autoVoz = false
  }

  subtitulo(): SubJefe | null {
    return this.ctx.subtitulos === false ? null : subDeLinea(this.flujo.lineaSub())
  }

  /** The mouth of that speaker in the voice that plays, 0..3. */
  boca(nombre: number): number {
    const lip = this.flujo.estado === FLUJO.suena && this.flujo.listo?.datos?.lip
    if (!lip) return 0
    const s = this.flujo.segundos()
    const quien = hex4(nombre)
    let boca = 0
    for (const [t, personaje, valor] of lip) {
      if (t > s) break
      if (personaje === quien && valor !== BOCA_NADA) boca = valor
    }
    return boca
  }

  // ---- bullets, grip, radar
  engancharRadar() { engancharRadar(this) }
  engancharAgarre() { agarre.engancharAgarre(this) }
  nuevaBala(origen: Vector3, dir: Vector3, op?: balas.OpcionesBala) { return balas.nuevaBala(this, origen, dir, op) }
  balasCuadro() { balas.balasCuadro(this) }
  balasEnemigas() { balas.balasEnemigas(this) }
  blancosJugador(excluir?: Parameters<typeof balas.blancosJugador>[1]) { return balas.blancosJugador(this, excluir) }
  candidatoAgarre() { return agarre.candidatoAgarre(this) }
  distGuardiaAgarre() { return agarre.distGuardiaAgarre(this) }
  agarrarPersonaje(p: Personaje) { return agarre.agarrarPersonaje(this, p) }
  apretarPersonaje(p: Personaje) { agarre.apretarPersonaje(this, p) }
  agarradoMio() { return agarre.agarradoMio(this) }
  /** What the player does to a character whom he holds: a code of `AGARRE`. */
  accionAgarre(p: Personaje) { return agarre.accionAgarre(this, p) }

  log(t: string, datos: Record<string, unknown> = {}): void {
    this.registro.push({ f: this.mgr.frame, t, ...datos })
    if (this.registro.length > MAX_REGISTRO) this.registro.shift()
  }
}
