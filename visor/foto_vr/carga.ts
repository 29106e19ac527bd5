// Builds the doll from its files, one after the other.
import { type Material, Mesh, type Object3D } from 'three'
import { mallasDe, valoresDe } from '../comun/mallas'
import { MM } from '../comun/unidades'
import { texturaConsola } from '../efectos_vr'
import { crearPelo, esTrenza } from '../foto_pelo'
import { materialBrillo, ponerBrillo } from './brillos'
import { materialConLuz } from './material'
import { type Forma, Morph } from './morph'
import type { Muneca } from './muneca'
import { leerPoses } from './pose'
import type { DatosPieza } from './tipos'

const CABEZA = 12

/** Metres by which a piece wins against what lies before it: a mouth that smiles runs into the cheeks. */
const ADELANTE: ReadonlyMap<string, number> = new Map([['figura_boca', 0.025]])

const LADOS: ReadonlyMap<string, 1 | -1> = new Map([
  ['ojo_i', 1],
  ['ojo_d', -1],
])

/**
 * The order matters: the body's bones must be known before pieces and hair can hang from them, and
 * the pieces before the shine looks them up by hash. A file that fails rejects the whole, and what
 * was hung until then stays in the group.
 */
export async function cargarMuneca(m: Muneca): Promise<void> {
  const { base = 'assets/', foto, grupo, cargarGlb } = m.op
  const { muneca } = foto
  m.poses = leerPoses(await traer(base + muneca.movs))
  grupo.add(m.raiz)

  const cuerpo = preparar(await cargarGlb(muneca.cuerpo), true)
  m.raiz.add(cuerpo)
  iluminar(m, cuerpo)
  // Done while the body is still bare, so that no node of a piece can be taken for a bone.
  m.esqueleto.tomar(cuerpo)
  for (const p of muneca.piezas) await cargarPieza(m, p, cuerpo)
  for (const s of muneca.sueltos) {
    const o = preparar(await cargarGlb(s.modelo), false)
    grupo.add(o)
    iluminar(m, o)
    if (s.tipo === 'banco') m.bancos.push(o)
  }
  await cargarPelo(m, cuerpo)
  for (const b of foto.envmap) {
    const pieza = m.piezas.get(b.pieza)
    // An entry whose piece is unknown is skipped before its picture is loaded.
    const textura = pieza && (await texturaConsola(base + b.png))
    if (!textura) continue
    const material = materialBrillo(textura, b.abr)
    m.suyo.push(material)
    m.brillos.push(...ponerBrillo(pieza, b, material))
  }
}

async function traer(url: string): Promise<unknown> {
  const r = await fetch(url)
  // fetch doesn't reject for an answer such as 404, so the status has to be looked at.
  if (!r.ok) throw new Error(`${url}: answer ${r.status}`)
  return r.json()
}

/** `siempre`: drawn wherever its bones take it. */
function preparar(o: Object3D, siempre: boolean): Object3D {
  o.traverse(x => {
    if (!(x instanceof Mesh)) return
    x.userData.sinColision = true
    // Morph moves vertices without working out a new bounding sphere, so culling by the old one
    // could drop a mesh that is in view.
    if (siempre) x.frustumCulled = false
  })
  return o
}

/** Meshes that had one material in common have one afterwards. */
function iluminar(m: Muneca, o: Object3D, adelante = 0): void {
  // Lives for one call: materials are shared within one object, while two objects get separate
  // ones.
  const hechos = new Map<Material, Material>()
  const conLuz = (de: Material) => {
    let nuevo = hechos.get(de)
    if (!nuevo) {
      nuevo = materialConLuz(de, m.luz, adelante)
      hechos.set(de, nuevo)
      m.suyo.push(nuevo)
    }
    return nuevo
  }
  for (const malla of mallasDe(o))
    malla.material = Array.isArray(malla.material) ? malla.material.map(conLuz) : conLuz(malla.material)
}

async function cargarPieza(m: Muneca, p: DatosPieza, cuerpo: Object3D): Promise<void> {
  const { cargarGlb } = m.op
  const o = preparar(await cargarGlb(p.modelo), true)
  // A number without a bone, such as −1, leaves the piece on the body itself.
  const hueso = m.huesos[p.hueso] ?? cuerpo
  hueso.add(o)
  iluminar(m, o, ADELANTE.get(p.hash))
  m.piezas.set(p.hash, o)
  if (p.variantes.size > 0 && p.mensaje !== 0) {
    // The variants load side by side, unlike the pieces. Just their vertex positions are kept; the
    // loaded objects are never added to the doll.
    const formas = await Promise.all(
      [...p.variantes].map(async ([clave, url]): Promise<[string, Forma]> => {
        const otra = mallasDe(await cargarGlb(url))
        return [clave, otra.map(x => valoresDe(x, 'position'))]
      }),
    )
    // Pieces with the same message share one list of morphs.
    const grupo = m.morphs.get(p.mensaje) ?? []
    m.morphs.set(p.mensaje, grupo)
    grupo.push(new Morph(o, new Map(formas)))
  }
  const lado = LADOS.get(p.nombre)
  if (lado) m.ojos.agregar(mallasDe(o), lado)
}

async function cargarPelo(m: Muneca, cuerpo: Object3D): Promise<void> {
  const { pelo: datos } = m.op.foto
  if (!datos) return
  const o = preparar(await m.op.cargarGlb(datos.modelo), true)
  iluminar(m, o)
  m.pelo = crearPelo(o, datos, m)
  if (!m.pelo.ok) console.warn(`foto: the hair does not match its data: ${datos.modelo}`)
  // A braid that can't move stands where it would hang from.
  const trenza = esTrenza(datos)
  // A braid that matches its data hangs from the group, with neither a bone nor the offset.
  if (trenza && m.pelo.ok) {
    m.grupo.add(o)
    return
  }
  o.position.fromArray(datos.offset).multiplyScalar(MM)
  // A braid that gets here goes to CABEZA, whatever bone its data name.
  const hueso = m.huesos[trenza ? CABEZA : datos.hueso] ?? cuerpo
  hueso.add(o)
}
