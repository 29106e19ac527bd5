// What script messages and sound requests do when nobody else serves them: doors, lifts, guards, devices,
// walls. The caller says where those things are; each function is asked anew, as they change with the stage.
import type { Mesh, Object3D, Vector3 } from 'three'
import { CODIGO } from '../comun/codigos_sonido'
import type { Actor, NodoRuta } from '../comun/tipos_nivel'
import { MM } from '../comun/unidades'
import type { EfectosGuion } from './efectos'
import { H } from './nombres'
import type { InfoMensaje, RegistroSonido } from './tipos'

/** Scene objects carry the record of their actor in `userData.actor`. */
export interface PuertaGuion {
  o: Object3D
  /** Open requests. */
  contador: number
  forzada: 'abierta' | null
}

export interface AscensorVivo {
  o: Object3D
  /** Part of the way, 0 at the start point, 1 at the end point. */
  f: number
  /** 1 end, 0 start, null stands. */
  destino: number | null
  espera?: number
  /** Moved by the script. */
  porGuion?: boolean
  /** Moves only from end to end, as the console's lifts do. */
  fiel?: boolean
  /** A state that its script hasn't heard of yet. */
  aviso?: unknown
  /** Name of the actor that rides along. */
  lleva?: number | null
  /** The guard that it brings. */
  guardia?: object | null
}

export interface GuardiaGuion {
  nombre: number
  o: Object3D
  mapa?: number
  inactivo: boolean
  borrado?: boolean
  faseout?: boolean
  esperaAscensor?: boolean
  pts: Vector3[]
  puntosCmd: number[]
  ruta?: unknown
  /** Only guards that the rules have set up have these. */
  think?: unknown
  nodos?: { p: Vector3; cmd: number }[]
  zonaAsignada?: number
}

export interface ContextoMensajes {
  din(): { puertas: readonly PuertaGuion[]; elevadores: readonly AscensorVivo[] } | null | undefined
  guardias(): readonly GuardiaGuion[]
  juego():
    | { com: { modo: number }; zonaDe(p: Vector3): number; reanudarRuta(g: GuardiaGuion): void }
    | null
    | undefined
  sensores?():
    | { lista: readonly { nombre: number }[]; mensaje(nombre: number, msg: number): unknown }
    | null
    | undefined
  /** The game camera's inbox. */
  camJuego?(): { mensajes: [msg: number, valor: number][] } | null | undefined
  mundo(): Object3D | null | undefined
  /** Walls of the player's movement: the shared list itself. */
  colParedes(): Object3D[]
  /** Rebuilds the collision sets. */
  recalcular(): void
  /** A door that opens only by event. */
  puertaDeEvento?(nombre: number): boolean
  rutaDe(mapa: number | null | undefined, ruta: number): Promise<NodoRuta[]>
  efectos: EfectosGuion
  /** A vector of the 3D library. */
  vec(x: number, y: number, z: number): Vector3
}

export type ManejadorMensajes = (
  destino: number,
  valores: readonly number[],
  info: Pick<InfoMensaje, 'trampa' | 'entrada'>,
) => boolean

const actorDe = (o: Object3D): Partial<Actor> | null => {
  const a: unknown = o.userData.actor
  return typeof a === 'object' ? a : null
}
const nombreDe = (o: Object3D) => actorDe(o)?.nombre

/** From this height on, the point of a route message stands for "no zone". */
const SIN_ZONA = 30000

