// What makes a stage's materials show the characters' shadows. Most of the stage lies in nobody's shadow: everything
// is drawn without, and once more, with the code for as many maps as reach it, what may be darkened.
import { LessEqualDepth, type Material, NormalBlending, Vector4, type WebGLRenderer } from 'three'
import { soloSuma } from '../rendimiento'
import { FRAGMENTO, VERTICE, VERTICE_PUNTO } from './codigo_sombra'
import { repetir } from './repetir'
import { MAX_SOMBRAS, sombraU } from './sombras'
import { mostrarMapas, uniformes } from './uniformes'
import { mirar, sombreado } from './zonas'

const PROFUNDIDAD = '#include <packing>'
const PRINCIPAL = 'void main() {'

/** The form for so many maps; others would only be more shaders to compile. */
const FORMA = [0, 1, 2, MAX_SOMBRAS, MAX_SOMBRAS] as const
type Forma = (typeof FORMA)[number]

/** The form that is drawn or compiled now. */
let forma: Forma = 0
/** Maps that there ever are at once: phones have few, and need no shaders for more. */
let maximo = MAX_SOMBRAS

/** Calls `compilar` for every form that the stage's materials can take; last for the plain one. */
export function porForma(compilar: () => void): void {
  try {
    if (sombraU.uSombraOn.value > 0.5)
      for (const f of new Set(FORMA.slice(0, maximo + 1).reverse())) {
        forma = f
        compilar()
      }
    else compilar()
  } finally {
    forma = 0
  }
}

/** Its faces can be drawn again over themselves. */
const repetible = (m: Material): boolean =>
  !m.transparent &&
  m.blending === NormalBlending &&
  m.depthTest &&
  m.depthWrite &&
  m.depthFunc === LessEqualDepth &&
  !m.stencilWrite

/** Light that is only added can't be drawn over itself, but in any order: what maps reach of it, and the rest. */
const MITADES = [{ mapas: 0 }, { mapas: 0 }]

/** Under a number that it never had, the renderer sends anew all that a material shows. */
let numero = -1

/** The same material for another form: whatever is set on it counts for both. */
function variante(de: Material): Material {
  const v: Material = Object.create(de, {
    id: { value: numero, writable: true },
    _listeners: { value: undefined, writable: true },
  })
  de.addEventListener('dispose', () => v.dispose())
  return v
}

/** All that show shadows, each with its other forms. */
const receptores = new WeakMap<Material, Map<Forma, Material>>()

/** The material in the present form, as if it had never been drawn. */
function enForma(m: Material): Material {
  const formas = receptores.get(m)
  const v = formas?.get(forma) ?? variante(m)
  formas?.set(forma, v)
  Reflect.set(v, 'id', --numero)
  return v
}

/** Lets this renderer draw the shadows of up to so many maps on all that receives them. */
export function mostrarSombras(R: WebGLRenderer, mapas: number): void {
  maximo = mapas
  const dibujar = R.renderBufferDirect
  const vista = new Vector4()
  const pixeles = new Vector4()
  type Dibujo = Parameters<typeof dibujar>
  /** Answers the material that it took. */
  const enSuForma = (
    f: Forma,
    camara: Dibujo[0],
    escena: Dibujo[1],
    geo: Dibujo[2],
    material: Dibujo[3],
    objeto: Dibujo[4],
    grupo: Dibujo[5],
  ): Material => {
    forma = f
    try {
      const v = enForma(material)
      dibujar(camara, escena, geo, v, objeto, grupo)
      return v
    } finally {
      forma = 0
    }
  }
  R.renderBufferDirect = (camara, escena, geo, material, objeto, grupo) => {
    const hay = sombraU.uSombraOn.value > 0.5 && sombraU.uSombraN.value > 0 && receptores.has(material)
    if (!hay || !mirar(objeto, geo, grupo !== null, camara)) {
      dibujar(camara, escena, geo, material, objeto, grupo)
      return
    }
    const { recorte, zonas, mapas } = sombreado
    if (!recorte || !repetible(material)) {
      let alcanzada = geo
      if (recorte && soloSuma(material)) {
        MITADES[0].mapas = mapas
        recorte.partir(MITADES)
        if (recorte.mostrar(1)) dibujar(camara, escena, recorte.geo, material, objeto, grupo)
        recorte.mostrar(0)
        alcanzada = recorte.geo
      }
      uniformes.uSombraEncima.value = 0
      enSuForma(FORMA[mostrarMapas(mapas)], camara, escena, alcanzada, material, objeto, grupo)
      return
    }
    dibujar(camara, escena, geo, material, objeto, grupo)
    uniformes.uSombraEncima.value = 1
    recorte.partir(zonas)
    // Somebody may have chosen the pixels that are drawn.
    const libre = !(R.getRenderTarget()?.scissorTest ?? R.getScissorTest())
    R.getCurrentViewport(vista)
    let previo = material
    let previa: Forma = 0
    try {
      for (let i = 0; i < zonas.length; i++) {
        zonas[i].recuadro.enPixeles(vista, pixeles)
        if (libre) {
          R.state.scissor(pixeles)
          R.state.setScissorTest(true)
        }
        recorte.mostrar(i)
        const f = FORMA[mostrarMapas(zonas[i].mapas)]
        if (f !== previa || !repetir(R, previo, recorte.geo, f))
          previo = enSuForma(f, camara, escena, recorte.geo, material, objeto, grupo)
        previa = f
      }
    } finally {
      if (libre) R.state.setScissorTest(false)
    }
  }
}

/** Makes a stage material show the characters' shadows. Further patches chain onto this one. */
export function recibirSombra(m: Material): void {
  if (receptores.has(m)) return
  receptores.set(m, new Map())
  m.onBeforeCompile = s => {
    // All forms read the same record.
    Object.assign(s.uniforms, uniformes)
    // What is drawn twice must lie in the same place to the last digit.
    s.vertexShader = s.vertexShader.replace(PRINCIPAL, `invariant gl_Position;\n${PRINCIPAL}`)
    if (!forma) return
    s.vertexShader = s.vertexShader
      .replace(PRINCIPAL, `${VERTICE(forma)}${PRINCIPAL}`)
      .replace('#include <project_vertex>', `#include <project_vertex>${VERTICE_PUNTO(forma)}`)
    const propio = s.fragmentShader.includes(PROFUNDIDAD) ? '' : `${PROFUNDIDAD}\n`
    s.fragmentShader = s.fragmentShader
      .replace(PRINCIPAL, `${propio}${FRAGMENTO(forma)}${PRINCIPAL}`)
      .replace(
        '#include <opaque_fragment>',
        'outgoingLight = conSombra(outgoingLight);\n#include <opaque_fragment>',
      )
  }
  m.customProgramCacheKey = () => `recibe-sombra5:${forma}`
  m.needsUpdate = true
}
