// The script interpreter that everything else builds on: variables, conditions, procedures, delays, trap
// bindings and the radio's tables. Every operation may be replaced on the instance or by a subclass.
import { pedir } from '../comun/archivo'
import { hex4 } from '../comun/hash'
import { mensajeDe, registrarError } from '../comun/registro'
import { FPS } from '../comun/unidades'
import { comandoBase } from './comandos'
import {
  type Argumento,
  type Bloque,
  type DocumentoGuion,
  leerDocumento,
  type Orden,
  type Zonas,
} from './documento'
import { exprZSL, SIN_ARGS, type Valor, valorZSL } from './expresion'
import { HASH } from './nombres'
import { cmdRadio, type EnlaceVocast, type Memoria, MemoriaRadio, TablaRadio } from './radio'
import { VarsZSL } from './vars'

/** Script code that runs later: a procedure's id or a block. */
export type Cuerpo = { k: 'proc'; o: number } | { k: 'b'; o: Bloque }

/** `return` ends the procedure, `fin` the whole run. */
export type Salida = null | 'return' | 'fin'

/** Zone, actor and event are name hashes; 0 matches any. */
export type Atadura = Cuerpo & { zona: number; chara: number; ev: number }

/** `t`: the tick at which it is due; `n`: its place among those of one tick. */
export type Espera = Cuerpo & { t: number; n: number }

export type SistemaGuion = Partial<Record<'g' | 'c' | 'a' | 'w' | 'i', number>>

export interface OpcionesGuion {
  vars?: VarsZSL
  memoria?: Memoria
  /** Folder of the stage scripts. */
  base?: string
  /** The script asked for another stage; `opciones` holds its lettered options. */
  cargar?(st: string, opciones: Record<string, unknown>): void
  /** A restart begins. */
  reinicio?(): void
  /** Plays a voice in place of the radio screen; then it also runs the procedure at its end. */
  voz?(id: number, proc: number): void
  sonido?(opciones: Record<string, unknown>): void
  /** A line for the log. */
  registro?(texto: string): void
}

const BLOQUES_MAX = 64
const REINICIOS_MAX = 8
/** What one tick may do, in statements. Stages stay far below; scripts that start themselves don't end by it. */
const TRABAJO_MAX = 20_000
/** A call out of the script weighs as much as so many statements. */
const PESO_LLAMADA = 10
/** Delays that a stage may hold, and bindings. */
const LISTA_MAX = 1000

export class Guion {
  readonly vars: VarsZSL
  readonly memoria: Memoria
  readonly base: string
  /** Answers added while the player is in a zone; they come before the stage's own, `baseT`. */
  readonly over = new TablaRadio()
  readonly baseT = new TablaRadio()
  binds: Atadura[] = []
  cola: Espera[] = []
  /** Ticks since the stage or the last restart began, and the part of the next one. */
  t = 0
  acum = 0
  /** Numbers the queue's entries. */
  orden = 0
  /** Runs when the radio screen closes; −1 for none. */
  procCallback = -1
  /** Game over, continue, alert, weapon change, item change. */
  procSistema: SistemaGuion = {}
  gameOverVox = -1
  radioOff = false
  script: DocumentoGuion | null = null
  /** Why the last stage that had none stands without a script. */
  falla: unknown = null
  st = ''
  vocast: EnlaceVocast | null = null
  prof = 0
  reiniciar = false
  fin = false
  /** A restart that is asked for now waits. */
  reinicioDiferido = false
  private mains = 0
  /** Work of this tick so far, in statements. */
  trabajo = 0
  /** The procedure whose statement runs. */
  private donde = ''
  private readonly avisados = new Set<string>()

  /** `op` is read at every use, so that others may wrap its callbacks later. */
  constructor(
    readonly op: OpcionesGuion = {},
    carpeta = 'assets/vocast/',
  ) {
    this.vars = op.vars ?? new VarsZSL()
    this.memoria = op.memoria ?? new MemoriaRadio()
    this.base = op.base ?? carpeta
  }

  log(...partes: (string | number)[]): void {
    this.op.registro?.(partes.join(' '))
  }

  /** Calls something outside the script; when that fails, the script goes on. */
  intentar<T>(que: string, f: () => T): T | undefined {
    this.trabajo += PESO_LLAMADA
    try {
      return f()
    } catch (e) {
      console.warn(`guion: ${que}: ${mensajeDe(e)}`)
      return undefined
    }
  }

