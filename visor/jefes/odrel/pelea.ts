// The fight itself, without a picture: what Odrel does in each step of 1/30 s, where it hurts, and what a turned
// wheel does to him. Places are millimetres.
//
// He has three ways to fight, one after the other: steam through the grates, water down the channels, and his own
// key in the dark. The first two need pressure in a pipe, and that pipe's wheel shakes as long as it lasts: whoever
// turns it then sends everything back to him. In the dark he has left his levers, and every wheel is free.
import { limitar } from '../../comun/unidades'
import type { Lugar, Planta } from './planta'

export const FASE = { espera: 0, vapor: 1, agua: 2, llave: 3, vencido: 4, hablado: 5 } as const
export type Fase = (typeof FASE)[keyof typeof FASE]

/** What he does; his body shows it. */
export type Hace =
  'mira' | 'tira' | 'sopla' | 'gira' | 'corre' | 'arrodilla' | 'apaga' | 'persigue' | 'alza' | 'pega' | 'saca'

/** The player's feet. */
export interface Pies extends Lugar {
  y: number
}

/** What reaches the player. */
export type Mal = 'vapor' | 'agua' | 'llave'

/** A grate or a channel: it warns, then it hurts. */
export interface Boca {
  estado: 'quieta' | 'avisa' | 'abierta'
  /** Steps in this state. */
  t: number
  /** The player opened it: it harms only Odrel. */
  ajena: boolean
}

/** Told as it happens: sounds, lights and the stage's story follow from it. */
export interface Oyente {
  avisa(que: 'vapor' | 'agua' | 'llave', i: number): void
  abre(que: 'vapor' | 'agua' | 'llave', i: number): void
  /** A wheel is under pressure, or no more. */
  presion(rueda: number, si: boolean): void
  /** His own plant has struck him. */
  alcanzado(que: 'vapor' | 'agua'): void
  /** A sluice is shut again. */
  cierra(canal: number): void
  alPasar(f: Fase): void
  /** Moves him out of walls. */
  apartar?(p: Lugar): void
}

/** Six turns of a wheel at the right time. */
export const VIDA = 960
const VALVULA = VIDA / 6
/** Life at which each phase ends, by phase. */
const FIN = [VIDA, (VIDA * 2) / 3, VIDA / 3, 0, 0, 0] as const

/** Steps. Every warning gives at least a second. */
const T = {
  respira: 50,
  aviso: { vapor: 38, agua: 44, llave: 32 },
  sopla: 38,
  entreSoplos: 14,
  soplos: 3,
  corre: 66,
  entreOlas: 42,
  olas: 2,
  /** On his knees: longer when a word could end it. */
  arrodilla: 80,
  escucha: 150,
  apaga: 70,
  pega: 9,
  saca: 50,
  /** Steam of a wheel that the player turned, and until the wheel can be turned again. */
  ajeno: { aviso: 8, sopla: 34, otra: 90 },
} as const

/** His two pipes: the gesture that warns of a blow, the blow, and how many there are before he breathes again. */
const TANDA = {
  vapor: { gesto: 'tira', golpe: 'sopla', dura: T.sopla + T.entreSoplos, veces: T.soplos },
  agua: { gesto: 'gira', golpe: 'corre', dura: T.corre + T.entreOlas, veces: T.olas },
} as const

/** How far steam reaches round its grate, and how much further when all the pressure goes there. */
export const VAPOR = 1700
export const VAPOR_AJENO = 2300
/** Half the way over which a channel's water sweeps, and mm that its front runs in a step. */
export const OLA = 1250
const FRENTE = 420
/** He strikes at this distance, as far, and so wide. */
const LLAVE = { cerca: 1900, alcance: 2300, coseno: 0.5 } as const
const PASO = 50
/** Higher than this the player stands on the gallery. */
const ARRIBA = 1200
/** Something stands in his way: so many steps he goes round it, by this angle. */
const RODEO = { pasos: 24, cos: Math.cos(1.2), sen: Math.sin(1.2) } as const
/** Whoever comes so near while he is on his knees wants to talk, after so many steps. */
const HABLA = { cerca: 1900, espera: 24 } as const