export function manejadorMensajes(ctx: ContextoMensajes): ManejadorMensajes {
  /** Route and point that each guard was last sent to. */
  const pedidas = new WeakMap<GuardiaGuion, string>()

  const camara = (v: readonly number[], trampa: boolean): boolean => {
    // The game camera runs the cameras of trap zones itself.
    if (trampa) return true
    const cam = ctx.camJuego?.()
    if (!cam || v.length < 2) return false
    cam.mensajes.push([v[0], v[1]])
    return true
  }

  const puerta = (p: PuertaGuion, m: number, v: readonly number[], d: number, trampa: boolean) => {
    if (m === H.KILL) {
      p.o.visible = false
      p.forzada = 'abierta'
      return
    }
    if (m !== H.ENTRAR && m !== H.SALIR) return
    if ((v[1] >= 1 && v[1] <= 63) || (trampa && !ctx.puertaDeEvento?.(d))) return
    p.contador = Math.max(0, p.contador + (m === H.ENTRAR ? 1 : -1))
    p.forzada = p.contador > 0 ? 'abierta' : null
  }

  const ascensor = (a: AscensorVivo, m: number, v: readonly number[]) => {
    const sube = m === H.SUBIR || m === H.SUBIR_CON
    if ((!sube && m !== H.BAJAR && m !== H.BAJAR_CON) || (ctx.juego()?.com.modo ?? 0) !== 0) return
    const destino = sube ? 1 : 0
    if (a.fiel) {
      if (a.destino !== null || a.aviso || (sube ? a.f > 0 : a.f < 1)) return
      a.destino = destino
      if ((m === H.SUBIR_CON || m === H.BAJAR_CON) && v.length > 1) a.lleva = v[1] & 0xffff
      return
    }
    a.porGuion = true
    if (a.destino !== null || (sube ? a.f >= 0.5 : a.f <= 0.5)) return
    a.destino = destino
    a.espera = 0
  }

  const guardia = (g: GuardiaGuion, m: number, v: readonly number[]) => {
    if (m === H.KILL) {
      g.inactivo = g.borrado = true
      g.o.visible = false
    } else if (m === H.DESAPARECE) {
      g.faseout = g.inactivo = true
      g.o.visible = false
    } else if (m === H.APARECE && g.faseout) {
      g.faseout = false
      g.o.visible = true
      const loTraen = ctx.din()?.elevadores.some(a => a.guardia === g)
      if (!g.esperaAscensor && !loTraen) g.inactivo = false
    } else if (m === H.RUTA && v.length > 1) {
      const pedida = v.slice(1, 5).join()
      if (pedidas.get(g) === pedida) return
      pedidas.set(g, pedida)
      ctx.rutaDe(g.mapa ?? actorDe(g.o)?.mapa, v[1]).then(
        ruta => {
          if (ruta.length && pedidas.get(g) === pedida) cambiarRuta(g, ruta, v)
        },
        () => null,
      )
    }
  }

  const cambiarRuta = (g: GuardiaGuion, ruta: NodoRuta[], v: readonly number[]) => {
    const enMetros = (p: readonly number[]) => ctx.vec(p[0] * MM, p[1] * MM, p[2] * MM)
    g.ruta = ruta
    g.pts = ruta.map(n => enMetros(n.p))
    g.puntosCmd = ruta.map(n => n.cmd)
    const juego = ctx.juego()
    if (!g.think || !juego) return
    g.nodos = g.pts.map((p, i) => ({ p: p.clone(), cmd: g.puntosCmd[i] }))
    g.zonaAsignada = v.length >= 5 && v[3] < SIN_ZONA ? juego.zonaDe(enMetros(v.slice(2, 5))) : -1
    if (!g.inactivo) juego.reanudarRuta(g)
  }

  /** Hides the things of the world that bear the name; script walls go for good. */
  const quitar = (d: number, m: number): boolean => {
    const cosas: Object3D[] = []
    ctx.mundo()?.traverse(o => {
      const a = actorDe(o)
      if (a?.nombre !== d) return
      const esMuro = a.tipo === 'DYNWALL'
      if (m === H.OFF2 ? esMuro : !esMuro && a.tipo !== 'DOOR' && a.tipo !== 'ELEVATOR') cosas.push(o)
    })
    for (const o of cosas) {
      o.visible = false
      if (!o.userData.paredGuion) continue
      const paredes = ctx.colParedes()
      const i = paredes.indexOf(o)
      if (i >= 0) paredes.splice(i, 1)
      o.removeFromParent()
    }
    if (cosas.length) ctx.recalcular()
    return cosas.length > 0
  }

  return (d, v, info) => {
    if (info.entrada || !v.length) return false
    if (ctx.efectos.mensaje(d, v)) return true
    if (d === H.CAMARA) return camara(v, info.trampa)
    const m = v[0] & 0xffff
    let tomado = false
    for (const p of ctx.din()?.puertas ?? [])
      if (nombreDe(p.o) === d) {
        puerta(p, m, v, d, info.trampa)
        tomado = true
      }
    for (const a of ctx.din()?.elevadores ?? [])
      if (nombreDe(a.o) === d) {
        ascensor(a, m, v)
        tomado = true
      }
    for (const g of ctx.guardias())
      if (g.nombre === d) {
        guardia(g, m, v)
        tomado = true
      }
    const sensores = ctx.sensores?.()
    if (sensores?.lista.some(s => s.nombre === d)) {
      sensores.mensaje(d, m)
      tomado = true
    }
    if ((m === H.KILL || m === H.OFF2) && quitar(d, m)) tomado = true
    return tomado
  }
}

