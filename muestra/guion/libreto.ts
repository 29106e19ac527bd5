// The words in which a stage's story is told. A story is plain code that runs once, when the pack is built;
// each word writes the statement that the engine runs later, into the block that is being told.
import { hex4, strcode } from '../../visor/comun/hash'
import { PALABRA } from '../../visor/comun/palabras'
import type { Punto3, ValorOpcion } from '../../visor/comun/tipos_nivel'
import { FPS } from '../../visor/comun/unidades'
import { TIPOS_SENSOR } from '../../visor/guion_vivo'
import {
  type Argumento,
  type Bloque,
  type DocumentoGuion,
  esOpcion,
  type Orden,
  primerBloque,
  type Zonas,
} from '../../visor/vocast_zsl'
import { cajaMm, type Bloque as Volumen } from '../mundo/bloques'
import { ALTO_CONTROL, type Construido } from '../mundo/escenario'
import type { Clase } from '../revisar/clases'
import { marcar } from '../revisar/lugar'
import { lugarDeBandera, variableDe } from './banderas'

export type Historia = (l: Libreto) => void
type Contar = () => void
export interface Escena {
  proc: number
}

/** Operators of the script's expressions. */
const OP = { no: 2, igual: 9, y: 19, poner: 20 } as const

/** The procedure that a thing of this name runs when it breaks; the others are counted from 1. */
export const procDe = (nombre: string): number => 0x8000 | strcode(nombre)

const id = (nombre: string | number): Argumento => ({
  id: typeof nombre === 'number' ? nombre : strcode(nombre),
})
export const op = (letra: string, ...v: Argumento[]): Argumento => ({ opt: letra, v })
const ticks = (segundos: number) => Math.round(segundos * FPS)
const mm = (p: Punto3) => p.map(v => Math.round(v * 1000))

/** Conditions: `si(y(abierto, no(avisado)), …)`. */
const dos =
  (codigo: number) =>
  (a: Argumento, b: Argumento): Argumento => ({
    expr: [a, b, { op: codigo }],
  })
export const no = (a: Argumento): Argumento => dos(OP.no)(0, a)
export const y = dos(OP.y)
export const igual = dos(OP.igual)

/** What things of a stage understand. */
export const MENSAJE = {
  /** Ends or removes it. */
  KILL: PALABRA.KILL,
  /** Doors open and shut, sensors wake and sleep. */
  ENTRAR: PALABRA.ENTRAR,
  SALIR: PALABRA.SALIR,
  /** Shutters, lamps. */
  ABRE: PALABRA.ABRE,
  CIERRA: PALABRA.CIERRA,
  /** Electric current, gas in the air. */
  ON2: PALABRA.ON2,
  OFF2: PALABRA.OFF2,
  /** Sparks. */
  EMPIEZA: PALABRA.EMPIEZA,
  PARA: PALABRA.PARA,
  /** Lifts, also a tower's. */
  SUBIR: PALABRA.SUBIR,
  BAJAR: PALABRA.BAJAR,
  /** A tower's lift shows its panel at a stop. */
  PANEL_ABAJO: PALABRA.PANEL_ABAJO,
  PANEL_ARRIBA: PALABRA.PANEL_ARRIBA,
  /** A tower's camera: which one; 0xffff gives way to the stage's own views. */
  CAMARA: PALABRA.TORRE_CAMARA,
  /** Guards take another round. */
  RUTA: PALABRA.RUTA,
  /** Sounds of a place. */
  SUENA: PALABRA.LUGAR_SUENA,
  CALLA: PALABRA.LUGAR_CALLA,
  BOCINA_CALLA: PALABRA.SE_OFF,
  /** Machines: how far they shake in mm, and the change of that in each tick. */
  TIEMBLA: PALABRA.TIEMBLA,
  /** Lamps: start a program, show a picture. */
  PROGRAMA: PALABRA.PLAY,
  FOTO: PALABRA.ON,
  /** Beams: seen without goggles from now on. */
  RAYO_SE_VE: PALABRA.RAYO_APARECE,
  /** Bad air. */
  AHOGA: PALABRA.AHOGA,
  DEJA_RESPIRAR: PALABRA.DEJA_RESPIRAR,
} as const

