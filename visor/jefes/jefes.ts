// The encounters and characters of one stage. Their manager steps them with the rules, and keeps what they share:
// bullets, voices, the display, timed effects, meshes for rays, and how a fight ends.
import {
  AdditiveBlending,
  Color,
  type Mesh,
  type Object3D,
  Sprite,
  SpriteMaterial,
  type Vector3,
} from 'three'
import type { Armas } from '../armas'
import { hex4 } from '../comun/hash'
import { mensajeDe, registrarError } from '../comun/registro'
import { FPS } from '../comun/unidades'
import { type Juego, sonido } from '../juego'
import { prepararRejillas } from '../rayos_camara'
import type { Valor } from '../vocast_zsl'
import { Balas } from './balas'
import { texturaChispa } from './cuerpo'
import { engancharArmas, engancharJuego } from './enganches'
import { HudJefes } from './hud'
import type { Jefe } from './jefe'
import { type Choque, cruzar, Mallas } from './mallas'
import type { Sistema } from './persecucion/jeep_base'
import type {
  Blanco,
  ContextoJefes,
  EfectoJefes,
  PantallaJefes,
  Participante,
  Soltable,
  TomaJefe,
  Victoria,
} from './tipos'
import { type OpcionesVictoria, victoria, victoriaProc } from './victoria'
import { type Flujo, type SubJefe, subDeLinea, type VoiceSys } from './voces'

/** Walls that guards pass: bullets fly through them, too. */
const SIN_GUARDIAS = 2

const sinPantalla = (): PantallaJefes => ({
  sub: null,
  negro: 0,
  blanco: 0,
  cine: 0,
  oculto: false,
  dibujar() {},
  destruir() {},
})

/** Whoever runs may change the list that is gone through: a reused copy stands for it. */
function copiar<T>(lista: readonly T[], en: T[]): readonly T[] {
  en.length = 0
  for (const x of lista) en.push(x)
  return en
}

const NADIE: Blanco[] = []

/** Empties the list. Whoever fails at going doesn't hold up the others. */
export function soltar(cosas: Soltable[], cuando = 'tear-down'): void {
  for (const c of cosas.splice(0)) {
    try {
      c.destruir()
    } catch (e) {
      registrarError('jefes', `${cuando}: ${mensajeDe(e)}`)
    }
  }
}

export class Jefes {
  /** Its stage stands. */
  vivo = true
  /** Encounters and characters; what all characters share comes first. */
  readonly lista: Participante[] = []
  /** Steps since the start. */
  frame = 0
  fx: EfectoJefes[] = []
  readonly mundo: Object3D
  readonly balas: Balas
  readonly hud: PantallaJefes
  /** Picture of the clock that counts down; null while none does. */
  reloj: HTMLCanvasElement | null = null
  /** The script's list of voices, and the stream that it speaks through. */
  voicesys: VoiceSys | null = null
  flujo: Flujo | null = null

  /** A stun grenade went off just before this step; and since it. */
  stun = false
  stunSig = false
  /** Middle of the blast that is being dealt, m. */
  explosionActual: Vector3 | null = null
  aturdiendo = false
  /** `m1` bits of the grenade that is going off. */
  flagsBomba = 0
  /** The other playable character strikes: set by whoever plays him. */
  golpeVessik: 'rayo' | 'espada' | null = null

  /** −2: the fight is lost and the player lives. Above 0: voices end for good. */
  timerGO = 0
  mostrarBarras = true
  ganado: Victoria | null = null
  /** Where the player is held when the page doesn't hold him. */
  congelado: Vector3 | null = null
  /** State of the chase that goes on here: encounters that take part in it find it. */
  __jeepSis: Sistema | null = null
  /** Holds the game's camera while it answers. */
  camaraEspecial: (() => TomaJefe | null) | null = null

  /** Collision group of the fight; all when it isn't set. */
  grupoHzd: number | undefined
  /** Released with the stage; and those made at its entry, which go when the script restarts. */
  readonly extras: Soltable[] = []
  extrasEntrada: Soltable[] = []

