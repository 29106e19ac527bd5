// The session's menus. Each is an operation that ends when the player has decided; one shows at a time.
import { GUARDADA } from '../comun/guardadas'
import { Ticks } from '../comun/ticks'
import { alCambiarNombres, aparato, nombreAscii, nombreDe } from '../controles'
import { decir, enIngles, type Frase, idioma } from '../idioma'
import { lienzoArea } from '../letras'
import { type Extra, type Guardada, Partida, RANURA_AUTO, type Ranura, type Resumen } from '../partida'
import { elegirArchivo } from './archivo'
import { Capa, type Pie } from './capa'
import { PadMenus, tomarTeclado } from './entrada'
import { LienzoVR, seVe } from './lienzo_vr'
import { type Accion, type DatosMenu, type Eleccion, type Fila, Menu } from './menu'
import { engancharVocast } from './radio'
import { limpiar, MARCA_NIVEL, NIVELES, SE } from './textos'

/** A choice of the edition before or after the difficulty. */
export interface PasoEdicion {
  id: string
  titulo: string
  opciones: readonly [string, string]
  /** The answer that offers the easiest difficulty. */
  muyFacil?: 0 | 1
}

export interface OpcionesUI {
  sonido?: { se(id: number): void }
  contenedor?: HTMLElement
  /** Stacking order. */
  capa?: number
  pasos?: { antes?: readonly PasoEdicion[]; despues?: readonly PasoEdicion[] }
}

export type Inicio =
  | { accion: 'nueva'; dificultad: number; respuestas: Record<string, number> }
  | { accion: 'cargar'; ranura: Ranura; datos: Guardada }

/** Ticks of 1/30 s for which a message stands. */
const DURA = { carga: 12, exito: 15, fin: 20, mal: 30 } as const
/** Two keys and what they do. A finger reads only that, and touches it: the line's two halves are its buttons. */
const ayuda =
  ({ en, es }: Frase) =>
  (): string => {
    const tecla = (a: string) => (aparato() === 'tactil' ? '' : `${nombreAscii(nombreDe(a), enIngles())} `)
    const [si, no] = [tecla('ok'), tecla('volver')]
    return decir({ en: `${si}${en}    ${no}BACK`, es: `${si}${es}    ${no}VOLVER` })
  }
const AYUDA = {
  elegir: ayuda({ en: 'CHOOSE', es: 'ELEGIR' }),
  cargar: ayuda({ en: 'LOAD', es: 'CARGAR' }),
  guardar: ayuda({ en: 'SAVE', es: 'GUARDAR' }),
}
const GUARDANDO = 'SAVING...'
const VOLVER = 'VOLVER'
/** No button: the list shows what has changed meanwhile. */
const DE_NUEVO = 'DE NUEVO'

/** Records keep the English name of their place. */
const lugarDe = ({ st, area }: Resumen): string => idioma.lugar(st) ?? area

interface Espera {
  texto: string
  quedan: number
  listo: () => void
}
interface Pregunta {
  texto: string
  si: boolean
  responder: (si: boolean) => void
}

export class PartidaUI {
  /** Rises with every visible change. */
  version = 0
  /** A headset shows the menus: what needs a page is left out. */
  modoVR = false
  /** What was done, in order. */
  readonly registro: ({ ok?: boolean } & (
    | { cargar: Ranura }
    | { guardar: Ranura }
    | { importar: Ranura }
  ))[] = []

  private capa: Capa | null = null
  private readonly vr = new LienzoVR()
  private readonly pad = new PadMenus()
  private readonly ticks = new Ticks(30)
  private menu: Menu | null = null
  /** What stands there, also while a question or a message follows the choice. */
  private vista: Menu | null = null
  private pregunta: Pregunta | null = null
  private espera: Espera | null = null
  private _abierta = false
  /** Which operation the screen belongs to: an older one ends without a trace. */
  private turno = 0

  constructor(readonly op: OpcionesUI = {}) {
    alCambiarNombres(() => this.mostrarPie())
  }

  static engancharVocast = engancharVocast

  get abierta(): boolean {
    return this._abierta
  }

  // ---------------------------------------------------------------- screens

