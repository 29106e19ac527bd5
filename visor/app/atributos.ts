// For each drawing the renderer goes through the record of the program's attributes. The browser compiles that loop for
// the kinds of record that it has met; with a dozen of them it throws the result away again, several times a second.
import type { WebGLRenderer } from 'three'

const COMUNES = [
  'position',
  'normal',
  'uv',
  'color',
  'atlasRect',
  'skinIndex',
  'skinWeight',
  'instanceMatrix',
  'instanceColor',
]

/** Every program's record names all of these, in one order. What the program doesn't read has no location. */
export function igualarAtributos(R: WebGLRenderer): void {
  const gl = R.getContext()
  const preguntar = gl.getProgramParameter.bind(gl)
  const atributo = gl.getActiveAttrib.bind(gl)
  let lista: WebGLActiveInfo[] = []
  gl.getProgramParameter = (p, que) => {
    const r = preguntar(p, que)
    if (que !== gl.ACTIVE_ATTRIBUTES) return r
    const suyos = Array.from({ length: r }, (_, i) => atributo(p, i)).filter(a => a !== null)
    lista = COMUNES.map(name => suyos.find(a => a.name === name) ?? { name, type: gl.FLOAT, size: 1 })
    lista.push(...suyos.filter(a => !COMUNES.includes(a.name)))
    return lista.length
  }
  // Asked right after their number.
  gl.getActiveAttrib = (_, i) => lista[i] ?? null
}
