// The commander of a squad that covers its own: he knows where the player was seen last, lets one fire at a time while
// another moves, sends somebody to look with a comrade behind him, and misses whoever doesn't answer.
import { Vector3 } from 'three'
import { alcanceDe, RUIDO } from '../comun/ruidos'
import { MM } from '../comun/unidades'
import { difAbs, direccionDe, type Navegador, VOZ } from '../juego'
import { Comandante } from './comandante'
import type { Zako } from './soldado'

/** What the squad is about. */
export const FLAG = {
  calma: 0,
  /** Something is going on elsewhere: everybody to his post. */
  aviso: 1,
  pelea: 2,
  busca: 3,
} as const

/** Steps that one may fire before it is another's turn, and the pause between two bursts. */
const TURNO = 75
const PAUSA = 24
/** Steps until the squad misses somebody. */
const FALTA = 270
/** Shots are heard through a floor, steps and knocks on the same one; m. */
const MISMO_PISO = 3
/** Steps at the posts after something was heard. */
const AVISADO = 360
/** Steps between two reports from others who see the player. */
const PARTE = 60
/** So many of a squad come back in an alert. */
const REFUERZOS = 1
const MEJOR_OTRO = 50
const FLANCO = { cerca: 1.8, lejos: 6 }

export class Cabo extends Comandante {
  /** His soldiers who are on their feet in this step. */
  readonly enPie: Zako[] = []
  /** Who looks into something, where, and who covers him. */
  indaga: Zako | null = null
  cubre: Zako | null = null
  readonly ruido = new Vector3()
  /** Who goes round. */
  flanco: Zako | null = null
  private yaFue: Zako | null = null
  /** Steps since anybody of them saw the player. */
  sinVer = 0
  private tirador: Zako | null = null
  private tTirador = 0
  private avisado = 0
  private falta = 0
  private readonly caido = new Vector3()
  /** Who have come back since all was calm. */
  private volvieron = 0
  private readonly alVolver = () => void this.volvieron++
  readonly buscadas = new Set<number>()
  /** Steps until somebody may throw again, and until the one that is being thrown has gone off. */
  sinGranada = 0
  tGranada = 0

  /** Only while he has raised it: else the guards' own alert runs its course. */
  override get mandaAlerta(): boolean {
    return this.modo === 1
  }

  override cuadro(): void {
    this.time2++
    this.sinVer++
    if (this.sinGranada > 0) this.sinGranada--
    if (this.tGranada > 0) {
      this.tGranada--
      // Nobody gives up while it is in the air.
      this.J.alertaExterna(this.J.com.alerta)
    }
    if (this.avisado > 0) this.avisado--
    if (this.tTirador > 0) this.tTirador--
    let max = 0
    this.enPie.length = 0
    for (let i = 0; i < this.nVigias; i++) {
      const v = this.vigias[i]
      if (v.f4 === 2 && v.z?.listo && !v.z.oculto && enPie(v.z)) this.enPie.push(v.z)
      if (v.f4 === 2 && v.z) max = Math.max(max, v.z.alerta)
      else if (v.z) this.reviviendo(v, this.volvieron < REFUERZOS ? Infinity : 0, this.alVolver)
    }
    this.decidir()
    if (this.flag === FLAG.calma || this.flag === FLAG.aviso) this.escuchar()
    this.sonidos()
    this.alertas(max)
    this.f10C = 0
    this.time++
  }

  private decidir(): void {
    const { modo } = this.J.com
    const { flag } = this
    if (modo === 0 && this.modo === 0) this.volvieron = 0
    if (modo === 1 || this.modo === 1) this.poner(this.aqui() ? FLAG.pelea : FLAG.aviso)
    else if (modo === 2) this.poner(flag === FLAG.pelea || flag === FLAG.busca ? FLAG.busca : FLAG.aviso)
    else this.poner(this.avisado > 0 ? FLAG.aviso : FLAG.calma)
    if (this.flag === FLAG.pelea && this.sinVer > PARTE && this.J.com.alerta === 255) {
      // Somebody else has him in sight: a camera, a guard.
      this.visto()
      this.sinVer = 1
    }
  }

  private poner(flag: number): void {
    if (this.flag === flag) return
    this.flag = flag
    this.time2 = 0
    this.tirador = this.flanco = this.indaga = this.cubre = null
    this.buscadas.clear()
    this.mgr.log('escuadra', { tipo: this.tipo, flag: this.flag })
  }

  // ---- who is there

  /** The player is on the squad's storey. */
  private aqui(): boolean {
    const { torre } = this.mgr
    if (!torre) return true
    for (const { z } of this.vigias)
      if (z?.g) return torre.seccionDe(Math.round(z.g.inicioPos.y / MM)) === torre.seccion
    return false
  }

  /** Notes the player's place: somebody has seen him. */
  visto(nav: Navegador | null = this.enPie[0]?.nav() ?? null): void {
    this.sinVer = 0
    const { jugador } = this
    const { position } = this.J.ctx.rig
    jugador.pos.copy(position)
    jugador.map = this.mgr.torre?.seccion ?? 0
    const n = nav?.zonaOCercana(position) ?? -1
    jugador.addr = n < 0 ? 0xffff : n | (n << 8)
  }
  /** One of his has found the player, and shouts. */
  alarma(z: Zako): void {
    this.visto(z.nav())
    this.modo = 1
    this.alerta = 255
    this.poner(FLAG.pelea)
  }

  // ---- ears

