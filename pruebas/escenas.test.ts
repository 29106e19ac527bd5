// Scenes over the game: however they end, the game comes back as it was, and its script goes on.
import type { Page } from 'playwright-core'
import { afterEach, expect, inject, test } from 'vitest'
import { abrirPagina } from './navegador'
import { cuadros, hasta, navegador, sinDibujo } from './sitio'

let pagina: Page
let errores: string[]
let cerrar: () => Promise<void>
afterEach(() => cerrar())

const CHICA = { viewport: { width: 320, height: 180 }, serviceWorkers: 'block' as const }
const ESCENA = 110

/** Opens a stage with its scenes; files of the pack may be changed on their way. */
async function abrir(st: string, cambios: Record<string, object> = {}): Promise<void> {
  ;({ pagina, errores, cerrar } = await abrirPagina(navegador, 'about:blank', CHICA))
  for (const [ruta, cambio] of Object.entries(cambios))
    await pagina.route(`**/assets/${ruta}`, async r => {
      const datos: unknown = await (await r.fetch()).json()
      await r.fulfill({ json: Object.assign({}, datos, cambio) })
    })
  await pagina.goto(`${inject('sitio')}visor/?esc=${st}&escenas`)
  await hasta(pagina, '__qvr.juego && !__qvr.trabas.carga')
  await sinDibujo(pagina)
}

/** All that scenes put away. */
const estado = () =>
  pagina.evaluate(() => {
    const { R, rig, cuerpo, escena, demo, juego, guion } = window.__qvr
    let gente = 0
    escena.traverseVisible(o => {
      if (o.userData.guardia || o.userData.muñeco) gente++
    })
    return {
      pagina: ['hud', 'mostrar', 'panel', 'fundido', 'pausa', 'tactil'].map(id => {
        const e = document.getElementById(id)
        return [id, e?.hidden, e?.className, e?.style.opacity, e?.style.transition]
      }),
      rig: [rig.visible, ...rig.position.toArray().map(v => v.toFixed(2)), rig.rotation.y.toFixed(3)],
      cuerpo: cuerpo?.obj.visible,
      dibujo: [R.getPixelRatio(), R.autoClear, R.domElement.style.filter, R.domElement.width],
      gente,
      cosas: escena.children.length,
      demo: [demo?.ocupada, demo?.estado],
      reglas: [juego?.modo, juego?.vida, juego?.muerto, guion.fase],
    }
  })

/** Whatever holds the screen ends when the player wants it to, if it hasn't ended by itself. */
const cortar = async () => {
  if (await pagina.evaluate('__qvr.demo.activa')) await pagina.keyboard.press('Enter')
  await hasta(pagina, '!__qvr.demo.ocupada')
}

test('a scene cut at any moment gives the game back as it was', async () => {
  await abrir('prueba')
  await cuadros(pagina, 7)
  const antes = await estado()
  await pagina.evaluate('window.terminadas = 0')
  // Seconds of the scene: from its first frame over every shot to its last.
  for (const t of [0, 0.5, 3, 5.9, 6.1, 9, 14.4, 14.6, 18, 21.9]) {
    await pagina.evaluate(n => {
      const pedido = window.__qvr.guion.op.demo?.(n, {
        st: 'prueba',
        proc: 0,
        mapa: null,
        origen: { tipo: 'externo' },
      })
      void pedido?.then(() =>
        Object.assign(window, { terminadas: Number(Reflect.get(window, 'terminadas')) + 1 }),
      )
    }, ESCENA)
    await hasta(pagina, '__qvr.demo.activa')
    const durante = await estado()
    expect([durante.rig[0], durante.gente, durante.cuerpo]).toEqual([false, 0, false])
    await pagina.evaluate(t => {
      const { demo } = window.__qvr
      if (demo && t) Object.assign(demo, { _conAudio: false, tiempo: t })
    }, t)
    await cortar()
    expect(await estado(), `cut at ${t} s`).toEqual(antes)
  }
  expect(await pagina.evaluate('window.terminadas')).toBe(10)
  expect(errores.filter(e => !e.includes('404'))).toEqual([])
})

test('entry scenes play in a row, though one fails, and the script hears of each', async () => {
  const demos = [{ demo: 999 }, { demo: ESCENA }, { demo: 120, t: 1 }, { demo: 130, st: 'otro' }]
  await abrir('prueba', { 'niveles/prueba/nivel.json': { demos } })
  await hasta(pagina, `__qvr.demo.sector === ${ESCENA} && __qvr.demo.activa`)
  await cortar()
  const hechas = () => pagina.evaluate(() => [...window.__qvr.guion.demosHechas])
  expect((await hechas()).slice(0, 2)).toEqual([
    [999, 1],
    [ESCENA, 1],
  ])
  // The other one comes in its own time.
  await hasta(pagina, '(__qvr.demo.sector === 120 && __qvr.demo.activa) || __qvr.guion.demosHechas.has(120)')
  await cortar()
  expect((await hechas()).at(-1)).toEqual([120, 1])
  expect((await estado()).rig[0]).toBe(true)
})

test('scenes on the way out, and a stage that only shows one, lead on to the next', async () => {
  const zona = 7
  const salida = {
    ...{ zona, destino: 'puente', p: [0, 1100, 8600], rot: 2048, m: 0 },
    cajas: [
      [
        [-30000, -9000, -30000],
        [30000, 9000, 30000],
      ],
    ],
  }
  await abrir('prueba', {
    'niveles/prueba/nivel.json': { salidas: [salida] },
    'demos/cadenas.json': {
      salidas: { prueba: [{ zona, via: 'puente', pasos: [{ st: 'prueba', demo: ESCENA }] }] },
      entrada_cadena: { puente: { pasos: [{ st: 'cima', demo: 140 }], destino: 'cima' } },
    },
  })
  /** Where he is while a scene plays, and whether that has a stage of its own. */
  const mirando = (st: string, propia: boolean) =>
    `__qvr.demo.activa && __qvr.nivel?.id === '${st}' && (__qvr.demo.propia !== null) === ${propia}`
  await hasta(pagina, `__qvr.demo.sector === ${ESCENA} && __qvr.demo.activa`)
  await pagina.keyboard.press('Enter')
  // Its stage is built around it, while the old one still stands.
  await hasta(pagina, `__qvr.demo.sector === 140 && ${mirando('prueba', true)}`)
  await pagina.keyboard.press('Enter')
  // The stage's own first scene.
  await hasta(pagina, `__qvr.juego && !__qvr.trabas.carga && ${mirando('cima', false)}`)
  await cortar()
  expect((await estado()).rig[0]).toBe(true)
})
