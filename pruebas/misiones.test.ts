// The catalogue of missions and its title: in from the rooms' menu, through every row, and a mission that opens another.
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { TELEFONO } from './navegador'
import { abrirPractica } from './practica'
import { CHICA, cuadros, hasta, mientras, padDe, poner } from './sitio'

/** Presses a key until it has acted. */
async function pulsar(pagina: Page, tecla: string, condicion: string): Promise<void> {
  await pagina.keyboard.down(tecla)
  await hasta(pagina, condicion)
  await pagina.keyboard.up(tecla)
}
const EN_TITULO = '__qvr.vr.tituloD.activo && __qvr.vr.tituloD.R && __qvr.vr.tituloD.f > 15'
const fila = (id: string) => `(t => t.filas[t.sel].id === '${id}')(__qvr.vr.tituloD)`
/** Of the list that shows: the mission's row. */
const mision = (clave: string) => `__qvr.vr.menuD.tope.nodo.hijos.find(h => h.mision?.clave === '${clave}')`

test('one finds the missions behind the corner, clears one, and the next is open', async () => {
  const { pagina, errores, cerrar } = await abrirPractica(TELEFONO)
  const tocar = async (x: number, y: number) => {
    const [px, py] = await pagina.evaluate<[number, number]>(`{
      const { sx, sy, ox, oy } = __qvr.vr.marco();
      [ox + ${x} * sx, oy + ${y} * sy]
    }`)
    await pagina.touchscreen.tap(px, py)
  }
  await tocar(290, 212)
  await hasta(pagina, EN_TITULO)

  // A page with the photo sessions, and back to its row.
  await pulsar(pagina, 'ArrowDown', fila('fotos'))
  await pulsar(pagina, 'Enter', fila('foto_cosecha'))
  await pulsar(pagina, 'Escape', fila('fotos'))

  // The film, and a key that ends it.
  await pulsar(pagina, 'ArrowDown', fila('pelicula'))
  await pulsar(pagina, 'Enter', "__qvr.movie.activo && __qvr.movie.estado === 'reproduciendo'")
  await pulsar(pagina, 'Escape', '!__qvr.movie.activo')
  await hasta(pagina, EN_TITULO)

  // A pad moves and chooses as well.
  const pad = padDe(pagina)
  await pad(12)
  await hasta(pagina, fila('fotos'))
  await pad(null)
  await pulsar(pagina, 'ArrowUp', fila('entrenar'))
  await pulsar(pagina, 'Enter', '__qvr.vr.menuD.activo && !__qvr.vr.menuD.fade')
  await pulsar(pagina, 'Enter', '__qvr.vr.menuD.pila.length === 2')
  expect(await pagina.evaluate(`${mision('caja')}.abierta`)).toBe(false)

  await pulsar(pagina, 'Enter', "__qvr.vr.estado === 'ventana'")
  await pulsar(pagina, 'Enter', "__qvr.vr.estado === 'juego'")
  const [x, , z] = await pagina.evaluate<number[]>('__qvr.vr.vr.meta.p.map(v => v / 1000)')
  await poner(pagina, [x ?? 0, 0, z ?? 0])
  await hasta(pagina, "__qvr.vr.estado === 'clear' && __qvr.vr.clearInput && !__qvr.vr.clear.contando")
  // The last option leads out.
  for (const op of [0, 2])
    await pulsar(pagina, 'ArrowDown', `__qvr.vr.clear.it[__qvr.vr.clear.cur]?.op === ${op}`)
  await pulsar(pagina, 'Enter', "__qvr.vr.estado !== 'clear'")
  // Back where it was chosen: marked, with the new time, and its neighbour open.
  await hasta(pagina, "__qvr.vr.estado === 'menu' && __qvr.vr.menuD.activo && !__qvr.vr.menuD.fade")
  expect(await pagina.evaluate(`[${mision('silencio')}.superada, ${mision('caja')}.abierta]`)).toEqual([
    true,
    true,
  ])
  await hasta(pagina, `__qvr.vr.menuD.op.record(${mision('silencio')}.mision)?.[0].def === false`)

  await pulsar(pagina, 'Escape', '__qvr.vr.menuD.pila.length === 1')
  await pulsar(pagina, 'Escape', EN_TITULO)
  expect(await pagina.evaluate(fila('entrenar'))).toBe(true)
  await pulsar(pagina, 'ArrowUp', fila('salir'))
  await pulsar(
    pagina,
    'Enter',
    '!__qvr.vr.tituloD.activo && !__qvr.vr.menuD.activo && __qvr.vr.menuVR.activo',
  )
  expect(errores.filter(e => !e.includes('404'))).toEqual([])
  await cerrar()
})

test('at the range one runs up to the counter, and fires over it', async () => {
  const { pagina, errores, cerrar } = await abrirPractica(CHICA)
  await pagina.evaluate("void __qvr.vr.cargarMision('rango')")
  await hasta(pagina, "__qvr.vr.estado === 'ventana'")
  await mientras(pagina, 'Enter', "__qvr.vr.estado === 'juego'")
  await pagina.keyboard.down('KeyW')
  await hasta(pagina, '__qvr.rig.position.z < 2.7')
  // Long enough to lean on a wall.
  await cuadros(pagina, 10)
  await pagina.keyboard.up('KeyW')
  const dio = () =>
    pagina.evaluate('(b => b.rotos > 0 || b.vidrios.some(v => v.aguanta < 3))(__qvr.vr.blancos)')
  for (let i = 0; i < 4 && !(await dio()); i++) {
    await pagina.keyboard.down('KeyJ')
    await cuadros(pagina, 3)
    await pagina.keyboard.up('KeyJ')
    await cuadros(pagina, 3)
  }
  expect(await dio()).toBe(true)
  expect(errores.filter(e => !e.includes('404'))).toEqual([])
  await cerrar()
})
