// A tower whose floors come as maps of one height each, meant to take turns: here they stand one above the other
// in one continuous space. The map from which the stage begins stays where the loader has put it.
import { type Mesh, type Object3D, Vector3 } from 'three'
import { type CamaraJuego, type ComandoCamara, type Vec, vec } from '../camara_juego'
import { hex4, strcode } from '../comun/hash'
import { PALABRA } from '../comun/palabras'
import { agregarPiso, nuevoSuelo, type Piso } from '../comun/suelos'
import {
  type Actor,
  type Caja,
  PARED,
  type ParedZqc,
  type PisoZqc,
  type Punto3,
  type Zqc,
} from '../comun/tipos_nivel'
import { limitar, MM } from '../comun/unidades'
import { Muros, Navegador, type Segmento } from '../juego'
import type { Zonas } from '../vocast_zsl'
import { subirActor, subirZqc } from './alturas'
import * as camara from './camara'
import { type DatosTorre, NIVELES, SECCIONES, valor, valores } from './datos'

export interface ContextoTorre {
  /** The stage's objects. */
  mundo: Object3D
  /** Floors and walls of the player: the shared lists themselves. */
  pisos: Mesh[]
  paredes: Mesh[]
  /** Gathers what he collides with anew. */
  recalcular(): void
  /** Invisible meshes that rays meet. */
  mallaDePisos(pisos: PisoZqc[]): Mesh
  mallaDeParedes(paredes: ParedZqc[]): Mesh
}

/** A wall in metres, with its section. */
export interface SegmentoTorre extends Segmento {
  s: number
}

/** Messages to the tower: its camera, and the point from which the fixed one looks. */
const MENSAJE = { camara: PALABRA.TORRE_CAMARA, punto: PALABRA.TORRE_PUNTO } as const
const NINGUNA = 0xffff
/** With so many listed pieces the sections change this much earlier, mm. */
const MUCHAS = { piezas: 10, menos: 2250 } as const
/** Down there upper maps keep a room for actors that wait: here it would cover the stairwell. */
const SOTANO = -31500
const PROPIOS = new Set(['ORVEK', 'TORVANE', 'TORVANE_EL'])

const s16 = (v: number) => ((v & 0xffff) ^ 0x8000) - 0x8000
const enMetros = (p: Punto3) => new Vector3(p[0] * MM, p[1] * MM, p[2] * MM)

/** Names of four hexadecimal digits are hashes already. */
export const hashTrampa = (nombre: string | number): number =>
  typeof nombre === 'number'
    ? nombre
    : /^[0-9a-f]{4}$/.test(nombre)
      ? Number.parseInt(nombre, 16)
      : strcode(nombre)

const nadieMira = { enPantalla: () => false }

/** Finds the way over a zone table of its own. Nobody keeps out of the player's sight there. */
export function navegador(zonas: Zqc['zonas'], subirMm = 0): Navegador {
  const n = new Navegador(nadieMira)
  n.ponerZonas(zonas, subirMm)
  return n
}

export class Torvane {
  readonly mapas: readonly number[]
  /** Section of the map from which the stage begins. */
  readonly s0: number
  /** The sections' collision records at their true heights. */
  readonly zqc: readonly Zqc[]
  readonly navs: readonly Navegador[]
  readonly suelo = nuevoSuelo()
  readonly segs: SegmentoTorre[]
  /** The same walls, to be pushed out of and to look along. */
  readonly muros: Muros
  /** Boxes by the hash of their name. */
  readonly trampas: ReadonlyMap<number, Caja[]>

  /** Where the player is, and how that changed in the last step: 0 not, 1 up, 2 down. */
  seccion: number
  cambio: 0 | 1 | 2 = 0
  vivo = true

  // ---- Camera: 0 from above, 1 round the stairs' axis, 2 from a fixed point
  modo = 0
  camOn = true
  /** Place, target, the fixed point, heading. */
  readonly c0: Vec = vec()
  readonly c8: Vec = vec()
  readonly c10: Vec = vec()
  c18 = 0
  c10Puesto = false
  camaraEmpezo = false
  camara: CamaraJuego | null = null
  soltarCamara: (() => void) | null = null

  private readonly objetos: Object3D[] = []
  private readonly mallas: Mesh[] = []
  private readonly menos: number
  private readonly ids: readonly number[]
  private readonly tabla: readonly number[]