  /** What runs now: the rules' step, the player's part of it, a grab. */
  enCuadro = false
  enOrvek = false
  sinJefes = false

  private readonly mallas = new Mallas()
  /** Lists of this step. */
  private readonly turno: Participante[] = []
  private readonly turnoFx: EfectoJefes[] = []
  private readonly vivos: Participante[] = []
  private readonly chispas: Sprite[] = []
  private readonly libres: Sprite[] = []

  /** The encounters of these rules. Later calls add to what the first one knew. */
  static de(J: Juego, ctx: ContextoJefes = {}): Jefes {
    const hay = jefesDe(J)
    if (!hay) return new Jefes(J, ctx)
    if (hay.ctx !== ctx) Object.assign(hay.ctx, ctx)
    return hay
  }

  constructor(
    readonly J: Juego,
    readonly ctx: ContextoJefes,
  ) {
    J.__jefes = this
    this.mundo = ctx.mundo ?? J.ctx.mundo
    this.balas = new Balas(this)
    this.hud = typeof document === 'undefined' ? sinPantalla() : new HudJefes()
    engancharJuego(this)
    this.engancharArmas(ctx.armas)
  }

  engancharArmas(A: Armas | null | undefined): void {
    engancharArmas(this, A)
  }

  // ---- who takes part

  agregar<P extends Participante>(j: P): P {
    this.lista.push(j)
    return j
  }
  /** Those that can be hit now, as the rules see them. */
  blancos(): Blanco[] {
    let hay = NADIE
    for (const j of this.lista) {
      if (!j.vivo || !j.blanco || !j.o || !j.proxy) continue
      if (hay === NADIE) hay = []
      hay.push(j.proxy)
    }
    return hay
  }
  alExplotar(p: Vector3): void {
    for (const j of [...this.lista]) j.alExplotar?.(p)
  }

  // ---- walls; mm

  prepararParedes(): void {
    this.mallas.vaciar()
  }
  /** `grupo` below 0: all. Walls that share a bit with `filtro` are left out. */
  malla(grupo = -1, filtro = 0): Mesh {
    return this.mallas.malla(this.J.ctx.hz, grupo, filtro)[0]
  }
  /** First wall or floor on the way. */
  pared(
    origen: Vector3,
    dir: Vector3,
    largo: number,
    grupo = this.grupoHzd ?? -1,
    filtro = 0,
  ): Choque | null {
    return cruzar(this.mallas.malla(this.J.ctx.hz, grupo, filtro), origen, dir, largo)
  }
  /** Builds what bullets ask, so that the first shot needn't wait for it. */
  adelantarRayos(): void {
    prepararRejillas([this.malla(this.grupoHzd ?? -1, SIN_GUARDIAS)])
  }
  paredBala(origen: Vector3, dir: Vector3, largo: number): Choque | null {
    return this.pared(origen, dir, largo, this.grupoHzd ?? -1, SIN_GUARDIAS)
  }

  // ---- effects

  /** Metres. */
  se(id: number, pos: Vector3 | null = null, modo: string | null = null): void {
    if (this.ctx.se) this.ctx.se(id, pos, modo)
    else sonido(id, pos)
  }
  /** Runs `fn` in each of the next `dur` steps, the first time with 1. */
  efecto(dur: number, fn: (t: number) => void, fin?: () => void): void {
    this.fx.push({ t: 0, dur, fn, fin })
  }
  chispa(p: Vector3, escala = 0.3, cuadros = 3, color = 0xffffff): void {
    const s = this.libres.pop() ?? this.nuevaChispa()
    s.position.copy(p)
    s.scale.setScalar(escala)
    s.material.color.set(color)
    s.material.opacity = 1
    this.mundo.add(s)
    this.efecto(
      cuadros,
      t => {
        s.material.opacity = 1 - t / cuadros
      },
      () => {
        s.removeFromParent()
        this.libres.push(s)
      },
    )
  }
  private nuevaChispa(): Sprite {
    const s = new Sprite(
      new SpriteMaterial({
        map: texturaChispa(),
        color: new Color(),
        blending: AdditiveBlending,
        depthWrite: false,
      }),
    )
    s.userData.sinColision = true
    s.raycast = () => {}
    this.chispas.push(s)
    return s
  }

