// The rules' own copies of the stage's walls, floors and trap boxes, and the questions asked of them.
import { Vector3 } from 'three'
import { interruptores } from '../comun/preferencias'
import { ESCALON, enTriangulo } from '../comun/suelos'
import { type Caja, PARED, type ParedZqc, type PisoZqc, type Punto3 } from '../comun/tipos_nivel'
import { MM } from '../comun/unidades'
import { ALT_CONTROL, ALT_ORVEK } from './constantes'
import type { Juego } from './juego'
import { MallaMuros, Muros } from './muros'
import type { Guardia, Piso, Segmento } from './tipos'

/** The wall bit that guards pass. */
export const BIT_GUARDIAS = interruptores.get('guardiasbit') === '1' ? PARED.jugador : PARED.guardias

/** Cells of the floor grid, m. */
const CELDA = 2
const claveCelda = (x: number, z: number) => Math.floor(x / CELDA) * 100003 + Math.floor(z / CELDA)

/** Boxes by name: snow, puddles, where guards look for prints too, where hiding is no use. */
export type Trampas = Map<string, Caja[]>
const NOMBRES = ['asiato', 'pool', 'poolato', 'nohidden']
export const sinTrampas = (): Trampas => new Map(NOMBRES.map(n => [n, []]))

const enMetros = (p: Punto3) => new Vector3(p[0] * MM, p[1] * MM, p[2] * MM)
const segmento = ({ a, b, alto, flags }: ParedZqc): Segmento => ({
  a: enMetros(a),
  b: enMetros(b),
  h: alto * MM,
  flags,
})
const piso = ({ puntos: [a, b, c, d] }: PisoZqc): Piso => [enMetros(a), enMetros(b), enMetros(c), enMetros(d)]

/** May run again in the same stage, with another collision record. */
export function prepararColisiones(juego: Juego): void {
  quitarColisiones(juego)
  const grupos = juego.ctx.hz?.grupos ?? []
  juego.segs = grupos.flatMap(g => g.paredes.map(segmento))
  juego.muros = new Muros(juego.segs)
  juego.vista = new MallaMuros(juego.muros, PARED.vista)
  juego.paredCol = new MallaMuros(juego.muros, PARED.jugador)
  // Stays out of the scene: only the guards' rays ask it.
  juego.paredColG = new MallaMuros(juego.muros, PARED.guardias)
  juego.ctx.mundo.add(juego.vista, juego.paredCol)

  juego.pisos = grupos.flatMap(g => g.pisos.map(piso))
  juego.grilla = cuadricular(juego.pisos)
  juego.trampas = sinTrampas()
  for (const { triggers } of grupos)
    for (const t of triggers) if (t.tipo === 'trap') juego.trampas.get(t.nombre)?.push(t.caja)
}

export function quitarColisiones(juego: Juego): void {
  for (const m of [juego.vista, juego.paredCol, juego.paredColG]) {
    m.removeFromParent()
    m.geometry.dispose()
  }
}

function cuadricular(pisos: Piso[]): Map<number, number[]> {
  const grilla = new Map<number, number[]>()
  pisos.forEach((q, i) => {
    const xs = q.map(p => p.x)
    const zs = q.map(p => p.z)
    const x1 = Math.floor(Math.max(...xs) / CELDA)
    const z1 = Math.floor(Math.max(...zs) / CELDA)
    for (let x = Math.floor(Math.min(...xs) / CELDA); x <= x1; x++) {
      for (let z = Math.floor(Math.min(...zs) / CELDA); z <= z1; z++) {
        const clave = claveCelda(x * CELDA, z * CELDA)
        const celda = grilla.get(clave)
        if (celda) celda.push(i)
        else grilla.set(clave, [i])
      }
    }
  })
  return grilla
}

/** Height of the highest floor under (x, z) that somebody at `y` stands on or can step on. */
export function alturaPiso(juego: Juego, x: number, z: number, y: number): number | null {
  const tope = y + ESCALON
  let mejor = juego.ctx.pisoExtra?.(x, z, y) ?? null
  if (mejor !== null && mejor > tope) mejor = null
  const celda = juego.grilla.get(claveCelda(x, z))
  if (!celda) return mejor
  for (let k = 0; k < celda.length; k++) {
    const q = juego.pisos[celda[k]]
    let h = enTriangulo(q[0], q[1], q[2], x, z)
    if (Number.isNaN(h)) h = enTriangulo(q[0], q[2], q[3], x, z)
    if (h <= tope && (mejor === null || h > mejor)) mejor = h
  }
  return mejor
}

/** No sight wall stands between the two points. */
export function libre(juego: Juego, desde: Vector3, hasta: Vector3): boolean {
  const dx = hasta.x - desde.x
  const dy = hasta.y - desde.y
  const dz = hasta.z - desde.z
  const largo = Math.sqrt(dx * dx + dy * dy + dz * dz)
  if (largo < MM) return true
  const { x, y, z } = desde
  return juego.muros.rayo(x, y, z, dx / largo, dy / largo, dz / largo, largo, PARED.vista) === Infinity
}

export function enTrampa(juego: Juego, nombre: string, m: Vector3): boolean {
  const cajas = juego.trampas.get(nombre)
  if (!cajas) return false
  for (let k = 0; k < cajas.length; k++) {
    const [a, b] = cajas[k]
    if (m.x >= a[0] && m.x <= b[0] && m.y >= a[1] && m.y <= b[1] && m.z >= a[2] && m.z <= b[2]) return true
  }
  return false
}

/** The player's control point, mm. */
export function movOrvek(juego: Juego, mm: Vector3): Vector3 {
  mm.copy(juego.ctx.rig.position).multiplyScalar(1 / MM)
  mm.y += ALT_ORVEK[juego.postura()] ?? ALT_ORVEK[0]
  return mm
}

/** A guard's control point, mm. */
export function movGuardia(g: Guardia, mm: Vector3): Vector3 {
  mm.copy(g.o.position).multiplyScalar(1 / MM)
  mm.y += 1000
  return mm
}

const punto = new Vector3()

/** The player is where hiding is no use. */
export function noHidden(juego: Juego): boolean {
  punto.copy(juego.ctx.rig.position)
  punto.y += ALT_CONTROL[juego.postura()] ?? ALT_CONTROL[0]
  return juego.enTrampa('nohidden', punto.multiplyScalar(1 / MM))
}