  /** `suelos`: the collision records of its maps, as their files have them. */
  constructor(
    readonly datos: DatosTorre,
    suelos: readonly Zqc[],
    readonly ctx: ContextoTorre,
    readonly actor: Actor,
  ) {
    const n = valores(actor, 'n')
    this.mapas = n.length === SECCIONES ? n : datos.mapas
    this.s0 = Math.max(0, this.mapas.indexOf(valor(actor, 'm', this.mapas[0])))
    this.seccion = this.s0
    this.ids = valores(actor, 'o')
    const l = valores(actor, 'l')
    this.tabla = l.length < datos.tabla.length ? datos.tabla : l
    this.menos = this.ids.length > MUCHAS.piezas ? MUCHAS.menos : this.ids.length ? 0 : datos.umbralMenos
    this.modo = limitar(Math.trunc(valor(actor, 'c')), 0, 2)

    this.zqc = suelos.map((z, s) => subirZqc(this.sinSotano(z, s), this.dy(s)))
    this.navs = this.zqc.map(z => navegador(z.zonas))
    for (const { grupos } of this.zqc)
      for (const {
        puntos: [a, b, c, d],
      } of grupos.flatMap(g => g.pisos))
        agregarPiso(this.suelo, [enMetros(a), enMetros(b), enMetros(c), enMetros(d)] satisfies Piso)
    this.segs = this.zqc.flatMap((z, s) =>
      z.grupos.flatMap(g =>
        g.paredes.map(w => ({ a: enMetros(w.a), b: enMetros(w.b), h: w.alto * MM, flags: w.flags, s })),
      ),
    )
    this.muros = new Muros(this.segs)
    this.trampas = this.leerTrampas()
  }

  private sinSotano(z: Zqc, s: number): Zqc {
    if (s === 0) return z
    const arriba = (q: PisoZqc) => q.puntos.some(p => p[1] > SOTANO)
    return { ...z, grupos: z.grupos.map(g => ({ ...g, pisos: g.pisos.filter(arriba) })) }
  }

  private leerTrampas(): Map<number, Caja[]> {
    const trampas = new Map<number, Caja[]>()
    this.zqc.forEach((z, s) => {
      z.grupos.forEach((g, i) => {
        g.triggers.forEach((t, k) => {
          if (t.tipo !== 'trap' || !t.nombre) return
          const h = hashTrampa(this.datos.trampasLargas[`${s}:${i}:${k}`] ?? t.nombre)
          const cajas = trampas.get(h)
          if (cajas) cajas.push(t.caja)
          else trampas.set(h, [t.caja])
        })
      })
    })
    return trampas
  }

  // ---- Sections

  /** How far a section lies above its own records, mm. */
  dy(seccion = this.seccion): number {
    return this.datos.seccion * (seccion - this.s0)
  }
  seccionDeMapa(mapa: number | undefined): number {
    return mapa === undefined ? -1 : this.mapas.indexOf(mapa)
  }
  /** Section of somebody whose feet are at this height, mm. */
  seccionDe(piso: number): number {
    const { seccion, alturaOrvek } = this.datos
    const n = Math.floor((piso + seccion / 2 + alturaOrvek + this.menos) / seccion)
    return limitar(this.s0 + n, 0, SECCIONES - 1)
  }
  /** `pies`: the player's, in metres. */
  actualizar(pies: Vector3): 0 | 1 | 2 {
    const antes = this.seccion
    this.seccion = this.seccionDe(Math.round(pies.y / MM))
    this.cambio = this.seccion > antes ? 1 : this.seccion < antes ? 2 : 0
    return this.cambio
  }
  nav(seccion = this.seccion): Navegador {
    return this.navs[seccion]
  }

  // ---- Building

