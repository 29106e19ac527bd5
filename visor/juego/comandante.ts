// One mind above the guards: it turns what each has seen into an alert for all, ranks them by their
// distance to the player, and lets one voice speak at a time.
import { Vector3 } from 'three'
import { type Alcance, alcanceDe, hastaGuardias, OIDO } from '../comun/ruidos'
import { MM } from '../comun/unidades'
import { CUERPO, VOZ } from './codigos'
import { RADIOS } from './constantes'
import type { Juego } from './juego'
import { numero, numeros } from './leer_opciones'
import { sonido } from './sonido'
import type { Comandante, Guardia, Modo } from './tipos'

const VISTA = 4000
/** Ways from zone to zone are measured in steps of so many mm. */
const PASO_VIA = 50
/** Steps of an evasion, and how many before its end the music is told. */
const EVASION = 300
const AVISO_FIN = 60
/** Fall of the alert a step. */
const BAJA_ALERTA = 4
const VOZ_CADA = 30
const LATIDO_CADA = 40
const LATIDO_CERCA = 6000

export function nuevoComandante(juego: Juego): Comandante {
  const { comandante: opts, rig } = juego.ctx
  const vista = numeros(opts, 'l') ?? []
  const lugares = numeros(opts, 'v') ?? []
  const puntosReset: number[] = []
  const p = new Vector3()
  for (let i = 0; i + 2 < lugares.length && puntosReset.length < 4; i += 3) {
    const zona = juego.zonaOCercana(p.set(lugares[i], lugares[i + 1], lugares[i + 2]).multiplyScalar(MM))
    if (zona >= 0) puntosReset.push(zona)
  }
  const huboAlerta = (numero(opts, 'a', 0) & 1) === 1
  return {
    frame: 0,
    modo: 0,
    alerta: 0,
    evasion: 0,
    huboAlerta,
    huboAntes: huboAlerta,
    vista: [vista[0] || VISTA, vista[1] || VISTA, vista[2] || VISTA],
    ruidoDis: numero(opts, 'y', OIDO),
    decr: [4, 3, 2][numero(opts, 't', 0)] ?? 4,
    punto: new Vector3(),
    tienePunto: false,
    puntoEsOrvek: false,
    orvekZona: -1,
    orvekPos: rig.position.clone(),
    vozCd: 0,
    elegidas: new Set(),
    tickLatido: 0,
    bikkuri: 0,
    explosiones: 0,
    oyente: null,
    top: 0,
    resetMax: numero(opts, 'b', 5),
    resetNum: 0,
    puntosReset,
    danbowl: null,
    reponerSiempre: numero(opts, 'reponer_siempre', 0) === 1,
    pasosOff: false,
  }
}

export function comandanteAntes(juego: Juego): void {
  const { com } = juego
  const pies = juego.ctx.rig.position
  const zona = juego.zonaDe(pies)
  if (zona >= 0) {
    com.orvekZona = zona
    com.orvekPos.copy(pies)
  }
  const vivos = juego.activos()
  ordenar(vivos)
  const alcance = alcanceDe(juego.ruido.p)
  com.oyente = com.modo !== 1 && alcance.camino ? quienOye(juego, vivos, alcance) : null
}

const orden: Guardia[] = []

/** Rank and attack radius by distance to the player; equal ones keep their order. */
function ordenar(vivos: Guardia[]): void {
  orden.length = 0
  for (const g of vivos) {
    let i = orden.length
    for (; i > 0 && orden[i - 1].ovDis > g.ovDis; i--) orden[i] = orden[i - 1]
    orden[i] = g
  }
  for (let i = 0; i < orden.length; i++) {
    orden[i].rank = i
    orden[i].radio = RADIOS[Math.min(i, RADIOS.length - 1)]
  }
  orden.length = 0
}

/** A call reaches one guard only: the one with the shortest way. */
function quienOye(juego: Juego, vivos: Guardia[], alcance: Alcance): Guardia | null {
  const { pos } = juego.ruido
  const zona = juego.zonaOCercana(pos)
  let oyente: Guardia | null = null
  const lejos = hastaGuardias(alcance, juego.com.ruidoDis)
  let mejor = (alcance.camino ?? 0) / PASO_VIA
  for (const g of vivos) {
    if (g.actStatus & (CUERPO.reaccion | CUERPO.piso)) continue
    if (g.o.position.distanceTo(pos) / MM >= lejos) continue
    const d = juego.distZona(juego.zonaOCercana(g.o.position), zona)
    if (d >= mejor) continue
    mejor = d
    oyente = g
  }
  return oyente
}

