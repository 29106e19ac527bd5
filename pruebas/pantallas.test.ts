// Whose the screen is. Each moment of the game meets every key and pad button that means something in another one,
// also held until it is over; then it ends as it should, and the player walks, opens the menu and calls. Time passes
// only when it is told to.
import { readFile } from 'node:fs/promises'
import type { Page } from 'playwright-core'
import { expect, inject, test } from 'vitest'
import { PRUEBA } from '../muestra/escenarios/prueba'
import { POZO } from '../muestra/escenarios/torre'
import type { Pantalla } from '../visor/app/modos'
import { elegirEscenario } from './navegador'
import { abrirTitulo } from './partida_entera/partida'
import { ENTRADA, navegador, padDe, poner } from './sitio'

/** All that does something besides being held. */
const TECLAS =
  'Tab KeyM KeyL KeyP KeyF Space KeyC KeyG KeyR KeyV KeyT Backspace KeyJ KeyO KeyZ KeyX KeyE Digit1 Enter Escape'.split(
    ' ',
  )
const BOTONES = [...Array(16).keys()]

/** The page's own buttons, as fingers know them. */
const PAGINA = { menu: '#mostrar', cam: '#btn-cam', radio: '.vocast-boton', stick: '#joy' }

/**
 * What means something in each moment. The rest of the keys and buttons does nothing there, and of the page's own
 * buttons a finger reaches no others.
 */
const SUYAS: Record<Pantalla, readonly [teclas: string, botones: string, dedos: string]> = {
  partida: ['Enter Escape Space KeyZ KeyE KeyX Backspace', '0 1 9 12 13 14 15', ''],
  foto: ['KeyO KeyP KeyF KeyT', '', 'cam stick'],
  resultados: [TECLAS.join(' '), BOTONES.join(' '), ''],
  titulo: ['Enter Escape Space KeyE KeyZ KeyX Backspace', '0 1 9 12 13 14 15', ''],
  demostracion: ['Enter Escape Space KeyE KeyZ KeyX Backspace', '0 1 9 12 13 14 15', ''],
  radio: ['KeyT Backspace Tab Enter Space KeyE Escape KeyX', '0 1 8 12 13 14 15', ''],
  // These credits can't be cut.
  pelicula: ['', '', ''],
  escena: ['Enter Escape Space KeyO', '0 8 9', 'cam'],
  gameOver: ['Enter Space', '1 9 14 15', ''],
  salas: ['Enter Escape Space KeyE KeyP KeyM Backspace', '0 1 9 12 13 14 15', ''],
  listas: [TECLAS.join(' '), BOTONES.join(' '), ''],
  salida: ['KeyT Backspace', '8', 'radio stick'],
  carga: ['', '', ''],
  menu: ['Tab KeyM Escape KeyL KeyP KeyF KeyV KeyO Enter Space', '0 1 9 12 13 14 15', 'menu'],
  equipo: ['Tab KeyM KeyL KeyP KeyF KeyV KeyO KeyZ KeyX Digit1 Enter Space Escape', BOTONES.join(' '), ''],
  panel: [
    'Enter Space KeyE KeyG Escape Backspace KeyC KeyX Tab KeyM KeyL KeyP KeyO KeyT',
    '0 1 8 9 12 13',
    'menu cam',
  ],
  torre: [
    'Enter Space KeyE KeyG Escape Backspace KeyC KeyX Tab KeyO',
    '0 1 3 8 9 12 13 14 15',
    'menu cam radio stick',
  ],
  barras: [TECLAS.join(' '), BOTONES.join(' '), 'menu cam radio stick'],
  juego: [TECLAS.join(' '), BOTONES.join(' '), 'menu cam radio stick'],
}

const pasar = (pagina: Page, segundos: number) => pagina.evaluate(s => window.piloto.pasar(s), segundos)
const pantalla = (pagina: Page) => pagina.evaluate(() => window.__qvr.pantalla)

async function pulsar(pagina: Page, tecla: string, segundos = 0.1): Promise<void> {
  await pagina.keyboard.down(tecla)
  await pasar(pagina, segundos)
  await pagina.keyboard.up(tecla)
  await pasar(pagina, 0.05)
}