/** What the player does when the story leads him. */
const ORVEK = {
  sinPad: PALABRA.PADOFF,
  conPad: PALABRA.PADON,
  lugar: PALABRA.PUNTO_CONTROL,
  movimiento: PALABRA.MOTION,
  corre: PALABRA.RUN_MOVE,
} as const

/** Motions of the player that take him somewhere: their number, and how many seconds they last. */
const MOVIMIENTO = {
  sube: { n: 106, dura: 3.8 },
  baja: { n: 107, dura: 3.2 },
  repta: { n: 111, dura: 4.6 },
} as const
/** Postures after a motion. */
const DE_PIE = 0
const CUERPO_A_TIERRA = 2

/** Names of what stories make themselves. */
const TELON = 'TELON'
const CINE = 'CINE'
const ALARMA = 'ALARMA'

/** Who hears nothing while the stage is being entered. Nor is anything taken away then. */
export const SORDOS: ReadonlySet<string> = new Set(['DOOR', 'ELEVATOR', 'WATCHER', ...TIPOS_SENSOR])
/** From then on they do, s. */
const OYEN = 0.1

/** Number of the posture in which he leans on a wall. */
const DE_ESPALDAS = 5
/** Furthest turn from a thing, in 4096ths, with which he still reaches it: who slides along its wall looks aside. */
const DE_LADO = 1100
/** Number of the action button. */
const ACCION = 0

export class Libreto {
  private readonly main: Bloque = []
  private readonly procs: Record<string, Bloque> = {}
  private readonly charas: Orden[]
  private readonly zonas: Zonas = {}
  /** All that was told, in no block, for whoever checks it. */
  readonly ordenes: Orden[] = []
  /** When things are there that the story hides. */
  private readonly escondidas = new Map<Orden, Argumento>()
  private bloque = this.main
  /** What is told now runs while the stage is being entered. */
  private entrando = true
  /** The contribution that is telling its piece. */
  private aporte = ''
  private numeroDeChara = 1000
  /** What has been told so far about the guards' mood. */
  private animo: Escena | null = null

  constructor(
    readonly st: string,
    private readonly escenario: Construido,
  ) {
    for (const { nombre, caja } of escenario.zqc.grupos.flatMap(g => g.triggers))
      (this.zonas[strcode(nombre)] ??= []).push(caja)
    this.charas = escenario.nivel.actores.map((a, i) => ({
      cmd: 'chara',
      k: i + 1,
      tipo: a.tipo,
      args: [
        id(a.tipo),
        id(a.nombre),
        ...(a.valores ?? []),
        ...Object.entries(a.opts).map(([l, v]) => op(l, ...(v ?? []).map(valor))),
      ],
    }))
  }

  // ---- Telling

  /** Lets a contribution tell its piece of the story. */
  contar(aporte: string, historia: Historia): void {
    this.aporte = aporte
    historia(this)
  }

  /** Any statement of the engine. */
  orden(cmd: string, ...args: Argumento[]): void {
    this.escribir({ cmd, args })
  }

  private escribir(o: Orden): void {
    this.bloque.push(o)
    this.ordenes.push(marcar(o))
  }

  /** `yaMismo`: it runs where it stands, not at a later moment. */
  private contado(f: Contar, yaMismo = false): { bloque: Bloque } {
    const { bloque: fuera, entrando } = this
    const bloque: Bloque = []
    this.bloque = bloque
    this.entrando = entrando && yaMismo
    f()
    this.bloque = fuera
    this.entrando = entrando
    return { bloque }
  }

