/*
 * Builds the practice rooms' files into a package in memory, serves them to the menu code through
 * a stubbed fetch, and works that menu by key presses. Building comes first, because the JSON
 * reader and the fetch take their bytes from the same package. The last test makes the shared list
 * of rooms longer and doesn't shorten it again, so tests that rely on its six rooms must stand
 * before it.
 */
import { expect, test, vi } from 'vitest'
import { MenuVR } from '../../visor/menu_vr'
import { Paquete } from '../paquete'
import { salas } from '.'
import { menu } from './menu'
import { MODO, SALAS, type Sala } from './tabla'

vi.mock('../../visor/comun/imagen', () => ({ cargarImg: async () => null }))
// Nobody changes the language here.
vi.stubGlobal('addEventListener', () => {})

const p = new Paquete()
salas(p)
const json = (ruta: string) => JSON.parse(new TextDecoder().decode(p.leer(ruta)))
vi.stubGlobal('fetch', async (url: string) => new Response(p.leer(url.replace('assets/', '')) as BodyInit))

/** Goes down every page with the keys and takes each row once; answers what the menu hands over. */
async function todas(progreso: number): Promise<unknown[]> {
  const { entradas } = json('vr/menu.json')
  const dadas: unknown[] = []
  const m = await new MenuVR({ elegir: n => void dadas.push(entradas[n]) }).listo
  const pasar = (n: number) => {
    for (let i = 0; i < n; i++) m.cuadro()
  }
  const tocar = (codigo: string) => {
    m.tecla(codigo, true)
    m.tecla(codigo, false)
    pasar(30)
  }
  const abrir = (filas: number) => {
    m.abrir({ progreso })
    pasar(60)
    for (let n = 0; n < filas; n++) tocar('ArrowDown')
  }
  for (let fila = 0; fila < 5; fila++) {
    abrir(fila)
    const { cur } = m
    tocar('Enter')
    for (let sala = 1; m.pag > 0 && sala < 12; sala++) {
      tocar('Enter')
      abrir(fila)
      // Opened again with the same number of steps, a cursor that lands elsewhere than before ends
      // this row; otherwise Enter goes in again and the cursor moves one row further down.
      if (m.cur !== cur) break
      tocar('Enter')
      for (let n = 0; n < sala; n++) tocar('ArrowDown')
    }
  }
  // Steps past a page's end may take a row again, so equal answers fall together. A Set keeps the
  // order in which they first came, and the tests compare that order too.
  const unicas = new Set(dadas.map(d => JSON.stringify(d)))
  return [...unicas].map(d => JSON.parse(d))
}

test('the menu leads to every room in each of its modes, and out; a newcomer finds the first room', async () => {
  const sala = (modo: number) => (s: { id: string }) => ({ st: s.id, modo })
  const [primera] = SALAS
  const esperadas = [
    ...SALAS.map(sala(MODO.entrenamiento)),
    { tipo: 'demo' },
    ...SALAS.map(sala(MODO.contrarreloj)),
    { st: primera?.id, modo: MODO.relevo },
    ...SALAS.filter(s => s.tiro).map(sala(MODO.tiro)),
    { st: primera?.id, modo: MODO.supervivencia },
    { tipo: 'titulo' },
  ]
  // By abre(), no mode asks for more than 6 + 1 = 7, so 32 opens everything, while 1 opens the
  // first room's training alone.
  expect(await todas(32)).toEqual(esperadas)
  expect(await todas(1)).toEqual([
    { st: primera?.id, modo: MODO.entrenamiento },
    { tipo: 'demo' },
    { tipo: 'titulo' },
  ])
})

test('each row with times has its three in the list of records', () => {
  const { rankings_menu: claves, rankings_defecto: fabrica } = json('vr/menu.json')
  expect(claves.slice(1, 4)).toEqual(['vr01_1_1', 'vr01_1_2', 'vr01_1_3'])
  expect([claves[1 + 18], claves[1 + 30], claves[1 + 60]]).toEqual(['carrera_1', 'vr02_3_1', 'aguante_1'])
  expect(claves.filter((c: string) => c !== 'nada' && c !== 'progreso').sort()).toEqual(
    Object.keys(fabrica).sort(),
  )
})

test('a further room gets its row, and BACK stays; one too many stops the build', () => {
  const hay = SALAS.map(s => s.id)
  const otra = (id: string) => {
    const nueva: Sala = { id, tema: 'pasos', nombre: { en: id, es: id }, contrarreloj: [1, 2, 3] }
    // Called this way, push gets past the readonly type. The room stays in SALAS, so each call
    // adds to those before.
    Array.prototype.push.call(SALAS, nueva)
    const p = new Paquete()
    menu(p)
    return JSON.parse(new TextDecoder().decode(p.leer('vr/menu_items.json')))
  }
  const { items, paginas } = otra('nueva')
  const filas = (pagina: number) => {
    const f: string[] = []
    // vec[2] links an item to the next one of the column; a negative number ends the chain.
    for (let i = paginas[pagina].cursor; i >= 0; i = items[i].vec[2]) f.push(items[i].tex)
    return f
  }
  expect([filas(1), filas(2)]).toEqual([
    [...hay, 'nueva', 'mirar', '6555'],
    [...hay, 'nueva', 'relevo', '6555'],
  ])
  expect(() => {
    for (let n = 0; n < 9; n++) otra(`nueva${n}`)
  }).toThrow('BACK')
})
