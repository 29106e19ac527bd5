// Doors that ask for a card, and what a stage's door file gives the player who starts there.
import { leerArchivo } from '../comun/archivo'
import { IT } from '../comun/equipo'
import { entero, esNumero, esRegistro, listaDe, nombreSeguro, registro } from '../comun/leer'
import { SIN_PUERTAS } from './datos'
import type { Inventario } from './inventario'
import type { ArchivoPuertas, EstadoEntrada, PuertaTarjeta, VeredictoPuerta } from './tipos'

/** No card has a higher level. */
const NIVEL_MAX = 255

function leerPuerta(v: unknown): PuertaTarjeta | null {
  const { nombre, nivel, solo_orvek } = registro(v)
  if (!esNumero(nombre)) return null
  return {
    nombre,
    nivel: nivel === null ? null : entero(nivel, 0, 0, NIVEL_MAX),
    solo_orvek: solo_orvek === true,
  }
}

/** A count keeps its place, also behind one that is no number. */
const cuentas = (v: unknown) =>
  Array.isArray(v) ? v.map((x: unknown) => (esNumero(x) ? x : undefined)) : undefined

function leerEstado(v: unknown): EstadoEntrada | null {
  if (!esRegistro(v)) return null
  return {
    error: v.error,
    nivel_historia: entero(v.nivel_historia),
    armas: cuentas(v.armas),
    armas_max: cuentas(v.armas_max),
    items: cuentas(v.items),
    items_max: cuentas(v.items_max),
    vida_max: entero(v.vida_max),
  }
}

export async function cargarPuertas(
  inv: Inventario,
  id: string,
  aplicar: boolean,
): Promise<ArchivoPuertas | null> {
  const puertas = (inv.puertas = new Map<number, PuertaTarjeta>())
  const carpeta = nombreSeguro(id)
  if (!carpeta || SIN_PUERTAS.some(p => id.startsWith(p))) return null
  const datos = await leerArchivo(`niveles/${carpeta}/puertas.json`)
  await inv.datos
  // Another stage was entered meanwhile: this answer is nobody's any more.
  if (inv.puertas !== puertas || !esRegistro(datos)) return null
  const archivo = {
    puertas: listaDe(datos.puertas, leerPuerta),
    estado_entrada: leerEstado(datos.estado_entrada),
  }
  for (const p of archivo.puertas) puertas.set(p.nombre, p)
  if (aplicar) inv.aplicarEstado(archivo.estado_entrada)
  return archivo
}

const LIBRE: VeredictoPuerta = { abre: true, zumbador: false, evento: false }
const CERRADA: VeredictoPuerta = { abre: false, zumbador: false, evento: false }
const ZUMBA: VeredictoPuerta = { abre: false, zumbador: true, evento: false }
const EVENTO: VeredictoPuerta = { abre: false, zumbador: false, evento: true }

/** A guard gets through wherever the player's card would let him. */
export function puedeAbrir(
  inv: Inventario,
  puerta: PuertaTarjeta | number | null | undefined,
  esOrvek: boolean,
): VeredictoPuerta {
  const p = typeof puerta === 'number' ? inv.puertas.get(puerta) : puerta
  if (p?.nivel === null) return EVENTO
  if (!p?.nivel) return LIBRE
  if (p.solo_orvek && !esOrvek) return CERRADA
  const enMano = inv.item === IT.CARD
  if (inv.tarjeta >= p.nivel && (enMano || !esOrvek)) return LIBRE
  return esOrvek && enMano ? ZUMBA : CERRADA
}