export function comandanteDespues(juego: Juego): void {
  const { com } = juego
  const vivos = juego.activos()

  let maximo = 0
  for (let i = 0; i < vivos.length; i++) maximo = Math.max(maximo, vivos[i].alertLevel)
  com.alerta = Math.max(maximo, maximo >= com.alerta ? 0 : com.alerta - BAJA_ALERTA)
  com.alerta = Math.max(com.alerta, com.top)
  com.top = 0

  if (com.modo === 0) {
    if (com.alerta >= 255) juego.ponerModo(1)
  } else if (com.modo === 1) {
    if (com.alerta <= 0) juego.ponerModo(2)
  } else if (com.alerta >= 255) juego.ponerModo(1)
  else if (--com.evasion <= 0) juego.ponerModo(0)
  else if (com.evasion === AVISO_FIN) juego.ctx.alModo?.('fin')

  latir(juego, vivos)
  hablar(juego, vivos)
  if (com.bikkuri > 0) com.bikkuri--
  juego.refuerzos()

  com.huboAntes = com.huboAlerta
  com.frame++
  juego.modo = com.modo
  juego.tiempo = com.modo === 1 ? (com.alerta * 99.99) / 255 : com.modo === 2 ? com.evasion / 30 : 0
}

/** The player hears his heart while somebody searches close to him. */
function latir({ com }: Juego, vivos: Guardia[]): void {
  if (com.modo !== 2 || !vivos.some(g => g.ovDis < LATIDO_CERCA)) return
  if (++com.tickLatido < LATIDO_CADA) return
  com.tickLatido = 0
  if (!com.pasosOff) sonido('latido')
}

/** The nearest of those who want to say something speaks; the others drop it. */
function hablar(juego: Juego, vivos: Guardia[]): void {
  const { com } = juego
  if (com.vozCd > 0) com.vozCd--
  if (com.vozCd > 0) return
  let quien: Guardia | null = null
  for (const g of vivos) if (g.pad.sound && (!quien || g.ovDis < quien.ovDis)) quien = g
  if (!quien) return
  juego.voz(quien, quien.pad.sound)
  com.vozCd = VOZ_CADA
  for (const g of vivos) g.pad.sound = 0
}

export function ponerModo(juego: Juego, m: Modo): void {
  const { com } = juego
  if (m === com.modo) return
  if (m === 1) {
    if (com.modo === 0) com.resetNum = 0
    com.huboAlerta = true
  } else {
    com.explosiones = 0
    if (m === 2) {
      com.evasion = EVASION
      com.elegidas.clear()
    }
  }
  com.modo = m
  juego.ctx.alModo?.(m)
}

/** Voices that depend on the moment; null stays silent. */
const VOCES: Record<number, (com: Comandante) => string | null> = {
  // Who raises the first alarm asks who is there, though it is an alert by now.
  [VOZ.QUIEN]: com => (com.huboAntes ? 'v_ahi' : 'v_quien'),
  [VOZ.RUIDO]: () => 'v_ruido',
  [VOZ.CAJA]: () => 'v_caja',
  [VOZ.HUELLAS]: () => 'v_huellas',
  [VOZ.NADA]: () => 'v_nada',
  [VOZ.VUELVAN]: () => 'v_vuelvan',
  [VOZ.ACA]: com => (com.frame % 3 ? 'v_aca' : 'v_ahi'),
  [VOZ.ACA_A_VECES]: com => (com.frame % 2 ? null : 'v_aca'),
}

/** Heard everywhere: a voice has no place. */
export function voz(juego: Juego, _g: Guardia, codigo: number): void {
  const elegir = VOCES[codigo]
  const v = elegir ? elegir(juego.com) : codigo
  if (v !== null) sonido(v)
}

export function puntoComandante({ com }: Juego, p: Vector3, esOrvek: boolean): void {
  com.punto.copy(p)
  com.tienePunto = true
  com.puntoEsOrvek = esOrvek
}