/** The sound front end, as far as scripts use it. */
export interface SonidoGuion {
  /** The stage's songs: normal, alert. */
  canciones: [normal: number, alerta: number]
  /** Non-zero plays the alert song. */
  modo: number | undefined
  cancion(id: number): void
  /** Unsigned 32-bit code word. */
  codigo(c: number): void
  se(id: number, pan?: number, vol?: number): void
}

export function sonidoPorDefecto(sonido: SonidoGuion): (r: RegistroSonido) => void {
  /** Answers whether the pair is another one than before. */
  const poner = (par: [number, number]): boolean => {
    const otro = par[0] !== sonido.canciones[0] || par[1] !== sonido.canciones[1]
    if (otro) sonido.canciones = [...par]
    return otro
  }
  const tocar = () => sonido.cancion(sonido.canciones[sonido.modo ? 1 : 0])
  return r => {
    if (r.inicio) {
      if (poner(r.inicio)) tocar()
      return
    }
    if (r.b && poner(r.b) && r.n) tocar()
    if (r.s !== undefined) sonido.cancion(r.s)
    if (r.c !== undefined) sonido.codigo((r.c | CODIGO.orden) >>> 0)
    if (r.x !== undefined) sonido.codigo(r.x >>> 0)
    if (r.e) sonido.se(r.e.id, r.e.pan, r.e.vol)
  }
}

/** What `paredDinamica` needs of the 3D library: pass the library itself. */
export type Biblioteca3D = Pick<
  typeof import('three'),
  'BufferGeometry' | 'Float32BufferAttribute' | 'Mesh' | 'MeshBasicMaterial' | 'DoubleSide'
>

/** The invisible wall of a `DYNWALL`; null when the record describes none. The caller puts it into the world. */
export function paredDinamica(a: Actor, T: Biblioteca3D): Mesh | null {
  const n = (a.opts.p ?? []).filter(x => typeof x === 'number')
  const h = a.opts.h?.find(x => typeof x === 'number')
  const pared =
    a.pared ??
    (n.length >= 6 ? { a: n.slice(0, 3), b: n.slice(3, 6), h: typeof h === 'number' ? h : 2000 } : null)
  if (!pared) return null
  const [ax, ay, az] = pared.a.map(v => v * MM)
  const [bx, by, bz] = pared.b.map(v => v * MM)
  const alto = pared.h * MM
  const A = [ax, ay, az]
  const B = [bx, by, bz]
  const aArriba = [ax, ay + alto, az]
  const bArriba = [bx, by + alto, bz]
  const geometria = new T.BufferGeometry()
  const vertices = [A, B, bArriba, A, bArriba, aArriba].flat()
  geometria.setAttribute('position', new T.Float32BufferAttribute(vertices, 3))
  const muro = new T.Mesh(geometria, new T.MeshBasicMaterial({ visible: false, side: T.DoubleSide }))
  Object.assign(muro.userData, { propio: true, sinColision: true, paredGuion: true, actor: a })
  return muro
}
