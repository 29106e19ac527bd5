// The graph of navigation zones: where a point lies in it, and which zone comes next on the way.
// It stands by itself so that other floors can be walked with tables of their own.
import { Vector3 } from 'three'
import { registrarError } from '../comun/registro'
import type { ZonaZqc } from '../comun/tipos_nivel'
import { MM } from '../comun/unidades'
import { SIN_DIRECCION, SIN_ZONA } from './codigos'
import type { Zona } from './tipos'

/** Path length of what can't be reached. */
export const INALCANZABLE = 100000
const SIN_CAMINO = 255
/** A zone index must fit a byte, and 0xFF means none. */
const MAX_ZONAS = 255
const MAX_SALTOS = 300
/** Height within which a point belongs to a zone, m. */
const ALTO_ZONA = 2

/** Address of two zones: between them, or inside when both are the same. */
const dirDe = (baja: number, alta: number) => baja | (alta << 8)

export class Navegador {
  zonas: Zona[] = []
  /** Fewest hops from each zone to each other; 255 is out of reach. */
  saltos: Uint8Array[] = []

  constructor(readonly ctx: { enPantalla(p: Vector3): boolean }) {}

  /** `subirMm` lifts the whole table, for floors kept at another height. */
  ponerZonas(lista: readonly ZonaZqc[], subirMm = 0): void {
    const n = Math.min(lista.length, MAX_ZONAS)
    if (lista.length > n) {
      registrarError('juego', `${lista.length} zonas: las que pasan de ${MAX_ZONAS} no se pueden nombrar`)
    }
    this.zonas = lista.slice(0, n).map(z => {
      const v: number[] = []
      const d: number[] = []
      z.vecinas.forEach((vecina, k) => {
        if (!(vecina >= 0 && vecina < n)) return
        v.push(vecina)
        d.push(z.dist[k] ?? 0)
      })
      const p = new Vector3(z.p[0] * MM, (z.p[1] + subirMm) * MM, z.p[2] * MM)
      return { p, w: z.w * MM, h: z.h * MM, v, d }
    })
    this.saltos = this.zonas.map((_, i) => contarSaltos(this.zonas, i))
  }

  dentroZona(z: Zona, p: Vector3): boolean {
    return Math.abs(p.y - z.p.y) <= ALTO_ZONA && Math.abs(p.x - z.p.x) <= z.w && Math.abs(p.z - z.p.z) <= z.h
  }

  /** The zone that holds the point, or −1. */
  zonaDe(p: Vector3): number {
    for (let i = 0; i < this.zonas.length; i++) if (this.dentroZona(this.zonas[i], p)) return i
    return -1
  }

  /** Way from the point to the zone's box, m. */
  distZonaPos(z: Zona, p: Vector3): number {
    const dy = Math.abs(p.y - z.p.y)
    return (
      Math.max(0, Math.abs(p.x - z.p.x) - z.w) +
      Math.max(0, Math.abs(p.z - z.p.z) - z.h) +
      (dy > ALTO_ZONA ? dy : 0)
    )
  }

  zonaCercana(p: Vector3): number {
    let mejor = -1
    let dist = Infinity
    for (let i = 0; i < this.zonas.length; i++) {
      const d = this.distZonaPos(this.zonas[i], p)
      if (d < dist) {
        dist = d
        mejor = i
      }
    }
    return mejor
  }

  zonaOCercana(p: Vector3): number {
    const z = this.zonaDe(p)
    return z < 0 ? this.zonaCercana(p) : z
  }

  /** The point lies in the band that two zones span. */
  entreZonas(a: number, b: number, p: Vector3): boolean {
    const za = this.zonas[a]
    const zb = this.zonas[b]
    if (!za || !zb) return false
    if (p.y < za.p.y && p.y < zb.p.y) return false
    if (p.y - ALTO_ZONA > za.p.y && p.y - ALTO_ZONA > zb.p.y) return false
    if (p.x < za.p.x - za.w && p.x < zb.p.x - zb.w) return false
    if (p.x > za.p.x + za.w && p.x > zb.p.x + zb.w) return false
    if (p.z < za.p.z - za.h && p.z < zb.p.z - zb.h) return false
    return !(p.z > za.p.z + za.h && p.z > zb.p.z + zb.h)
  }

  /** Address of a point; `prev` is its address before, and makes the answer steady and quick. */
  direccion(p: Vector3, prev = SIN_DIRECCION): number {
    const { zonas } = this
    if (!zonas.length) return SIN_DIRECCION
    let z1 = prev & 0xff
    let z2 = (prev >> 8) & 0xff
    if (z1 >= zonas.length) z1 = SIN_ZONA
    if (z2 >= zonas.length) z2 = SIN_ZONA
    if (z2 === SIN_ZONA) z2 = z1
    if (z1 === z2) {
      if (z1 !== SIN_ZONA) {
        if (this.dentroZona(zonas[z1], p)) return dirDe(z1, z1)
        const n = this.vecinaEntre(z1, p)
        if (n >= 0) return dirDe(z1, n)
      }
    } else {
      if (z1 !== SIN_ZONA && this.dentroZona(zonas[z1], p)) return dirDe(z1, z1)
      if (this.dentroZona(zonas[z2], p)) return dirDe(z2, z2)
      let n = z1 === SIN_ZONA ? -1 : this.vecinaCon(z1, p)
      if (n < 0) n = this.vecinaCon(z2, p)
      if (n >= 0) return dirDe(n, n)
      if (z1 !== SIN_ZONA) {
        if (this.entreZonas(z1, z2, p)) return dirDe(z1, z2)
        n = this.vecinaEntre(z1, p)
        if (n >= 0) return dirDe(z1, n)
      }
      n = this.vecinaEntre(z2, p)
      if (n >= 0) return dirDe(n, z2)
    }
    return dirDe(this.zonaCercana(p), SIN_ZONA)
  }

