// The door through which a stage's files come in: everything is checked here, and the rest of the engine
// trusts its types. What is broken is left out and named in the log.
import {
  caja,
  entero,
  esNumero,
  esRegistro,
  lista,
  listaDe,
  nombreSeguro,
  numero,
  numeroProc,
  numeros,
  punto3,
  registro,
  rutaSegura,
  texto,
} from '../../comun/leer'
import { registrarError } from '../../comun/registro'
import type {
  Actor,
  Ascensor,
  Luz,
  LuzNivel,
  MapaNivel,
  Nivel,
  NodoRuta,
  Opciones,
  ParedZqc,
  PisoZqc,
  Salida,
  TriggerZqc,
  ValorOpcion,
  ZonaZqc,
  Zqc,
} from '../../comun/tipos_nivel'

/**
 * The order decides when an object carries more than one key: proc wins over var, and var over id.
 * What fits none becomes null instead of vanishing, so later values in the list keep their
 * positions.
 */
function valorOpcion(v: unknown): ValorOpcion {
  if (esNumero(v) || typeof v === 'string') return v
  const { proc: nombrado, var: variable, id, n } = registro(v)
  const proc = esNumero(nombrado) ? nombrado : numeroProc(nombrado)
  if (proc !== undefined) return { proc }
  if (typeof variable === 'string') return { var: variable }
  if (esNumero(id)) return { id, n: numero(n, id) }
  return null
}

const opciones = (v: unknown): Opciones =>
  Object.fromEntries(Object.entries(registro(v)).map(([k, l]) => [k, lista(l).map(valorOpcion)]))

const nodos = (v: unknown): NodoRuta[] =>
  listaDe(v, n => {
    const { p, cmd } = registro(n)
    const lugar = punto3(p)
    return lugar && { p: lugar, cmd: numero(cmd) }
  })

/**
 * Both end points are required; without one the actor has no lift. c is kept at 1 or more: absent
 * gives 60, 0 gives 1.
 */
function ascensor(v: unknown): Ascensor | undefined {
  const l = registro(v)
  const s = punto3(l.s)
  const e = punto3(l.e)
  if (!s || !e) return undefined
  return {
    s,
    e,
    c: Math.max(1, numero(l.c, 60)),
    i: numero(l.i),
    x: numero(l.x),
    snd: numeros(l.snd),
    per: numero(l.per),
  }
}

/**
 * An actor is refused only when it isn't a record or has no type string. Other damage falls back
 * to a default or leaves the optional field unset, so readers can tell absent from 0.
 */
export function leerActor(v: unknown): Actor | null {
  if (!esRegistro(v) || typeof v.tipo !== 'string') return null
  // The name is cut to 16 bits, so 0x12345 becomes 0x2345 and -1 becomes 65535. An unreadable
  // place or direction becomes zeros.
  const a: Actor = {
    tipo: v.tipo,
    nombre: numero(v.nombre) & 0xffff,
    p: punto3(v.p) ?? [0, 0, 0],
    d: punto3(v.d) ?? [0, 0, 0],
    opts: opciones(v.opts),
  }
  for (const k of [
    'mapa',
    't',
    'k',
    'ruta',
    'ruta_inicio',
    'cuenta',
    'brazo',
    'escala',
    'alt_ctrl',
    'paso_caminar',
    'espera',
  ] as const) {
    const n = v[k]
    if (esNumero(n)) a[k] = n
  }
  for (const k of ['ctx', 'item', 'anims', 'anim_doll'] as const) {
    const t = v[k]
    if (typeof t === 'string') a[k] = t
  }
  // Only a literal true sets a flag; 1 or "true" leaves it unset.
  for (const k of ['evento', 'plenar', 'guion'] as const) if (v[k] === true) a[k] = true
  const modelo = rutaSegura(v.modelo)
  if (modelo) a.modelo = modelo
  const modeloZako = rutaSegura(v.modeloZako)
  if (modeloZako) a.modeloZako = modeloZako
  // A list whose nodes are all broken gives an empty list, while a missing one leaves the field
  // unset.
  if (Array.isArray(v.puntos)) a.puntos = nodos(v.puntos)
  if (Array.isArray(v.instancias))
    a.instancias = listaDe(v.instancias, i => {
      const { p, d } = registro(i)
      const lugar = punto3(p)
      return lugar && { p: lugar, d: punto3(d) ?? [0, 0, 0] }
    })
  const lift = ascensor(v.elevador)
  if (lift) a.elevador = lift
  const pared = registro(v.pared)
  const desde = punto3(pared.a)
  const hasta = punto3(pared.b)
  if (desde && hasta) a.pared = { a: desde, b: hasta, h: numero(pared.h, 2000) }
  const cielo = registro(v.cielo)
  const img = rutaSegura(cielo.img)
  if (img)
    a.cielo = {
      img,
      alto: numero(cielo.alto, 1),
      y: numero(cielo.y),
      c: numeros(cielo.c),
      vel: numero(cielo.vel),
      ancho: numero(cielo.ancho, 1),
    }
  return a
}

