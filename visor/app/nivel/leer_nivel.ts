// The door through which a stage's files come in: everything is checked here, and the rest of the engine
// trusts its types. What is broken is left out and named in the log.
import { registrarError } from '../../comun/registro'
import type {
  Actor,
  Ascensor,
  Caja,
  Luz,
  LuzNivel,
  MapaNivel,
  Nivel,
  NodoRuta,
  Opciones,
  Punto3,
  Salida,
  ValorOpcion,
  Zqc,
} from '../../comun/tipos_nivel'

type Registro = Record<string, unknown>

const esRegistro = (v: unknown): v is Registro => typeof v === 'object' && v !== null && !Array.isArray(v)
const numero = (v: unknown, si = 0): number => (typeof v === 'number' && Number.isFinite(v) ? v : si)
const lista = (v: unknown): unknown[] => (Array.isArray(v) ? v : [])
const numeros = (v: unknown): number[] =>
  lista(v).filter(n => typeof n === 'number' && Number.isFinite(n)) as number[]
const textoO = (v: unknown): string | undefined => (typeof v === 'string' ? v : undefined)

export const punto3 = (v: unknown): Punto3 | null => {
  const n = numeros(v)
  return n.length >= 3 ? [n[0], n[1], n[2]] : null
}

/** Corners in any order become smallest and largest. */
function caja(v: unknown): Caja | null {
  const [a, b] = lista(v).map(punto3)
  if (!a || !b) return null
  return [
    [Math.min(a[0], b[0]), Math.min(a[1], b[1]), Math.min(a[2], b[2])],
    [Math.max(a[0], b[0]), Math.max(a[1], b[1]), Math.max(a[2], b[2])],
  ]
}

/** Boxes stay pairs: a plain flatMap would take them apart. */
const cajas = (v: unknown): Caja[] =>
  lista(v)
    .map(caja)
    .filter(c => c !== null)

/** A path inside the pack. Nothing read from a pack can name a place outside it. */
export function rutaSegura(v: unknown): string | undefined {
  if (typeof v !== 'string' || v === '' || v.length > 300) return undefined
  if (/[\\:?#%]|^\/|\/\/|(^|\/)\.\.?(\/|$)/.test(v)) return undefined
  return v
}

const rutas = (v: unknown): string[] => lista(v).flatMap(r => rutaSegura(r) ?? [])

function valorOpcion(v: unknown): ValorOpcion {
  if (typeof v === 'number' || typeof v === 'string') return v
  if (esRegistro(v)) {
    if (typeof v.proc === 'number') return { proc: v.proc }
    if (typeof v.var === 'string') return { var: v.var }
    if (typeof v.id === 'number') return { id: v.id, n: numero(v.n, v.id) }
  }
  return null
}

const opciones = (v: unknown): Opciones =>
  esRegistro(v) ? Object.fromEntries(Object.entries(v).map(([k, l]) => [k, lista(l).map(valorOpcion)])) : {}

const nodos = (v: unknown): NodoRuta[] =>
  lista(v).flatMap(n => {
    const p = esRegistro(n) ? punto3(n.p) : null
    return esRegistro(n) && p ? [{ p, cmd: numero(n.cmd) }] : []
  })

function ascensor(v: unknown): Ascensor | undefined {
  if (!esRegistro(v)) return undefined
  const s = punto3(v.s)
  const e = punto3(v.e)
  if (!s || !e) return undefined
  return {
    s,
    e,
    c: Math.max(1, numero(v.c, 60)),
    i: numero(v.i),
    x: numero(v.x),
    snd: numeros(v.snd),
    per: numero(v.per),
  }
}

export function leerActor(v: unknown): Actor | null {
  if (!esRegistro(v) || typeof v.tipo !== 'string') return null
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
  ] as const)
    if (typeof v[k] === 'number' && Number.isFinite(v[k])) a[k] = v[k]
  for (const k of ['ctx', 'item', 'anims', 'anim_doll'] as const) if (typeof v[k] === 'string') a[k] = v[k]
  for (const k of ['evento', 'plenar', 'guion'] as const) if (v[k] === true) a[k] = true
  const modelo = rutaSegura(v.modelo)
  if (modelo) a.modelo = modelo
  const modeloZako = rutaSegura(v.modeloZako)
  if (modeloZako) a.modeloZako = modeloZako
  if (Array.isArray(v.puntos)) a.puntos = nodos(v.puntos)
  if (Array.isArray(v.instancias))
    a.instancias = v.instancias.flatMap(i => {
      const p = esRegistro(i) ? punto3(i.p) : null
      return esRegistro(i) && p ? [{ p, d: punto3(i.d) ?? [0, 0, 0] }] : []
    })
  const lift = ascensor(v.elevador)
  if (lift) a.elevador = lift
  if (esRegistro(v.pared)) {
    const p = punto3(v.pared.a)
    const q = punto3(v.pared.b)
    if (p && q) a.pared = { a: p, b: q, h: numero(v.pared.h, 2000) }
  }
  if (esRegistro(v.cielo) && rutaSegura(v.cielo.img))
    a.cielo = {
      img: rutaSegura(v.cielo.img) ?? '',
      alto: numero(v.cielo.alto, 1),
      y: numero(v.cielo.y),
      c: numeros(v.cielo.c),
      vel: numero(v.cielo.vel),
      ancho: numero(v.cielo.ancho, 1),
    }
  return a
}

