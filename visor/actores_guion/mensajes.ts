// The last one who is asked for a script message: hides and shows walls, keeps what comes too early for somebody
// who is still being built, and names once in the log what reaches nobody.
import type { Object3D } from 'three'
import { hex4 } from '../comun/hash'
import { PALABRA } from '../comun/palabras'
import type { Actor, Nivel } from '../comun/tipos_nivel'
import { type ActorGuion, H, type InfoMensaje, TIPOS_SENSOR } from '../guion_vivo'
import type { Bloque, DocumentoGuion } from '../vocast_zsl'

/** Who is called by name though no stage lists him. */
const MISIL = PALABRA.MISIL
const FIJOS = [
  H.ORVEK,
  H.CAMARA,
  MISIL,
  /** The weapons' sight, scrolling textures, the scenes' camera, snow, the view in focus. */
  PALABRA.MIRA,
  PALABRA.TEXTURAS,
  PALABRA.CAMARA_ESCENA,
  PALABRA.NIEVE,
  PALABRA.ENFOQUE,
]

/** Guards' steps and the heartbeat. */
const SONIDO = { si: PALABRA.SOUND_ON, no: PALABRA.SOUND_OFF } as const

/** Types that the engine builds itself: a message to one that isn't there now is lost, and nothing is amiss. */
const AUSENTE_OK: ReadonlySet<string> = new Set([
  'DYNWALL',
  'WALL',
  'DOOR',
  'PUT_OBJECT',
  'ITEM',
  'WATCHER',
  'ELEVATOR',
  ...TIPOS_SENSOR,
  'FADEIO',
  'CINEMA',
  'CAT_IN',
  'FEWDAMAGE',
  'WT_AREA',
  'WT_AREA2',
  'ORVBREATH',
  'TRUCKTRAP',
  'GASEFFECT',
  'DYNFLOOR',
  'PANEL2',
  'DMYFLOOR',
  'LIFT',
  'FINDTRAP',
])

/** Deeper than any script nests. */
const HONDO = 80

type Nombrado = { nombre: number }

export interface ContextoMensajesExtra {
  din(): {
    extras: { porNombre: ReadonlyMap<number, readonly object[]> } | null
    puertas: readonly { actor: Nombrado }[]
  } | null
  juego(): {
    com: { pasosOff: boolean }
    o2s: readonly Nombrado[]
    aguas: readonly Nombrado[]
    alientos: readonly Nombrado[]
  } | null
  mundo(): Object3D | null
  armas(): { misil: object | null; terminarWendrel(explota: boolean): void } | null
  sensores(): { lista: readonly Nombrado[] } | null
  guardias(): readonly { nombre: number; borrado?: boolean }[]
  guion: {
    st: string
    script: Pick<DocumentoGuion, 'main' | 'procs'> | null
    nivel: Pick<Nivel, 'actores'> | null
    creados: readonly ActorGuion[]
    op: {
      mensaje?(destino: number, v: readonly number[], info: InfoMensaje): boolean
      registro?(texto: string): void
    }
  }
  /** Gathers anew what collides. */
  recalcular(): void
}

type Info = Partial<InfoMensaje>
export type ManejadorExtra = (destino: number, v: readonly number[], info?: Info) => boolean

const actorDe = (o: Object3D | null): Partial<Actor> | null => {
  const a: unknown = o?.userData.actor
  return typeof a === 'object' ? a : null
}

/** Something alive in the stage bears the name. */
export function existe(ctx: ContextoMensajesExtra, d: number): boolean {
  const es = (x: Nombrado) => x.nombre === d
  const din = ctx.din()
  const juego = ctx.juego()
  let hay =
    !!din?.extras?.porNombre.get(d)?.length ||
    !!din?.puertas.some(p => es(p.actor)) ||
    !!(juego && [juego.o2s, juego.aguas, juego.alientos].some(l => l.some(es))) ||
    !!ctx.sensores()?.lista.some(es) ||
    ctx.guardias().some(g => es(g) && !g.borrado)
  if (!hay) ctx.mundo()?.traverse(o => void (hay ||= actorDe(o)?.nombre === d))
  return hay
}

