// One case while its room stands: the suspects, their prints, the things that answer. Whoever is brought to the goal is
// the player's answer.
import { Box3, Vector3 } from 'three'
import { type ActorSala, type Cendral, enMetros, numerosDe, opcionN } from '../cendral'
import { caja, listaDe } from '../comun/leer'
import { PALABRA } from '../comun/palabras'
import { ANG, MM } from '../comun/unidades'
import type { Guardia, Juego } from '../juego'
import { HuellasCaso, SUELA } from './huellas'
import { armarPista, cuadroPista, golpearPista, type Pista } from './pistas'
import { delatar, leerSospechoso, type Sospechoso, senalar } from './sospechosos'

/** Actors of a case: who is suspected, what answers, and where somebody has walked before. */
export const TIPOS = { sospechoso: 'SUSPECT', pista: 'CLUE', rastro: 'TRAIL' } as const
/** The goal asks who is brought there. */
const META_CASO = 3
/** A knock wakes whoever only pretends to sleep this near, m. */
const DESPIERTA = 3
/** From print to print of a trail, mm. */
const PASO = 620
const MIN_PASO = 100
/** How far his fist reaches, m. */
const BRAZO = 0.7
const mano = new Vector3()

/** What a message does to a thing: it answers, or it is gone. */
const CAMBIA: Readonly<Record<number, boolean | undefined>> = {
  [PALABRA.ENTRAR]: true,
  [PALABRA.SALIR]: false,
  [PALABRA.KILL]: false,
}

export class Caso {
  readonly sospechosos: readonly Sospechoso[]
  readonly huellas: HuellasCaso
  pistas: readonly Pista[] = []
  private readonly preguntaQuien: boolean

  constructor(
    private readonly c: Cendral,
    private readonly J: Juego,
    private readonly actores: readonly ActorSala[],
  ) {
    const crudo = c.vr?.crudo ?? {}
    this.preguntaQuien = crudo.f === META_CASO
    this.sospechosos = this.de(TIPOS.sospechoso).flatMap(a => leerSospechoso(a, c.guardias) ?? [])
    const zonas = listaDe(crudo.zonas_huella, caja).map(([a, b]) => new Box3(enMetros(a), enMetros(b)))
    this.huellas = new HuellasCaso(c.grupo ?? c.ctx.escena, this.sospechosos.length, zonas)
    for (const a of this.de(TIPOS.rastro)) this.rastro(a)
    for (const { g, finge } of this.sospechosos) if (finge) J.fingirMuerto(g)
    const tocar = J.ruidoPared.bind(J)
    J.ruidoPared = p => {
      tocar(p)
      this.golpe(p)
    }
  }

  private readonly de = (tipo: string) => this.actores.filter(a => a.tipo === tipo)

  async cargar(): Promise<void> {
    const { grupo } = this.c
    const pistas = await Promise.all(this.de(TIPOS.pista).map(a => armarPista(this.c, a)))
    // The player has left meanwhile.
    if (!grupo || this.c.grupo !== grupo) return
    this.pistas = pistas
    for (const { o, oculto } of pistas) for (const cosa of [o, oculto]) if (cosa) grupo.add(cosa)
  }

  /** Where somebody has gone before: triples of mm. `h`: how dark his prints begin and end, and how wide. */
  private rastro({ opts }: ActorSala): void {
    const v = numerosDe(opts, 'p')
    const lugares: Vector3[] = []
    for (let i = 0; i + 2 < v.length; i += 3)
      lugares.push(enMetros([v[i] ?? 0, v[i + 1] ?? 0, v[i + 2] ?? 0]))
    const [de = SUELA.oscura, a = de, ancha = SUELA.ancha] = numerosDe(opts, 'h').map(n => n / 100)
    this.huellas.rastro(lugares, Math.max(MIN_PASO, opcionN(opts, 's', PASO)) * MM, { oscura: de, ancha }, a)
  }

  /** One tick of play. */
  cuadro(): void {
    const { J, c } = this
    // A suspect doesn't shake off the hand that leads him.
    if (J.agarrado?.myst) J.ov.tSin = 0
    for (const k of this.pistas)
      if (!k.duerme || this.quien(k.duerme)?.g.accion === 'finge') cuadroPista(c, k)
    for (const s of this.sospechosos) {
      senalar(s, this.sospechosos)
      // The dead tell nothing.
      if (s.g.vital <= 0) {
        this.perder()
        return
      }
    }
  }

  /** A blow from `p` that has met no guard. */
  puño(p: Vector3, frente: Vector3): void {
    this.golpe(mano.copy(p).addScaledVector(frente, BRAZO))
  }

  /** The player's fist has met something at `p`. */
  golpe(p: Vector3): void {
    golpearPista(this.c, this.pistas, p)
    for (const s of this.sospechosos) if (s.g.o.position.distanceTo(p) < DESPIERTA) delatar(this.J, s)
  }

  huella(g: Guardia, pie: 1 | 2): void {
    const i = this.sospechosos.findIndex(s => s.g === g)
    const s = this.sospechosos[i]
    if (s) this.huellas.pisar(i, g.o.position, g.rot * ANG, pie, s.suela)
  }

  /** He stands at the open goal. False: that is enough, the room is cleared. */
  meta(): boolean {
    if (!this.preguntaQuien) return false
    const s = this.sospechosos.find(s => s.g === this.J.agarrado)
    if (s?.culpable) return false
    if (s) this.perder()
    return true
  }

  private quien(nombre: number): Sospechoso | undefined {
    return this.sospechosos.find(s => (s.g.nombre & 0xffff) === nombre)
  }

  private perder(): void {
    this.c.mesgGuion(PALABRA.SALA, PALABRA.VOICEOVER)
  }

  /** True when a message of the room's script was for somebody or something of the case. */
  mensaje(a: number, que: number): boolean {
    const s = this.quien(a)
    if (que === PALABRA.SOSPECHA || (s && que === 0)) {
      if (s) {
        delatar(this.J, s)
        // It may be what he waits for at his node.
        this.J.liberarNodo(s.g)
      }
      return true
    }
    const k = this.pistas.find(k => k.nombre === a)
    const activa = CAMBIA[que]
    if (!k || activa === undefined) return false
    k.activa = activa
    if (k.o) k.o.visible = activa
    if (k.oculto && !activa) k.oculto.visible = false
    return true
  }

  soltar(): void {
    this.huellas.soltar()
  }
}