  /** A piece of the story to run from several places, also from within itself: it gets itself. */
  escena(f: (yo: Escena) => void): Escena {
    const yo = { proc: Object.keys(this.procs).length + 1 }
    this.procs[hex4(yo.proc)] = []
    this.procs[hex4(yo.proc)] = this.contado(() => f(yo)).bloque
    return yo
  }

  correr({ proc }: Escena, ...args: Argumento[]): void {
    this.bloque.push({ call: proc, args })
  }

  si(condicion: Argumento, f: Contar, sino?: Contar): void {
    this.orden('if', condicion, this.contado(f, true), ...(sino ? [op('e', this.contado(sino, true))] : []))
  }

  esperar(segundos: number, f: Contar): void {
    this.orden('delay', op('t', ticks(segundos)), op('e', this.contado(f)))
  }

  /** Only the first time in the whole game that the story comes by here; `nombre` is the flag that says so. */
  unaVez(nombre: string, f: Contar): void {
    const hecho = this.bandera(nombre)
    this.si(no(hecho), () => {
      this.poner(hecho, 1)
      // Whoever dies and goes on has seen it.
      this.orden('varsave', hecho)
      f()
    })
  }

  // ---- Memory

  /**
   * Yes or no; no at the start of the game, and remembered until its end. The name is the contribution's own;
   * with the owner before it, it is somebody else's: `corriente.paradas`, `bombas.corriente.paradas`.
   */
  bandera(nombre: string): { var: string } {
    return variableDe(lugarDeBandera(nombre, [this.st, this.aporte]))
  }

  poner(variable: { var: string }, x: Argumento): void {
    this.bloque.push({ eval: [variable, x, { op: OP.poner }] })
  }

  /** Plays a scene of this stage; then the story goes on. */
  filme(numero: number, alFin?: Contar): void {
    const fin = alFin ? [op('p', this.escena(alFin))] : []
    this.orden('demo', op('s', numero), ...fin)
  }

  /** These scenes, one after the other, at the first visit: before anything of the stage is seen. */
  estreno([primera, ...otras]: readonly number[]): void {
    if (primera === undefined) return
    const sigue = (numeros: readonly number[]): Contar | undefined => {
      const [n, ...resto] = numeros
      return n === undefined ? undefined : () => this.filme(n, sigue(resto))
    }
    this.unaVez('estreno', () => this.filme(primera, sigue(otras)))
  }

  // ---- Places

  /** A zone that only the story needs. Answers its name. */
  lugar(nombre: string, ...b: Volumen): string {
    this.zonas[strcode(nombre)] = [cajaMm(b)]
    return nombre
  }

  private zona(nombre: string): Argumento {
    if (!this.zonas[strcode(nombre)]) throw new Error(`${this.st}: no zone "${nombre}"`)
    return id(nombre)
  }

  alEntrar(zona: string, f: Contar, quien: string | number = PALABRA.ORVEK): void {
    this.orden('trap', this.zona(zona), id(quien), id(PALABRA.ENTRAR), this.contado(f))
  }

  alSalir(zona: string, f: Contar, quien: string | number = PALABRA.ORVEK): void {
    this.orden('trap', this.zona(zona), id(quien), id(PALABRA.SALIR), this.contado(f))
  }

  /**
   * The player stands in the zone and presses the action button; `rumbo`: looking that way, in 4096ths. Who ran
   * into the wall behind it leans on it with his back by now, and reaches it all the same.
   */
  alPulsar(zona: string, f: Contar, rumbo?: number, deAtras = [DE_ESPALDAS]): void {
    const bloque = this.contado(f)
    const atar = (...condicion: Argumento[]) =>
      this.orden(
        'ntrap',
        this.zona(zona),
        id(PALABRA.ORVEK),
        op('m', id(PALABRA.ENTRAR)),
        op('b', ACCION),
        ...condicion,
        op('e', bloque),
      )
    if (rumbo === undefined) {
      atar()
      return
    }
    atar(op('d', rumbo, DE_LADO))
    // All that is left: two at once would do it twice.
    for (const postura of deAtras) atar(op('d', (rumbo + 2048) & 0xfff, 2047 - DE_LADO), op('s', postura))
  }

