// Sparks like small comets that run along the edges of a room. Each is a ribbon in six pieces: its head grows towards
// the next corner while its tail is eaten up. Lengths in mm.
import { type Camera, type Texture, Vector3 } from 'three'
import { lista, listaDe, punto3, registro } from '../comun/leer'
import type { Punto3 } from '../comun/tipos_nivel'
import { MM } from '../comun/unidades'
import { rand } from './azar'
import { type MallaQuads, mallaQuads, quads } from './quads'

/** A piece of the room: its corners, and for each one those that an edge joins to it. */
interface Pieza {
  v: Punto3[]
  ady: number[][]
}

const CHISPAS = 8
const TRAMOS = 6
/** Ticks for an edge. */
const PASOS = 4
/** Half the ribbon's width. */
const ANCHO = 40
/** Chances in a hundred: that one is born in a tick, and that one dies at a corner. */
const NACE = 30
const MUERE = 5

/** By a piece's age; even ticks, then odd ones. */
const COL_SPARK = [0, 1].map(impar =>
  Array.from({ length: TRAMOS }, (_, i) => {
    const viva = (5 - i) * (impar ? 48 : 64)
    return [viva / 5, (viva + 32 * i) / 5, impar ? (32 * i) / 5 : 32].map(Math.trunc)
  }),
)

const LIBRE = 0
const CRECE = 1
const CORRE = 2
const APAGA = 3

interface Tramo {
  v: [Vector3, Vector3, Vector3, Vector3]
  lado: Vector3
  visible: boolean
}

interface Chispa {
  estado: typeof LIBRE | typeof CRECE | typeof CORRE | typeof APAGA
  pieza: Pieza | null
  /** Corner that the head grows to, and the one before; −1 for none. */
  actual: number
  previa: number
  meta: Vector3
  tramos: Tramo[]
  cabeza: number
  pasoCabeza: number
  cola: number
  pasoCola: number
  /** Where the last piece of the tail began. */
  inicio: Vector3
}

const nuevaChispa = (): Chispa => ({
  estado: LIBRE,
  pieza: null,
  actual: 0,
  previa: -1,
  meta: new Vector3(),
  tramos: Array.from({ length: TRAMOS }, () => ({
    v: [new Vector3(), new Vector3(), new Vector3(), new Vector3()],
    lado: new Vector3(),
    visible: false,
  })),
  cabeza: 0,
  pasoCabeza: 0,
  cola: 0,
  pasoCola: 0,
  inicio: new Vector3(),
})

function leerPieza(dato: unknown): Pieza | null {
  const d = registro(dato)
  const puntos = lista(d.v)
  const v = listaDe(puntos, punto3)
  // With a corner missing, the numbers of the others would be wrong.
  if (!v.length || v.length < puntos.length) return null
  const ady = lista(d.ady)
  return {
    v,
    ady: v.map((_, i) =>
      listaDe(ady[i], n =>
        typeof n === 'number' && Number.isInteger(n) && n >= 0 && n < v.length ? n : null,
      ),
    ),
  }
}

const ojo = new Vector3()
const v = new Vector3()
const w = new Vector3()

/** `quien` goes `paso` quarters of the way from `de` to `a`, whole millimetres. */
function avanzar(quien: Vector3, de: Vector3, a: Vector3, paso: number): void {
  quien
    .copy(a)
    .multiplyScalar(paso)
    .addScaledVector(de, PASOS - paso)
    .divideScalar(PASOS)
  quien.set(Math.trunc(quien.x), Math.trunc(quien.y), Math.trunc(quien.z))
}

export interface OpcionesChispas {
  /** The room's spark file as it came: `piezas`, each with its corners `v` and their neighbours `ady`. */
  datos: unknown
  /** Bottom the tail, top the tip. */
  textura: Texture | null
  camara: Camera
}

export class Chispas {
  readonly obj: MallaQuads
  private readonly piezas: Pieza[]
  private readonly camara: Camera
  private readonly todas = Array.from({ length: CHISPAS }, nuevaChispa)
  private cuadros = 0

  constructor({ datos, textura, camara }: OpcionesChispas) {
    this.piezas = listaDe(registro(datos).piezas, leerPieza)
    this.camara = camara
    this.obj = mallaQuads(quads(CHISPAS * TRAMOS).textura([1, 0, 0, 0, 1, 1, 0, 1]), textura)
    this.obj.name = 'chispas_vr'
    this.obj.scale.setScalar(MM)
    this.obj.renderOrder = 5
    this.obj.visible = false
    const { material } = this.obj
    material.polygonOffset = true
    material.polygonOffsetFactor = -2
    material.polygonOffsetUnits = -8
  }

  /** One tick of 1/30 s. */
  cuadro(): void {
    this.cuadros++
    ojo.setFromMatrixPosition(this.camara.matrixWorld).divideScalar(MM)
    if (rand() % 100 < NACE) this.nacer()
    for (const c of this.todas) this.mover(c)
    this.dibujar()
  }