function luz(v: unknown): LuzNivel | undefined {
  if (!esRegistro(v)) return undefined
  const luces = listaDe(v.luces, l => {
    const n = numeros(l)
    // A lamp is eight numbers, which lampara and luzEn in materiales.ts read by position: place,
    // radius, box, colour. A shorter one is dropped, extra numbers are cut off.
    return n.length >= 8 ? (n.slice(0, 8) as Luz) : null
  })
  const amb = punto3(v.amb) ?? [0, 0, 0]
  const [dir, rgb] = lista(v.main).map(punto3)
  const main: LuzNivel['main'] = dir && rgb ? [dir, rgb] : null
  // Darkness counts as no light: no lamps, no main light and ambient [0, 0, 0] give undefined, not
  // a record of zeros.
  return luces.length || amb.some(c => c > 0) || main ? { luces, amb, main } : undefined
}

function mapa(v: unknown): MapaNivel | null {
  if (!esRegistro(v)) return null
  const m: MapaNivel = {
    id: numero(v.id),
    piezas: [],
    modelos: [],
    zqc_json: listaDe(v.zqc_json, rutaSegura),
  }
  const modelos = lista(v.modelos)
  lista(v.piezas).forEach((p, i) => {
    const ruta = rutaSegura(p)
    if (!ruta) return
    m.piezas.push(ruta)
    // Path and model number go in together, since ponerPieza is later given modelos[i] for
    // piezas[i]. The number is looked up by the old index i; a piece without one gets -1.
    m.modelos.push(numero(modelos[i], -1))
  })
  return m
}

function salida(v: unknown): Salida | null {
  if (!esRegistro(v)) return null
  const destino = nombreSeguro(v.destino)
  if (!destino) return null
  const s: Salida = { zona: numero(v.zona) & 0xffff, cajas: listaDe(v.cajas, caja), destino }
  if (esNumero(v.m)) s.m = v.m
  const p = punto3(v.p)
  if (p) s.p = p
  if (esNumero(v.rot)) s.rot = v.rot
  return s
}

/** Checks a parsed `nivel.json`; null when there is no level in it, which the log then says. */
export function leerNivel(v: unknown, id: string): Nivel | null {
  const decir = (texto: string) => registrarError('carga', `niveles/${id}/nivel.json: ${texto}`)
  if (!esRegistro(v)) return null
  const mapas = listaDe(v.mapas, mapa)
  // One map with either pieces or collision is enough. Past this check mapas[0] exists, on which
  // the choice of the main map relies.
  if (!mapas.some(m => m.piezas.length || m.zqc_json.length)) {
    decir('no map to show')
    return null
  }
  const actores = listaDe(v.actores, leerActor)
  const rotos = lista(v.actores).length - actores.length
  if (rotos) decir(`${rotos} actors can't be read`)

  const hay = (mapa: unknown) => mapas.some(m => m.id === mapa)
  // A stage that names no main map takes the first one silently; a number that matches no map is
  // logged below.
  let principal = numero(v.principal, mapas[0].id)
  if (!hay(principal)) {
    decir(`the main map ${principal} isn't there, ${mapas[0].id} takes its place`)
    principal = mapas[0].id
  }
  const visibles = numeros(v.visibles).filter(hay)
  return {
    id,
    principal,
    visibles: visibles.length ? visibles : [principal],
    mapas,
    actores,
    luz: luz(v.luz),
    juego: { fondo: punto3(registro(v.juego).fondo) ?? [0, 0, 0] },
    salidas: listaDe(v.salidas, salida),
    demos: lista(v.demos).filter(esRegistro),
    ...(esRegistro(v.vr) ? { vr: v.vr } : {}),
  }
}