  /** The player stands upright in the zone: who crouches or crawls through doesn't count. */
  alErguirse(zona: string, f: Contar): void {
    this.orden(
      'ntrap',
      this.zona(zona),
      id(PALABRA.ORVEK),
      op('m', id(PALABRA.ENTRAR)),
      op('s', 0),
      op('e', this.contado(f)),
    )
  }

  // ---- Things and people

  private chara(nombre: string): Orden {
    const i = this.escenario.nivel.actores.findIndex(a => a.nombre === strcode(nombre))
    if (i < 0) throw new Error(`${this.st}: nobody called "${nombre}"`)
    return this.charas[i]
  }

  /**
   * A thing whose record says `evento` isn't there until the story brings it with `aparece`. From then on it lies there
   * at every visit, until it is taken; the two flags remember that.
   */
  esconder(cosa: string, hallada: { var: string }, tomada: { var: string }): void {
    this.alActor(cosa, 'x', () => this.poner(tomada, 1))
    this.escondidas.set(this.chara(cosa), y(hallada, no(tomada)))
  }
  aparece(cosa: string): void {
    this.bloque.push(this.chara(cosa))
  }

  /** Sends a message to an actor of the stage, as soon as he can hear it. */
  mensaje(nombre: string, que: keyof typeof MENSAJE, ...valores: Argumento[]): void {
    const { tipo = '' } = this.chara(nombre)
    const decir = () => this.orden('mesg', id(nombre), id(MENSAJE[que]), ...valores)
    if (this.entrando && (que === 'KILL' || SORDOS.has(tipo))) this.esperar(OYEN, decir)
    else decir()
  }

  abrir(puerta: string): void {
    this.mensaje(puerta, 'ENTRAR')
  }
  /** Takes back one `abrir`; then the door follows its own rules again. */
  cerrar(puerta: string): void {
    this.mensaje(puerta, 'SALIR')
  }
  subir(ascensor: string): void {
    this.mensaje(ascensor, 'SUBIR')
  }
  bajar(ascensor: string): void {
    this.mensaje(ascensor, 'BAJAR')
  }
  /** Runs when the lift reports a state: `PALABRA.LLEGA_ARRIBA` and its like. */
  alMoverse(ascensor: string, estado: number, f: Contar): void {
    this.alActor(ascensor, 'p', () => this.si(igual({ arg: 1 }, estado), f))
  }
  /** Runs when a pane, a screen or a drum breaks, and with every blow that topples a chair. */
  alRomper(cosa: string, f: Contar): void {
    this.chara(cosa)
    this.alLlamar(cosa, f)
  }
  /** What a thing's record calls by this name: it has `{ proc: procDe(nombre) }` among its options. */
  alLlamar(nombre: string, f: Contar): void {
    this.procs[hex4(procDe(nombre))] = this.contado(f).bloque
  }
  /** Code that the engine runs when the actor reaches a moment of its own. */
  private alActor(nombre: string, letra: string, f: Contar): void {
    const { args } = this.chara(nombre)
    const antes = args.find(x => esOpcion(x) && x.opt === letra)
    // The engine reads a letter once: what is told later joins what stands there.
    const bloque = esOpcion(antes) ? primerBloque(antes.v) : undefined
    if (bloque) bloque.push(...this.contado(f).bloque)
    else args.push(op(letra, this.contado(f)))
  }

  private orvek(que: keyof typeof ORVEK, ...valores: number[]): void {
    this.orden('mesg', id(PALABRA.ORVEK), id(ORVEK[que]), ...valores.map(Math.round))
  }