/** Who the stage's script and its record name, and the type that each name has first. */
function nombresDe(script: ContextoMensajesExtra['guion']['script'], nivel: Pick<Nivel, 'actores'> | null) {
  const nombres = new Map<number, string | null>(FIJOS.map(n => [n, null]))
  const anotar = (x: unknown, tipo: string | undefined) => {
    const n = typeof x === 'object' && x && 'id' in x ? x.id : x
    if (typeof n === 'number') nombres.set(n & 0xffff, nombres.get(n & 0xffff) ?? tipo ?? null)
  }
  const andar = (x: unknown, nivel: number): void => {
    if (typeof x !== 'object' || !x || nivel > HONDO) return
    if ('cmd' in x && x.cmd === 'chara' && 'args' in x && Array.isArray(x.args))
      anotar(x.args[1], 'tipo' in x && typeof x.tipo === 'string' ? x.tipo : undefined)
    for (const v of Object.values(x)) andar(v, nivel + 1)
  }
  const bloques: Bloque[] = script ? [script.main, ...Object.values(script.procs)] : []
  for (const b of bloques) andar(b, 0)
  for (const a of nivel?.actores ?? []) anotar(a.nombre, a.tipo)
  return nombres
}

export function manejadorMensajesExtra(ctx: ContextoMensajesExtra): ManejadorExtra {
  const { guion } = ctx
  let de: string | null = null
  let nombres: Map<number, string | null> | null = null
  const dichos = new Set<string>()

  /** Once a stage and name, however often the message comes. */
  const decir = (texto: string): true => {
    const clave = `${guion.st}|${texto}`
    if (!dichos.has(clave)) guion.op.registro?.(texto)
    dichos.add(clave)
    return true
  }

  const muros = (d: number, ver: boolean): boolean => {
    const suyos: Object3D[] = []
    ctx.mundo()?.traverse(o => {
      const a = actorDe(o)
      if (a?.tipo === 'WALL' && a.nombre === d && actorDe(o.parent) !== a) suyos.push(o)
    })
    for (const o of suyos) o.visible = ver
    if (suyos.length) ctx.recalcular()
    return suyos.length > 0
  }

  /** Keeps the message for an actor that isn't ready. */
  const guardar = (d: number, v: readonly number[], info: Info): boolean => {
    const a = guion.creados.find(a => a.nombre === d && a.creado === undefined && a.listo && !a.muerto)
    if (!a?.listo) return false
    const { st } = guion
    const copia = [...v]
    void a.listo.then(si => {
      if (!si || a.muerto || guion.st !== st) return
      const { trampa = false, origen = null } = info
      guion.op.mensaje?.(d, copia, { trampa, origen, entrada: false, reenviado: true })
    })
    return true
  }

  return (d, v, info = {}) => {
    // What the entry pass sends comes again when the stage stands.
    if (!v.length || (info.entrada && !info.reenviado)) return false
    const m = v[0] & 0xffff
    if ((m === H.ENTRAR || m === H.SALIR) && muros(d, m === H.ENTRAR)) return true
    if (d === MISIL) {
      const armas = ctx.armas()
      if (m === H.KILL && armas?.misil) armas.terminarWendrel(true)
      return true
    }
    if ((!info.reenviado || info.entrada) && guardar(d, v, info)) return true

    if (guion.st !== de || !nombres) {
      nombres = guion.st ? nombresDe(guion.script, guion.nivel) : null
      de = guion.st
    }
    const tipo = nombres?.get(d)
    if (tipo === 'COMMANDER' && (m === SONIDO.si || m === SONIDO.no)) {
      const juego = ctx.juego()
      if (juego) juego.com.pasosOff = m === SONIDO.no
      return true
    }
    if (tipo === 'MOSAIC') return true
    const quien = `vivo mesg #${hex4(d)}`
    if (nombres && !nombres.has(d))
      return decir(`${quien} sin destinatario en ${guion.st} (no llega a nadie)`)
    if (tipo && AUSENTE_OK.has(tipo) && !existe(ctx, d))
      return decir(`${quien} a un ${tipo} que no existe ahora (se pierde)`)
    return false
  }
}