  private nacer(): void {
    const c = this.todas.find(libre)
    if (!c || !this.piezas.length) return
    for (const t of c.tramos) {
      for (const p of t.v) p.set(0, 0, 0)
      t.lado.set(0, 0, 0)
      t.visible = false
    }
    c.cabeza = c.cola = TRAMOS - 1
    c.pasoCola = 0
    c.pieza = this.piezas[rand() % this.piezas.length]
    c.actual = rand() % c.pieza.v.length
    c.meta.fromArray(c.pieza.v[c.actual])
    c.inicio.copy(c.meta)
    c.previa = -1
    this.abrir(c, c.pieza)
    c.estado = CRECE
    // It may turn straight back at the end of its first edge.
    c.previa = -1
  }

  /** The next piece of the ribbon, towards a neighbour of the corner that was reached. */
  private abrir(c: Chispa, { v: puntos, ady }: Pieza): void {
    c.cabeza = (c.cabeza + 1) % TRAMOS
    c.pasoCabeza = 1
    const vecinas = ady[c.actual]
    if (!vecinas.length) {
      c.estado = APAGA
      return
    }
    const k = rand() % vecinas.length
    let sigue = vecinas[k]
    if (sigue === c.previa) sigue = k > 0 ? vecinas[k - 1] : (vecinas[1] ?? vecinas[0])
    c.previa = c.actual
    c.actual = sigue
    const t = c.tramos[c.cabeza]
    v.fromArray(puntos[sigue])
    t.lado.subVectors(c.meta, v).cross(w.subVectors(c.meta, ojo))
    if (t.lado.lengthSq() < 1e-6) t.lado.set(0, 1, 0)
    t.lado.setLength(ANCHO)
    t.lado.set(Math.trunc(t.lado.x), Math.trunc(t.lado.y), Math.trunc(t.lado.z))
    t.v[0].addVectors(c.meta, t.lado)
    t.v[2].copy(t.v[0])
    t.v[1].subVectors(c.meta, t.lado)
    t.v[3].copy(t.v[1])
    c.meta.copy(v)
    t.visible = true
  }

  private mover(c: Chispa): void {
    if (c.estado === LIBRE || !c.pieza) return
    if (c.estado === APAGA) {
      if (encoger(c) && c.cola === c.cabeza) c.estado = LIBRE
      return
    }
    const corre = c.estado === CORRE
    if (corre) encoger(c)
    if (!crecer(c)) return
    this.abrir(c, c.pieza)
    const termina = corre ? rand() % 100 < MUERE : (c.cabeza + 2) % TRAMOS === c.cola
    if (!termina && this.seVe(c)) return
    c.estado = corre ? APAGA : CORRE
    c.pasoCola = 1
  }

  /** Where the piece that was just completed began. */
  private seVe({ tramos, cabeza }: Chispa): boolean {
    v.copy(tramos[(cabeza + TRAMOS - 1) % TRAMOS].v[0])
      .multiplyScalar(MM)
      .project(this.camara)
    return v.z < 1 && Math.abs(v.x) < 1 && Math.abs(v.y) < 1
  }

  private dibujar(): void {
    const forma = this.obj.geometry
    const colores = COL_SPARK[this.cuadros & 1]
    let alguna = false
    for (let k = 0; k < CHISPAS; k++) {
      const { estado, tramos, cabeza } = this.todas[k]
      for (let s = 0; s < TRAMOS; s++) {
        const i = k * TRAMOS + s
        const t = tramos[s]
        if (estado === LIBRE || !t.visible) {
          forma.vaciar(i)
          continue
        }
        alguna = true
        for (let e = 0; e < 4; e++) forma.esquina(i, e, t.v[e].x, t.v[e].y, t.v[e].z)
        const col = colores[(cabeza - s + TRAMOS) % TRAMOS]
        forma.color(i, col[0], col[1], col[2])
      }
    }
    if (alguna || this.obj.visible) forma.subir()
    this.obj.visible = alguna
  }

  dispose(): void {
    this.obj.removeFromParent()
    this.obj.geometry.dispose()
    this.obj.material.dispose()
  }
}

const libre = (c: Chispa): boolean => c.estado === LIBRE

/** True when the head has reached its corner. */
function crecer(c: Chispa): boolean {
  const t = c.tramos[c.cabeza]
  avanzar(t.v[2], t.v[0], w.addVectors(c.meta, t.lado), c.pasoCabeza)
  avanzar(t.v[3], t.v[1], w.subVectors(c.meta, t.lado), c.pasoCabeza)
  return ++c.pasoCabeza > PASOS
}

/** True when the tail has moved on to the next piece. */
function encoger(c: Chispa): boolean {
  const t = c.tramos[c.cola]
  avanzar(t.v[0], w.addVectors(c.inicio, t.lado), t.v[2], c.pasoCola)
  avanzar(t.v[1], w.subVectors(c.inicio, t.lado), t.v[3], c.pasoCola)
  if (++c.pasoCola <= PASOS) return false
  t.visible = false
  c.cola = (c.cola + 1) % TRAMOS
  const sigue = c.tramos[c.cola]
  c.inicio.subVectors(sigue.v[0], sigue.lado)
  c.pasoCola = 1
  return true
}
