/*
 * Checks the translated briefings against a small made-up language file, with the network and the
 * painter of letters replaced by stubs. Each test goes through abrir, which loads the modules anew
 * and lets pending promises settle, before it asks for windows or panels. The stubs record
 * requested files and painter arguments, which are compared along with the returned texts and
 * sizes.
 */
import { beforeEach, expect, test, vi } from 'vitest'

/**
 * vi.mock is moved above the imports, so the stub that its factory uses has to be created by
 * vi.hoisted.
 */
const { lienzoTexto } = vi.hoisted(() => ({ lienzoTexto: vi.fn() }))
vi.mock('../letras', () => ({ lienzoTexto }))

const CUERPO = ['Reach the chalk mark.', 'Nobody may see you.']
const LINEAS = ['PRACTICE', 'Quiet feet', '', ...CUERPO]
const ES = {
  ventanas: {
    [CUERPO.join('\n')]: {
      tj: ['Llega a la marca.', '  Que   nadie te vea. '],
      n: 12,
      w: 201,
      g: { 1: 'ff' },
    },
    plano: { tj: ['x'], l: ['"¿Quién? Straße"'] },
    roto: 7,
  },
}

let vr: typeof import('./index')
let pedidos: string[]
let respuesta: () => Response

/** The page as it begins, with these texts chosen. */
async function abrir(lengua: string) {
  // The count of finished pictures and the map of panels live in module variables; without this
  // they would carry over from one test to the next.
  vi.resetModules()
  const { idioma } = await import('../idioma')
  idioma.elegido.texto = lengua
  vr = await import('./index')
  vr.iniciar('paq/')
  await new Promise(si => setTimeout(si))
}

beforeEach(() => {
  pedidos = []
  respuesta = () => Response.json(ES)
  vi.stubGlobal('fetch', async (url: string) => {
    if (url.endsWith('indice.json'))
      return Response.json({ idiomas: { es: { texto: true }, ja: { texto: true } } })
    pedidos.push(url)
    return respuesta()
  })
  lienzoTexto.mockReset().mockImplementation(async (t: string) => ({ width: t.length * 7, height: 12 }))
})

test('English asks for nothing; another language for its file, once, even if there is none', async () => {
  await abrir('en')
  expect([vr.ventana({ lineas: LINEAS }), vr.panel({ clave: 'a', texto: CUERPO }), pedidos]).toEqual([
    null,
    null,
    [],
  ])
  for (const r of [() => new Response('', { status: 404 }), () => Response.json([1])]) {
    pedidos = []
    respuesta = r
    await abrir('ja')
    for (let i = 0; i < 3; i++) expect(vr.ventana({ lineas: LINEAS })).toBe(null)
    expect(pedidos).toEqual(['paq/vr/disco/idiomas/ja.json'])
  }
})

test('a window keeps its title, has room for its lines, and types its pictures from the left', async () => {
  await abrir('es')
  expect(vr.ventana({ lineas: LINEAS.slice(0, 3) })).toBe(null)
  expect(vr.ventana({ lineas: [...LINEAS, 'more'] })).toBe(null)
  // The file's 201 goes before the 300 given here and is rounded up to a multiple of 4: 204. The
  // height is 18 × (12 + 1) = 234, since n exceeds the five lines.
  const v = vr.ventana({ lineas: LINEAS, ancho: 300 })
  if (!v) throw new Error('no translation')
  expect([v.ancho, v.alto, v.idioma, v.lineas.slice(0, 4)]).toEqual([
    204,
    234,
    'es',
    ['PRACTICE', 'Quiet feet', '', 'Llega a la marca.'],
  ])
  await new Promise(si => setTimeout(si))
  expect([vr.armados(), v.lienzos.map(Boolean)]).toEqual([4, [true, true, false, true, true]])
  expect(lienzoTexto.mock.calls.map(c => [c[1], c[2]])).toEqual([
    ['paq/vr/disco/idiomas/eu/ui/', {}],
    ['paq/vr/disco/idiomas/eu/ui/', {}],
    ['paq/vr/disco/idiomas/eu/ui/', { 2: { 1: 'ff' } }],
    ['paq/vr/disco/idiomas/eu/ui/', { 2: { 1: 'ff' } }],
  ])
  const x = { drawImage: vi.fn() }
  // Thirteen letters cover all 8 of the first line, 56 wide, and 5 of the second's 10: ceil(70 × 5
  // / 10) = 35.
  vr.dibujarVentana(x as unknown as CanvasRenderingContext2D, v, 10, 20, 8 + 5)
  expect(x.drawImage.mock.calls.map(c => c.slice(3, 7))).toEqual([
    [56, 12, 26, 32],
    [35, 12, 26, 50],
  ])
})

test('the catalogue gets plain lines without accents, or pictures that are made once', async () => {
  await abrir('es')
  expect(vr.panel({ clave: 'a', texto: ['plano'], sub: '"Who?"' })).toEqual({
    texto: ['"Quien? Strasse"'],
    sub: '"Quien? Strasse"',
  })
  expect(vr.panel({ clave: 'a', texto: ['plano'], sub: 'Who' })).toMatchObject({ sub: null })
  const p = vr.panel({ clave: 'b', texto: CUERPO })
  expect(vr.panel({ clave: 'b', texto: CUERPO })).toEqual(p)
  // Two calls for two panels: the second panel came from the map.
  expect(lienzoTexto.mock.calls.map(c => [c[0], c[4]])).toEqual([
    ['Llega a la marca.', 108],
    ['Que nadie te vea.', 108],
  ])
})
