import { beforeEach, expect, test, vi } from 'vitest'
import type { Foto } from '../fotos'
import { type Boton, type Punto, type Textura, texVacia } from '../titulo'
import { Pantalla } from '.'

/** `caen`: oldest photos that the browser has no more room for. */
const guardadas = vi.hoisted(() => ({ veces: 0, caen: 0 }))
vi.mock('../fotos', async original => ({
  ...(await original<typeof import('../fotos')>()),
  guardarFotos(fotos: Foto[]) {
    fotos.splice(0, guardadas.caen)
    return !!++guardadas.veces
  },
}))
vi.mock('../comun/imagen', () => ({ cargarImg: async () => null }))
beforeEach(() => {
  guardadas.veces = guardadas.caen = 0
})

/** The album in a title that is nothing but its input. */
function abrir(fotos: Foto[]) {
  const pulsadas: (Boton | Punto)[] = []
  const sonidos: number[] = []
  const sacar = <T>(es: (p: Boton | Punto) => boolean): T | null => {
    const i = pulsadas.findIndex(es)
    return i < 0 ? null : (pulsadas.splice(i, 1)[0] as T)
  }
  const album = new Pantalla({
    R: { tex: new Map(), info: new Map(), f8: null, f5: null },
    pulsadas,
    pulsado: (...b) => sacar<Boton>(p => typeof p === 'string' && b.includes(p)),
    tomarToque: () => sacar<Punto>(p => typeof p === 'object'),
    _hover: () => null,
    cursor() {},
    se: id => void sonidos.push(id),
    fotosAlbum: () => fotos,
  })
  const fb: Textura = texVacia(320, 224)
  const paso = (...que: (Boton | Punto)[]) => {
    for (const q of que.length ? que : [null]) {
      if (q) pulsadas.push(q)
      album.cuadro()
      album.dibujar(fb)
      pulsadas.length = 0
    }
  }
  // The press that opened the album is still on its way.
  for (let i = 0; i < 8; i++) paso('o')
  expect(album.estado).toBe('lista')
  return { album, paso, sonidos }
}

const foto = (n: number, mas: Partial<Foto> = {}): Foto => ({
  ...{ n, nombre: '', ajuste: [0, 0, 0], fantasma: 0, img: `foto ${n}` },
  ...mas,
})

async function abrirFoto(f: Foto) {
  const a = abrir([f])
  a.paso('o')
  await vi.waitFor(() => expect(a.album.estado).toBe('foto'))
  return a
}

test('an empty album only lets one leave', () => {
  const { album, paso } = abrir([])
  paso('o')
  expect(album.estado).toBe('lista')
  paso('x')
  for (let i = 0; i < 15; i++) paso()
  expect(album.fin).toBe(false)
  paso()
  expect(album.fin).toBe(true)
})

test('the list scrolls with the selection; a tap selects, then opens', () => {
  const { album, paso } = abrir(Array.from({ length: 12 }, (_, i) => foto(i + 1)))
  paso(...Array<Boton>(8).fill('abajo'))
  expect([album.sel, album.tope]).toEqual([8, 1])
  paso({ x: 100, y: 52 })
  expect([album.sel, album.estado]).toEqual([1, 'lista'])
  paso({ x: 100, y: 52 })
  expect(album.estado).toBe('cargando')
})

test('a name is typed on the keyboard, and stored when the photo is left', async () => {
  const f = foto(1)
  const { album, paso, sonidos } = await abrirFoto(f)
  paso('x')
  expect(guardadas.veces).toBe(0)
  paso('o')
  await vi.waitFor(() => expect(album.estado).toBe('foto'))
  // A, then B by a finger, a blank from ">", down from ">" to ENTRY.
  paso('o', 'o', { x: 80, y: 165 }, { x: 300, y: 165 }, 'abajo')
  expect(album.nombreTmp).toBe('AB ')
  expect(album.tecla).toEqual({ fila: 1, col: 14 })
  paso('o')
  expect([album.estado, f.nombre]).toEqual(['foto', 'AB'])

  paso('o', ...Array<Boton>(14).fill('o'))
  expect(album.nombreTmp).toHaveLength(16)
  const antes = sonidos.length
  paso('o')
  expect([album.nombreTmp.length, sonidos.length]).toEqual([16, antes])
  // Down twice from A and right to the wide key: CANCEL drops all of it.
  paso('abajo', 'abajo', 'izq', 'o')
  expect([album.estado, f.nombre]).toEqual(['foto', 'AB'])
  paso('x')
  expect(guardadas.veces).toBe(1)
})

test('colours are tried, and kept only with SET', async () => {
  const f = foto(1, { ajuste: [10, 0, 0] })
  const { album, paso } = await abrirFoto(f)
  paso('der', 'o', 'izq', 'abajo', 'der', 'der')
  expect(album.adj).toEqual([8, 4, 0])
  // The slider's marker comes to where it is touched.
  paso({ x: 133, y: 175 }, { x: 179, y: 152 })
  expect(album.adj).toEqual([100, 4, 0])
  paso('x')
  expect(f.ajuste).toEqual([10, 0, 0])
  paso('o', 'der', 'o', 'o')
  expect([album.estado, f.ajuste, album.cambiada]).toEqual(['foto', [12, 0, 0], true])
})

test('what hides in a photo goes when it is let go, and at once for good', async () => {
  const f = foto(1, { fantasma: 3 })
  const { album, paso } = await abrirFoto(f)
  paso('der', 'der', 'o', 'o')
  expect([album.estado, f.fantasma]).toEqual(['foto', 3])
  paso('o', 'der', 'o')
  for (let i = 0; i < 100 && album.estado === 'exor'; i++) paso()
  expect([album.estado, f.fantasma, guardadas.veces]).toEqual(['foto', 0, 1])
})

test('a browser without room takes old photos, not the album', async () => {
  const fotos = [foto(1), foto(2, { fantasma: 3 }), foto(3)]
  const { album, paso } = abrir(fotos)
  const soltar = async () => {
    await vi.waitFor(() => expect(album.estado).toBe('foto'))
    paso('der', 'der', 'o', 'der', 'o')
    for (let i = 0; i < 100 && album.estado === 'exor'; i++) paso()
  }
  guardadas.caen = 1
  paso('abajo', 'o')
  await soltar()
  expect([album.estado, album.abierta.n]).toEqual(['foto', 2])
  // Now the open one is the oldest.
  album.abierta.fantasma = 3
  await soltar()
  expect([album.estado, album.abierta.n]).toEqual(['lista', 3])
})