  get zonas(): Zonas {
    return this.script?.zonas ?? {}
  }

  // ---- Stage

  async cargarEscenario(st: string, { usarEstadoDeEntrada = true } = {}): Promise<boolean> {
    this.script = null
    this.st = st
    try {
      const doc = leerDocumento(await pedirJSON(`${this.base}st/${st}.json`))
      if (!doc) throw new Error('no script')
      this.script = doc
    } catch (e) {
      this.sinScript(st, e)
      return false
    }
    this.descansar()
    if (usarEstadoDeEntrada) this.vars.cargar(this.script.vars)
    this.correrMain()
    return true
  }

  /** The stage plays on without a script. */
  sinScript(st: string, e: unknown): void {
    this.falla = e
    registrarError('guion', `${st}: ${mensajeDe(e)}`)
    this.limpiarEscenario()
  }

  /** Drops all that belongs to one run of the stage. */
  limpiarEscenario(): void {
    this.over.limpiar()
    this.baseT.limpiar()
    this.binds = []
    this.cola = []
    this.t = 0
    this.acum = 0
    this.procSistema = {}
    this.gameOverVox = -1
    this.radioOff = false
    this.procCallback = -1
    this.intentar('resetLlamada', () => this.vocast?.resetLlamada())
  }

  correrMain(): void {
    this.anidarMain(() => {
      this.limpiarEscenario()
      this.ejecutar(() => this.bloque(this.script?.main, SIN_ARGS, 'main'))
    })
  }

  /** A main that restarts at once runs inside the one before: that ends after a few rounds. */
  protected anidarMain(f: () => void): void {
    if (this.mains >= REINICIOS_MAX) {
      this.avisarBucle()
      return
    }
    this.mains++
    try {
      f()
    } finally {
      this.mains--
    }
  }

  protected avisarBucle(): void {
    this.log('guion: restart en bucle')
  }

  hacerReinicio(): void {
    this.reiniciar = false
    this.log('guion: restart')
    this.intentar('reinicio', () => this.op.reinicio?.())
    this.correrMain()
  }

  // ---- Clock

  /** `dt` in seconds. A frame longer than a quarter second counts as one. */
  update(dt: number): void {
    this.sumarTiempo(dt)
    while (this.acum >= 1) this.tic()
  }

  protected sumarTiempo(dt: number): void {
    this.descansar()
    if (dt > 0) this.acum += Math.min(dt, 0.25) * FPS
  }

  protected tic(): void {
    this.acum -= 1
    this.t += 1
    this.descansar()
    this.correrDebidas()
  }

  /** Runs what is due, by tick and then by number; also what is queued meanwhile. The next tick takes the rest. */
  protected correrDebidas(): void {
    while (this.hayDebidas()) {
      const debidas = this.cola.filter(e => e.t <= this.t).sort((a, b) => a.t - b.t || a.n - b.n)
      for (const e of debidas) {
        if (this.trabajo >= TRABAJO_MAX) return
        const i = this.cola.indexOf(e)
        // One that ran before may have emptied the queue.
        if (i < 0) continue
        this.cola.splice(i, 1)
        this.correrEspera(e)
      }
    }
  }

  private hayDebidas(): boolean {
    for (const e of this.cola) if (e.t <= this.t) return true
    return false
  }

  protected correrEspera(e: Espera): void {
    this.ejecutar(() => this.cuerpo(e, SIN_ARGS, 'delay'))
  }

  // ---- Limits: a script that never comes to its end must not stop the game

  /** A new tick, frame or stage begins. */
  descansar(): void {
    this.trabajo = 0
  }

  /** Counts one statement; false when this tick has done enough. */
  private alcanza(ctx: string): boolean {
    this.donde = ctx
    if (++this.trabajo <= TRABAJO_MAX) return true
    this.avisarExceso('too much work in one tick, the rest is left out')
    return false
  }

  /** Puts one more into the stage's delays or bindings. */
  sumar<T>(lista: T[], nueva: T): void {
    if (lista.length < LISTA_MAX) lista.push(nueva)
    else this.avisarExceso(`more than ${LISTA_MAX} delays or bindings`)
  }

  /** Once for each procedure: it would fill the log, too. */
  private avisarExceso(texto: string): void {
    const aviso = `${this.st}, ${this.donde}: ${texto}`
    if (this.avisados.has(aviso)) return
    this.avisados.add(aviso)
    registrarError('guion', aviso)
  }

