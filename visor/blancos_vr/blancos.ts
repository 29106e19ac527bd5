// The breakable targets of one challenge room: they stand or travel, block the way, fall, burst and come back; and its
// panes of glass.
import { type Object3D, Vector3 } from 'three'
import { WP } from '../comun/equipo'
import { PALABRA } from '../comun/palabras'
import { Enganches } from './enganches'
import { conPared, nuevoBlanco } from './leer'
import { nuevaPared } from './paredes'
import type { ActorBlanco, Blanco, OpcionesBlancos, Vidrio } from './tipos'
import { agrietar, nuevoVidrio } from './vidrios'

export { FPS as CUADROS_POR_SEGUNDO } from '../comun/unidades'

const SE = { romper: 41, muñeco: 213, grieta: 62, vidrio: 63 } as const
/** Half the cubes in which a blast is felt, m, and what it does there. */
const BLAST = [
  { radio: 1, daño: 256 },
  { radio: 2, daño: 128 },
] as const
/** A fall: faster by so much each tick, for so long, or down to this height. */
const CAIDA = { paso: 0.005, dura: 60, piso: 2.5 } as const
/** A missile as near as this has hit. */
const MISIL = { plano: 0.8, alto: 1.2 } as const
/** What a mine feels of a target: from so far below its centre, so high. */
const MINA = { baja: 0.5, alto: 1 } as const

export class Blancos {
  /** Broken so far; added so far. Both only grow. */
  rotos = 0
  readonly todos: Blanco[] = []
  readonly vidrios: Vidrio[] = []
  private readonly enganches = new Enganches(this)
  /** The room is gone: a model that comes now comes too late. */
  private soltado = false

  constructor(private readonly op: OpcionesBlancos) {}

  get total(): number {
    return this.todos.length
  }

  /** The living ones: a new list. */
  get vivos(): Blanco[] {
    return this.todos.filter(b => b.vivo)
  }

  async cargar(): Promise<void> {
    for (const a of this.op.actores) await this.agregar(a)
  }

  /** Null for one that stands nowhere. */
  async agregar(a: ActorBlanco): Promise<Blanco | null> {
    const { grupo, cargarGlb } = this.op
    // The loader has logged why; it counts without a model, too.
    const obj = a.modelo ? await cargarGlb(a.modelo).catch(() => null) : null
    const b = this.soltado ? null : nuevoBlanco(a, obj)
    if (!b) return null
    this.todos.push(b)
    if (obj) grupo.add(obj)
    colocar(b)
    const paredes = this.op.paredes()
    if (paredes && conPared(a, b)) {
      b.pared = nuevaPared(b)
      grupo.add(b.pared)
      paredes.push(b.pared)
      colocar(b)
    }
    return b
  }

  /** Null for a pane that stands nowhere. */
  agregarVidrio(a: Pick<ActorBlanco, 'opts'>): Vidrio | null {
    const v = nuevoVidrio(a)
    if (!v) return null
    this.op.grupo.add(v.malla)
    v.malla.updateWorldMatrix(true, false)
    this.vidrios.push(v)
    return v
  }

  // ---- what happens to them

  /** One hit, however it came. */
  golpe(b: Blanco, daño: number): void {
    if (!b.vivo || b.cae > 0) return
    if (b.vida === null) {
      this.romper(b)
      return
    }
    b.vida -= daño
    if (b.vida >= 0) return
    b.cae = 1
    if (b.procCae !== null) this.op.alRomperProc(b.procCae, b)
  }

  romper(b: Blanco): void {
    if (!b.vivo) return
    this.retirar(b)
    b.falta = b.vuelve
    this.rotos++
    if (!b.muñeco) this.destello(b.centro, 0.5)
    this.op.sonar(b.muñeco ? SE.muñeco : SE.romper)
    this.op.alRomper(this.rotos, this.total)
    if (b.proc !== null) this.op.alRomperProc(b.proc, b)
  }

  private retirar(b: Blanco): void {
    b.vivo = false
    b.falta = 0
    if (b.obj) b.obj.visible = false
    this.quitarPared(b)
  }

  private destello(p: Vector3, escala: number): void {
    this.op.armas()?.visualExplosion(p, escala)
  }

  /** A blast at `p`: whom it reaches. Panes hear only those of the weapons. */
  explosion(p: Vector3): void {
    for (const b of this.todos) {
      const { x, y, z } = b.centro
      const lejos = Math.max(Math.abs(x - p.x), Math.abs(y - p.y), Math.abs(z - p.z))
      const cubo = b.vivo && BLAST.find(c => lejos <= c.radio)
      if (cubo) this.golpe(b, cubo.daño)
    }
  }

  romperVidrios(p: Vector3): void {
    for (const v of this.vidrios) if (v.malla.position.distanceTo(p) <= 2) this.golpearVidrio(v, v.aguanta)
  }

