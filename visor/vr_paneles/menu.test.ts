/*
 * Works the headset's menu through `VRPaneles`, with a false headset, renderer and canvas. Rows
 * and sound effects write into one list, `oido`, so a test can read in which order actions and
 * sounds came; what the menu drew is read from the canvas calls in `llamadas`. A moved ray or a
 * trigger counts from the next `cuadro`, which updates the panels and then draws them. Headset,
 * panels and both lists are built anew before each test.
 */
import { PerspectiveCamera } from 'three'
import { beforeEach, expect, test, vi } from 'vitest'
import { ponerRegistrador } from '../comun/registro'
import type { EntradaMenu, Entradas } from './entradas'
import { CascoFalso, lienzosFalsos, pintorFalso } from './maqueta'
import type { Boton } from './tipos'
import { VRPaneles } from './vr_paneles'

let casco: CascoFalso
let vr: VRPaneles
let llamadas: ReturnType<typeof lienzosFalsos>['llamadas']
let oido: (string | number)[]

const R = pintorFalso().R
const cuadro = () => {
  vr.update(1 / 60)
  vr.dibujar(R, vr.cam)
}
/** The stick can't be pushed twice without coming back. */
const pulsar = (...botones: Boton[]) => {
  // Press and release go straight to the panel's own handler, past the controllers; one frame
  // follows after the last button.
  for (const b of botones)
    for (const abajo of [true, false]) vr.menuCasco?.panel.entrada?.boton?.(b, abajo, 'right')
  cuadro()
}
/** What the last drawing wrote, without the title and the footer. */
const filas = () => {
  llamadas.length = 0
  // A raised version changes the panel's signature; without it an unchanged menu would not be
  // drawn again and nothing would be noted.
  if (vr.menuCasco) vr.menuCasco.version++
  cuadro()
  const textos = llamadas.flatMap(([que, t]) => (que === 'fillText' ? [t] : []))
  return { textos: textos.slice(1, -1), flechas: llamadas.filter(([que]) => que === 'moveTo').length }
}
const abrir = (entradas: Entradas) => {
  vr.menu({ entradas: () => entradas, se: id => oido.push(id) })
  const si = vr.abrirMenu()
  cuadro()
  // Drops the sound of opening, 21, and the 31 that comes when a ray chooses a row in the first
  // frame.
  oido.length = 0
  return si
}
const fila = (texto: string, mas: Partial<EntradaMenu> = {}): EntradaMenu => ({
  texto,
  accion: () => oido.push(texto),
  ...mas,
})
const muchas = Array.from({ length: 25 }, (_, i) => fila(`F${i + 1}`))

beforeEach(() => {
  const f = lienzosFalsos()
  llamadas = f.llamadas
  // Has to stand before the panels are built, since their textures ask `document` for a canvas.
  vi.stubGlobal('document', f.document)
  ponerRegistrador(() => {})
  oido = []
  casco = new CascoFalso()
  vr = new VRPaneles({ xr: casco, renderer: R, camara: new PerspectiveCamera() })
  return () => vi.unstubAllGlobals()
})

test('a long list scrolls no further than the choice asks, and comes round at its ends', () => {
  abrir(muchas)
  pulsar(...Array<Boton>(11).fill('abajo'))
  // Eleven steps down choose index 11; ten rows fit, so the first one is 11 − 10 + 1 = 2, with
  // more rows above and below.
  expect(filas()).toEqual({ textos: muchas.slice(2, 12).map(f => f.texto), flechas: 2 })
  pulsar(...Array<Boton>(9).fill('arriba'))
  expect(filas().textos[0]).toBe('F3')
  // From index 2 the third step passes 0 and lands on 24, the last row; the list then begins at 25
  // − 10 = 15 and only the upper arrow is left.
  pulsar('arriba', 'arriba', 'arriba')
  expect(filas()).toEqual({ textos: muchas.slice(15).map(f => f.texto), flechas: 1 })
})

