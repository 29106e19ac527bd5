// The chase on the truck road in its stage: the player stands on the bed of a truck that drives home, and the
// company's other trucks are after him. What they do is decided in `caza.ts` and `camion.ts`.
//
// Options: `s` effects in the order of `SE`, `e` the procedure that hears what happens: see `SUCESO`.
import { Group, Vector3 } from 'three'
import { todas } from '../../comun/sonoras'
import type { ValoresMensaje } from '../../comun/tipos_nivel'
import { MODO } from '../../juego'
import { apoyo } from '../apoyo'
import { Jefe } from '../jefe'
import type { Jefes } from '../jefes'
import { aVisor, type ParedJeep, Recursos, type V, V3 } from '../persecucion/jeep_base'
import type { ActorJefe } from '../tipos'
import type { Acto, Camion } from './camion'
import { Caza, type OyenteCaza } from './caza'
import { mm } from './medidas'
import { MENSAJE_CARAVANA, SUCESO } from './mensajes'
import type { Saco } from './sacos'
import { ANIM, MODELOS, Vista } from './vista'

const SE = ['motor', 'mira', 'bocina', 'tiro', 'echa', 'revienta', 'patina', 'choca', 'agua'] as const
/** Steps after which the engine's sound begins anew. */
const MOTOR = 60

/** Points that a shot and a blow take, by difficulty from very easy on. */
const TIRO = [32, 44, 56, 72, 92]
const GOLPE = [44, 60, 80, 104, 128]
/** It throws him towards the cabin, mm a step. */
const EMPUJE = { x: 0, z: 110 } as const

/** What weapons take from a truck: a part of a bullet's or a blast's points. */
const HIERE = { bala: 0.2, onda: 0.5, maximo: 100 } as const
/** Steps from the end of the road to what follows. */
const FINAL = 60

export class Caravana extends Jefe implements OyenteCaza {
  static readonly sonoras = { s: todas }
  private readonly rec = new Recursos(this.ctx)
  /** Its frame is that of the player's truck, which stands still in the stage. */
  private readonly raiz = new Group()
  private readonly caza: Caza
  private vista: Vista | null = null
  private final = 0
  private readonly pies = V3()
  private readonly lugar = new Vector3()
  private readonly callar: () => void

  constructor(actor: ActorJefe, mgr: Jefes) {
    super(actor, mgr)
    this.raiz.name = 'caravana'
    this.caza = new Caza(this.dificultad(), this, {
      rec: this.rec,
      raiz: this.raiz,
      pared: this.choqueBala,
    })
    // Who else takes part in a chase is stepped by it, in its own frame.
    const otros = () => {
      for (const j of mgr.lista) if (j.esJeep && j.vivo && j.listo) j.act?.()
    }
    this.caza.sis.actores.push({ act: otros, destruir() {} })
    mgr.__jeepSis = this.caza.sis
    this.callar = apoyo(mgr).escuchar(actor.nombre, v => this.oir(v))
  }

  /** For diagnostics. */
  get fase(): string {
    return this.caza.camion?.acto ?? (this.caza.acabada ? 'fin' : 'espera')
  }

  async iniciar(): Promise<void> {
    await this.rec.cargar(Object.values(MODELOS), [ANIM])
    if (!this.vivo) return
    this.vista = new Vista(this.raiz, this.rec, this.caza, this.ctx.teñir)
    this.o = this.vista.blanco
    // A scene may come before the first step.
    this.vista.dibujar()
    this.mgr.mundo.add(this.raiz)
  }

  /** Walls of the stage; a chase's places are half as large. */
  private readonly choqueBala: ParedJeep = (origen, dir, largo) => {
    const en = (v: V, k: number) => new Vector3(v.x, v.y, v.z).multiplyScalar(k)
    const c = this.mgr.paredBala(en(origen, 2), en(dir, 1), largo * 2)
    return c && { dist: c.dist / 2, punto: en(c.punto, 0.5) }
  }