const lejos = (a: Lugar, b: Lugar): number => Math.hypot(a.x - b.x, a.z - b.z)
const cercano = (de: readonly Lugar[], p: Lugar): number =>
  de.reduce((mejor, q, i) => (lejos(q, p) < lejos(de[mejor], p) ? i : mejor), 0)

const nuevaBoca = (): Boca => ({ estado: 'quieta', t: 0, ajena: false })

export class Pelea {
  fase: Fase = FASE.espera
  vida = VIDA
  hace: Hace = 'mira'
  /** Steps in what he does. */
  t = 0
  /** Where he stands, and where he looks. */
  readonly p: Lugar
  readonly mira: Lugar = { x: 0, z: 0 }
  readonly rejas: readonly Boca[]
  readonly canales: readonly Boca[]
  /** The wheel under pressure; −1 none. */
  viva = -1
  /** A wheel that was turned before its pressure came, and the steps for which it stays so. */
  private girada = -1
  private aguanta = 0
  /** Steps until each wheel can be turned again. */
  private readonly cansada: number[]
  /** Blows left before he breathes. */
  private quedan = 0
  private turno = 0
  /** He stands on his gallery, or goes there; and the next place on the way between it and the floor, −1 none. */
  private arriba = true
  private tramo = -1
  private rodeo = 0
  /** The story says so: he would listen. */
  escucharia = false
  private juntos = 0

  constructor(
    readonly planta: Planta,
    private readonly dice: Oyente,
  ) {
    this.p = { ...planta.camino[0] }
    this.rejas = planta.rejas.map(nuevaBoca)
    this.canales = planta.canales.map(nuevaBoca)
    this.cansada = planta.ruedas.map(() => 0)
  }

  get sigue(): boolean {
    return this.fase > FASE.espera && this.fase < FASE.vencido
  }
  /** On his knees: he can be hurt, and spoken to. */
  get caido(): boolean {
    return this.hace === 'arrodilla'
  }
  empezar(): void {
    if (this.fase === FASE.espera) this.pasar(FASE.vapor)
  }

  private hacer(que: Hace): void {
    this.hace = que
    this.t = 0
  }

  private pasar(f: Fase): void {
    this.fase = f
    this.aguanta = 0
    this.soltarPresion()
    this.aquietar()
    this.hacer(f === FASE.llave ? 'apaga' : 'mira')
    this.dice.alPasar(f)
  }

  // ---------------------------------------------------------------- a step

  paso(orvek: Pies): void {
    if (!this.sigue) return
    this.t++
    for (let i = 0; i < this.cansada.length; i++) if (this.cansada[i] > 0) this.cansada[i]--
    this.cuadroBocas()
    if (this.aguanta > 0 && this.aguanta-- && this.girada === this.viva) this.girar(this.viva)
    if (this.caido) this.deRodillas(orvek)
    else if (this.conLlave(orvek) || this.defiende(orvek)) return
    else if (this.fase === FASE.vapor) this.conPresion(orvek, 'vapor')
    else if (this.fase === FASE.agua) this.conPresion(orvek, 'agua')
    else this.enLoOscuro(orvek)
  }

  private cuadroBocas(): void {
    for (let i = 0; i < this.rejas.length; i++) if (this.rejas[i].estado !== 'quieta') this.cuadroReja(i)
    for (let i = 0; i < this.canales.length; i++) {
      const b = this.canales[i]
      if (b.estado === 'quieta') continue
      b.t++
      if (b.estado === 'avisa' && b.t >= T.aviso.agua) this.abrir(b, 'agua', i)
      else if (b.estado === 'abierta' && b.t >= T.corre) this.cerrar(b, i)
    }
  }
  private cuadroReja(i: number): void {
    const b = this.rejas[i]
    b.t++
    if (b.estado === 'avisa') {
      if (b.t >= (b.ajena ? T.ajeno.aviso : T.aviso.vapor)) this.abrir(b, 'vapor', i)
      return
    }
    if (b.ajena && !this.caido && lejos(this.planta.rejas[i], this.p) < VAPOR_AJENO) this.alcanzar('vapor')
    if (b.t >= (b.ajena ? T.ajeno.sopla : T.sopla)) b.estado = 'quieta'
  }
  private cerrar(b: Boca, i: number): void {
    if (b.estado === 'abierta') this.dice.cierra(i)
    b.estado = 'quieta'
  }
  /** All that he opened. */
  private aquietar(): void {
    for (const b of this.rejas) if (!b.ajena) b.estado = 'quieta'
    this.canales.forEach((b, i) => {
      this.cerrar(b, i)
    })
  }