  /**
   * Takes the player to a mark, where he does a motion of his own. Then he is his own master again. `pie`: his
   * feet on the mark, in metres; he looks towards `rumbo`.
   */
  private llevar(
    que: keyof typeof MOVIMIENTO,
    pie: Punto3,
    rumbo: number,
    postura: number,
    alFin: Contar = () => {},
  ): void {
    const { n, dura } = MOVIMIENTO[que]
    const [x, y, z] = mm(pie)
    this.orvek('sinPad')
    this.orvek('corre', x, y, z)
    this.esperar(0.5, () => {
      this.orvek('lugar', x, y + ALTO_CONTROL * 1000, z)
      this.orvek('movimiento', n, rumbo, 0, postura, 0)
      this.esperar(dura, () => {
        this.orvek('conPad')
        alFin()
      })
    })
  }

  /** The action button in the zone takes the player to a mark, and from there up or down a ladder of 3 m. */
  escalar(zona: string, que: 'sube' | 'baja', pie: Punto3, rumbo: number, mirando?: number): void {
    this.alPulsar(zona, () => this.llevar(que, pie, rumbo, DE_PIE), mirando)
  }

  /**
   * The action button before a grate opens it and takes the player through the duct behind, 1.6 m long, and out
   * of its other grate. His mark is 0.7 m before the first.
   */
  reptar(zona: string, rejas: readonly string[], pie: Punto3, rumbo: number): void {
    this.alPulsar(
      zona,
      () => {
        for (const r of rejas) this.abrir(r)
        this.llevar('repta', pie, rumbo, CUERPO_A_TIERRA, () => {
          for (const r of rejas) this.cerrar(r)
        })
      },
      rumbo,
      // Whoever crawls back to it comes feet first.
      [DE_ESPALDAS, CUERPO_A_TIERRA],
    )
  }

  /**
   * Sends a guard on another round, by the name of that or of the guard whose round it is. He goes straight to
   * its nearest node, so from wherever he walks until then no wall may stand between.
   */
  ronda(guardia: string, nombre: string): void {
    const { rutas, zqc, navegacion } = this.escenario
    const ruta = rutas.indexOf(nombre)
    const propia = rutas.indexOf(guardia)
    if (ruta < 0 || propia < 0) throw new Error(`${this.st}: no round "${ruta < 0 ? nombre : guardia}"`)
    const nodos = zqc.rutas[ruta].puntos.map(n => n.p)
    for (const { p } of zqc.rutas[propia].puntos) {
      const lejos = (q: Punto3) => Math.hypot(q[0] - p[0], q[1] - p[1], q[2] - p[2])
      const cerca = nodos.reduce((a, b) => (lejos(b) < lejos(a) ? b : a))
      if (!navegacion.recto(p, cerca))
        throw new Error(`${this.st}: "${guardia}" can't walk from ${p} straight to the round "${nombre}"`)
    }
    this.mensaje(guardia, 'RUTA', ruta)
  }

  /** Number of a round, as the options of whoever walks it name it. */
  ruta(nombre: string): number {
    return this.escenario.rutas.indexOf(nombre)
  }

  /** Raises the alarm: everybody knows where the player is. */
  alarma(): void {
    this.crear('DANGERZONE', ALARMA)
    this.orden('mesg', id(ALARMA), id(PALABRA.ENTRAR))
    this.esperar(0.1, () => this.orden('mesg', id(ALARMA), id(PALABRA.KILL)))
  }

  /** What the guards' mood changes. The engine runs one procedure for it, so each passes on to the one before. */
  alAlertar(cuando: { alerta?: Contar; busca?: Contar; calma?: Contar }): void {
    const { alerta, busca, calma } = cuando
    const { animo } = this
    const proc = this.escena(() => {
      if (animo) this.correr(animo, { arg: 1 })
      if (alerta) this.si(igual({ arg: 1 }, 2), alerta)
      if (busca) this.si(igual({ arg: 1 }, 1), busca)
      if (calma) this.si(igual({ arg: 1 }, 0), calma)
    })
    this.animo = proc
    this.orden('system', op('a', proc))
  }

