// The player character in a scene, and what he sees of it.
import { Quaternion, Vector3 } from 'three'
import type { Demo, ModeloVivo } from '../../demo'
import { leerCatalogo, nombreArchivo } from '../catalogo/indice'

const NOMBRE = 'orvek'
const CABEZA = 6
/** Small enough for never being seen from within. */
const ENCOGIDA = 0.001
/** From the head bone to the eyes, m. */
const OJOS = { delante: 0.09, arriba: 0.03 } as const

/** Files of his that have another name in the scenes' data. */
const suyos = new Set<string>()
let pedidos = false
async function pedirNombres(): Promise<void> {
  if (pedidos) return
  pedidos = true
  const { modelos } = await leerCatalogo()
  for (const { archivo, nombre } of modelos)
    if (new RegExp(`\\b${NOMBRE}\\b`, 'i').test(nombre.en)) suyos.add(nombreArchivo(archivo))
}

const esOrvek = ({ info: { nombre, glb } }: ModeloVivo): boolean =>
  nombre === NOMBRE || (glb !== null && suyos.has(nombreArchivo(glb)))

const vista = { p: new Vector3(), yaw: 0 }
const frente = new Vector3()
const q = new Quaternion()

/**
 * With `si`: his eyes and his heading, null where he isn't in the shot. His head is made small then, and everybody
 * who is him has it back otherwise.
 */
export function ojosOrvekCine({ modelos }: Demo, si: boolean): typeof vista | null {
  if (si) void pedirNombres()
  let hallado: typeof vista | null = null
  for (const m of modelos) {
    const cabeza = m.huesos[CABEZA]
    if (!cabeza || !esOrvek(m)) continue
    const usa = si && !hallado && m.raiz.visible
    if (usa) {
      cabeza.getWorldPosition(vista.p)
      frente.set(0, 0, 1).applyQuaternion(cabeza.getWorldQuaternion(q)).setY(0)
      if (frente.lengthSq() > 1e-6) {
        frente.normalize()
        vista.p.addScaledVector(frente, OJOS.delante).y += OJOS.arriba
        vista.yaw = Math.atan2(-frente.x, -frente.z)
        hallado = vista
      }
    }
    const escala = usa ? ENCOGIDA : 1
    cabeza.scale.setScalar(escala)
    m.cara?.scale.setScalar(escala)
  }
  return hallado
}