/** Lets time pass until the expression about `q`, the page, holds. */
async function hasta(pagina: Page, que: string, segundos = 30): Promise<void> {
  const si = await pagina.evaluate(
    async ([que, segundos]) => {
      const { piloto } = window
      const vale = new Function('q', `const { rig, juego, trabas, nivel, demo } = q; return ${que}`)
      for (const fin = piloto.t + segundos; piloto.t < fin; await piloto.pasar(0.01))
        if (window.__qvr && vale(window.__qvr)) return true
      return false
    },
    [que, segundos] as const,
  )
  if (!si) throw new Error(`never ${que}, but ${await pantalla(pagina)}`)
}
const llega = (pagina: Page, a: Pantalla, segundos?: number) =>
  hasta(pagina, `q.pantalla === '${a}'`, segundos)

/** Those of the page's own buttons that lie open to a finger. */
const alAlcance = (pagina: Page) =>
  pagina.evaluate(botones => {
    const llega = (sel: string) => {
      const e = document.querySelector(sel)
      const { x, y, width, height } = e?.getBoundingClientRect() ?? new DOMRect()
      return width > 0 && e?.contains(document.elementFromPoint(x + width / 2, y + height / 2))
    }
    return Object.entries(botones)
      .flatMap(([nombre, sel]) => (llega(sel) ? nombre : []))
      .join(' ')
  }, PAGINA)

/** What a stray key would have changed. */
const estado = (pagina: Page) =>
  pagina.evaluate(() => {
    const { trabas, inventario } = window.__qvr
    const { agachado, reptando, vuelo } = trabas
    const opciones = ['hw_vista', 'hw_luz', 'hw_pixel'].map(k => localStorage.getItem(k))
    return {
      agachado,
      reptando,
      vuelo,
      opciones,
      armas: [...(inventario?.armas ?? [])],
      arma: inventario?.arma,
    }
  })

/** Keys of the player's body that stay down until the moment is over. */
const SOSTIENE = ['KeyJ', 'KeyG', 'KeyC', 'KeyV', 'KeyT']

/** Whoever presses what means nothing here finds everything as it was. `acabar` ends the moment. */
async function ajenas(pagina: Page, momento: Pantalla, acabar: () => Promise<unknown>): Promise<void> {
  await llega(pagina, momento)
  const [teclas, botones] = SUYAS[momento].map(s => new Set(s.split(' '))) as [Set<string>, Set<string>]
  expect(await alAlcance(pagina), momento).toBe(SUYAS[momento][2])
  const vistas: string[] = []
  const mirar = async (que: string) => {
    const ahora = await pantalla(pagina)
    if (ahora !== momento) vistas.push(`${que}: ${ahora}`)
  }
  for (const t of TECLAS) {
    if (teclas.has(t)) continue
    await pulsar(pagina, t)
    await mirar(t)
  }
  const pad = padDe(pagina)
  for (const b of BOTONES) {
    if (botones.has(String(b))) continue
    await pad(b)
    await pasar(pagina, 0.1)
    await pad(null)
    await pasar(pagina, 0.05)
    await mirar(`button ${b}`)
  }
  expect(vistas, momento).toEqual([])
  const tiene = SOSTIENE.filter(t => !teclas.has(t))
  for (const t of tiene) await pagina.keyboard.down(t)
  await acabar()
  // The keyboard repeats what is still held.
  for (const t of tiene) await pagina.keyboard.down(t)
  await pasar(pagina, 0.3)
  for (const t of tiene) await pagina.keyboard.up(t)
}

/** He is free again, and nothing has changed meanwhile. */
async function juega(pagina: Page, antes: unknown): Promise<void> {
  await llega(pagina, 'juego')
  expect(await estado(pagina)).toEqual(antes)
  const lugar = () => pagina.evaluate(() => window.__qvr.rig.position.toArray())
  const aqui = await lugar()
  // There may be a wall on one side.
  await pulsar(pagina, 'KeyW', 0.4)
  const [alla, pared] = [await lugar(), await pagina.evaluate(() => window.__qvr.trabas.pared)]
  expect(pared || Math.hypot(...alla.map((v, i) => v - aqui[i]!)) > 0.05, 'he walks').toBe(true)
  await pulsar(pagina, 'KeyS', 0.4)
  expect(await alAlcance(pagina), 'afterwards').toBe(SUYAS.juego[2])
  for (const [t, a] of [
    ['Tab', 'menu'],
    ['KeyT', 'radio'],
  ] as const) {
    await pulsar(pagina, t)
    await llega(pagina, a)
    // The radio fades in before it listens.
    await pasar(pagina, 0.7)
    await pulsar(pagina, t)
    await llega(pagina, 'juego')
  }
}