  // ---- Calls from outside

  /** Runs the bindings of a zone event; answers how many there were. */
  trampa(zona: number, evento: number = HASH.ENTRAR, chara: number = HASH.ORVEK): number {
    const cumplen = this.binds.filter(
      b => (!b.zona || b.zona === zona) && (!b.chara || b.chara === chara) && (!b.ev || b.ev === evento),
    )
    for (const b of cumplen) this.ejecutar(() => this.cuerpo(b, [zona, chara, evento], 'trap'))
    return cumplen.length
  }

  /** Runs a procedure now and answers the script's result variable. */
  correrProc(pid: number, args: readonly Valor[] = SIN_ARGS): number {
    this.ejecutar(() => this.proc(pid, args, 'externo'))
    return this.vars.resultado
  }

  /** The game-over screen begins; answers the voice that it plays, −1 for none. */
  gameOver(): number {
    this.gameOverVox = -1
    const { g } = this.procSistema
    if (g !== undefined) this.ejecutar(() => this.proc(g, [0], 'gameover'))
    return this.gameOverVox
  }

  // ---- Radio

  /** Call code of a frequency, −1 when nobody answers. */
  codigoDe(freq: number): number {
    const code = this.over.code(freq)
    return code >= 0 ? code : this.baseT.code(freq)
  }

  radioBase(freq: number, code: number): void {
    this.baseT.poner(freq, code)
  }

  radioOver(freq: number, code: number): void {
    this.over.poner(freq, code)
  }

  /** The radio screen closes; `tipo` 0xF: no call was made. */
  alCerrarVocast(tipo: number, freq: number): void {
    if (tipo === 0xf || this.procCallback <= 0) return
    this.log('guion: radio callback', hex4(this.procCallback), tipo & 0xf, freq)
    this.correrProc(this.procCallback, [tipo & 0xf, freq])
  }

  cmdRadio(s: Orden, args: readonly Valor[]): void {
    cmdRadio(this, s, args)
  }

  // ---- Running

  /** One piece of script work. Inside a running block it is simply part of that run. */
  ejecutar(f: () => unknown): void {
    if (this.prof > 0) {
      f()
      return
    }
    this.fin = false
    try {
      f()
    } catch (e) {
      console.error('guion ZSL', e)
    }
    this.fin = false
    if (this.reiniciar && !this.reinicioDiferido) this.hacerReinicio()
  }

  /** Arguments of each lettered option; the last one of a letter counts. */
  opciones(s: Orden): Record<string, Argumento[] | undefined> {
    const op: Record<string, Argumento[] | undefined> = Object.create(null)
    for (const x of s.args) if (typeof x === 'object' && x !== null && 'opt' in x) op[x.opt] = x.v
    return op
  }

  v(x: Argumento | undefined, args: readonly Valor[] = SIN_ARGS): Valor {
    return valorZSL(this.vars, x, args)
  }

  bloque(b: Bloque | undefined, args: readonly Valor[], ctx: string): Salida {
    if (!b) return null
    this.prof++
    try {
      if (this.prof > BLOQUES_MAX) return null
      for (const s of b) {
        if (this.fin || !this.alcanza(ctx)) return 'fin'
        if ('call' in s)
          this.proc(
            s.call,
            s.args.map(x => this.v(x, args)),
            ctx,
          )
        else if ('eval' in s) exprZSL(this.vars, s.eval, args)
        else {
          const salida = this.comando(s, args, ctx)
          if (salida) return salida
        }
      }
      return null
    } finally {
      this.prof--
    }
  }

  proc(pid: number, args: readonly Valor[] = SIN_ARGS, _ctx = ''): Salida {
    const b = this.script?.procs[hex4(pid)]
    return b ? this.bloque(b, args, `proc_${pid.toString(16)}`) : null
  }

  cuerpo(c: Cuerpo, args: readonly Valor[], ctx: string): Salida {
    return c.k === 'proc' ? this.proc(c.o, args, ctx) : this.bloque(c.o, args, ctx)
  }

  comando(s: Orden, args: readonly Valor[], ctx: string): Salida {
    return comandoBase(this, s, args, ctx)
  }
}

/** Fails with status and address when the answer isn't a good one. */
export const pedirJSON = (url: string): Promise<unknown> =>
  pedir(
    url,
    r => r.json(),
    estado => `${estado} ${url}`,
  )