  private avisar(b: Boca, que: 'vapor' | 'agua', i: number, ajena = false): void {
    b.estado = 'avisa'
    b.t = 0
    b.ajena = ajena
    this.dice.avisa(que, i)
  }
  private abrir(b: Boca, que: 'vapor' | 'agua', i: number): void {
    b.estado = 'abierta'
    b.t = 0
    this.dice.abre(que, i)
  }

  private mirar(a: Lugar): void {
    this.mira.x = a.x
    this.mira.z = a.z
  }

  // ---------------------------------------------------------------- pressure

  /** A pipe fills: its wheel is one that the player has to walk to, but can reach. */
  private darPresion(orvek: Lugar, sirve: (r: Lugar) => boolean): void {
    const { ruedas } = this.planta
    const cerca = cercano(ruedas, orvek)
    const otras = ruedas.flatMap((r, i) => (i !== cerca && sirve(r) ? i : []))
    const lista = otras.length ? otras : ruedas.flatMap((_, i) => (i === cerca ? [] : i))
    this.viva = lista[this.turno++ % lista.length] ?? cerca
    this.dice.presion(this.viva, true)
  }
  private soltarPresion(): void {
    if (this.viva < 0) return
    const i = this.viva
    this.viva = -1
    this.dice.presion(i, false)
  }

  /** True when the wheel did something, or will: turned without pressure it waits for that `aguanta` steps. */
  girar(rueda: number, aguanta = 0): boolean {
    if (!this.sigue || !(rueda in this.cansada)) return false
    if (this.fase === FASE.llave) {
      if (this.cansada[rueda] || this.hace === 'apaga') return false
      this.cansada[rueda] = T.ajeno.otra
      this.avisar(this.rejas[rueda], 'vapor', rueda, true)
      return true
    }
    this.aguanta = 0
    if (rueda !== this.viva) {
      this.girada = rueda
      this.aguanta = aguanta
      return aguanta > 0
    }
    this.alcanzar(this.fase === FASE.vapor ? 'vapor' : 'agua')
    return true
  }
  /** In the dark: which wheels have steam. */
  libre(rueda: number): boolean {
    return this.fase === FASE.llave ? this.hace !== 'apaga' && !this.cansada[rueda] : rueda === this.viva
  }

  // ---------------------------------------------------------------- what strikes him

  private alcanzar(que: 'vapor' | 'agua'): void {
    this.soltarPresion()
    this.aquietar()
    this.dice.alcanzado(que)
    this.juntos = 0
    this.hacer('arrodilla')
    this.restar(VALVULA)
  }

  /** Weapons and fists. They never take him past the end of a phase in one blow. */
  herir(puntos: number): void {
    if (!this.sigue || this.hace === 'apaga') return
    // Who strikes a man on his knees gets no word out of him.
    if (this.caido) this.hacer('mira')
    this.restar(puntos)
  }

  private restar(puntos: number): void {
    const fin = FIN[this.fase]
    this.vida = Math.max(fin, this.vida - puntos)
    if (this.vida > fin || this.caido) return
    this.seguir()
  }
  private seguir(): void {
    const otra = this.fase === FASE.vapor ? FASE.agua : this.fase === FASE.agua ? FASE.llave : FASE.vencido
    this.pasar(otra)
  }

  private deRodillas(orvek: Pies): void {
    this.mirar(orvek)
    const cerca = this.escucharia && this.junto(orvek, HABLA.cerca)
    this.juntos = cerca ? this.juntos + 1 : 0
    if (this.juntos >= HABLA.espera) {
      this.pasar(FASE.hablado)
      return
    }
    // Beaten: he stays down only as long as a word may still come.
    if (this.t < (this.escucharia ? T.escucha : T.arrodilla)) return
    if (this.vida <= FIN[this.fase]) this.seguir()
    else this.hacer(this.fase === FASE.llave ? 'persigue' : 'mira')
  }