  golpearVidrio(v: Vidrio, golpes: number): void {
    if (!v.vivo) return
    v.aguanta -= golpes
    if (v.aguanta > 0) {
      this.op.sonar(SE.grieta)
      agrietar(v)
      return
    }
    v.vivo = v.malla.visible = false
    this.op.sonar(SE.vidrio)
    this.destello(v.malla.position, 0.3)
  }

  /** A message of the room's script to all targets of a name. */
  mensaje(nombre: number, mensaje: number): void {
    for (const b of this.todos) {
      if (b.nombre !== (nombre & 0xffff)) continue
      if (mensaje === PALABRA.START) b.espera = false
      // It goes without a sound, uncounted, and for good.
      else if (mensaje === PALABRA.ROMPE || mensaje === PALABRA.KILL) this.retirar(b)
    }
  }

  // ---- the tick

  /** One tick of 1/30 s. */
  cuadro(): void {
    this.enganches.poner(this.op.armas() ?? null, this.op.sensores() ?? null)
    for (const b of this.todos) if (b.falta > 0 && --b.falta === 0) volver(b)
    // The script may add some meanwhile.
    const n = this.todos.length
    for (let i = 0; i < n; i++) if (this.todos[i].vivo) this.mover(this.todos[i])
  }

  private mover(b: Blanco): void {
    if (b.cae > 0) {
      this.caer(b)
      return
    }
    if (b.espera) return
    if (b.vel > 0 && b.ruta.length > 1) {
      viajar(b)
      colocar(b)
    }
    this.recibir(b)
  }

  private caer(b: Blanco): void {
    b.cae++
    b.centro.y -= CAIDA.paso * b.cae
    colocar(b)
    if (b.cae <= CAIDA.dura && b.centro.y >= CAIDA.piso) return
    b.cae = 0
    b.vida = null
    this.romper(b)
  }

  /** Missiles and mines feel it. */
  private recibir(b: Blanco): void {
    const armas = this.op.armas()
    if (!armas) return
    const { misil, misilS, minas } = armas
    if (misil) {
      const { x, y, z } = misil.p
      const { centro: c } = b
      if (Math.hypot(x - c.x, z - c.z) <= MISIL.plano && Math.abs(y - c.y) <= MISIL.alto)
        armas.terminarWendrel(true)
    }
    for (let i = misilS.length - 1; i >= 0 && b.vivo; i--) {
      const m = misilS[i]
      if (!m || m.p.distanceTo(b.centro) > MISIL.plano) continue
      misilS.splice(i, 1)
      m.obj.removeFromParent()
      armas.explosion(m.p, undefined, WP.HARPOOL)
    }
    for (let i = 0; i < minas.length && b.vivo; i++) {
      const m = minas[i]
      if (m.disparada) continue
      pie.copy(b.centro).y -= MINA.baja
      if (!armas.dentroZona(m, pie, MINA.alto)) continue
      armas.dispararMina(m)
      this.romper(b)
    }
  }

  // ---- leaving

  quitarPared(b: Blanco): void {
    if (!b.pared) return
    const paredes: Object3D[] = this.op.paredes() ?? []
    const i = paredes.indexOf(b.pared)
    if (i >= 0) paredes.splice(i, 1)
    b.pared.removeFromParent()
    b.pared.geometry.dispose()
    b.pared = null
  }

  /** The room is left: nothing of it stays in the walls, the weapons or the graphics card. */
  soltar(): void {
    this.soltado = true
    this.enganches.soltar()
    for (const b of this.todos) this.quitarPared(b)
    for (const { malla } of this.vidrios) {
      malla.removeFromParent()
      malla.geometry.dispose()
      malla.material.dispose()
    }
    this.vidrios.length = 0
  }
}

const pie = new Vector3()
const hacia = new Vector3()

function colocar({ centro, medio, obj, pared }: Blanco): void {
  obj?.position.subVectors(centro, medio)
  if (!pared) return
  pared.position.copy(centro)
  pared.updateWorldMatrix(true, false)
}

/** Its wall stays gone. */
function volver(b: Blanco): void {
  b.vivo = true
  b.punto = b.cae = 0
  b.centro.copy(b.ruta[0] ?? b.inicio)
  if (b.obj) b.obj.visible = true
  colocar(b)
}

/** A tick's way along the route, which closes on itself. */
function viajar(b: Blanco): void {
  const { ruta, centro } = b
  let resto = b.vel
  // No speed goes round more than once.
  for (let i = 0; i < ruta.length && resto > 0; i++) {
    const sigue = (b.punto + 1) % ruta.length
    const largo = hacia.subVectors(ruta[sigue], centro).length()
    if (largo > resto) {
      centro.addScaledVector(hacia, resto / largo)
      return
    }
    centro.copy(ruta[sigue])
    b.punto = sigue
    if (largo === 0) return
    resto -= largo
  }
}
