// The weapon in hand: taking it up, the fire button going down and up, reloading, what the hands show.
import type { Vector3 } from 'three'
import { IT, NOMBRE_ARMA, WP } from '../comun/equipo'
import { FPS } from '../comun/unidades'
import type { Armas } from './armas'
import { CARGADOR, CLAVE, GRANADAS, MODELOS, RECARGA, RECARGA_ARMA, RETROCESO, SE_ARMA } from './constantes'
import type { EstadoAnim, Gesto, RegistroArma, Resultado } from './tipos'

// ---------------------------------------------------------------- taking it up

/** What lies in the hand itself: there is nothing to load. */
const SIN_CARGADOR: ReadonlySet<number> = new Set([
  ...GRANADAS,
  WP.PLAXET,
  WP.FENNICK,
  WP.WENDREL,
  WP.HARPOOL,
])

export function equipar(armas: Armas, id: number): void {
  const { inv } = armas
  const previo = armas.actual
  armas.actual = id
  armas.tervikListo = false
  armas.recargando = armas.tBrannoc = armas.tApunta = armas.tebure = armas.tTebure = 0
  armas.zoom = 320
  armas.granadaMano = armas.gesto = null
  armas.tManoVacia = 0
  if (id === WP.TERVIK) ponerSilenciador(armas)
  if (CARGADOR[id]) {
    inv.cargadorMax = lleno(armas, id)
    inv.cargador = Math.max(0, Math.min(inv.cargadorMax, inv.armas[id]))
  } else if (SIN_CARGADOR.has(id)) inv.cargador = inv.cargadorMax = 0
  armas.ctx.alEquipar?.(id, previo, { ...armas.arma })
}

/** It stays on the pistol, and is no item any more. */
function ponerSilenciador(armas: Armas): void {
  const { inv } = armas
  armas.silenciada = inv.items[IT.SUPPR] >= 0
  if (!armas.silenciada) return
  inv.items[IT.SUPPR] = 0
  if (inv.item === IT.SUPPR) inv.item = IT.NINGUNO
}

/** A full magazine, and the round in the chamber of a weapon that wasn't empty. */
const lleno = ({ inv }: Armas, id: number): number => (CARGADOR[id] ?? 0) + (inv.cargador > 0 ? 1 : 0)

export const bloqueado = ({ misil, inv, juego }: Armas): boolean =>
  (misil !== null && !misil.perdido) ||
  inv.abierto ||
  inv.padExterno !== null ||
  juego?.ctx.enDucto?.() === true

// ---------------------------------------------------------------- the button

/** These are raised with a sound. */
const CON_KAMAE: ReadonlySet<number> = new Set([WP.TERVIK, WP.BRANNOC, WP.WENDREL])
/** A pistol pressed again so soon is still raised; steps. */
const ALZADA = 4

const PULSAR: Readonly<Record<number, (armas: Armas, o: Vector3, d: Vector3) => Resultado | null>> = {
  [WP.TERVIK](armas) {
    armas.tervikListo = true
    return null
  },
  [WP.BRANNOC](armas, o, d) {
    armas.tBrannoc = 0
    return armas.cuadroBrannoc(o, d)
  },
  [WP.OSTRID]: (armas, o, d) => armas.tiroRifle(o, d),
  [WP.GRENADE]: armas => armas.sacarSeguro(WP.GRENADE),
  [WP.STUN]: armas => armas.sacarSeguro(WP.STUN),
  [WP.CHAFF]: armas => armas.sacarSeguro(WP.CHAFF),
  [WP.PLAXET]: (armas, o, d) => armas.ponerPlaxet(o, d),
  [WP.FENNICK]: (armas, o, d) => armas.ponerMina(o, d),
  [WP.WENDREL]: (armas, o, d) => armas.lanzarWendrel(o, d),
  [WP.HARPOOL]: (armas, o, d) => armas.lanzarHarpool(o, d),
}

