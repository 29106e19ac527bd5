// The stage around a scene that isn't played where the player stands: what is seen of it, its sky and snow, and the
// floors that shadows fall on.
import { Color, type Object3D } from 'three'
import { type Cargador, texturaCompartida } from '../compartidos'
import { mensajeDe, registrarError } from '../comun/registro'
import type { Actor, Nivel, Punto3 } from '../comun/tipos_nivel'
import { ANG, MM } from '../comun/unidades'
import { Dinamicos } from '../dinamicos'
import type { Demo } from './demo'

/** A floor with four corners, in metres. */
export type Cuad = readonly [Punto3, Punto3, Punto3, Punto3]

const CIELO: readonly string[] = ['SPHERE', 'SPHERE2']
const NIEVE: readonly string[] = ['SNOW', 'SNOWAREA']
const FIJOS: readonly string[] = ['WALL', 'DOOR']

/** A floor reaches a little above the point that asks for it. */
const HOLGURA = 0.05

const leerJson = async (url: string): Promise<unknown> => {
  const r = await fetch(url)
  if (!r.ok) throw new Error(`answer ${r.status}`)
  return r.json()
}

async function traerNivel({ base, o }: Demo, st: string): Promise<Nivel | null> {
  try {
    return o.leerNivel?.(await leerJson(`${base}niveles/${st}/nivel.json`), st) ?? null
  } catch (e) {
    registrarError('demo', `niveles/${st}/nivel.json: ${mensajeDe(e)}`)
    return null
  }
}

async function traerPisos({ base, o }: Demo, ruta: string, pisos: Cuad[]): Promise<void> {
  try {
    const hz = o.leerZqc?.(await leerJson(base + ruta), ruta)
    const metros = ([x, y, z]: Punto3): Punto3 => [x * MM, y * MM, z * MM]
    for (const { puntos } of hz?.grupos.flatMap(g => g.pisos) ?? []) {
      const [a, b, c, d] = puntos
      pisos.push([metros(a), metros(b), metros(c), metros(d)])
    }
  } catch (e) {
    registrarError('demo', `${ruta}: ${mensajeDe(e)}`)
  }
}

const colocar = (o: Object3D, p: Punto3, d: Punto3) => {
  o.position.set(p[0] * MM, p[1] * MM, p[2] * MM)
  o.rotation.set(d[0] * ANG, d[1] * ANG, d[2] * ANG, 'YXZ')
}

const lugares = ({ tipo, p, d, instancias = [] }: Actor) =>
  tipo === 'PUT_OBJECT' ? instancias : FIJOS.includes(tipo) ? [{ p, d }] : []

/** Builds stage `st` round the scene. `yaEnEscena`: pieces that the scene has brought itself. */
export async function cargarContexto(
  demo: Demo,
  st: string,
  cargar: Cargador,
  yaEnEscena: ReadonlySet<string>,
): Promise<void> {
  const { grupo, propia } = demo
  const nivel = await traerNivel(demo, st)
  // The scene may have been given up meanwhile.
  if (!nivel || !grupo || !propia || demo.grupo !== grupo) return
  demo.aguaNivel = nivel.actores
  const mapas = nivel.mapas.filter(m => nivel.visibles.includes(m.id))
  const poner = async (ruta: string, alPoner?: (o: Object3D) => void) => {
    try {
      const o = await cargar(ruta)
      alPoner?.(o)
      grupo.add(o)
    } catch {
      // The loader has told of it.
    }
  }
  const piezas = new Set(mapas.flatMap(m => m.piezas))
  const tareas = [...piezas].filter(p => !yaEnEscena.has(p)).map(p => poner(p))

  const pisos: Cuad[] = []
  for (const ruta of new Set(mapas.flatMap(m => m.zqc_json))) tareas.push(traerPisos(demo, ruta, pisos))

  const presentes = nivel.actores.filter(a => !a.evento && !a.t)
  for (const a of presentes) {
    const { modelo } = a
    if (modelo) for (const { p, d } of lugares(a)) tareas.push(poner(modelo, o => colocar(o, p, d)))
  }
  const cielo = presentes.find(a => CIELO.includes(a.tipo) && a.cielo)?.cielo
  const nieve = presentes.find(a => NIEVE.includes(a.tipo))
  if (cielo || nieve)
    tareas.push(
      (async () => {
        const textura = cielo && texturaCompartida(demo.base + cielo.img)
        await textura?.userData.listo
        if (demo.grupo !== grupo) return
        demo._din = new Dinamicos({ scene: propia, mundo: grupo, cam: demo.camara })
        if (cielo && textura?.image) demo._din.ponerCielo(cielo, textura)
        if (nieve) demo._din.ponerNieve(nieve)
      })().catch(e => console.warn('demo: sin cielo/nieve', mensajeDe(e))),
    )

  const [r, g, b] = nivel.juego.fondo.map(c => Math.min(255, Math.max(0, Math.round(c))))
  propia.background = new Color(`rgb(${r}, ${g}, ${b})`)
  await Promise.all(tareas)
  if (demo.grupo === grupo) demo._pisos = pisos
}

/** Height at (x, z) within the triangle; null outside, or where it has no width. */
function alturaEnTriangulo(a: Punto3, b: Punto3, c: Punto3, x: number, z: number): number | null {
  const det = (b[2] - c[2]) * (a[0] - c[0]) + (c[0] - b[0]) * (a[2] - c[2])
  if (Math.abs(det) < 1e-9) return null
  const u = ((b[2] - c[2]) * (x - c[0]) + (c[0] - b[0]) * (z - c[2])) / det
  const v = ((c[2] - a[2]) * (x - c[0]) + (a[0] - c[0]) * (z - c[2])) / det
  const w = 1 - u - v
  return Math.min(u, v, w) >= -1e-6 ? u * a[1] + v * b[1] + w * c[1] : null
}

export const alturaEnCuad = ([a, b, c, d]: Cuad, x: number, z: number): number | null =>
  alturaEnTriangulo(a, b, c, x, z) ?? alturaEnTriangulo(a, c, d, x, z)

/** The highest floor of the stage around the scene that a point stands on. */
export function pisoPropio(pisos: readonly Cuad[], x: number, y: number, z: number): number | null {
  let mejor: number | null = null
  for (const q of pisos) {
    const h = alturaEnCuad(q, x, z)
    if (h !== null && h <= y + HOLGURA && (mejor === null || h > mejor)) mejor = h
  }
  return mejor
}
