// The stage around a scene that isn't played where the player stands: what is seen of it, its sky and snow, and the
// floors that shadows fall on.
import { Color, type Object3D } from 'three'
import { type Cargador, texturaCompartida } from '../compartidos'
import { mensajeDe, registrarError } from '../comun/registro'
import { agregarPiso, nuevoSuelo, type Suelo } from '../comun/suelos'
import type { Actor, Nivel, Punto3 } from '../comun/tipos_nivel'
import { ANG, MM } from '../comun/unidades'
import { Dinamicos } from '../dinamicos'
import type { Demo } from './demo'

const CIELO: readonly string[] = ['SPHERE', 'SPHERE2']
const NIEVE: readonly string[] = ['SNOW', 'SNOWAREA']
const FIJOS: readonly string[] = ['WALL', 'DOOR']

const leerJson = async (url: string): Promise<unknown> => {
  const r = await fetch(url)
  // `fetch` doesn't reject on a 404, so the status is turned into an error that the callers log.
  if (!r.ok) throw new Error(`answer ${r.status}`)
  return r.json()
}

async function traerNivel({ base, o }: Demo, st: string): Promise<Nivel | null> {
  try {
    // Without `leerNivel` the arguments aren't evaluated either: nothing is downloaded and the
    // answer is null.
    return o.leerNivel?.(await leerJson(`${base}niveles/${st}/nivel.json`), st) ?? null
  } catch (e) {
    registrarError('demo', `niveles/${st}/nivel.json: ${mensajeDe(e)}`)
    return null
  }
}

async function traerPisos({ base, o }: Demo, ruta: string, suelo: Suelo): Promise<void> {
  try {
    // Failures are logged and never passed on, so one bad floor file can't stop the rest of the
    // stage.
    const hz = o.leerZqc?.(await leerJson(base + ruta), ruta)
    const metros = ([x, y, z]: Punto3) => ({ x: x * MM, y: y * MM, z: z * MM })
    for (const { puntos } of hz?.grupos.flatMap(g => g.pisos) ?? []) {
      const [a, b, c, d] = puntos
      agregarPiso(suelo, [metros(a), metros(b), metros(c), metros(d)])
    }
  } catch (e) {
    registrarError('demo', `${ruta}: ${mensajeDe(e)}`)
  }
}

const colocar = (o: Object3D, p: Punto3, d: Punto3) => {
  o.position.set(p[0] * MM, p[1] * MM, p[2] * MM)
  o.rotation.set(d[0] * ANG, d[1] * ANG, d[2] * ANG, 'YXZ')
}

/**
 * A `PUT_OBJECT` stands at each of its instances, a fixed kind once at its own place. Any other
 * kind gets no place, so its model isn't loaded.
 */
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
  // Never rejects: a missing piece leaves a gap and the others still come.
  const poner = async (ruta: string, alPoner?: (o: Object3D) => void) => {
    try {
      const o = await cargar(ruta)
      alPoner?.(o)
      grupo.add(o)
    } catch {
      // The loader has told of it.
    }
  }
  // A piece that several visible maps share is loaded and added once.
  const piezas = new Set(mapas.flatMap(m => m.piezas))
  const tareas = [...piezas].filter(p => !yaEnEscena.has(p)).map(p => poner(p))

  const suelo = nuevoSuelo()
  for (const ruta of new Set(mapas.flatMap(m => m.zqc_json))) tareas.push(traerPisos(demo, ruta, suelo))

  // What belongs to a map that isn't shown has no floor here: upper storeys count their heights from their own.
  const seVe = ({ mapa }: Actor) => mapa === undefined || nivel.visibles.includes(mapa)
  const presentes = nivel.actores.filter(a => !a.evento && !a.t && seVe(a))
  for (const a of presentes) {
    const { modelo } = a
    if (modelo) for (const { p, d } of lugares(a)) tareas.push(poner(modelo, o => colocar(o, p, d)))
  }
  const cielo = presentes.find(a => CIELO.includes(a.tipo) && a.cielo)?.cielo
  const nieve = presentes.find(a => NIEVE.includes(a.tipo))
  if (cielo || nieve)
    tareas.push(
      (async () => {
        // Stays undefined in a stage with snow but no sky; the snow is then placed all the same.
        const textura = cielo && texturaCompartida(demo.base + cielo.img)
        await textura?.userData.listo
        // Waiting for the texture gave the scene time to be replaced; its successor must not get
        // this sky.
        if (demo.grupo !== grupo) return
        demo._din = new Dinamicos({ scene: propia, mundo: grupo, cam: demo.camara })
        if (cielo && textura?.image) demo._din.ponerCielo(cielo, textura)
        if (nieve) demo._din.ponerNieve(nieve)
      })().catch(e => console.warn('demo: sin cielo/nieve', mensajeDe(e))),
    )

  // Brings each part into 0 to 255 as a whole number: 300 becomes 255, 12.6 becomes 13.
  const [r, g, b] = nivel.juego.fondo.map(c => Math.min(255, Math.max(0, Math.round(c))))
  propia.background = new Color(`rgb(${r}, ${g}, ${b})`)
  await Promise.all(tareas)
  // The floors are handed over in one go when every file has been dealt with, and only if the
  // scene is still the same one; otherwise the next scene's shadows would fall on them.
  if (demo.grupo === grupo) demo._pisos = suelo
}