// ---------------------------------------------------------------- collision files

function pared(v: unknown): ParedZqc | null {
  const w = registro(v)
  const a = punto3(w.a)
  const b = punto3(w.b)
  return a && b && { a, b, alto: numero(w.alto), flags: numero(w.flags) }
}

/** No floor is wider, mm. One with a corner gone astray would lie under the whole stage, and in every cell of it. */
const ANCHO_PISO = 500_000

function piso(v: unknown): PisoZqc | null {
  const f = registro(v)
  const [a, b, c, d] = lista(f.puntos).map(punto3)
  if (!a || !b || !c || !d) return null
  // Measured along x and z, not y, so a steep floor isn't refused for its height. A span of
  // exactly 500,000 passes; 500,001 doesn't.
  const ancho = (eje: 0 | 2) =>
    Math.max(a[eje], b[eje], c[eje], d[eje]) - Math.min(a[eje], b[eje], c[eje], d[eje])
  return Math.max(ancho(0), ancho(2)) > ANCHO_PISO ? null : { puntos: [a, b, c, d], atr: numero(f.atr) }
}

function trigger(v: unknown): TriggerZqc | null {
  const t = registro(v)
  const c = caja(t.caja)
  // mapas_exclusivos.ts hashes this name for the script's table, so the cut to 12 characters
  // decides under which key the box lies.
  return c && { tipo: texto(t.tipo), nombre: texto(t.nombre).slice(0, 12), caja: c }
}

/** Zones know their neighbours by number: when one can't be read, the others are numbered anew. */
function zonas(v: unknown): ZonaZqc[] {
  const lugares = lista(v).map(z => punto3(registro(z).p))
  let n = 0
  // Numbering is finished before any neighbour is read, as a zone may point to one further on.
  // With the middle one of three broken this gives [0, -1, 1].
  const numeros = lugares.map(p => (p ? n++ : -1))
  return lugares.flatMap((p, i) => {
    if (!p) return []
    const z = registro(lista(v)[i])
    const zona: ZonaZqc = { p, w: numero(z.w), h: numero(z.h), vecinas: [], dist: [] }
    lista(z.vecinas).forEach((otra, k) => {
      const vecina = numeros[entero(otra, -1)] ?? -1
      if (vecina < 0) return
      zona.vecinas.push(vecina)
      // The distance is read at the old place k, so skipped neighbours don't shift the others;
      // vecinas and dist stay equally long.
      zona.dist.push(numero(lista(z.dist)[k]))
    })
    return [zona]
  })
}

/** Checks a parsed collision file; null when it isn't one. */
export function leerZqc(v: unknown, archivo: string): Zqc | null {
  if (!esRegistro(v) || !Array.isArray(v.grupos)) return null
  let rotos = 0
  const enteros = <T>(l: unknown, leer: (x: unknown) => T | null): T[] => {
    const bien = listaDe(l, leer)
    rotos += lista(l).length - bien.length
    return bien
  }
  const grupos = v.grupos.filter(esRegistro).map(g => ({
    paredes: enteros(g.paredes, pared),
    pisos: enteros(g.pisos, piso),
    triggers: enteros(g.triggers, trigger),
  }))
  if (rotos) registrarError('carga', `${archivo}: ${rotos} walls, floors or boxes can't be read`)
  return {
    grupos,
    zonas: zonas(v.zonas),
    rutas: lista(v.rutas).map(r => ({ puntos: nodos(registro(r).puntos) })),
  }
}

/** Joins collision files: groups and routes follow one another, zones keep pointing at their neighbours. */
export function unirZqc(archivos: Zqc[]): Zqc {
  const hz: Zqc = { grupos: [], zonas: [], rutas: [] }
  for (const z of archivos) {
    // Taken before this file's zones go in: with 3 zones already there, its neighbour 1 becomes 4.
    const antes = hz.zonas.length
    hz.grupos.push(...z.grupos)
    hz.rutas.push(...z.rutas)
    // Each zone is copied, so the files passed in keep their own numbering and can be joined
    // again.
    for (const zona of z.zonas) hz.zonas.push({ ...zona, vecinas: zona.vecinas.map(n => n + antes) })
  }
  return hz
}