/** A campaign's record at the beginning of that stage. */
const guardada = (st: string) =>
  readFile(new URL(`partida_entera/guardadas/${st}.json`, import.meta.url), 'utf8')

const TIEMPO = { timeout: 400_000 }

/** Past the title's films, with the key that it offers. */
async function alMenu(pagina: Page): Promise<void> {
  await hasta(pagina, 'q.titulo?.visible', 100)
  for (let n = 0; n < 60 && (await pagina.evaluate(() => window.__qvr.titulo?.estado)) !== 'menu'; n++) {
    await pulsar(pagina, 'Enter')
    await pasar(pagina, 1)
  }
}

async function abrir(direccion: string, guardada?: string) {
  const abierta = await abrirTitulo(navegador, inject('sitio'), guardada, `${direccion}&tactil`)
  // As wide as a phone, or its buttons would lie over each other.
  await abierta.pagina.setViewportSize({ width: 740, height: 360 })
  await abierta.pagina.evaluate(() => window.piloto.pasar(0))
  return abierta
}

/** Nobody disturbs him, and he has something in his pockets. */
const solo = (pagina: Page) =>
  pagina.evaluate(() => {
    const { juego, inventario } = window.__qvr
    for (const g of juego?.ctx.guardias ?? []) g.inactivo = true
    inventario?.darTodo()
  })

test.concurrent(
  'in a stage: its menus, its lift, a death, and the way into the next one',
  TIEMPO,
  async () => {
    const { pagina, errores, cerrar } = await abrir('?esc=prueba&escenas')
    await hasta(pagina, 'juego && !trabas.carga', 1000)
    await solo(pagina)
    const antes = await estado(pagina)
    const prueba = async (m: Pantalla, abre: () => Promise<unknown>, cierra: () => Promise<unknown>) => {
      await abre()
      await ajenas(pagina, m, cierra)
      await juega(pagina, antes)
    }
    const tecla = (t: string) => () => pulsar(pagina, t)
    await prueba('menu', tecla('Tab'), tecla('Tab'))
    await prueba(
      'radio',
      async () => {
        await pulsar(pagina, 'KeyT')
        await pasar(pagina, 0.7)
      },
      tecla('Escape'),
    )
    await prueba('foto', tecla('KeyO'), tecla('KeyO'))
    await prueba(
      'equipo',
      () => pagina.keyboard.down('KeyZ'),
      () => pagina.keyboard.up('KeyZ'),
    )

    const [x, , z] = PRUEBA.lugarAscensor
    await poner(pagina, [x, 0, z + 0.5])
    await pasar(pagina, 0.5)
    await prueba('panel', tecla('KeyG'), tecla('Escape'))

    await pagina.evaluate(() => {
      const { juego } = window.__qvr
      if (juego) juego.vida = 0
    })
    await llega(pagina, 'gameOver')
    // Its logo flies in first.
    await pasar(pagina, 6)
    await ajenas(pagina, 'gameOver', () => pulsar(pagina, 'Enter'))
    await hasta(pagina, '!trabas.muerte && juego && !juego.muerto && !trabas.carga', 1000)
    await solo(pagina)
    await juega(pagina, antes)

    // The stage's record waits until every key has been tried.
    let soltar = () => {}
    const espera = new Promise<void>(si => {
      soltar = si
    })
    await pagina.route('**/bombas/nivel.json', async r => {
      await espera
      await r.continue()
    })
    await elegirEscenario(pagina, 'bombas')
    await ajenas(pagina, 'carga', async () => soltar())
    await llega(pagina, 'escena', 1000)
    await hasta(pagina, 'demo.activa', 1000)
    const alEntrar = await estado(pagina)
    await ajenas(pagina, 'escena', () => pulsar(pagina, 'Enter'))
    await juega(pagina, alEntrar)
    expect(errores.filter(e => !e.includes('404'))).toEqual([])
    await cerrar()
  },
)