  /** PLAY. */
  async inicio({
    dificultad,
    cursor = 0,
  }: {
    dificultad?: number
    cursor?: number
  } = {}): Promise<Inicio | null> {
    const t = this.empezar()
    let fila = cursor
    for (;;) {
      const auto = Partida.leerRanura(RANURA_AUTO)
      const filas: Fila[] = [{ texto: 'NEW GAME' }, { texto: 'LOAD GAME' }]
      if (auto) {
        const r = Partida.resumenDe(auto)
        filas.push({ texto: 'CONTINUE', detalle: [lugarDe(r), r.siglas, r.tiempo] })
      }
      const e = await this._menu(t, {
        titulo: 'JUGAR',
        filas,
        ayuda: AYUDA.elegir,
        centradas: true,
        cursor: fila,
      })
      if (!e) return this.terminar(t, null)
      fila = e.fila
      if (fila === 0) {
        const nueva = await this.empezarNueva(t, dificultad)
        if (nueva) return this.terminar(t, { accion: 'nueva' as const, ...nueva })
      } else if (fila === 1) {
        const c = await this.elegirRanura(t)
        if (c) return this.terminar(t, { accion: 'cargar' as const, ...c })
      } else if (auto) {
        await this._mensaje('LOADING...', DURA.carga)
        return this.terminar(t, { accion: 'cargar' as const, ranura: RANURA_AUTO, datos: auto })
      }
    }
  }

  /** Difficulty, and what the edition asks beside it; null when he backs out. */
  private async empezarNueva(t: number, pedida?: number) {
    const { antes = [], despues = [] } = this.op.pasos ?? {}
    const respuestas: Record<string, number> = {}
    const preguntar = async (pasos: readonly PasoEdicion[]): Promise<boolean> => {
      for (const { id, titulo, opciones } of pasos) {
        const filas = opciones.map(texto => ({ texto }))
        const e = await this._menu(t, { titulo, filas, ayuda: AYUDA.elegir, centradas: true })
        if (!e) return false
        respuestas[id] = e.fila
      }
      return true
    }
    if (!(await preguntar(antes))) return null
    const muyFacil = antes.some(p => p.muyFacil !== undefined && p.muyFacil === respuestas[p.id])
    const vale = pedida !== undefined && pedida >= (muyFacil ? 0 : 1) && pedida < NIVELES.length
    const dificultad = vale ? pedida : await this.elegirNivel(t, undefined, muyFacil)
    if (dificultad === null || !(await this._pisar(t, RANURA_AUTO)) || !(await preguntar(despues)))
      return null
    return { dificultad, respuestas }
  }

  /** SELECT GAME LEVEL: 0..4. `nueva`: a campaign begins with it, which takes the place of the last one. */
  async nivel(cursor?: number, { muyFacil = true, nueva = false } = {}): Promise<number | null> {
    const t = this.empezar()
    const n = await this.elegirNivel(t, cursor, muyFacil)
    const vale = n !== null && (!nueva || (await this._pisar(t, RANURA_AUTO)))
    return this.terminar(t, vale ? n : null)
  }

  private async elegirNivel(
    t: number,
    cursor: number | undefined,
    muyFacil: boolean,
  ): Promise<number | null> {
    const primero = muyFacil ? 0 : 1
    const elegida = cursor ?? GUARDADA.dificultad.leer()
    const filas = NIVELES.slice(primero).map((texto): Fila => {
      const marca = MARCA_NIVEL[texto]
      return marca ? { texto, marca } : { texto }
    })
    const e = await this._menu(t, {
      titulo: 'SELECT GAME LEVEL',
      filas,
      ayuda: AYUDA.elegir,
      centradas: true,
      cursor: elegida - primero,
    })
    return e && e.fila + primero
  }

  /** LOAD DATA. */
  async cargar({ cerrarAlFinal = true } = {}): Promise<{ ranura: Ranura; datos: Guardada } | null> {
    const t = this.empezar()
    const c = await this.elegirRanura(t)
    return cerrarAlFinal ? this.terminar(t, c) : c
  }