export function disparar(armas: Armas, origen: Vector3, dir: Vector3): Resultado | null {
  const { inv, juego, ctx } = armas
  if (armas.bloqueado()) return null
  if (armas.actual !== inv.arma) armas.equipar(inv.arma)
  armas.gatillo = true
  armas.origen.copy(origen)
  armas.dir.copy(dir).normalize()
  if (inv.item === IT.CAMERA) {
    const foto = ctx.foto?.()
    return foto ? { foto } : null
  }
  const id = inv.arma
  if (id < 0 || juego?.agarrado) {
    juego?.botonAgarre(true)
    return null
  }
  if (CON_KAMAE.has(id) && armas.recargando === 0 && (id !== WP.TERVIK || armas.tSuelto > ALZADA))
    armas.se(SE_ARMA.LISTO, armas.posOrvek())
  armas.tSuelto = 0
  return PULSAR[id]?.(armas, armas.origen, armas.dir) ?? null
}

export function soltar(armas: Armas, origen?: Vector3, dir?: Vector3): Resultado | null {
  const { inv, juego } = armas
  armas.gatillo = false
  armas.tBrannoc = 0
  if (origen) armas.origen.copy(origen)
  if (dir) armas.dir.copy(dir).normalize()
  if (armas.tervikListo) {
    armas.tervikListo = false
    if (inv.arma === WP.TERVIK && armas.actual === WP.TERVIK && !armas.bloqueado()) {
      const r = armas.tiroPistola(armas.origen, armas.dir)
      if (r) {
        armas.ctx.alRafaga?.(r, armas.origen, armas.dir)
        return r
      }
    }
  }
  juego?.botonAgarre(false)
  const m = armas.granadaMano
  if (!m || m.sale !== undefined) return null
  m.sale = GRANADA_SALE
  if (armas.dir.lengthSq() > 0) {
    m.o.copy(armas.origen)
    m.d.copy(armas.dir)
  } else {
    m.o.copy(armas.posOrvek())
    m.d.set(0, 0, -1)
  }
  armas.gesto = { tipo: 'tira', id: m.id, f: armas.frame }
  return { granada: m.id, lanzando: true }
}

/** Steps from the release of the button until a grenade leaves the hand. */
const GRANADA_SALE = 7
/** Steps in which the button is seen up before its release counts as lost. */
export const SIN_BOTON = 2

/** Releases that were never heard of, and the burst. */
export function cuadroGatillo(armas: Armas): void {
  const { inv, ctx } = armas
  if (!armas.gatillo) armas.tSuelto++
  const rafaga = armas.gatillo && inv.arma === WP.BRANNOC
  const espera = rafaga || armas.tervikListo
  armas.sinBoton = espera && ctx.cuadrado?.() === false ? armas.sinBoton + 1 : 0
  if (armas.sinBoton >= SIN_BOTON) {
    // It came up on another screen, where nobody fires.
    armas.tervikListo = false
    armas.soltar()
  }
  if (!rafaga || !armas.gatillo || armas.bloqueado()) return
  const m = ctx.mira?.()
  if (m) {
    armas.origen.copy(m.o)
    armas.dir.copy(m.d)
  }
  const r = armas.cuadroBrannoc(armas.origen, armas.dir)
  if (r) ctx.alRafaga?.(r, armas.origen, armas.dir)
}

// ---------------------------------------------------------------- reloading

/** Steps of the scoped rifle's reload: by hand, by itself; left when the rounds go in. */
const OSTRID = { mano: 20, auto: 24, entra: 4 } as const
/** Steps after the start of a reload at which it is heard. */
const SUENA = 17

export function cuadroRecarga(armas: Armas): void {
  if (armas.recargando <= 0) return
  armas.recargando--
  const { inv } = armas
  if (inv.arma !== WP.OSTRID) {
    if (armas.recargando === (armas.recargaDur || RECARGA) - SUENA)
      armas.se(SE_ARMA.RECARGA, armas.posOrvek())
    return
  }
  if (armas.recargando !== OSTRID.entra) return
  armas.se(SE_ARMA.RECARGA, armas.posOrvek())
  inv.cargadorMax = CARGADOR[WP.OSTRID] ?? 0
  inv.cargador = Math.min(inv.cargadorMax, inv.armas[WP.OSTRID])
}

