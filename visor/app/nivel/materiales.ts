// Every material of a model has two forms: the console's (unlit, with the light baked into the vertices)
// and the lit one. This room makes both, puts the chosen one on the meshes and tints characters by the
// light where they stand.
import {
  AdditiveBlending,
  type Blending,
  Color,
  type Material,
  Mesh,
  MeshBasicMaterial,
  MeshLambertMaterial,
  MeshStandardMaterial,
  NormalBlending,
  type Object3D,
  SkinnedMesh,
  SubtractiveBlending,
  type Texture,
  Vector3,
} from 'three'
import { LUZ_ELEGIDA } from '../../comun/guardadas'
import { aspectoDe } from '../../comun/mallas'
import type { Luz, LuzNivel } from '../../comun/tipos_nivel'
import { MM } from '../../comun/unidades'
import { decir } from '../../idioma'
import { aviso } from '../avisos'
import { mundo, scene } from '../escena_base'
import { E } from '../estado'

/** Layer of the shadow casters; characters are on it besides layer 0. */
export const CAPA_SOMBRA = 2

interface Gemelos {
  consola: MeshBasicMaterial
  moderna: MeshLambertMaterial
}

/** Both forms, found from either. Copies of a model share their materials, so this serves them, too. */
const gemelos = new WeakMap<Material, Gemelos>()

/** Modes of semi-transparency by the ending of a material's name, `_t0` to `_t3`. */
const TRANSPARENCIAS: Record<string, { mezcla: Blending | null; corte: number }> = {
  '0': { mezcla: NormalBlending, corte: 0.02 },
  '1': { mezcla: AdditiveBlending, corte: 0.5 },
  '2': { mezcla: SubtractiveBlending, corte: 0.5 },
  '3': { mezcla: AdditiveBlending, corte: 0.5 },
}

function aplicarTransparencia(m: Material): void {
  const digito = /_t(\d)$/.exec(m.name)?.[1]
  if (digito === undefined) return
  const { mezcla, corte } = TRANSPARENCIAS[digito] ?? { mezcla: null, corte: 0.5 }
  m.transparent = true
  m.depthWrite = false
  m.alphaTest = corte
  // Each polygon is drawn once, as on the console; twice would also look for the shader in every frame.
  m.forceSinglePass = true
  if (mezcla !== null) m.blending = mezcla
  // Without it the renderer doesn't subtract.
  m.premultipliedAlpha = mezcla === SubtractiveBlending
}

/** Colour maps by their name: stages and characters repeat the same pictures. */
const texturas = new Map<string, { textura: Texture; usos: number }>()
const claveDe = new WeakMap<Texture, string>()

/** Replaces the colour map by the one already there under the same name, or keeps this one for the next. */
export function compartirTextura(m: MeshStandardMaterial | MeshBasicMaterial): void {
  const t = m.map
  if (!t?.name || claveDe.has(t)) return
  const clave = m.name.endsWith('_t0') ? `${t.name}#t0` : t.name
  const hay = texturas.get(clave)
  if (hay) {
    m.map = hay.textura
    if (hay.textura !== t) t.dispose()
  } else {
    texturas.set(clave, { textura: t, usos: 0 })
    claveDe.set(t, clave)
  }
}

/** Counts one more, or one less, material that shows a shared texture; the last one frees it. */
function contar(t: Texture | null, cuanto: 1 | -1): void {
  const clave = t && claveDe.get(t)
  const entrada = clave ? texturas.get(clave) : undefined
  if (!entrada || !clave) return
  entrada.usos += cuanto
  if (entrada.usos > 0) return
  texturas.delete(clave)
  claveDe.delete(entrada.textura)
  entrada.textura.dispose()
}

/** Frees what no material shows: pictures that went into an atlas. */
export function soltarTexturasSueltas(): void {
  for (const [clave, { textura, usos }] of texturas) {
    if (usos > 0) continue
    texturas.delete(clave)
    claveDe.delete(textura)
    textura.dispose()
  }
}

/** Called for both forms of a mesh's material when they are made: shadows and atlases patch them here. */
type Parche = (malla: Mesh, material: Material) => void
export const parches: Parche[] = []

function parchar(malla: Mesh, { consola, moderna }: Gemelos): void {
  for (const parche of parches) {
    parche(malla, consola)
    parche(malla, moderna)
  }
}

const esMalla = (o: Object3D): o is Mesh => o instanceof Mesh

