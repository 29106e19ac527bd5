// The chase on the truck road: two trucks after the player, one after the other. Sacks of salt under their wheels end
// it, and so do patience and good cover: where the valley begins, the company's road is over.
import type { Object3D } from 'three'
import {
  BalaJeep,
  Blanco,
  cuadroBalas,
  cuadroEfectos,
  LADO,
  largo3,
  nearSpeed,
  nuevoSistema,
  P,
  type ParedJeep,
  poner,
  type Recursos,
  soltarSistema,
  T,
  type V,
  V3,
} from '../persecucion/jeep_base'
import { type Acto, Camion, GENIOS } from './camion'
import { mm, PLATAFORMA } from './medidas'
import { Saco } from './sacos'

/** The world goes by at this pace, and gets there by so much more a step. */
const MARCHA = { entera: mm(0.44), gana: mm(0.004) } as const
/** Steps until the first truck and between the two; and those of the whole road. */
const ANTES = 60
const ENTRE = 75
const CAMINO_LARGO = 95 * 30
/** Half as tall as he is, by posture: standing, crouched, prone. */
const ALTOS = [0.87, 0.43, 0.2]
const CUERPO = mm(0.24)
/** Steps for which nothing more hits him: one burst, one wound. */
const PERDONA = 40
/** Of the gunner's rifle: his shots reach the cabin's wall. */
const ESCALA = 0.75
/** Steps until the next sack lies ready on a heap, and how many of them can be on the road at once. */
const REPONE = 45
const SACOS = 9
/** This much of the bed, from the tailgate on, is swept when a truck rams it. */
export const BARRE = mm(PLATAFORMA.cola + 2.1)

export interface OyenteCaza {
  actua(a: Acto, c: Camion): void
  dispara(boca: V): void
  /** A shot has found the player. */
  herido(en: V): void
  /** A truck rams; `cerca`: he stands where it throws him over. */
  choca(cerca: boolean): void
  golpeado(c: Camion): void
  moja(c: Camion): void
  revienta(s: Saco): void
  /** The road is over: so many trucks float. */
  fin(flotan: number): void
}

export interface Tirador {
  rec: Recursos
  raiz: Object3D
  pared?: ParedJeep
}

export class Caza {
  readonly sis = nuevoSistema()
  readonly sacos: readonly Saco[]
  /** Who hunts him now. */
  camion: Camion | null = null
  corre = false
  acabada = false
  flotan = 0
  /** Steps since it began. */
  t = 0
  private vienen = 0
  private espera = ANTES
  private perdona = 0
  /** By heap: steps until it has a sack again. */
  readonly falta = [0, 0, 0]
  readonly pies = V3()
  private readonly medio = V3()
  private readonly orvek: Blanco

  constructor(
    private readonly dificultad: number,
    private readonly oyente: OyenteCaza,
    private readonly tirador: Tirador,
  ) {
    const { sis } = this
    this.orvek = new Blanco(sis, T.POWER | T.SEEK, LADO.ORVEK, V3(), {
      alGolpe: (_, bala) => this.alcanzado(bala.center),
    }).power(P.CONST, 0, 1, 0)
    this.sacos = Array.from({ length: SACOS }, () => new Saco(sis, s => oyente.revienta(s)))
    sis.actores.push(...this.sacos)
  }

  empezar(): void {
    this.corre = true
  }
  /** False when there is none to throw. */
  echar(monton: number): boolean {
    const saco = this.sacos.find(s => !s.suelto)
    if (this.acabada || !saco || this.falta[monton] !== 0) return false
    this.falta[monton] = REPONE
    saco.echar(monton)
    return true
  }

  /** A sack is on its way on a lane, before the truck there. */
  hay(carril: number): boolean {
    const z = this.camion?.p.z ?? 0
    return this.sacos.some(s => s.suelto && s.monton === carril && s.p.z > z)
  }

  private alcanzado(en: V): void {
    if (this.perdona > 0) return
    this.perdona = PERDONA
    this.oyente.herido(en)
  }

  /** One step of the rules. `pies`: where the player stands. */
  paso(pies: V, postura: number): void {
    const { sis } = this
    sis.frame++
    poner(sis.pos, sis.posSiguiente)
    if (this.corre && !this.acabada) this.dirigir()
    for (const a of sis.actores) a.act()
    cuadroBalas(sis)
    cuadroEfectos(sis)
    // His truck drives on, and he stands on it.
    sis.posSiguiente.z = nearSpeed(sis.posSiguiente.z, -MARCHA.entera, MARCHA.gana)
    this.ponerse(pies, ALTOS[postura] ?? ALTOS[0])
    if (this.perdona > 0) this.perdona--
    for (let i = 0; i < this.falta.length; i++) if (this.falta[i] > 0) this.falta[i]--
  }

  private ponerse(pies: V, medio: number): void {
    const { size } = this.orvek
    size.x = size.z = CUERPO
    size.y = mm(medio)
    poner(this.pies, pies)
    poner(this.medio, pies).y += size.y
    this.orvek.mover(this.medio)
  }

  private dirigir(): void {
    this.t++
    const { camion } = this
    if (camion?.fuera) this.despedir(camion)
    if (this.camion) {
      if (this.t === CAMINO_LARGO) this.camion.rendir()
      return
    }
    if (this.vienen === GENIOS.length || this.t >= CAMINO_LARGO) this.acabar()
    else if (--this.espera <= 0) this.llamar()
  }
  private despedir(c: Camion): void {
    if (c.acto === 'cae') this.flotan++
    const { actores } = this.sis
    actores.splice(actores.indexOf(c), 1)
    c.destruir()
    this.camion = null
    this.espera = ENTRE
  }
  private llamar(): void {
    const { sis, oyente } = this
    const c: Camion = new Camion(sis, GENIOS[this.vienen++], this.dificultad, this, {
      actua: a => oyente.actua(a, c),
      tira: (boca, a) => this.tirar(boca, a),
      choca: () => oyente.choca(this.pies.z < BARRE),
      golpeado: () => oyente.golpeado(c),
      moja: () => oyente.moja(c),
    })
    sis.actores.push(c)
    this.camion = c
    oyente.actua('viene', c)
  }
  private acabar(): void {
    this.acabada = true
    this.oyente.fin(this.flotan)
  }

  private tirar(boca: V, a: V): void {
    const { rec, raiz, pared } = this.tirador
    const d = V3(a.x - boca.x, a.y - boca.y, a.z - boca.z)
    const l = largo3(d) || 1
    const dir = V3(d.x / l, d.y / l, d.z / l)
    new BalaJeep(this.sis, rec, raiz, boca, dir, LADO.ENEMIGO, {
      escala: ESCALA,
      conPared: true,
      pared,
    })
    this.oyente.dispara(boca)
  }

  soltar(): void {
    soltarSistema(this.sis)
  }
}