  // ---------------------------------------------------------------- steam and water

  private conPresion(orvek: Lugar, que: 'vapor' | 'agua'): void {
    const { gesto, golpe, dura, veces } = TANDA[que]
    this.mirar(orvek)
    if (this.hace === 'mira') {
      if (this.t < T.respira) return
      this.quedan = veces
      // The way to the wheel leads through water.
      this.darPresion(orvek, r => que === 'vapor' || this.cruzaCanal(r, orvek))
      this.atacar(orvek, que)
    } else if (this.hace === gesto) {
      if (this.t >= T.aviso[que]) this.hacer(golpe)
    } else if (this.t >= dura) {
      if (--this.quedan > 0) this.atacar(orvek, que)
      else {
        this.soltarPresion()
        this.hacer('mira')
      }
    }
  }
  private atacar(orvek: Lugar, que: 'vapor' | 'agua'): void {
    if (que === 'vapor') this.soplar(orvek)
    else this.inundar(orvek)
    this.hacer(TANDA[que].gesto)
  }
  private cruzaCanal(a: Lugar, b: Lugar): boolean {
    return this.planta.canales.some(({ x }) => x > Math.min(a.x, b.x) && x < Math.max(a.x, b.x))
  }

  /**
   * Under the player's feet; and by turns before the wheel that he has to reach and half way there. Once he has been
   * struck, in both places at once.
   */
  private soplar(orvek: Lugar): void {
    const { rejas } = this.planta
    const herido = this.vida < VIDA
    const ante = this.quedan % 2 === 1
    this.avisarReja(cercano(rejas, orvek))
    if (herido || ante) this.avisarReja(this.viva)
    if (herido || !ante) this.avisarReja(cercano(rejas, this.medio(orvek)))
  }
  private avisarReja(i: number): void {
    if (this.rejas[i]?.estado === 'quieta') this.avisar(this.rejas[i], 'vapor', i)
  }

  /** Half way from the player to the wheel. */
  private medio(orvek: Lugar): Lugar {
    const r = this.planta.ruedas[this.viva] ?? orvek
    return { x: (orvek.x + r.x) / 2, z: (orvek.z + r.z) / 2 }
  }

  /** The channel nearest to the player, and the one before the wheel. */
  private inundar(orvek: Lugar): void {
    const { canales, ruedas } = this.planta
    const a = this.canalCerca(orvek.x)
    const b = this.canalCerca(ruedas[this.viva]?.x ?? orvek.x)
    this.avisar(this.canales[a], 'agua', a)
    if (b !== a && canales.length > 1) this.avisar(this.canales[b], 'agua', b)
  }
  private canalCerca(x: number): number {
    const { canales } = this.planta
    return canales.reduce((m, c, i) => (Math.abs(c.x - x) < Math.abs(canales[m].x - x) ? i : m), 0)
  }

  /** From where to where the water of a channel reaches now, along z; null while it is quiet. */
  ola(i: number, en: { de: number; a: number }): { de: number; a: number } | null {
    const b = this.canales[i]
    if (b?.estado !== 'abierta') return null
    const { desde, canales } = this.planta
    const { hasta } = canales[i]
    en.a = Math.min(hasta, desde + b.t * FRENTE)
    // It runs off from the sluice on, at the end of its time.
    en.de = limitar(desde + (b.t - T.corre + (hasta - desde) / FRENTE) * FRENTE, desde, hasta)
    return en
  }

  // ---------------------------------------------------------------- his key

  private junto(orvek: Pies, d: number): boolean {
    return orvek.y > ARRIBA === this.arriba && lejos(orvek, this.p) < d
  }