function crearGemelos(malla: Mesh, m: MeshStandardMaterial): Gemelos {
  const horneada = malla.geometry.hasAttribute('color')
  const comun = { ...aspectoDe(m), map: m.map, vertexColors: horneada }
  // Baked light is stored at half strength.
  const color = horneada ? m.color.clone().multiplyScalar(2) : m.color
  const consola = new MeshBasicMaterial({ ...comun, color })
  // Nothing here shines; the loader's own material would work out for each lamp and pixel how it does.
  const moderna = new MeshLambertMaterial({ ...comun, color: m.color })
  const par = { consola, moderna }
  gemelos.set(consola, par)
  gemelos.set(moderna, par)
  gemelos.set(m, par)
  contar(m.map, 1)
  return par
}

/** Makes a freshly loaded model ready to be copied and drawn. */
export function preparar(raiz: Object3D): void {
  raiz.traverse(o => {
    if (!esMalla(o)) return
    const piel = o instanceof SkinnedMesh
    o.frustumCulled = !piel
    if (piel) o.layers.enable(CAPA_SOMBRA)
    const m = o.material
    if (Array.isArray(m) || !(m instanceof MeshStandardMaterial)) return
    let par = gemelos.get(m)
    if (!par) {
      compartirTextura(m)
      aplicarTransparencia(m)
      par = crearGemelos(o, m)
    }
    parchar(o, par)
    o.material = E.luzOriginal ? par.consola : par.moderna
  })
}

/** Frees the materials of a prepared model and the textures that nobody else shows. */
export function soltarMateriales(raiz: Object3D): void {
  raiz.traverse(o => {
    if (!esMalla(o) || Array.isArray(o.material)) return
    const par = gemelos.get(o.material)
    if (!par) return
    gemelos.delete(par.consola)
    gemelos.delete(par.moderna)
    contar(par.moderna.map, -1)
    par.consola.dispose()
    par.moderna.dispose()
  })
}

/** Modern lighting hooks in here: `malla` patches a lit mesh, `activar` gives it the stage's lights. */
export const luzModerna = {
  malla: null as ((m: Mesh) => void) | null,
  activar: null as ((luz: typeof E.luzNivel) => void) | null,
}

/** Told after the whole scene's materials were swapped. */
export const alCambiarLuz: (() => void)[] = []

/** Puts the chosen form of its material on every mesh below `raiz`. */
export function vestir(raiz: Object3D): void {
  raiz.traverse(o => {
    if (!esMalla(o) || Array.isArray(o.material)) return
    const par = gemelos.get(o.material)
    if (!par) return
    o.material = E.luzOriginal ? par.consola : par.moderna
    if (!E.luzOriginal) luzModerna.malla?.(o)
  })
}

/** The same; for the whole scene with the lights that belong to it. */
export function aplicarLuz(raiz: Object3D = scene): void {
  vestir(raiz)
  if (raiz !== scene) return
  luzModerna.activar?.(E.modo === 'escenarios' && !E.luzOriginal ? E.luzNivel : null)
  for (const fn of alCambiarLuz) fn()
}

/** Lights that somebody needs for now; the last one is on. */
const prestadas: { original: boolean }[] = []
/** The light that he has chosen for where he is. It is on while nobody needs another one. */
let suya = E.luzOriginal
export const luzSuya = (): boolean => suya
/** The one that he has chosen for stages. */
let deEscenarios = suya

/** In stages his choice is kept; rooms and museum begin with it, and have their own from then on. */
const guardaLuz = () => E.modo === 'escenarios' && !E.cendral?.activo

function encender(): void {
  const original = prestadas.at(-1)?.original ?? suya
  if (E.luzOriginal === original) return
  E.luzOriginal = original
  aplicarLuz()
}

/** Puts a light on for now, whatever he has chosen. The answer takes it away again, and his own comes back. */
export function prestarLuz(original: boolean): () => void {
  const esta = { original }
  prestadas.push(esta)
  encender()
  return () => {
    const i = prestadas.indexOf(esta)
    if (i < 0) return
    prestadas.splice(i, 1)
    encender()
  }
}

/** A stage begins in its own light, whatever a room or the museum had last. */
export function luzDelLugar(): void {
  if (!guardaLuz()) return
  suya = deEscenarios
  encender()
  rotularLuz()
}

const ROTULO_LUZ = {
  consola: { en: 'Light: console (L)', es: 'Luz: de la consola (L)' },
  moderna: { en: 'Light: modern (L)', es: 'Luz: moderna (L)' },
}
export const rotuloLuz = (): string => decir(suya ? ROTULO_LUZ.consola : ROTULO_LUZ.moderna)

export function rotularLuz(): void {
  const b = document.getElementById('opt-luz')
  if (b) b.textContent = rotuloLuz()
}

const LUZ = {
  consola: { en: 'Console light', es: 'Luz original de la consola' },
  moderna: { en: 'Modern light', es: 'Luz moderna' },
}