  private oir([que, n = 0]: ValoresMensaje): boolean {
    const { caza } = this
    if (que === MENSAJE_CARAVANA.empieza) caza.empezar()
    else if (que === MENSAJE_CARAVANA.echa) {
      if (caza.echar(n)) this.suena('echa')
    } else return false
    return true
  }

  // ---------------------------------------------------------------- what the chase tells

  actua(a: Acto, c: Camion): void {
    if (a === 'viene') this.contar(SUCESO.llega)
    else if (a === 'apunta') this.suena('mira', c.p)
    else if (a === 'pita') this.suena('bocina', c.p)
    else if (a === 'cambia') this.suena('patina', c.p)
    else if (a === 'cae') this.contar(SUCESO.flota, this.caza.flotan + 1)
  }
  dispara(boca: V): void {
    this.suena('tiro', boca)
  }
  herido(en: V): void {
    this.dañar(TIRO, MODO.bala, null, aVisor(en, this.lugar))
  }
  choca(cerca: boolean): void {
    this.suena('choca')
    this.contar(SUCESO.choque)
    if (cerca) this.dañar(GOLPE, MODO.derribo, EMPUJE)
  }
  private dañar(fuerza: readonly number[], modo: number, empuje: typeof EMPUJE | null, en?: Vector3): void {
    this.J.dañoOrvek(fuerza[this.dificultad() + 1] ?? fuerza[2], modo, empuje, en)
  }
  golpeado(c: Camion): void {
    this.suena('patina', c.p)
    this.vista?.humea(c)
  }
  revienta(s: Saco): void {
    this.suena('revienta', s.p)
    this.vista?.salpica(s.p, 'sal', 7)
  }
  moja(c: Camion): void {
    this.suena('agua', c.p)
    this.vista?.salpica(c.p, 'agua', 12)
  }
  fin(): void {
    this.final = FINAL
  }

  // ---------------------------------------------------------------- a step

  override cuadro(): void {
    const { caza, pies, J, mgr } = this
    const p = J.ctx.rig.position
    pies.x = mm(p.x)
    pies.y = mm(p.y)
    pies.z = mm(p.z)
    this.recibir(caza.camion)
    caza.paso(pies, J.postura())
    this.blanco = caza.camion?.expuesto ?? false
    if (mgr.frame % MOTOR === 1) this.suena('motor')
    // Whoever dies at the end of the road doesn't get home.
    if (this.final > 0 && this.gameOverTimer() === 0 && --this.final === 0) this.acabar(caza)
  }

  private recibir(c: Camion | null): void {
    const d = this.tomarDaño()
    if (!d || !c || !this.o) return
    const parte = d.a_mode === 2 ? HIERE.onda : d.a_mode === 1 ? HIERE.bala : 0
    c.herir(Math.min(HIERE.maximo, d.daño * parte))
    this.chispa(this.lugar.copy(this.o.position).setY(this.o.position.y + 1))
  }

  private acabar({ flotan }: Caza): void {
    this.mgr.victoriaProc(this, {
      jefe: this.actor.tipo,
      proc: this.procId('e'),
      args: [SUCESO.fin, flotan],
      demos: [],
    })
  }

  override dibujar(): void {
    this.vista?.dibujar()
  }

  suavizar(parte: number): void {
    this.vista?.suavizar(parte)
  }

  override destruir(): void {
    this.callar()
    this.caza.soltar()
    this.vista?.soltar(this.ctx.soltar)
    this.vista = null
    this.raiz.removeFromParent()
    if (this.mgr.__jeepSis === this.caza.sis) this.mgr.__jeepSis = null
    super.destruir()
  }

  private suena(que: (typeof SE)[number], p?: V): void {
    const id = this.opts.s?.[SE.indexOf(que)]
    if (typeof id === 'number' && id > 0) this.mgr.se(id, p ? aVisor(p) : null, p ? 'bomba' : null)
  }
  private contar(suceso: number, n = 0): void {
    this.mgr.correrProc(this.procId('e'), [suceso, n])
  }
}