function luz(v: unknown): LuzNivel | undefined {
  if (!esRegistro(v)) return undefined
  const luces = lista(v.luces).flatMap(l => {
    const n = numeros(l)
    return n.length >= 8 ? [n.slice(0, 8) as Luz] : []
  })
  const amb = punto3(v.amb) ?? [0, 0, 0]
  const [dir, rgb] = lista(v.main).map(punto3)
  const main: LuzNivel['main'] = dir && rgb ? [dir, rgb] : null
  return luces.length || amb.some(c => c > 0) || main ? { luces, amb, main } : undefined
}

const mapa = (v: unknown): MapaNivel[] =>
  esRegistro(v)
    ? [
        {
          id: numero(v.id),
          piezas: rutas(v.piezas),
          modelos: numeros(v.modelos),
          zqc_json: rutas(v.zqc_json),
        },
      ]
    : []

const salida = (v: unknown): Salida[] => {
  if (!esRegistro(v)) return []
  const destino = idEscenario(v.destino)
  if (!destino) return []
  const s: Salida = { zona: numero(v.zona) & 0xffff, cajas: cajas(v.cajas), destino }
  if (typeof v.m === 'number') s.m = v.m
  const p = punto3(v.p)
  if (p) s.p = p
  if (typeof v.rot === 'number') s.rot = v.rot
  return [s]
}

/** A stage's id is one folder name. */
export const idEscenario = (v: unknown): string | undefined =>
  typeof v === 'string' && /^[\w-]{1,64}$/.test(v) ? v : undefined

/** Checks a parsed `nivel.json`; null when it isn't a level at all. */
export function leerNivel(v: unknown, id: string): Nivel | null {
  if (!esRegistro(v) || !Array.isArray(v.mapas)) return null
  const mapas = v.mapas.flatMap(mapa)
  const actores = lista(v.actores)
  const leidos = actores.flatMap(a => leerActor(a) ?? [])
  if (leidos.length < actores.length)
    registrarError(
      'carga',
      `niveles/${id}/nivel.json: ${actores.length - leidos.length} actors can't be read`,
    )
  const principal = numero(v.principal, mapas[0]?.id ?? 0)
  const visibles = numeros(v.visibles)
  return {
    id,
    principal,
    visibles: visibles.length ? visibles : [principal],
    mapas,
    actores: leidos,
    luz: luz(v.luz),
    juego: { fondo: (esRegistro(v.juego) && punto3(v.juego.fondo)) || [0, 0, 0] },
    salidas: lista(v.salidas).flatMap(salida),
    demos: lista(v.demos).filter(esRegistro),
    ...(esRegistro(v.vr) ? { vr: v.vr } : {}),
  }
}

/** Checks a parsed collision file; null when it isn't one. */
export function leerZqc(v: unknown): Zqc | null {
  if (!esRegistro(v) || !Array.isArray(v.grupos)) return null
  return {
    grupos: v.grupos.filter(esRegistro).map(g => ({
      paredes: lista(g.paredes).flatMap(w => {
        if (!esRegistro(w)) return []
        const a = punto3(w.a)
        const b = punto3(w.b)
        return a && b ? [{ a, b, alto: numero(w.alto), flags: numero(w.flags) }] : []
      }),
      pisos: lista(g.pisos).flatMap(f => {
        if (!esRegistro(f)) return []
        const [a, b, c, d] = lista(f.puntos).map(punto3)
        return a && b && c && d ? [{ puntos: [a, b, c, d], atr: numero(f.atr) }] : []
      }),
      triggers: lista(g.triggers).flatMap(t => {
        const c = esRegistro(t) ? caja(t.caja) : null
        return esRegistro(t) && c
          ? [{ tipo: textoO(t.tipo) ?? '', nombre: (textoO(t.nombre) ?? '').slice(0, 12), caja: c }]
          : []
      }),
    })),
    zonas: lista(v.zonas).flatMap(z => {
      const p = esRegistro(z) ? punto3(z.p) : null
      return esRegistro(z) && p
        ? [{ p, w: numero(z.w), h: numero(z.h), vecinas: numeros(z.vecinas), dist: numeros(z.dist) }]
        : []
    }),
    rutas: lista(v.rutas).map(r => ({ puntos: esRegistro(r) ? nodos(r.puntos) : [] })),
  }
}

/** Joins collision files: groups and routes follow one another, zones keep pointing at their neighbours. */
export function unirZqc(archivos: Zqc[]): Zqc {
  const hz: Zqc = { grupos: [], zonas: [], rutas: [] }
  for (const z of archivos) {
    const antes = hz.zonas.length
    hz.grupos.push(...z.grupos)
    hz.rutas.push(...z.rutas)
    for (const zona of z.zonas) hz.zonas.push({ ...zona, vecinas: zona.vecinas.map(n => n + antes) })
  }
  return hz
}

/** Reads a JSON file of the pack; null when it is missing or broken, which the log then says. */
export async function leerArchivo(ruta: string): Promise<unknown> {
  try {
    const r = await fetch(`assets/${ruta}`)
    if (!r.ok) throw new Error(`answer ${r.status}`)
    return await r.json()
  } catch (e) {
    registrarError('carga', `${ruta}: ${e instanceof Error ? e.message : e}`)
    return null
  }
}