/** Toggles between the console's light and the modern one. */
export function alternarLuz(): void {
  suya = !suya
  if (guardaLuz()) {
    deEscenarios = suya
    LUZ_ELEGIDA.guardar(suya ? 'original' : 'moderna')
  }
  encender()
  rotularLuz()
  aviso(decir(suya ? LUZ.consola : LUZ.moderna))
}

// ---- Tints ----

const color = new Color()
const punto = new Vector3()
const enMm = new Vector3()
const claro = new Vector3()
const v = new Vector3()
/** The nearest two lamps add; the second one less. */
const PESOS = [0.42, 0.2]

/** Strength of a lamp at a point in mm; 0 outside its box. */
function lampara(l: Luz, p: Vector3): number {
  const radio = l[3]
  const caja = l[4]
  const dx = Math.abs(p.x - l[0])
  const dy = Math.abs(p.y - l[1])
  const dz = Math.abs(p.z - l[2])
  if (dx > caja || dy > caja || dz > caja || radio <= 0) return 0
  return (Math.max(0, 2 * radio - Math.sqrt(dx * dx + dy * dy + dz * dz)) / radio) * 0.75
}

/** Colour of the stage's light at a point in metres. The answer is one reused colour. */
export function luzEn(p: Vector3): Color {
  const luz = E.luzNivel
  if (!luz) return color.setRGB(1, 1, 1)
  const { amb, main } = luz
  const m = enMm.copy(p)
  m.y += 0.9
  m.divideScalar(MM)
  const suma = claro.fromArray(amb).divideScalar(256)
  if (main) suma.addScaledVector(v.fromArray(main[1]), 0.6 / 256)
  let n = 0
  for (let i = 0; i < luz.luces.length; i++) {
    const l = luz.luces[i]
    const fuerza = lampara(l, m)
    if (fuerza <= 0) continue
    suma.addScaledVector(v.set(l[5], l[6], l[7]), (fuerza * PESOS[n]) / 256)
    if (++n === PESOS.length) break
  }
  return color.setRGB(canal(amb[0], suma.x), canal(amb[1], suma.y), canal(amb[2], suma.z))
}

const canal = (amb: number, suma: number): number => Math.min(1.25, (((256 - amb) / 2) * suma) / 128)

interface Teñido {
  o: Object3D
  mats: MeshBasicMaterial[]
  /** All of its materials have this one. Others may darken it for a frame. */
  color: Color
  /** The colour of this place in this light. */
  claro: Color
  lugar: Vector3
  luz: LuzNivel | null
}
const teñidos: Teñido[] = []

/** Gives a model materials of its own, whose colour follows the stage's light where it stands. */
export function teñir(o: Object3D): void {
  if (teñidos.some(t => t.o === o)) return
  const mats: Teñido['mats'] = []
  const suyo = new Color(1, 1, 1)
  const copias = new Map<Gemelos, Gemelos>()
  o.traverse(m => {
    if (!esMalla(m) || Array.isArray(m.material)) return
    const par = gemelos.get(m.material)
    if (!par) return
    let copia = copias.get(par)
    if (!copia) {
      copia = { consola: par.consola.clone(), moderna: par.moderna.clone() }
      parchar(m, copia)
      gemelos.set(copia.consola, copia)
      gemelos.set(copia.moderna, copia)
      copias.set(par, copia)
      copia.consola.color = suyo
      mats.push(copia.consola)
    }
    m.material = E.luzOriginal ? copia.consola : copia.moderna
    if (!E.luzOriginal) luzModerna.malla?.(m)
  })
  teñidos.push({ o, mats, color: suyo, claro: new Color(1, 1, 1), lugar: new Vector3(), luz: null })
}

/** Of these models, or of all. */
export function soltarTintes(cuales?: ReadonlySet<Object3D>): void {
  const quedan = teñidos.filter(t => cuales && !cuales.has(t.o))
  for (const t of teñidos) {
    if (quedan.includes(t)) continue
    for (const m of t.mats) {
      const par = gemelos.get(m)
      par?.consola.dispose()
      par?.moderna.dispose()
    }
  }
  teñidos.splice(0, teñidos.length, ...quedan)
}

export function actualizarTintes(): void {
  if (!E.luzOriginal) return
  for (const t of teñidos) {
    // Whom the script took away.
    if (!t.o.parent) continue
    if (t.o.parent === mundo) punto.copy(t.o.position)
    else t.o.getWorldPosition(punto)
    if (t.luz !== E.luzNivel || !t.lugar.equals(punto)) {
      t.luz = E.luzNivel
      t.lugar.copy(punto)
      t.claro.copy(luzEn(punto))
    }
    t.color.copy(t.claro)
  }
}