test.concurrent(
  'at the end of the story: its last scene, the credits, the results, the title',
  TIEMPO,
  async () => {
    const { pagina, errores, cerrar } = await abrir('?inicio=0', await guardada('valle'))
    await alMenu(pagina)
    await ajenas(pagina, 'titulo', () => pulsar(pagina, 'Enter'))
    await ajenas(pagina, 'partida', () => pulsar(pagina, 'Enter'))
    await llega(pagina, 'escena', 1000)
    await hasta(pagina, 'demo.activa', 1000)
    await ajenas(pagina, 'escena', () => pulsar(pagina, 'Enter'))
    await llega(pagina, 'pelicula', 200)
    await hasta(pagina, "q.movie.estado === 'reproduciendo' && q.movie.media?.currentTime > 0", 200)
    await ajenas(pagina, 'pelicula', () =>
      // They keep the time of their song, which knows nothing of the game's clock.
      pagina.evaluate(() => {
        const { media } = window.__qvr.movie
        if (media) media.playbackRate = 16
      }),
    )
    await hasta(pagina, "q.pantalla !== 'pelicula'", 2000)
    // The black moment between the two is short.
    await pulsar(pagina, 'KeyM')
    await llega(pagina, 'resultados', 200)
    await hasta(pagina, '!q.rango.cargando', 200)
    expect(await alAlcance(pagina), 'results').toBe(SUYAS.resultados[2])
    // Any key brings all of it, any other one ends it.
    await pulsar(pagina, 'KeyM')
    expect(await pantalla(pagina)).toBe('resultados')
    await pulsar(pagina, 'KeyT')
    await hasta(pagina, "!nivel && q.titulo?.estado === 'menu'", 200)
    await pulsar(pagina, 'Enter')
    await llega(pagina, 'partida')
    expect(errores).toEqual([])
    await cerrar()
  },
)

test.concurrent(
  'round the title: its demonstration, a list of songs, the practice rooms',
  TIEMPO,
  async () => {
    const { pagina, errores, cerrar } = await abrir('?inicio=0')
    await alMenu(pagina)
    await llega(pagina, 'demostracion', 2000)
    await hasta(pagina, 'juego && !trabas.carga', 2000)
    await pasar(pagina, 1)
    // The title is back, and hears the next key.
    await ajenas(pagina, 'demostracion', () => pulsar(pagina, 'Enter'))
    await llega(pagina, 'titulo', 200)
    await alMenu(pagina)
    for (const [entrada, momento] of [
      ['musica', 'listas'],
      ['vr', 'salas'],
    ] as const) {
      for (let n = 0; n < 30 && (await pagina.evaluate(ENTRADA)) !== entrada; n++) {
        await pulsar(pagina, 'ArrowDown')
        // The wheel comes to rest.
        await pasar(pagina, 0.5)
      }
      expect(await pagina.evaluate(ENTRADA)).toBe(entrada)
      await pulsar(pagina, 'Enter')
      await llega(pagina, momento)
      if (momento === 'salas') await hasta(pagina, "q.vr.estado === 'menu' && q.vr.menuVR.f > 30", 2000)
      else await pasar(pagina, 2)
      await ajenas(pagina, momento, () => pulsar(pagina, 'Escape'))
      await hasta(pagina, "q.titulo?.estado === 'menu'", 200)
    }
    expect(errores.filter(e => !e.includes('404'))).toEqual([])
    await cerrar()
  },
)

test.concurrent("at the panel of the tower's lift", TIEMPO, async () => {
  const { pagina, errores, cerrar } = await abrir('?esc=torre')
  await hasta(pagina, 'juego && !trabas.carga && q.torre.ascensor', 1000)
  await solo(pagina)
  // Calls would take the keys.
  await pagina.evaluate('__qvr.juego.activo = false, __qvr.guion.cola = []')
  const [x, z] = POZO.medio
  await poner(pagina, [x, 0, z - 3], Math.PI)
  await pasar(pagina, 1)
  const antes = await estado(pagina)
  await pagina.keyboard.down('KeyW')
  await hasta(pagina, `rig.position.z > ${z}`)
  await pagina.keyboard.up('KeyW')
  const panel = () => pulsar(pagina, 'KeyG', 0.3)
  await panel()
  await ajenas(pagina, 'torre', () => pulsar(pagina, 'Escape'))
  await juega(pagina, antes)
  // Photo mode has the keys to itself, and the panel is there again.
  await panel()
  await llega(pagina, 'torre')
  await pulsar(pagina, 'KeyO')
  await ajenas(pagina, 'foto', () => pulsar(pagina, 'KeyO'))
  await llega(pagina, 'torre')
  expect(await pagina.evaluate(() => window.__qvr.rig.position.y)).toBeCloseTo(0, 1)
  expect(errores.filter(e => !e.includes('404'))).toEqual([])
  await cerrar()
})
