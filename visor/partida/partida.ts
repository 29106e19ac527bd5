// The state of one campaign that outlives its stages. Everything that a campaign remembers lives in the scripts'
// two memories; the session shares them with the running interpreter and keeps their save point.
import { strcode } from '../comun/hash'
import { entero, lista, numero, numeros, type Registro, registro, texto } from '../comun/leer'
import { mensajeDe, registrarError } from '../comun/registro'
import type { Actor, Entrada } from '../comun/tipos_nivel'
import { limitar } from '../comun/unidades'
import { GuionVivo } from '../guion_vivo'
import { type Contacto, type Guion, leerContactos, leerImagen, pedirJSON, VarsZSL } from '../vocast_zsl'
import * as archivos from './archivos'
import {
  BASE,
  G_BYTES,
  HISTORIAL,
  L_BYTES,
  LV,
  RANURA_AUTO,
  type Ranura,
  SIGLAS_NIVEL,
  VAR,
} from './constantes'
import * as enganches from './enganches'
import type { Creado } from './ensayo'
import * as inventario from './inventario'
import * as items from './items'
import { ORIGINAL, plenar } from './plenar'
import * as punto from './punto'
import { calcularRango, type Rango } from './rango'
import * as ranuras from './ranuras'
import * as guardada from './registro'
import { leerSesion, type Sesion } from './sesion'
import { VARS_BRIEFING } from './tablas'
import * as traslado from './traslado'

export interface OpcionesPartida {
  /** Receives each line of the trace. */
  registro?(texto: string): void
  /** Items that the script makes anew on every entry don't come back once taken. */
  recordarSinMarca?: boolean
  /** The automatic slot follows every save point and every continue; only `false` turns it off. */
  autoGuardar?: boolean
  /** The browser has refused the automatic record. */
  alNoGuardar?(): void
  /** Folder of the session files. */
  base?: string
}

export interface CreadoConClave extends Creado {
  clave: string
}

export interface Briefing {
  l: number
  z: number
  f: number[]
}

const TRAZA_MAX = 200
const FPS = 60
/** Seconds between two exchanges with the inventory. */
const CADA = 0.5
const HORA = 3600
/** Longer than anybody plays. */
const CUADROS_MAX = 2 ** 40

// biome-ignore format: one operation a line
export class Partida {
  /** The live variables; after `conectar` the interpreter's own. */
  vars = new VarsZSL()
  readonly punto = punto.puntoNuevo()
  /** The present stage. */
  st = ''
  /** Play time in frames of 1/60 s. */
  frames = 0
  /** Name hashes of the last areas, newest first; 0 for an empty place. */
  historial: number[] = Array<number>(HISTORIAL).fill(0)
  /** Contacts of a session that isn't connected yet. */
  memoria: { lista: Contacto[]; actual: number } = { lista: [], actual: 0 }
  /** What the engine keeps beside the scripts; saved as it is. */
  visor: Registro = {}
  /** By stage: keys of items that don't come back. */
  sinMarca: Record<string, string[]> = {}
  /** What the last stage entry will make. */
  ensayo: { st: string; datos: Sesion; creados: CreadoConClave[] } | null = null
  readonly registro: { t: number; texto: string }[] = []

  guion: Guion | null = null
  inventario: inventario.InventarioPartida | null = null
  vocast: enganches.RadioPartida | null = null

  _pend: traslado.Pendiente | null = null
  /** The next stage entry takes a save point. */
  _salvar = false
  /** Each word as it was last exchanged with the inventory. */
  _sombra: Int16Array | null = null
  /** Date of the automatic record that tells of this campaign; null while there is none. */
  _auto: string | null = null
  private _acum = 0
  private readonly _datos = new Map<string, Promise<Sesion | null>>()

  constructor(readonly op: OpcionesPartida = {}) {}

  // ---- how a campaign begins

  static nueva(dificultad = 2, op: OpcionesPartida = {}): Promise<Partida> { return nueva(new Partida(op), dificultad) }
  /** Null for an empty slot. A record that is none throws. */
  static cargar(fuente: Ranura | object, op: OpcionesPartida = {}): Partida | null {
    const d = ranuras.esRanura(fuente) ? ranuras.leerRanura(fuente) : fuente
    return d && Partida.desdeDatos(d, op)
  }
  static desdeDatos(d: unknown, op: OpcionesPartida = {}): Partida { return desdeDatos(new Partida(op), guardada.validar(d)) }

  conectar(partes: enganches.Partes): this { enganches.conectar(this, partes); return this }
  desconectar(): void { enganches.desconectar(this) }
  /** The stage's interpreter, when that is what is connected: it knows about actors. */
  get vivo(): GuionVivo | null { return this.guion instanceof GuionVivo ? this.guion : null }
  get conGuionVivo(): boolean { return this.vivo !== null }

  // ---- time and counters

