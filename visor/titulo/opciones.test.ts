import { beforeEach, expect, test, vi } from 'vitest'
import { almacenFalso } from '../comun/almacen_falso'

const guardado = new Map<string, string>()
const pagina = { fullscreenElement: null as object | null }

// Resetting the modules keeps what one test left in them from reaching the next.
beforeEach(() => {
  guardado.clear()
  pagina.fullscreenElement = null
  vi.stubGlobal('document', pagina)
  vi.stubGlobal('localStorage', almacenFalso(guardado))
  vi.resetModules()
})

const DE_FABRICA = {
  vista: 'primera',
  dificultad: 2,
  sombras: true,
  sonido: true,
  vr: false,
  pantallaCompleta: true,
  todo: false,
  desbloqueado: false,
  personaje: 'orvek',
  caption: true,
  mono: false,
  vibra: true,
  controles: 'configurar',
  debug: false,
  pixel: true,
  filtro: 'ninguno',
  brillo: 2,
  contraste: 2,
  color: 2,
  poligonos: true,
  vrcine: true,
  texto: 'en',
  voz: 'en',
}

test('defaults, also when storage is refused or holds nonsense', async () => {
  const { leerOpciones } = await import('./opciones')
  expect(leerOpciones()).toEqual(DE_FABRICA)
  // Some are nearly valid: a blank becomes 0 under Number(), 1.5 lies within the range but isn't
  // whole, and 6 is too much for `contraste` though `brillo` takes it below.
  for (const [k, v] of [
    ['vista', 'lejos'],
    ['dif', '7'],
    ['brillo', ' '],
    ['contraste', '6'],
    ['color', '1.5'],
    ['filtro', 'sepia'],
    ['vr', 'true'],
    ['pixel', 'no'],
  ])
    guardado.set(`hw_${k}`, v)
  expect(leerOpciones()).toEqual(DE_FABRICA)
  vi.stubGlobal('localStorage', undefined)
  expect(leerOpciones()).toEqual(DE_FABRICA)
})

test('what is written is read again; owners keep their own', async () => {
  const { guardarTodas } = await import('../comun/guardadas')
  const { leerOpciones } = await import('./opciones')
  const otras = {
    ...leerOpciones(),
    vista: 'arriba',
    dificultad: 0,
    sombras: false,
    sonido: false,
    vr: true,
    pantallaCompleta: false,
    todo: true,
    debug: true,
    pixel: false,
    filtro: 'crt',
    brillo: 6,
    contraste: 0,
    color: 4,
    poligonos: false,
    vrcine: false,
  } as const
  // These five belong to other modules. guardarTodas gets them changed, yet the next reading must
  // still show the owners' values.
  const conAjenas = { ...otras, desbloqueado: true, caption: false, mono: true, vibra: false, texto: 'es' }
  guardarTodas(conAjenas)
  expect(leerOpciones()).toEqual(otras)
  // Storage says false here, but a page that really fills the screen wins.
  pagina.fullscreenElement = {}
  expect(leerOpciones().pantallaCompleta).toBe(true)
})