test('a ray that points at the place of a new list chooses one of its rows, wherever the last list had been', () => {
  abrir(muchas)
  pulsar('arriba')
  casco.apuntar('right', vr.puntoDe('menu', 160, 130))
  vr.cerrarMenu()
  cuadro()
  abrir([fila('SEGUIR'), fila('SALIR')])
  // Two rows begin at y 105, so 130 falls in the second. With the long list's place, which began
  // at 29 and was scrolled by 15, the same point would be index 20.
  expect(vr.menuCasco?.sel).toBe(1)
})

test('buttons: a row closes the menu unless it says otherwise, cross goes back a list, START leaves them all', () => {
  const atras = fila('ATRAS', { volver: true, cierra: false })
  const abre = fila('LISTA', { cierra: false, accion: () => vr.submenu([fila('UNA'), null, atras], 'OTRA') })
  abrir([abre, fila('SEGUIR')])
  pulsar('abajo', 'arriba', 'circulo')
  expect([vr.menuCasco?.titulo, vr.menuCasco?.sel, filas().textos]).toEqual(['OTRA', 0, ['UNA', 'ATRAS']])
  pulsar('cruz', 'cuadrado')
  // Cross runs the row marked `volver` wherever the choice is, and doesn't close the menu itself;
  // square does nothing.
  expect([oido, vr.menuAbierto]).toEqual([[31, 31, 32, 33, 'ATRAS'], true])
  pulsar('start')
  expect(vr.menuAbierto).toBe(false)
  abrir([abre, fila('SEGUIR')])
  expect(vr.menuCasco?.titulo).toBe('MENU')
  pulsar('abajo', 'circulo')
  expect([oido, vr.menuAbierto]).toEqual([[31, 32, 'SEGUIR'], false])
  abrir([fila('SEGUIR')])
  pulsar('cruz')
  expect(vr.menuAbierto).toBe(false)
})

test.each([
  ['left', 60, ['menos', 31]],
  ['middle', 160, [32, 'LUZ']],
  ['right', 260, ['mas', 31]],
])('a trigger at the %s of a row that changes something', (_, x, debe) => {
  // Rows span x 42 to 278, and the outer quarters are the arrows: 60 lies at 0.08, 160 at 0.5 and
  // 260 at 0.92. Height 130 is the second row.
  abrir([
    fila('SEGUIR'),
    fila('LUZ', { cierra: false, izq: () => oido.push('menos'), der: () => oido.push('mas') }),
  ])
  casco.apuntar('right', vr.puntoDe('menu', x, 130))
  cuadro()
  expect(oido.splice(0)).toEqual([31])
  casco.boton('right', 0, true)
  cuadro()
  // A change runs first and sounds after it, a choice sounds first and then runs; `debe` holds to
  // that order.
  expect([oido, vr.menuAbierto]).toEqual([debe, true])
})

test('its picture is taken over when a label says something else, and at no other time', () => {
  let luz = 'SI'
  abrir([
    fila('', { texto: () => `LUZ ${luz}` }),
    fila('', {
      texto() {
        throw new Error('no label')
      },
    }),
  ])
  const antes = vr.panel('menu')?.subidas ?? 0
  cuadro()
  cuadro()
  luz = 'NO'
  cuadro()
  cuadro()
  // The signature holds the labels as they read now, so four frames with one new text make one
  // upload. The failing label reads "?" each time and causes none.
  expect(vr.panel('menu')?.subidas).toBe(antes + 1)
  expect(filas().textos).toEqual(['LUZ NO', '?'])
})

test('a row that fails, now or later, leaves the menu usable; one without rows doesn’t open', async () => {
  const falla = () => {
    throw new Error('broken')
  }
  abrir([
    fila('A', { accion: falla, cierra: false }),
    fila('B', { accion: async () => falla(), cierra: false }),
  ])
  pulsar('circulo', 'abajo', 'circulo', 'arriba')
  // Lets the rejected promise of row B reach the menu's own `catch` before the test looks.
  await Promise.resolve()
  expect([vr.menuAbierto, vr.menuCasco?.sel]).toEqual([true, 0])
  vr.cerrarMenu()
  expect([abrir([]), abrir([null, false])]).toEqual([false, false])
  // A list that throws counts as an empty one.
  vr.menu({ entradas: falla })
  expect(vr.abrirMenu()).toBe(false)
})
