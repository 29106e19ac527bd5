// The interpreter of a mission's own script. A script is a document like a stage's; it knows nothing of the room, which
// hands it a few callbacks and runs it tick by tick.
import { entero as enteroDe, esRegistro, listaDe, numeroProc, type Registro, registro } from '../comun/leer'
import type { ValorOpcion } from '../comun/tipos_nivel'
import { ordenCamara, resolver } from '../guion_vivo'
import {
  entero,
  esOpcion,
  Guion,
  leerDocumento,
  leerImagen,
  type Orden,
  opcionesValoradas,
  oTodo,
  pedirJSON,
  type Salida,
  type Valor,
} from '../vocast_zsl'

export interface LlamadasSala {
  /** The script makes an actor. */
  chara(tipo: string, nombre: number, opts: Record<string, ValorOpcion[] | undefined>): void
  mesg(a: number, que: number, resto: readonly number[]): void
  se(id: number): void
  /** True takes the pad from the player, false gives it back. */
  pad(quita: boolean): void
  /** A shot of a scene, mm. */
  camara(ojo: readonly number[], mira: readonly number[]): void
  camaraCmd(orden: ReturnType<typeof ordenCamara>): void
  musica(op: Registro): void
  menu(op: Record<string, Valor[]>): void
}

type Comando = (g: GuionDisco, s: Orden, args: readonly Valor[]) => void

const n = (v: Valor | undefined): number => entero(v)
/** The room knows names by their hashes alone. */
const hashDe = (v: ValorOpcion): ValorOpcion => (v && typeof v === 'object' && 'id' in v ? v.id : v)

const COMANDOS: Record<string, Comando | undefined> = {
  chara(g, s, args) {
    const [, nombre] = s.args
    const opts: Record<string, ValorOpcion[]> = {}
    for (const [letra, v] of Object.entries(g.opciones(s)))
      opts[letra] = resolver(g, v ?? [], args).map(hashDe)
    const suyo = nombre === undefined || esOpcion(nombre) ? 0 : n(g.v(nombre, args))
    g.sala.chara(s.tipo ?? '', suyo & 0xffff, opts)
  },
  mesg(g, s, args) {
    const [a = 0, que = 0, ...resto] = s.args.map(x => n(g.v(x, args)))
    g.sala.mesg(a & 0xffff, que & 0xffff, resto)
  },
  pad(g, s) {
    const op = g.opciones(s)
    if (op.r) g.sala.pad(true)
    if (op.s) g.sala.pad(false)
  },
  menu: (g, s, args) => g.sala.menu(opcionesValoradas(g, s, args)),
  sound(g, s, args) {
    const { e, ...musica } = opcionesValoradas(g, s, args)
    // Place, loudness, effect.
    if (e) g.sala.se(n(e[2]))
    const op: Registro = {}
    // `n` says by its presence that the new song begins at once.
    for (const [letra, v] of Object.entries(musica))
      op[letra] = letra === 'b' ? v.map(n) : letra === 'n' || n(v[0])
    if (Object.keys(op).length > 0) g.sala.musica(op)
  },
  camera(g, s, args) {
    const orden = ordenCamara(opcionesValoradas(g, s, args))
    if (orden.s) g.sala.camara(orden.s.pos, orden.s.trg)
    g.sala.camaraCmd(orden)
  },
}
const TABLA = new Map(Object.entries(COMANDOS))

export class GuionDisco extends Guion {
  private empezo = false

  private constructor(readonly sala: LlamadasSala) {
    super()
  }

  /** Fails without a script at that address. */
  static async cargar(url: string, vars: unknown, sala: LlamadasSala): Promise<GuionDisco> {
    const doc = leerDocumento(await pedirJSON(url))
    if (!doc) throw new Error(`${url} is no script`)
    const g = new GuionDisco(sala)
    g.st = url
    g.script = doc
    const deSala = leerImagen(vars)
    g.vars.cargar({
      g: [...(doc.vars?.g ?? []), ...(deSala.g ?? [])],
      l: [...(doc.vars?.l ?? []), ...(deSala.l ?? [])],
    })
    return g
  }

  override comando(s: Orden, args: readonly Valor[], ctx: string): Salida {
    const c = TABLA.get(s.cmd)
    if (!c) return super.comando(s, args, ctx)
    this.intentar(s.cmd, () => c(this, s, args))
    return null
  }

  correr(proc: number | string): void {
    const id = numeroProc(proc)
    if (id !== undefined) this.correrProc(id)
  }

  /** One tick. The first one runs what the script begins with: by then all of the room is there. */
  cuadro(): void {
    this.descansar()
    if (!this.empezo) {
      this.empezo = true
      this.ejecutar(() => this.bloque(this.script?.main, [], 'main'))
    }
    this.t++
    this.correrDebidas()
  }

  /** Each entry: who, where, what happens to him, and the procedure that it starts. */
  atarTrampas(lista: readonly unknown[]): void {
    for (const t of listaDe(lista, v => (esRegistro(v) ? v : null))) {
      const { zona, chara, ev, proc } = registro(t)
      const o = numeroProc(proc)
      if (o === undefined) continue
      const [z = 0, c = 0, e = 0] = [zona, chara, ev].map(x => oTodo(enteroDe(x) & 0xffff))
      this.sumar(this.binds, { k: 'proc', o, zona: z, chara: c, ev: e })
    }
  }
}