  // ---- the player and his game

  /** `quien` holds him until he lets go himself. */
  congelar(si: boolean, quien?: string): void {
    if (this.ctx.congelar) this.ctx.congelar(si, quien)
    else this.congelado = si ? this.J.ctx.rig.position.clone() : null
  }
  /** 0 while the fight goes on. */
  gameOverTimer(): number {
    return this.timerGO || (this.J.muerto ? -1 : 0)
  }
  /** The fight is lost: `motivo` is what the player reads. */
  gameOver(motivo?: string): void {
    const { J, ctx } = this
    if (J.muerto) return
    J.muerto = true
    if (ctx.gameOver) ctx.gameOver(motivo)
    else J.ctx.gameOver?.()
  }

  // ---- the script, and the end of a fight

  /** True when a procedure of the stage script ran. */
  correrProc(pid: number, args: readonly Valor[] = []): boolean {
    if (!(pid > 0)) return false
    const { procGuion, guion } = this.ctx
    if (procGuion) return !!procGuion(pid, args)
    if (!guion?.script || !Object.hasOwn(guion.script.procs, hex4(pid & 0xffff))) return false
    guion.correrProc(pid, args)
    return true
  }
  victoria(j: Pick<Jefe, 'actor'>, info: Victoria, op: OpcionesVictoria = {}): void {
    victoria(this, j, info, op)
  }
  victoriaProc(j: Pick<Jefe, 'actor'>, info: Victoria): void {
    victoriaProc(this, j, info)
  }

  subtitulo(): SubJefe | null {
    return this.flujo && this.ctx.subtitulos !== false ? subDeLinea(this.flujo.lineaSub()) : null
  }

  // ---- one step

  cuadro(): void {
    this.frame++
    this.stun = this.stunSig
    this.stunSig = false
    if (this.congelado) this.J.ctx.rig.position.copy(this.congelado)
    this.voicesys?.cuadro(this.gameOverTimer())
    for (const j of copiar(this.lista, this.turno)) if (j.vivo && j.listo) j.cuadro()
    this.balas.cuadro()
    this.cuadroEfectos()
    const { vivos } = this
    vivos.length = 0
    for (const j of this.lista) if (j.vivo && j.listo) vivos.push(j)
    for (const j of vivos) j.dibujar()
    this.hud.sub = this.subtitulo()
    this.hud.dibujar(vivos, this.mostrarBarras)
  }

  /** The rules step 30 times a second, pictures come more often. */
  suavizar(): void {
    const parte = Math.min(1, this.J.acum * FPS)
    for (const j of this.lista) if (j.vivo && j.listo) j.suavizar?.(parte)
  }

  /** Tells all who fight here: see `Participante`. */
  cambioDeMano(): void {
    for (const j of this.lista) if (j.vivo && j.listo) j.cambioDeMano?.()
  }

  private cuadroEfectos(): void {
    for (const e of copiar(this.fx, this.turnoFx)) {
      e.t++
      e.fn?.(e.t)
      if (e.t < e.dur) continue
      const i = this.fx.indexOf(e)
      if (i < 0) continue
      this.fx.splice(i, 1)
      e.fin?.()
    }
  }

  destruir(): void {
    this.vivo = false
    soltar(this.lista)
    this.balas.destruir()
    this.voicesys?.destruir()
    this.voicesys = null
    for (const e of this.fx.splice(0)) e.fin?.()
    this.fx.length = 0
    soltar(this.extras)
    this.hud.destruir()
    this.mallas.vaciar()
    for (const s of this.chispas.splice(0)) {
      s.removeFromParent()
      s.material.dispose()
    }
    this.libres.length = 0
  }
}

/** The encounters of these rules, if the stage has any. */
export const jefesDe = (J: Juego | null | undefined): Jefes | null =>
  J?.__jefes instanceof Jefes ? J.__jefes : null