  private escuchar(): void {
    if (this.falta > 0 && --this.falta === 0) this.indagar(this.caido)
    const { ruido } = this.J
    const lejos = alcanceDe(ruido.p).escuadras * MM
    if (lejos === 0 || ruido.len === 0 || ruido.pos.distanceToSquared(this.ruido) < 1) return
    const { y } = this.enPie[0]?.g?.inicioPos ?? this.ruido
    const aqui = Math.abs(ruido.pos.y - y) < MISMO_PISO
    const fuerte = ruido.p >= RUIDO.DISPARO
    if (!aqui && !fuerte) return
    const oye = this.masCerca(ruido.pos, null)
    if (!oye || lejosDe(oye, ruido.pos) > lejos) return
    if (aqui) this.indagar(ruido.pos)
    else {
      this.ruido.copy(ruido.pos)
      if (this.flag === FLAG.calma) oye.g!.pad.sound = VOZ.RUIDO
      this.avisado = AVISADO
    }
  }

  private masCerca(p: Vector3, salvo: Zako | null): Zako | null {
    let quien: Zako | null = null
    let menos = Infinity
    for (const z of this.enPie) {
      // Whoever has the stairs stays there if he can.
      const d = lejosDe(z, p) + (guardaPuesto(z) ? MEJOR_OTRO : 0)
      if (z === salvo || d >= menos) continue
      menos = d
      quien = z
    }
    return quien
  }

  /** One goes to look, another covers him. */
  indagar(p: Vector3): void {
    this.ruido.copy(p)
    this.indaga = this.masCerca(p, null)
    this.cubre = this.indaga && this.masCerca(p, this.indaga)
  }

  // ---- fire and movement

  /** True when it is his turn to fire. */
  pedirFuego(z: Zako): boolean {
    const { tirador } = this
    if (tirador && tirador !== z && this.tTirador > 0 && tirador.listo && enPie(tirador)) return false
    if (!tirador && this.tTirador > 0) return false
    if (tirador !== z) this.tTirador = TURNO
    this.tirador = z
    return true
  }
  soltarFuego(z: Zako): void {
    if (this.tirador !== z) return
    this.tirador = null
    this.tTirador = PAUSA
  }

  /** Whoever is furthest from the player goes round, while others keep him busy. */
  vaPorElFlanco(z: Zako): boolean {
    if (this.flanco?.listo && enPie(this.flanco)) return this.flanco === z
    let n = 0
    let lejos: Zako | null = null
    for (const x of this.enPie) {
      n++
      if (!guardaPuesto(x) && x !== this.yaFue && (!lejos || x.ovDis > lejos.ovDis)) lejos = x
    }
    if (n < 2 || lejos !== z) return false
    this.flanco = z
    return true
  }

  /** He is there, or there is no way: the next time somebody else goes. */
  acabaFlanco(z: Zako): void {
    if (this.flanco === z) this.flanco = null
    this.yaFue = z
  }

  /** A zone beside the player to which the others don't look; −1 when there is none. */
  zonaFlanco(z: Zako): number {
    const nav = z.nav()
    const { pos } = this.jugador
    const otro = this.masCerca(pos, z)
    const de = otro ? direccionDe(otro.g!.o.position.x - pos.x, otro.g!.o.position.z - pos.z) : 0
    const yo = nav.zonaOCercana(z.g!.o.position)
    let mejor = -1
    let nota = 700
    for (let i = 0; i < nav.zonas.length; i++) {
      const { p } = nav.zonas[i]
      const d = Math.hypot(p.x - pos.x, p.z - pos.z)
      if (d < FLANCO.cerca || d > FLANCO.lejos || Math.abs(p.y - pos.y) > 1.5) continue
      const saltos = nav.ruta(yo, i)
      const n = difAbs(direccionDe(p.x - pos.x, p.z - pos.z), de) - saltos * 60
      if (saltos === 255 || n <= nota) continue
      nota = n
      mejor = i
    }
    return mejor
  }

  /** The nearest zone of his storey that nobody has searched. */
  zonaBusqueda(z: Zako): number {
    const { zonas } = z.nav()
    const p = z.g!.o.position
    let mejor = -1
    let menos = Infinity
    for (let i = 0; i < zonas.length; i++) {
      if (this.buscadas.has(i) || Math.abs(zonas[i].p.y - p.y) > 1.5) continue
      // From where he was last seen outwards.
      const d = zonas[i].p.distanceTo(p) + zonas[i].p.distanceTo(this.jugador.pos) * 0.7
      if (d >= menos) continue
      menos = d
      mejor = i
    }
    if (mejor < 0) this.buscadas.clear()
    else this.buscadas.add(mejor)
    return mejor
  }

  // ---- what happens to his soldiers

  override alDaño = (z: Zako): void => {
    if (this.flag !== FLAG.pelea && z.g!.vital > 0 && !z.g!.capturado) this.indagar(this.J.ctx.rig.position)
  }
  override alMatar = (z: Zako): void => {
    this.caido.copy(z.g!.o.position)
    this.falta = FALTA
  }
}

export const enPie = ({ g }: Zako): boolean =>
  g !== null &&
  !g.inactivo &&
  (g.accion === 'quieto' ||
    g.accion === 'camina' ||
    g.accion === 'apunta' ||
    g.accion === 'culatazo' ||
    g.accion === 'sorpresa' ||
    g.accion === 'agachadoRuido')

/** "P": he holds the stairs, whatever happens. */
export const guardaPuesto = (z: Zako): boolean => z.area === 80

const lejosDe = (z: Zako, p: Vector3): number => z.g!.o.position.distanceTo(p)
