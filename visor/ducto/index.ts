// Ducts and the low spaces under vehicles: where the player counts as hidden in one, and the cameras behind
// their grates.
import { Vector3 } from 'three'
import { PALABRA } from '../comun/palabras'
import type { Actor, Caja, Punto3, ValoresMensaje } from '../comun/tipos_nivel'
import { FPS, limitar, MM } from '../comun/unidades'

/** Height of the test point above the feet: standing, crouched, prone. The boxes lie on the floor. */
const ALTURA_CONTROL = [0.75, 0.25, 0.25] as const
/** Ticks in which the eye glides to a grate. */
const PASOS = 8
/** 1 / (i + 1) in 4096ths; the first entry ends the glide. */
const TIEMPO_INV = Array.from({ length: 16 }, (_, i) => (i ? Math.floor(4096 / (i + 1)) : 0))
const MENSAJE = { prender: PALABRA.ON, apagar: PALABRA.OFF, matar: PALABRA.KILL } as const

export interface CajaMetros {
  min: Vector3
  max: Vector3
}

/** A named trap box: in metres, or as two corners in mm. */
export interface TrampaDucto {
  nombre: string
  caja?: Caja | CajaMetros | null
}

interface Zona {
  x0: number
  y0: number
  z0: number
  x1: number
  y1: number
  z1: number
}

interface CamaraRejilla {
  /** Metres. */
  p: Vector3
  /** 1 on, 2 off, 3 killed. */
  estado: 1 | 2 | 3
}

function zonaDe(caja: Caja | CajaMetros): Zona {
  const enMetros = !Array.isArray(caja)
  const a = enMetros ? caja.min.toArray() : caja[0].map(v => v * MM)
  const b = enMetros ? caja.max.toArray() : caja[1].map(v => v * MM)
  return {
    x0: Math.min(a[0], b[0]),
    y0: Math.min(a[1], b[1]),
    z0: Math.min(a[2], b[2]),
    x1: Math.max(a[0], b[0]),
    y1: Math.max(a[1], b[1]),
    z1: Math.max(a[2], b[2]),
  }
}

export class Ductos {
  cajas: Zona[] = []
  /** The player is in a duct now. */
  activo = false
  /** View to go back to on leaving; kept by the page. */
  vistaAntes: string | null = null
  /** How often a duct was entered. */
  entradas = 0
  readonly camaras = new Map<number, CamaraRejilla>()

  // Glide of the first-person eye.
  mirando: CamaraRejilla | null = null
  interp = PASOS
  private readonly respuesta = { p: new Vector3(), k: 0 }
  // Glide of the game camera's eye, mm.
  private juegoMira: CamaraRejilla | null = null
  private cuentaJuego = PASOS
  private readonly ojoMm: Punto3 = [0, 0, 0]

  /** Keeps the trap boxes named "hidden"; answers how many there are. */
  cargar(trampas: readonly TrampaDucto[]): number {
    this.cajas = []
    for (const t of trampas) if (t.nombre === 'hidden' && t.caja) this.cajas.push(zonaDe(t.caja))
    this.activo = false
    this.vistaAntes = null
    return this.cajas.length
  }

  /** `pos`: the player's feet. `postura`: 0 standing, 1 crouched, 2 prone. */
  dentro(pos: Vector3, postura = 0): boolean {
    const y = pos.y + ALTURA_CONTROL[limitar(postura, 0, 2)]
    for (const c of this.cajas)
      if (pos.x >= c.x0 && pos.x < c.x1 && y >= c.y0 && y < c.y1 && pos.z >= c.z0 && pos.z < c.z1) return true
    return false
  }

  /** Reports the moment in which the player enters or leaves. */
  actualizar(pos: Vector3, postura = 0, habilitado = true): 'entra' | 'sale' | null {
    const ahora = habilitado && this.dentro(pos, postura)
    if (ahora === this.activo) return null
    this.activo = ahora
    if (ahora) this.entradas++
    return ahora ? 'entra' : 'sale'
  }

  /** Leaves without a word. */
  reset(): void {
    this.activo = false
  }

  cargarCamaras(actores: readonly Actor[]): void {
    this.camaras.clear()
    this.olvidarOjo()
    this.juegoMira = null
    for (const a of actores) this.camaraIntrusa(a)
  }

  /** Takes a grate camera, switched off; false for any other actor. */
  camaraIntrusa(a: Actor): boolean {
    if (a.tipo !== 'INTRUDECAM' || !a.p) return false
    this.camaras.set(a.nombre, { p: new Vector3(...a.p).multiplyScalar(MM), estado: 2 })
    return true
  }

  mensaje(dest: number, v: ValoresMensaje): boolean {
    const c = this.camaras.get(dest)
    if (!c) return false
    switch (v[0]) {
      case MENSAJE.prender:
        c.estado = 1
        return true
      case MENSAJE.apagar:
        c.estado = 2
        return true
      case MENSAJE.matar:
        c.estado = 3
        this.camaras.delete(dest)
        return true
    }
    return false
  }

  private prendida(): CamaraRejilla | null {
    for (const c of this.camaras.values()) if (c.estado === 1) return c
    return null
  }

  private olvidarOjo(): void {
    this.interp = PASOS
    this.mirando = null
  }

  /** Where the first-person eye is drawn to, and by which part of the way in this frame. Reused record. */
  ojo(dt = 1 / FPS): { p: Vector3; k: number } | null {
    const c = this.activo ? this.prendida() : null
    if (!c) {
      this.olvidarOjo()
      return null
    }
    if (c !== this.mirando) {
      this.interp = PASOS
      this.mirando = c
    }
    const n = Math.max(1, Math.round(dt * FPS))
    this.interp = Math.max(0, this.interp - n)
    this.respuesta.p.copy(c.p)
    this.respuesta.k = this.interp > 0 ? Math.min(1, n / this.interp) : 1
    return this.respuesta
  }

  /** The game camera's eye in mm, one call a tick; `cab` is where its eye stands. Reused record. */
  ojoJuego(cab: Readonly<Punto3>, enDucto = this.activo): Punto3 | null {
    const c = enDucto ? this.prendida() : null
    if (!c) {
      this.juegoMira = null
      return null
    }
    const ojo = this.ojoMm
    if (c !== this.juegoMira) {
      this.juegoMira = c
      this.cuentaJuego = PASOS
      for (let e = 0; e < 3; e++) ojo[e] = cab[e]
    }
    const k = TIEMPO_INV[Math.min(15, this.cuentaJuego)]
    this.cuentaJuego = Math.max(0, this.cuentaJuego - 1)
    for (let e = 0; e < 3; e++) {
      const meta = Math.round(c.p.getComponent(e) / MM)
      ojo[e] = k === 0 ? meta : ojo[e] + Math.trunc(((meta - ojo[e]) * k) / 4096)
    }
    return ojo
  }
}

/** The one that everybody asks whether the player is in a duct. */
export const ducto = new Ductos()