  /** Runs after each call, once the radio is shut. */
  alColgar(f: Contar): void {
    this.orden('radio', op('p', this.escena(f)))
  }

  /** In stages whose maps replace one another: only these stand there from now on. */
  mostrarMapas(...mapas: string[]): void {
    this.orden('map', op('s', ...mapas.map(id)))
  }

  // ---- Picture and sound

  /** An actor that only the script makes. */
  crear(tipo: Clase, nombre: string, ...args: Argumento[]): void {
    this.escribir({ cmd: 'chara', tipo, k: this.numeroDeChara++, args: [id(tipo), id(nombre), ...args] })
  }

  /** The picture goes black and stays so. */
  oscurecer(segundos: number): void {
    this.crear('FADEIO', TELON, op('m', 0), op('s', ticks(segundos)))
  }
  /** Out of black. */
  aclarar(segundos: number): void {
    this.crear('FADEIO', TELON, op('m', 1), op('s', ticks(segundos)))
  }
  /** Black bars above and below. */
  cine(segundos: number): void {
    this.crear('CINEMA', CINE, op('t', ticks(segundos)))
  }
  /** A look at something, from `ojo` to `centro` in metres. */
  toma(nombre: string, ojo: Punto3, centro: Punto3, segundos: number, alFin?: Escena): void {
    const fin = alFin ? [op('e', alFin)] : []
    this.crear(
      'CAT_IN',
      nombre,
      op('c', ...mm(ojo), ...mm(centro)),
      op('t', ticks(segundos)),
      op('m', 1),
      ...fin,
    )
  }
  temblor(segundos: number): void {
    this.crear('PADVIBRATE', 'TEMBLOR', 255, ticks(segundos))
  }
  /** An effect of the resident bank, heard everywhere. */
  sonar(efecto: number, volumen = 63): void {
    this.orden('sound', op('e', 0, volumen, efecto))
  }

  // ---- Result

  private siHallada(c: Orden): Orden {
    const cuando = this.escondidas.get(c)
    return cuando === undefined ? c : { cmd: 'if', args: [cuando, { bloque: [c] }] }
  }

  documento(): DocumentoGuion {
    return {
      // The stage knows its own name, also when it is entered from nowhere.
      vars: { l: [12, 13].map((off, i): [number, number] => [off, (strcode(this.st) >> (8 * i)) & 0xff]) },
      main: [...this.charas.map(c => this.siHallada(c)), ...this.salidas(), ...this.main],
      procs: this.procs,
      zonas: this.zonas,
      nivel: this.charas.map(c => c.k ?? 0),
    }
  }

  /** Going through an exit tells the next stage where the player comes from. */
  private salidas(): Bloque {
    return this.escenario.nivel.salidas.map(s => {
      const cuerpo = this.contado(() =>
        this.cargar(s.destino, s.m ?? strcode(s.destino), s.p ?? [0, 0, 0], s.rot ?? 0),
      )
      return { cmd: 'trap', args: [id(s.zona), id(PALABRA.ORVEK), id(PALABRA.ENTRAR), cuerpo] }
    })
  }

  /** On to another stage; `p` is where the feet stand there, in metres. */
  ir(
    destino: string,
    { p: [x, y, z], rumbo, mapa }: { p: readonly [number, number, number]; rumbo: number; mapa?: string },
  ): void {
    this.cargar(destino, strcode(mapa ?? destino), [x * 1000, (y + ALTO_CONTROL) * 1000, z * 1000], rumbo)
  }

  private cargar(destino: string, mapa: number, p: Punto3, rumbo: number): void {
    this.poner({ var: '$w:G0002' }, rumbo)
    this.orden('load', { str: destino }, op('m', id(mapa)), op('p', ...p.map(Math.round)))
  }
}

/** An actor's option value as the script writes it. */
const valor = (x: ValorOpcion): Argumento =>
  typeof x === 'string' ? { str: x } : typeof x === 'object' && x && 'id' in x ? { id: x.id } : x