  /** He strikes whoever comes near, wherever he is. True while he is busy with that. */
  private conLlave(orvek: Pies): boolean {
    if (this.hace === 'alza') {
      // He follows with his eyes for the first half; where he looks then he will strike.
      if (this.t < T.aviso.llave / 2) this.mirar(orvek)
      if (this.t < T.aviso.llave) return true
      this.hacer('pega')
      this.dice.abre('llave', 0)
    } else if (this.hace === 'pega') {
      if (this.t >= T.pega) this.hacer('saca')
    } else if (this.hace === 'saca') {
      if (this.t >= T.saca) this.hacer(this.fase === FASE.llave ? 'persigue' : 'mira')
    } else {
      if ((this.hace !== 'mira' && this.hace !== 'persigue') || !this.junto(orvek, LLAVE.cerca)) return false
      this.mirar(orvek)
      this.hacer('alza')
      this.dice.avisa('llave', 0)
    }
    return true
  }

  /** He watches the hand that is armed: when it isn't the same any more, the blow that he aims goes nowhere. */
  despistar(): void {
    if (this.hace === 'alza') this.hacer('saca')
  }

  /** Between two blows he goes to whoever has come up to his gallery, and then back to his levers. */
  private defiende(orvek: Pies): boolean {
    if (this.fase === FASE.llave || this.hace !== 'mira') return false
    const meta = orvek.y > ARRIBA ? orvek : this.planta.camino[0]
    if (lejos(meta, this.p) <= PASO) return false
    this.andar(meta)
    return true
  }

  private enLoOscuro(orvek: Pies): void {
    const { camino } = this.planta
    if (this.hace === 'apaga') {
      this.mirar(orvek)
      if (this.t < T.apaga) return
      this.hacer('persigue')
      this.irse(false)
      return
    }
    const sube = orvek.y > ARRIBA
    if (this.tramo < 0 && sube !== this.arriba) this.irse(sube)
    if (this.tramo < 0) this.andar(orvek)
    else if (this.andar(camino[this.tramo])) {
      this.tramo += this.arriba ? -1 : 1
      // His own place above isn't on the way.
      if (this.tramo === 0 || this.tramo === camino.length) this.tramo = -1
    }
  }
  /** Between gallery and floor there is one way. */
  private irse(arriba: boolean): void {
    this.arriba = arriba
    this.tramo = arriba ? this.planta.camino.length - 1 : 1
  }

  /** True when he is there. */
  private andar(a: Lugar): boolean {
    this.mirar(a)
    const { p } = this
    const d = lejos(a, p)
    if (d <= PASO) return true
    const [dx, dz] = [((a.x - p.x) / d) * PASO, ((a.z - p.z) / d) * PASO]
    const { x, z } = p
    const rodea = this.rodeo > 0 && this.rodeo-- > 0
    p.x += rodea ? dx * RODEO.cos - dz * RODEO.sen : dx
    p.z += rodea ? dx * RODEO.sen + dz * RODEO.cos : dz
    this.dice.apartar?.(p)
    if (!rodea && Math.hypot(p.x - x, p.z - z) < PASO / 2) this.rodeo = RODEO.pasos
    return false
  }

  // ---------------------------------------------------------------- what strikes the player

  private readonly agua = { de: 0, a: 0 }

  /** What hurts whoever stands there now. Steam and water stay on the floor. */
  alcanza(orvek: Pies): Mal | null {
    if (!this.sigue) return null
    const { rejas, canales } = this.planta
    if (orvek.y < ARRIBA / 2) {
      for (let i = 0; i < rejas.length; i++) {
        const b = this.rejas[i]
        if (b.estado === 'abierta' && !b.ajena && lejos(rejas[i], orvek) < VAPOR) return 'vapor'
      }
      for (let i = 0; i < canales.length; i++) {
        const o = Math.abs(canales[i].x - orvek.x) < OLA ? this.ola(i, this.agua) : null
        if (o && orvek.z >= o.de && orvek.z <= o.a) return 'agua'
      }
    }
    return this.hace === 'pega' && this.golpea(orvek) ? 'llave' : null
  }

  private golpea(orvek: Pies): boolean {
    if (!this.junto(orvek, LLAVE.alcance)) return false
    const d = lejos(orvek, this.p)
    const m = lejos(this.mira, this.p)
    if (d < 300 || m < 1) return true
    const { x, z } = this.p
    const punto = (orvek.x - x) * (this.mira.x - x) + (orvek.z - z) * (this.mira.z - z)
    return punto / (d * m) > LLAVE.coseno
  }
}