  /** Places the models of its storeys. One that fails is left out. */
  async dibujar(
    cargar: (ruta: string) => Promise<Object3D>,
    mundo = this.ctx.mundo,
    teñir?: (o: Object3D) => void,
  ): Promise<Object3D[]> {
    const lugares = new Map<number, { ruta: string; seccion: number; nivel: number }>()
    for (let s = 0; s < SECCIONES; s++)
      for (let j = 0; j < NIVELES; j++) {
        const y = this.dy(s) + this.datos.paso * j + this.datos.base
        const ruta = this.piezaDe(this.tabla[s * NIVELES + j])
        // Where sections meet, both have the same piece.
        if (ruta && !lugares.has(y)) lugares.set(y, { ruta, seccion: s, nivel: j })
      }
    await Promise.all(
      Array.from(lugares, async ([y, { ruta, seccion, nivel }]) => {
        const o = await cargar(ruta).catch(() => null)
        if (!o || !this.vivo) return
        o.position.y = y * MM
        o.userData.torre = { seccion, nivel }
        o.traverse(m => {
          m.userData.sinColision = true
        })
        mundo.add(o)
        teñir?.(o)
        this.objetos.push(o)
      }),
    )
    return this.objetos
  }

  private piezaDe(k: number): string | undefined {
    const { piezas, modelos } = this.datos
    if (!this.ids.length) return piezas[k]
    const id = this.ids[k]
    return id === undefined ? undefined : modelos[hex4(id)]
  }

  /** Gives the player floors and walls of the sections that the loader hasn't built. */
  colisionOrvek(): void {
    const grupos = this.zqc.flatMap((z, s) => (s === this.s0 ? [] : z.grupos))
    const pisos = this.ctx.mallaDePisos(grupos.flatMap(g => g.pisos))
    const paredes = this.ctx.mallaDeParedes(
      grupos.flatMap(g => g.paredes).filter(w => !(w.flags & PARED.jugador)),
    )
    this.mallas.push(pisos, paredes)
    this.ctx.mundo.add(pisos, paredes)
    this.ctx.pisos.push(pisos)
    this.ctx.paredes.push(paredes)
    this.ctx.recalcular()
  }

  /** Raises the actors of other sections, before they are built. Answers how many. */
  subirActores(actores: readonly Actor[]): number {
    return actores.filter(a => this.ajustarActor(a)).length
  }
  /** The same for one that the script makes. A record that stands at its height already stays. */
  ajustarActor(a: Actor): boolean {
    const s = this.seccionDeMapa(a.mapa)
    if (s < 0 || s === this.s0 || PROPIOS.has(a.tipo)) return false
    subirActor(a, this.dy(s))
    return true
  }

  /** Tells script and camera of the trap boxes of all sections; answers how many names there are. */
  ajustarTrampas(guion: { zonas: Zonas } | null, cam: CamaraJuego | null): number {
    const zonas = guion?.zonas
    for (const [h, cajas] of this.trampas) {
      if (zonas) zonas[h] = cajas
      cam?.cajas.set(h, cajas)
    }
    return this.trampas.size
  }

  // ---- Camera

  instalarCamara(cam: CamaraJuego): void {
    camara.instalarCamara(this, cam)
  }
  desinstalarCamara(): void {
    camara.desinstalarCamara(this)
  }
  /** A setting of the stage's camera, moved to where the player is. */
  camaraLocal(cmd: ComandoCamara, dy = this.dy()): ComandoCamara {
    return camara.camaraLocal(cmd, dy)
  }
  callback(cam: CamaraJuego): void {
    camara.callback(this, cam)
  }

  // ---- While it stands

  mensaje([codigo, ...v]: readonly number[]): boolean {
    switch (codigo & 0xffff) {
      case MENSAJE.camara:
        this.camOn = ((v[0] ?? 0) & 0xffff) !== NINGUNA
        if (this.camOn) this.modo = limitar(Math.trunc(v[0] ?? 0), 0, 2)
        camara.marcar(this)
        return true
      case MENSAJE.punto:
        Object.assign(this.c10, { x: s16(v[0] ?? 0), y: s16(v[1] ?? 0) + this.dy(), z: s16(v[2] ?? 0) })
        this.c10Puesto = true
        return true
    }
    return false
  }

  cuadro(): void {
    // The stage's camera forgets it when it reads its list anew.
    if (this.camOn) camara.marcar(this)
  }

  destruir(): void {
    this.vivo = false
    this.desinstalarCamara()
    for (const o of this.objetos) o.removeFromParent()
    for (const m of this.mallas) {
      m.removeFromParent()
      m.geometry.dispose()
      for (const l of [this.ctx.pisos, this.ctx.paredes]) {
        const i = l.indexOf(m)
        if (i >= 0) l.splice(i, 1)
      }
    }
  }
}