  private async elegirRanura(t: number): Promise<{ ranura: Ranura; datos: Guardada } | null> {
    for (let cursor = 0; ; ) {
      const ranuras = Partida.listar()
      const e = await this._menu(t, {
        titulo: 'LOAD DATA',
        subtitulo: 'MEMORY CARD',
        filas: ranuras.map(r => this._filaRanura(r.ranura, r.datos)),
        botones: this.modoVR ? [VOLVER] : ['IMPORTAR', 'EXPORTAR', VOLVER],
        ayuda: AYUDA.cargar,
        cursor,
      })
      if (!e || e.boton === VOLVER) return null
      cursor = e.fila
      const { ranura, datos } = ranuras[cursor] ?? { ranura: 0, datos: null }
      if (e.boton === DE_NUEVO) continue
      if (e.boton === 'IMPORTAR') await this._importar(t, ranura === RANURA_AUTO ? 0 : ranura)
      else if (!datos) await this.negar('NO FILE')
      else if (e.boton) await this.exportar(datos)
      else {
        await this._mensaje('LOADING...', DURA.carga)
        await this._mensaje('COMPLETE', DURA.exito)
        if (t !== this.turno) return null
        this.registro.push({ cargar: ranura })
        return { ranura, datos }
      }
    }
  }

  /** SAVE DATA. Gives the slot that was written. */
  async guardar(partida: Partida, extra: Pick<Extra, 'area' | 'areaIdx'> = {}): Promise<Ranura | null> {
    const t = this.empezar()
    for (let cursor = 0; ; ) {
      const ranuras = Partida.listar().filter(r => r.ranura !== RANURA_AUTO)
      const e = await this._menu(t, {
        titulo: 'SAVE DATA',
        subtitulo: extra.area || lugarDe(partida.resumen()),
        ...(extra.areaIdx ? { areaIdx: extra.areaIdx } : {}),
        filas: ranuras.map(r => this._filaRanura(r.ranura, r.datos)),
        botones: this.modoVR ? [VOLVER] : ['EXPORTAR', VOLVER],
        ayuda: AYUDA.guardar,
        cursor,
      })
      if (!e || e.boton === VOLVER) return this.terminar(t, null)
      cursor = e.fila
      if (e.boton) {
        await this.exportar(partida.datos(extra))
        continue
      }
      const ranura = ranuras[cursor]?.ranura ?? 0
      if (!(await this._pisar(t, ranura))) continue
      await this._mensaje(GUARDANDO, DURA.carga)
      if (t !== this.turno) return null
      const ok = partida.guardar(ranura, extra) !== null
      this.registro.push({ guardar: ranura, ok })
      await this._resultado(t, ranura, ok)
      if (ok) return this.terminar(t, ranura)
    }
  }

  /** Asks before a record is lost that can be read. Another window may have put it there a moment ago. */
  private async _pisar(t: number, ranura: Ranura): Promise<boolean> {
    if (t !== this.turno) return false
    return !Partida.leerRanura(ranura) || this._preguntar('OVERWRITE OK?')
  }

  /** COMPLETE is a promise: whatever becomes of the browser now, the record is there. */
  private async _resultado(t: number, ranura: Ranura, ok: boolean): Promise<void> {
    if (ok) {
      const dicho = this._mensaje(GUARDANDO, Number.POSITIVE_INFINITY)
      const { espera } = this
      await Partida.ranuraEnDisco(ranura)
      if (this.espera === espera) this.callar()
      await dicho
    }
    if (t === this.turno) await this.decir(ok, DURA.fin)
  }

  private _filaRanura(ranura: Ranura, datos: Guardada | null): Fila {
    const num = ranura === RANURA_AUTO ? 'A' : String(ranura + 1)
    if (!datos) return { num, texto: 'NO FILE', vacia: true }
    const { area } = Partida.resumenDe(datos)
    const cuenta = (r: Resumen) => (ranura === RANURA_AUTO ? 'AUTO' : `SAVE ${r.guardados}`)
    return { num, texto: area, ...deResumen(datos, r => [`DISC ${r.disco}`, r.siglas, r.tiempo, cuenta(r)]) }
  }

  private async exportar(datos: Guardada): Promise<void> {
    try {
      Partida.descargar(datos)
    } catch {
      await this.negar('ERROR')
      return
    }
    await this._mensaje('COMPLETE', DURA.exito)
  }

