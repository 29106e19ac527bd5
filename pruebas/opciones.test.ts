// What is chosen in the title's options is found in the play, and again after a reload.
import type { Page } from 'playwright-core'
import { expect, inject, test } from 'vitest'
import type { FiltroPantalla } from '../visor/filtro_pantalla'
import type { Titulo } from '../visor/titulo'
import { FILAS as OPCIONES } from '../visor/titulo/pantalla_opciones'
import { enEscenario } from './navegador'
import { abrirVisor } from './sitio'

type Qvr = Omit<Window['__qvr'], 'titulo'> & { titulo: Titulo; imagen: { filtro: FiltroPantalla } }
declare const __qvr: Qvr

/** Rows of the side menu, which say what is in force: at once, and when play begins. */
const YA = {
  pixel: 'Texturas: suavizadas (P)',
  filtro: 'Filtro: consola',
  brillo: 'Brillo: +1',
  contraste: 'Contraste: +1',
  color: 'Color: +1',
  poligonos: 'Polígonos: originales',
  mono: 'Sonido: mono',
  texto: 'Texto: castellano',
  voz: 'Voces: castellano',
  todo: 'Todas las armas e ítems: sí',
}
const EN_JUEGO = {
  ...YA,
  vista: 'Vista: original (cámara del juego)',
  sombras: 'Sombras: no',
  sonido: 'Sonido: no',
}

const filas = (pagina: Page) =>
  pagina.evaluate(
    claves => Object.fromEntries(claves.map(k => [k, document.getElementById(`opt-${k}`)?.textContent])),
    Object.keys(EN_JUEGO),
  )

/** Steps each row on, as a player would, but the view back to its last; ends on the row that opens the controls. */
function cambiarTodo([pantalla, controles]: number[]): void {
  const t = __qvr.titulo
  const apretar = (b: 'abajo' | 'izq' | 'der') => {
    t.boton(b)
    t.avanzar()
  }
  apretar('izq')
  for (apretar('abajo'); t.opciones.sel < controles; apretar('abajo'))
    if (t.opciones.sel !== pantalla) apretar('der')
}

test('every option changes the game', async () => {
  const { pagina, errores } = await abrirVisor('?inicio=0')
  await pagina.waitForFunction('__qvr.titulo.visible && __qvr.titulo.estado !== "carga"')
  await pagina.evaluate(() => void __qvr.titulo.mostrar({ desde: 'menu', cursor: 'opciones' }))
  await pagina.waitForFunction('__qvr.titulo.estado === "menu"')
  await pagina.keyboard.press('Enter')
  await pagina.waitForFunction('__qvr.titulo.estado === "opciones"')
  await pagina.evaluate(
    cambiarTodo,
    ['pantallaCompleta', 'controles'].map(k => OPCIONES.findIndex(f => f.clave === k)),
  )
  expect(await filas(pagina)).toMatchObject(YA)

  // The controls take the keys while they lie over the title.
  await pagina.keyboard.press('Enter')
  await pagina.waitForSelector('#controles-capa', { state: 'visible' })
  await pagina.keyboard.press('Escape')
  await pagina.waitForSelector('#controles-capa', { state: 'hidden' })
  expect(await pagina.evaluate('__qvr.titulo.estado')).toBe('opciones')
  await pagina.keyboard.press('Escape')
  await pagina.waitForFunction('__qvr.titulo.estado === "menu"')

  await pagina.goto(`${inject('sitio')}visor/?esc=prueba`)
  await enEscenario(pagina)
  expect(await filas(pagina)).toEqual(EN_JUEGO)
  expect(await pagina.evaluate(() => [__qvr.audio.volumen, __qvr.juego?.ctx.dificultad?.()])).toEqual([0, 3])
  expect(errores).toEqual([])
})