  /** `dt` in seconds, 0 while the game waits. */
  tick(dt: number): void {
    if (!(dt > 0)) return
    this.frames += dt * FPS
    this.ponerReloj()
    this._acum += dt
    if (this._acum < CADA) return
    this._acum = 0
    this.sincronizar()
  }
  ponerReloj(): void {
    const s = this.segundos
    this.setL(LV.PlayTimeHours, Math.trunc(s / HORA))
    this.setL(LV.PlayTimeSeconds, s % HORA)
  }
  getL(i: number): number { return punto.palabra(this.vars.l, i) }
  setL(i: number, v: number): void { punto.ponerPalabra(this.vars.l, i, v) }
  sumar(i: number, n = 1): void { this.setL(i, this.getL(i) + n) }

  /** 0 very easy … 4 extreme. */
  get dificultad(): number { return this.getL(LV.GameLevel) + 1 }
  get progreso(): number { return this.vars.get(VAR.progreso) }
  get areaIdx(): number { return this.vars.get(VAR.area) }
  get segundos(): number { return Math.trunc(this.frames / FPS) }
  get guardados(): number { return this.getL(LV.SaveCount) }
  get continues(): number { return this.getL(LV.ContinueCount) }
  /** Where the memories say that he arrived. */
  get entradaDeVars(): traslado.LlegadaPartida {
    return { p: [this.getL(LV.PlayerPosX), this.getL(LV.PlayerPosY), this.getL(LV.PlayerPosZ)], rot: this.vars.get(VAR.rumbo) }
  }
  get rango(): Rango { return calcularRango(this) }

  /** How many areas ago he was there, 1 to 7; 8 for longer than anybody remembers. */
  historialArea(h: number): number {
    const i = this.historial.indexOf(h & 0xffff, 1)
    return i < 0 ? HISTORIAL : i
  }
  _setArea(h: number): void { this.historial = [h & 0xffff, ...this.historial].slice(0, HISTORIAL) }

  /** What the briefing screen has shown already. */
  get briefing(): Briefing {
    const { l, z, f } = VARS_BRIEFING
    const ver = (v: string) => (this.vars.get(v) ? 1 : 0)
    return { l: ver(l), z: ver(z), f: f.map(ver) }
  }
  ponerBriefing(b: { l?: unknown; z?: unknown; f?: readonly unknown[] }): void {
    const { l, z, f } = VARS_BRIEFING
    const poner = (nombre: string, v: unknown) => {
      this.vars.set(nombre, v ? 1 : 0)
      punto.ponerVariable(this, nombre, v ? 1 : 0)
    }
    poner(l, b.l)
    poner(z, b.z)
    f.forEach((nombre, i) => { poner(nombre, b.f?.[i]) })
  }

  // ---- stages

  _checkpoint(st?: string): void { punto.tomar(this, st) }
  alPedirCarga(st: string, info: traslado.InfoPedido = {}): void { traslado.alPedirCarga(this, st, info) }
  alSalirEscenario(): void { traslado.alSalirEscenario(this) }
  alEntrarEscenario(st: string, entrada?: Entrada) { return traslado.alEntrarEscenario(this, st, entrada) }
  alFallarCarga(st: string): void { traslado.alFallarCarga(this, st) }
  continuar() { return traslado.continuar(this) }
  filtrarActores(actores: Actor[]): Actor[] { return items.filtrarActores(this, actores) }
  alTomarItem(a: Actor): boolean { return items.alTomarItem(this, a) }
  aplicarInventario(inv: inventario.InventarioPartida | null): void { inventario.aplicarInventario(this, inv) }
  sincronizar(): void { inventario.sincronizar(this) }
  /** After a record that may lack what he carries. */
  async completar(): Promise<this> {
    if (this.getL(LV.VitalityMax) <= 0) inventario.completar(this, (await comienzo(this, this.dificultad)).vars)
    return this
  }

  /** A stage's session file; null when there is none. One that fails may be asked for again. */
  sesionDe(st: string): Promise<Sesion | null> {
    let s = this._datos.get(st)
    if (!s) {
      s = this.leer(st).then(leerSesion, e => {
        this._datos.delete(st)
        registrarError('partida', `partida/${st}.json: ${mensajeDe(e)}`)
        return null
      })
      this._datos.set(st, s)
    }
    return s
  }
  leer(nombre: string): Promise<unknown> { return pedirJSON(`${this.op.base ?? BASE}${nombre}.json`) }

  // ---- saving