  /** Asks for a file and puts it into a slot. */
  private async _importar(t: number, ranura: Ranura): Promise<void> {
    const recibir = async (f: File) => {
      if (t !== this.turno) return
      let datos: Guardada
      try {
        datos = await Partida.leerArchivo(f)
      } catch {
        if (t === this.turno) await this.negar('ERROR', DURA.mal)
        return
      }
      // By now another screen may be open: its player is asked about something else.
      if (t !== this.turno) return
      if (!(await this._pisar(t, ranura))) return
      const ok = Partida.escribirRanura(ranura, datos)
      this.registro.push({ importar: ranura, ok })
      await this._resultado(t, ranura, ok)
    }
    const f = await elegirArchivo(tarde => {
      // The list is open again; it shows what has come once the player moves on.
      void recibir(tarde).then(() => this.refrescar(ranura))
    })
    if (f) await recibir(f)
  }

  /** A slot of the open list has changed. */
  private refrescar(ranura: Ranura): void {
    const { menu } = this
    const i = menu?.datos.filas.findIndex(f => f.num === this._filaRanura(ranura, null).num) ?? -1
    if (menu && i >= 0) menu.alElegir({ fila: i, i, boton: DE_NUEVO })
  }

  /** Hides everything; whoever waits for an answer gets none. */
  cerrar(): void {
    this.turno++
    this.soltar()
    this._abierta = false
    this.capa?.mostrar(false)
    tomarTeclado(null)
    this.version++
  }

  // ---------------------------------------------------------------- one operation

  private empezar(): number {
    this.turno++
    this.soltar()
    return this.turno
  }

  private terminar<T>(t: number, r: T): T | null {
    if (t !== this.turno) return null
    this.cerrar()
    return r
  }

  /** Ends all that waits for the player. */
  private soltar(): void {
    const { menu, pregunta, espera } = this
    this.menu = this.vista = this.pregunta = this.espera = null
    espera?.listo()
    pregunta?.responder(false)
    menu?.alElegir(null)
  }

  private abrir(): void {
    if (this._abierta) return
    this._abierta = true
    this.pad.empezar()
    tomarTeclado((a, repetida) => this._accion(a, repetida))
    if (typeof document === 'undefined') return
    this.capa ??= new Capa(this.op.contenedor ?? document.body, this.op.capa ?? 50, {
      apuntar: i => this.apuntar(i),
      tocar: (i, dedo) => this.tocar(i, dedo),
      responder: si => this.pregunta?.responder(si),
      // While something is asked the line holds the question.
      ok: () => this.pregunta || this._accion('ok'),
      atras: () => this._accion('atras'),
    })
    this.capa.mostrar(true)
  }

  private _menu(t: number, datos: DatosMenu): Promise<Eleccion | null> {
    if (t !== this.turno) return Promise.resolve(null)
    this.abrir()
    return new Promise(listo => {
      const m = new Menu(datos, e => {
        if (this.menu === m) this.menu = null
        listo(e)
      })
      this.menu = this.vista = m
      this.capa?.montar(m)
      this.mostrarPie()
      void this._nombresArea(m)
    })
  }

  /** Names of areas in the player's language take the place of the texts, when there are such. */
  private async _nombresArea(m: Menu): Promise<void> {
    const pedir = async (idx: number | undefined, poner: (l: HTMLCanvasElement) => void) => {
      const l = idx && typeof document !== 'undefined' ? await lienzoArea(idx).catch(() => null) : null
      if (l) poner(l)
      return l !== null
    }
    const hay = await Promise.all([
      pedir(m.datos.areaIdx, l => {
        m.lienzoSub = l
      }),
      ...m.datos.filas.map(f =>
        pedir(f.areaIdx, l => {
          f.lienzo = l
        }),
      ),
    ])
    if (this.menu !== m || !hay.includes(true)) return
    this.capa?.pintar(m)
    this.version++
  }

  /** What the last line says now. */
  private get pie(): Pie {
    const { espera, pregunta, menu } = this
    return {
      ayuda: espera?.texto ?? pregunta?.texto ?? menu?.datos.ayuda() ?? '',
      fija: espera !== null || pregunta !== null,
      pregunta: pregunta?.si ?? null,
    }
  }
  private mostrarPie(): void {
    this.version++
    this.capa?.pie(this.pie)
  }

  private _preguntar(texto: string): Promise<boolean> {
    return new Promise(listo => {
      const p: Pregunta = {
        texto,
        si: false,
        responder: si => {
          if (this.pregunta === p) {
            this.pregunta = null
            this.se(si ? SE.OK : SE.ATRAS)
            this.mostrarPie()
          }
          listo(si)
        },
      }
      // A file that comes late may ask in the middle of something else: nobody waits for ever.
      this.pregunta?.responder(false)
      this.pregunta = p
      this.mostrarPie()
    })
  }