const empezar = (armas: Armas, pasos: number): void => {
  armas.recargando = armas.recargaDur = pasos
}

/** By hand; false when there is nothing to do. */
export function recargar(armas: Armas): boolean {
  const { inv } = armas
  const id = inv.arma
  if (!CARGADOR[id] || armas.recargando > 0 || inv.armas[id] <= inv.cargador) return false
  inv.cargadorMax = lleno(armas, id)
  inv.cargador = Math.min(inv.cargadorMax, inv.armas[id])
  empezar(armas, id === WP.OSTRID ? OSTRID.mano : (RECARGA_ARMA[id] ?? RECARGA))
  return true
}

/** After the last round of a magazine, or a pull on an empty one. */
export function recargaAuto(armas: Armas): void {
  const { inv } = armas
  const id = inv.arma
  if (!CARGADOR[id] || armas.recargando > 0 || inv.cargador > 0) return
  if (inv.cargadorMax <= 0 || inv.armas[id] <= 0) return
  if (id === WP.OSTRID) {
    empezar(armas, OSTRID.auto)
    return
  }
  inv.cargador = Math.min(inv.cargadorMax, inv.armas[id])
  empezar(armas, RECARGA_ARMA[id] ?? RECARGA)
}

// ---------------------------------------------------------------- what others show

export const nuevoRegistro = (): RegistroArma => ({
  id: WP.NINGUNA,
  nombre: '',
  icono: null,
  balas: 0,
  cargador: 0,
  reserva: 0,
  recargando: 0,
  silenciador: false,
  modelo: undefined,
  retroceso: 0,
})

export function llenarRegistro({ inv, silenciada, recargando }: Armas, r: RegistroArma): RegistroArma {
  const id = inv.arma
  const pistola = id === WP.TERVIK
  const clave = CLAVE[id]
  r.id = id
  r.nombre = NOMBRE_ARMA[id] ?? ''
  r.silenciador = pistola && silenciada
  r.icono = pistola ? (silenciada ? 'tervik_sil' : 'tervik') : id === WP.BRANNOC ? 'brannoc' : null
  r.balas = inv.cargador
  r.cargador = inv.cargadorMax
  r.reserva = id < 0 ? 0 : Math.max(0, inv.armas[id] - inv.cargador)
  r.recargando = recargando
  r.modelo = r.silenciador ? MODELOS.tervik2 : clave && MODELOS[clave]
  r.retroceso = RETROCESO[id] ?? 0
  return r
}

/** Steps for which a gesture is shown. */
const DURA_GESTO = 45

const estado: EstadoAnim = { tipo: 'mantiene', id: 0, t: 0 }
const mostrar = (tipo: EstadoAnim['tipo'], id: number, pasos: number): EstadoAnim => {
  estado.tipo = tipo
  estado.id = id
  estado.t = pasos / FPS
  return estado
}

export function estadoAnim(armas: Armas): EstadoAnim | null {
  const { granadaMano: m, gesto, frame, inv } = armas
  if (m && m.sale === undefined)
    return mostrar('mantiene', m.id, gesto?.tipo === 'seguro' ? frame - gesto.f : 0)
  const tira = armas.gatillo && inv.arma === WP.BRANNOC && inv.cargador > 0
  if (tira && armas.recargando === 0 && !armas.bloqueado()) return mostrar('rafaga', WP.BRANNOC, 0)
  if (!gesto || gesto.tipo === 'seguro' || gesto.id !== inv.arma) return null
  return frame - gesto.f < DURA_GESTO ? mostrar(gesto.tipo, gesto.id, frame - gesto.f) : null
}

const EN_LA_MANO: ReadonlySet<number> = new Set([...GRANADAS, WP.PLAXET, WP.FENNICK])

export function manoVacia({ inv, granadaMano, tManoVacia }: Armas): boolean {
  if (granadaMano) return false
  return tManoVacia > 0 || (EN_LA_MANO.has(inv.arma) && inv.armas[inv.arma] <= 0)
}

export const hacer = (armas: Armas, tipo: Gesto['tipo'], id: number): void => {
  armas.gesto = { tipo, id, f: armas.frame }
}