  datos(extra?: guardada.Extra): guardada.Guardada { return guardada.datos(this, extra) }
  resumen(): guardada.Resumen { return guardada.resumenDe(this.datos()) }
  paraGuardar(extra?: guardada.Extra): guardada.Guardada { return guardada.paraGuardar(this, extra) }
  /** Null when it couldn't be written. */
  guardar(ranura: Ranura, extra?: guardada.Extra): guardada.Guardada | null {
    const d = this.paraGuardar(extra)
    const hecho = ranuras.escribirRanura(ranura, d)
    this.log(`guardado en ${ranura}: ${hecho ? 'ok' : 'FALLÓ'}`)
    return hecho ? d : null
  }
  guardarAuto(): boolean {
    const d = this.datos({ auto: true })
    const hecho = ranuras.escribirRanura(RANURA_AUTO, d)
    if (hecho) this._auto = texto(d.fecha)
    else this.op.alNoGuardar?.()
    return hecho
  }
  /**
   * The page closes: his play time and what the script has saved since are kept. Another campaign's record stays:
   * this one may have been loaded for a look, or a second window plays on.
   */
  alCerrarPagina(): void {
    if (this._auto && ranuras.leerRanura(RANURA_AUTO)?.fecha === this._auto) this.guardarAuto()
  }
  /** The radio's save page stores what this answers. */
  paraVocast({ area, areaIdx, freq }: enganches.RegistroRadio): guardada.Guardada {
    const extra: guardada.Extra = {}
    if (texto(area)) extra.area = texto(area)
    if (entero(areaIdx) > 0) extra.areaIdx = entero(areaIdx)
    return { ...this.paraGuardar(extra), freq }
  }

  static readonly validar = guardada.validar
  static readonly resumenDe = guardada.resumenDe
  static readonly leerRanura = ranuras.leerRanura
  static readonly escribirRanura = ranuras.escribirRanura
  static readonly ranuraEnDisco = ranuras.ranuraEnDisco
  static readonly listar = ranuras.listar
  static readonly claveRanura = ranuras.claveRanura
  static readonly exportarTexto = archivos.exportarTexto
  static readonly importarTexto = archivos.importarTexto
  static readonly leerArchivo = archivos.leerArchivo
  static readonly descargar = archivos.descargar

  log(texto: string): void {
    this.registro.push({ t: Math.round(this.frames), texto })
    if (this.registro.length > TRAZA_MAX) this.registro.shift()
    this.op.registro?.(texto)
  }
}

const alHistorial = (v: unknown): number[] =>
  [...numeros(v).map(h => h & 0xffff), ...Array<number>(HISTORIAL).fill(0)].slice(0, HISTORIAL)

const FALTA = 'assets/partida/nueva.json'

/** What the pack says of a campaign's beginning; the memories are null where it says nothing. */
async function comienzo(p: Partida, dificultad: number) {
  const archivo = registro(await p.leer('nueva').catch(() => null))
  const fila = registro(archivo.niveles)[String(limitar(Math.trunc(dificultad), 0, 4) - 1)]
  return { archivo, vars: fila ? leerImagen(fila) : null }
}

async function nueva(p: Partida, dificultad: number): Promise<Partida> {
  const { archivo, vars } = await comienzo(p, dificultad)
  const st = texto(archivo.st)
  if (!vars || !st) throw new Error(`falta ${FALTA}`)
  p.vars.cargar(vars)
  await plenar.listo
  const faciles = dificultad === 0 ? plenar.varsMuyFacil() : null
  for (const [nombre, v] of Object.entries(faciles ?? {})) p.vars.set(nombre, v)
  // No bomb of the last game goes on ticking.
  p.visor.bomba = 0
  p.visor.version = plenar.hay() ? plenar.activa() : ORIGINAL
  p.historial = alHistorial(archivo.historial)
  p.st = st
  p._pend = { tipo: 'nueva', st }
  p._salvar = true
  p.log(`partida nueva, dificultad ${SIGLAS_NIVEL[limitar(p.dificultad, 0, 4)]}, entra a ${st}`)
  return p
}

function desdeDatos(p: Partida, d: guardada.Guardada): Partida {
  const { g = [], l = [] } = leerImagen(d.punto)
  for (const [off, b] of g) if (off < G_BYTES) p.punto.g[off] = b
  for (const [off, b] of l) if (off < L_BYTES) p.punto.l[off] = b
  const { st } = d.punto
  p.punto.st = st
  p.vars.g.set(p.punto.g)
  p.vars.l.set(p.punto.l)
  p.frames = numero(d.frames, 0, 0, CUADROS_MAX)
  p.historial = alHistorial(d.historial)
  const memoria = registro(d.memoria)
  p.memoria = { lista: leerContactos(memoria.lista) ?? [], actual: Math.trunc(numero(memoria.actual, 0, 0)) }
  p.visor = { ...registro(d.visor) }
  for (const [donde, claves] of Object.entries(registro(p.visor.sinMarca)))
    p.sinMarca[donde] = lista(claves).map(c => texto(c))
  if (d.auto) p._auto = texto(d.fecha)
  p.st = st
  // The record of a finished campaign may ask to begin anew, with all that was won.
  p._pend = { tipo: p.visor.nuevaPartida ? 'nueva' : 'cargar', st }
  delete p.visor.nuevaPartida
  p.log(`partida cargada: ${st}, ${guardada.hhmm(p.segundos)}, guardados ${p.guardados}`)
  return p
}

export { strcode }