  /** Reach between two addresses: 0 same, 1 direct, 2 through a neighbour, 3 none. */
  alcance(a1: number, a2: number): number {
    const z1 = a1 & 0xff
    const z3 = a2 & 0xff
    const z2 = alta(a1)
    const z4 = alta(a2)
    if (z1 === z2) {
      if (z3 !== z4) return z1 === z3 || z1 === z4 ? 1 : 3
      if (z1 === z3) return 0
      return this.zonas[z1]?.v.includes(z3) ? 2 : 3
    }
    if (z3 === z4) return z3 === z1 || z3 === z2 ? 1 : 3
    if (z1 === z3 && z2 === z4) return 0
    return z1 === z3 || z1 === z4 || z2 === z3 || z2 === z4 ? 2 : 3
  }

  /** Hops between two zones. */
  ruta(a: number, b: number): number {
    return this.saltos[a]?.[b] ?? SIN_CAMINO
  }

  /** Reach between two zones: 0 same, 1 neighbours, 2 further, 3 none. */
  reachTo(a: number, b: number): number {
    if (a < 0 || b < 0) return 3
    const n = this.ruta(a, b)
    return n === SIN_CAMINO ? 3 : Math.min(n, 2)
  }

  /** Next zone from `z1` towards `z3`; `alterno` takes the last of equally short ways. */
  zonaNavegar(z1: number, z3: number, alterno = false): number {
    if (z1 === z3) return z1
    let mejor = z1
    let menos = SIN_CAMINO
    const v = this.zonas[z1]?.v
    if (!v) return z1
    for (let k = 0; k < v.length; k++) {
      const n = this.ruta(v[k], z3)
      if (n < menos || (alterno && n === menos)) {
        menos = n
        mejor = v[k]
      }
    }
    return mejor
  }

  /** Next zone from one address towards another, for somebody at `p`. */
  navegarDir(a1: number, a2: number, p: Vector3, alterno = false): number {
    const z1 = a1 & 0xff
    const z2 = (a1 >> 8) & 0xff
    const z3 = a2 & 0xff
    const z4 = alta(a2)
    if (z2 === SIN_ZONA) return z1
    if (z1 === z2) {
      if (z1 === z3 || z1 === z4) return z1
      const meta = z4 !== z3 && this.ruta(z1, z4) < this.ruta(z1, z3) ? z4 : z3
      return this.zonaNavegar(z1, meta, alterno)
    }
    const r1 = Math.min(this.ruta(z1, z3), this.ruta(z1, z4))
    const r2 = Math.min(this.ruta(z2, z3), this.ruta(z2, z4))
    if (r1 !== r2) return r2 < r1 ? z2 : z1
    const zona1 = this.zonas[z1]
    const zona2 = this.zonas[z2]
    if (!zona1 || !zona2) return zona2 ? z2 : z1
    return this.distZonaPos(zona2, p) < this.distZonaPos(zona1, p) ? z2 : z1
  }

  /** Next zone between two zones; −1 when no neighbour reaches the goal. */
  navegar(desde: number, hasta: number, alterno = false): number {
    if (desde < 0 || hasta < 0 || desde === hasta) return hasta
    const z = this.zonaNavegar(desde, hasta, alterno)
    return z === desde ? -1 : z
  }

  /** Path length in steps of 50 mm. */
  distZona(a: number, b: number): number {
    if (a < 0 || b < 0 || this.ruta(a, b) === SIN_CAMINO) return INALCANZABLE
    let suma = 0
    for (let i = 0; a !== b; i++) {
      const z = i < MAX_SALTOS ? this.navegar(a, b) : -1
      if (z < 0) return INALCANZABLE
      suma += this.largoSalto(a, z)
      a = z
    }
    return suma
  }

  /** First zone on the way that is further than `umbral` and out of the picture, or −1. */
  boundOutZone(desde: number, hacia: number, umbral: number): number {
    let suma = 0
    for (let i = 0; desde !== hacia && i < MAX_SALTOS; i++) {
      const z = this.navegar(desde, hacia)
      if (z < 0) return -1
      suma += this.largoSalto(desde, z)
      if (suma > umbral && !this.ctx.enPantalla(this.zonas[z].p)) return z
      desde = z
    }
    return -1
  }

  private largoSalto(a: number, b: number): number {
    const { v, d } = this.zonas[a]
    return d[v.indexOf(b)] ?? 0
  }

  private vecinaCon(z: number, p: Vector3): number {
    const { v } = this.zonas[z]
    for (let k = 0; k < v.length; k++) if (this.dentroZona(this.zonas[v[k]], p)) return v[k]
    return -1
  }

  private vecinaEntre(z: number, p: Vector3): number {
    const { v } = this.zonas[z]
    for (let k = 0; k < v.length; k++) if (this.entreZonas(z, v[k], p)) return v[k]
    return -1
  }
}

/** Second zone of an address; one that names a single zone gives that. */
function alta(dir: number): number {
  const z = (dir >> 8) & 0xff
  return z === SIN_ZONA ? dir & 0xff : z
}

function contarSaltos(zonas: Zona[], desde: number): Uint8Array {
  const fila = new Uint8Array(zonas.length).fill(SIN_CAMINO)
  fila[desde] = 0
  const cola = [desde]
  for (let i = 0; i < cola.length; i++) {
    const a = cola[i]
    for (const b of zonas[a].v) {
      if (fila[b] !== SIN_CAMINO) continue
      fila[b] = fila[a] + 1
      cola.push(b)
    }
  }
  return fila
}
