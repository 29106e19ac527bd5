// The catalogue of missions and its title: in from the rooms' menu, through every row, and a mission that opens another.
import { expect, test } from 'vitest'
import { TELEFONO } from './navegador'
import { abrirPractica } from './practica'
import { CHICA, cuadros, hasta, jugada, mientras, padDe, poner } from './sitio'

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

  // At a size that is no whole multiple, nothing of the sheet's other letters shows under an F.
  const bajoLaF = await pagina.evaluate(`{
    const c = document.createElement('canvas').getContext('2d')
    c.imageSmoothingEnabled = false
    c.scale(1.74, 1.74)
    __qvr.vr.fuente.texto(c, 'F', 1, 1)
    Math.max(...c.getImageData(0, 12, 30, 1).data)
  }`)
  expect(bajoLaF).toBe(0)

  // A page with the photo sessions, and back to its row.
  await mientras(pagina, 'ArrowDown', fila('fotos'))
  await mientras(pagina, 'Enter', fila('foto_cosecha'))
  await mientras(pagina, 'Escape', fila('fotos'))

  // The film, and a key that ends it.
  await mientras(pagina, 'ArrowDown', fila('pelicula'))
  await mientras(pagina, 'Enter', "__qvr.movie.activo && __qvr.movie.estado === 'reproduciendo'")
  await mientras(pagina, 'Escape', '!__qvr.movie.activo')
  await hasta(pagina, EN_TITULO)

  // A pad moves and chooses as well.
  const pad = padDe(pagina)
  await pad(12)
  await jugada(pagina, fila('fotos'), () => pad(null))
  await mientras(pagina, 'ArrowUp', fila('entrenar'))
  await mientras(pagina, 'Enter', '__qvr.vr.menuD.activo && !__qvr.vr.menuD.fade')
  await mientras(pagina, 'Enter', '__qvr.vr.menuD.pila.length === 2')
  expect(await pagina.evaluate(`${mision('caja')}.abierta`)).toBe(false)

  await mientras(pagina, 'Enter', "__qvr.vr.estado === 'ventana'")
  await mientras(pagina, 'Enter', "__qvr.vr.estado === 'juego'")
  const [x, , z] = await pagina.evaluate<number[]>('__qvr.vr.vr.meta.p.map(v => v / 1000)')
  await poner(pagina, [x ?? 0, 0, z ?? 0])
  await hasta(pagina, "__qvr.vr.estado === 'clear' && __qvr.vr.clearInput && !__qvr.vr.clear.contando")
  // The last option leads out.
  for (const op of [0, 2])
    await mientras(pagina, 'ArrowDown', `__qvr.vr.clear.it[__qvr.vr.clear.cur]?.op === ${op}`)
  await mientras(pagina, 'Enter', "__qvr.vr.estado !== 'clear'")
  // Back where it was chosen: marked, with the new time, and its neighbour open.
  await hasta(pagina, "__qvr.vr.estado === 'menu' && __qvr.vr.menuD.activo && !__qvr.vr.menuD.fade")
  expect(await pagina.evaluate(`[${mision('silencio')}.superada, ${mision('caja')}.abierta]`)).toEqual([
    true,
    true,
  ])
  await hasta(pagina, `__qvr.vr.menuD.op.record(${mision('silencio')}.mision)?.[0].def === false`)

  await mientras(pagina, 'Escape', '__qvr.vr.menuD.pila.length === 1')
  await mientras(pagina, 'Escape', EN_TITULO)
  expect(await pagina.evaluate(fila('entrenar'))).toBe(true)
  await mientras(pagina, 'ArrowUp', fila('salir'))
  await mientras(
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