  private _mensaje(texto: string, ticks: number): Promise<void> {
    return new Promise(listo => {
      const { espera } = this
      this.ticks.reiniciar()
      this.espera = { texto, quedan: ticks, listo }
      espera?.listo()
      this.mostrarPie()
    })
  }
  private decir(ok: boolean, ticks: number): Promise<void> {
    this.se(ok ? SE.OK : SE.ZUMBADOR)
    return this._mensaje(ok ? 'COMPLETE' : 'ERROR', ticks)
  }
  private negar(texto: string, ticks: number = DURA.fin): Promise<void> {
    this.se(SE.ZUMBADOR)
    return this._mensaje(texto, ticks)
  }

  private se(id: number): void {
    try {
      this.op.sonido?.se(id)
    } catch {
      // Nobody waits for a click.
    }
  }

  /** Every display frame, from the main loop: a headset stops the page's own. */
  cuadro(dt: number): void {
    if (!this._abierta) return
    this.pad.leer(a => this._accion(a))
    const { espera } = this
    if (!espera) return
    espera.quedan -= this.ticks.pasar(dt)
    if (espera.quedan <= 0) this.callar()
  }

  /** Ends the message. */
  private callar(): void {
    const { espera } = this
    this.espera = null
    this.mostrarPie()
    espera?.listo()
  }

  // ---------------------------------------------------------------- input

  private _accion(a: Accion, repetida = false): void {
    const { menu, pregunta, espera } = this
    if (espera) return
    if (pregunta) {
      if (a === 'ok' || a === 'atras') {
        if (!repetida) pregunta.responder(a === 'ok' && pregunta.si)
        return
      }
      pregunta.si = !pregunta.si
      this.se(SE.CURSOR)
      this.mostrarPie()
      return
    }
    if (!menu) return
    if (a !== 'ok' && a !== 'atras') {
      if (menu.mover(a)) this.alMover(menu)
    } else if (!repetida) {
      const e = a === 'ok' ? menu.eleccion() : null
      this.se(!e || e.boton === VOLVER ? SE.ATRAS : SE.OK)
      menu.alElegir(e)
    }
  }

  private alMover(m: Menu): void {
    this.version++
    this.se(SE.CURSOR)
    this.capa?.marcar(m)
  }

  private apuntar(i: number): void {
    if (this.menu && !this.pregunta && !this.espera && this.menu.apuntar(i, performance.now()))
      this.alMover(this.menu)
  }

  private tocar(i: number, dedo: boolean): void {
    const { menu } = this
    if (!menu || this.pregunta || this.espera) return
    const cambia = menu.sel !== i
    this.apuntar(i)
    if (!dedo || !cambia || menu.enBoton) this._accion('ok')
  }

  // ---------------------------------------------------------------- headset

  get lienzoVR(): HTMLCanvasElement {
    return this.vr.lienzo
  }
  /** Changes when the canvas has to be drawn again. */
  firmaVR(): string {
    const letra = typeof document !== 'undefined' && document.fonts.check('9px QVR8')
    return [this.version, Number(this.pie.fija || seVe()), Number(letra)].join('|')
  }
  dibujarVR(): void {
    this.vr.dibujar(this.vista, this.pie)
  }
  botonVR(a: Accion, abajo = true): void {
    if (abajo) this._accion(a)
  }
  apuntarVR(x: number, y: number): void {
    const que = this.vr.en(x, y)
    if (typeof que === 'number') this.apuntar(que)
  }
  tocarVR(x: number, y: number): void {
    const que = this.vr.en(x, y)
    if (typeof que === 'boolean') this.pregunta?.responder(que)
    else if (que !== null) this.tocar(que, false)
  }
}

/** What a row tells of a record. */
function deResumen(datos: Guardada, detalle: (r: Resumen) => string[]): Pick<Fila, 'detalle' | 'areaIdx'> {
  const { areaIdx } = datos
  return {
    detalle: detalle(Partida.resumenDe(datos)).map(limpiar),
    ...(typeof areaIdx === 'number' ? { areaIdx } : {}),
  }
}
