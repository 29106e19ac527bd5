// Goes through the stages in the view from above, and lets a story lead the player up a ladder, through a duct
// and into his death. At each change of camera: he is in the picture, and nothing hides him.
import { mkdirSync, writeFileSync } from 'node:fs'
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { PASO } from '../muestra/escenarios/bombas'
import { AQUI } from '../muestra/escenarios/bombas/punto'
import { ESCALERA } from '../muestra/escenarios/salina'
import type { CamaraJuego } from '../visor/camara_juego'
import { empezarDeNuevo } from './navegador'
import { abrirEscenario, CHICA, cuadros, hasta, jugada, mientras, recordando } from './sitio'

type Punto = readonly [x: number, y: number, z: number]

const FOTOS = process.env.HW_FOTOS

/** `rincones`: places where something stands or lies close by. */
const RUTAS: Record<string, { camino: Punto[]; camaras: number[]; rincones?: Punto[] }> = {
  salina: {
    // Down from the bank, over the crossing into the yard, into the southern shed and round both, to the gate.
    camino: [
      [-2, 1, 24.6],
      [-2, 0, 20],
      [-7, 0, 17],
      [-7, 0, 6],
      [14.5, 0, 5],
      [14.5, 0, 8.6],
      [17.5, 0, 7.2],
      [17.5, 0.9, 10],
      [17.5, 0.9, 13.6],
      [17.5, 0.9, 10],
      [17.5, 0, 6.4],
      [23.6, 0, 4],
      [23.6, 0, -8],
      [17, 0, -7.6],
      [17, 0, -13],
      [3.5, 0, -15],
      [3.5, 0, -19.4],
    ],
    camaras: [-1, 0, 1, 2, 5],
    // Where he begins, and with his back to the wall.
    rincones: [
      [-1.5, 1, 23.5],
      [-3, 1, 25.6],
    ],
  },
  bombas: {
    // Out on the gallery, down the stairs into the pit, behind the pumps, on the electrified floor and back, and into the
    // gas room.
    camino: [
      [0, 0, 12],
      [0, 0, 5.8],
      [-6.5, 0, 4.4],
      [-6.5, -3.6, -1],
      [-6.5, -3.6, -1.6],
      [-5.4, -3.6, -3],
      [1.6, -3.6, -3],
      [1.6, -3.6, 3],
      [8.6, -3.6, 3],
      [8.6, -3.6, 0],
      [12.4, -3.6, 0],
      [8.6, -3.6, 0],
      [8.6, -3.6, 3],
      [-4.6, -3.6, 3],
      [-4.6, -3.6, -4.6],
      [-8.8, -3.6, -4.6],
      [-13, -3.6, -4],
    ],
    camaras: [-1, 0, 1, 2, 4, 5, 7],
    // Behind the middle pump, in line with the lift's posts, below the gallery's edge, on the gallery over a
    // pump, on the electrified floor under the duct, below the mechanic's room; and behind the gallery's lamps.
    rincones: [
      [0.1, -3.6, -4],
      [7.2, -3.6, -3],
      [-7.7, -3.6, 0],
      [3.2, 0, -5.7],
      [16.2, -3.6, 0],
      [-13, -3.6, -2.8],
      [-13, -3.6, 3],
      [0, 0, 4.8],
      [8.7, 0, -1],
    ],
  },
  vivero: {
    // Out of the porch, between the beds, past the gun and round by the corridor with the beams.
    camino: [
      [0, 0, 16.2],
      [0, 0, 13.2],
      [-3.4, 0, 13.2],
      [-6.9, 0, 11],
      [-6.9, 0, -2.8],
      [0, 0, -2.8],
      [0, 0, -11.2],
      [12.6, 0, -11.2],
      [12.6, 0, 11],
    ],
    camaras: [-1, 0],
    // In the cold store between the racks, north of the palm.
    rincones: [
      [-15.3, 0, -4],
      [6.3, 0, -2.4],
    ],
  },
}

/** The page's registry, as far as this test reads it. */
interface Registro {
  rig: { position: { x: number; y: number; z: number; set(x: number, y: number, z: number): void } }
  camJuego: CamaraJuego
  cuerpo: { obj: Cosa; clip: string }
  cam: object
  R: { render(escena: object, cam: object): void; domElement: HTMLCanvasElement }
  juego: { activo: boolean }
}
interface Cosa {
  visible: boolean
  parent: { children: Cosa[]; parent: object }
}

async function entrar(esc: string, vista: string) {
  const abierta = await abrirEscenario(esc, { ...CHICA, ...recordando({ hw_vista: vista }) })
  const { pagina } = abierta
  // Nobody shoots at a visitor.
  await pagina.evaluate('{ __qvr.juego.activo = false; __qvr.camJuego.corteActivo = null }')
  return abierta
}

/** Part of the player's outline that is seen, 0..1: compared with a picture of him alone. */
const visible = (pagina: Page): Promise<number> =>
  pagina.evaluate(() => {
    const { R, cam, cuerpo }: Registro = Reflect.get(globalThis, '__qvr')
    const mundo = cuerpo.obj.parent
    const lienzo = new OffscreenCanvas(R.domElement.width, R.domElement.height)
    const ctx = lienzo.getContext('2d', { willReadFrequently: true })
    if (!ctx) return 0
    const foto = () => {
      R.render(mundo.parent, cam)
      ctx.drawImage(R.domElement, 0, 0)
      return ctx.getImageData(0, 0, lienzo.width, lienzo.height).data
    }
    /** Pixels that change when he goes. */
    const suyos = () => {
      cuerpo.obj.visible = true
      const con = foto()
      cuerpo.obj.visible = false
      const sin = foto()
      cuerpo.obj.visible = true
      let n = 0
      for (let i = 0; i < con.length; i += 4)
        if (con[i] !== sin[i] || con[i + 1] !== sin[i + 1] || con[i + 2] !== sin[i + 2]) n++
      return n
    }
    const seVen = suyos()
    const otros = mundo.children.filter(o => o !== cuerpo.obj && o.visible)
    for (const o of otros) o.visible = false
    const todos = suyos()
    for (const o of otros) o.visible = true
    // A body that isn't in the picture at all has no outline.
    return todos > 60 ? seVen / todos : 0
  })

/**
 * Runs on along the way until another camera shows, or to its end, and lets the camera come to rest. That
 * takes the game's own steps, but not their time: nobody may stand in the gas while the test looks at him.
 */
const andar = (pagina: Page, camino: Punto[], desde: number) =>
  pagina.evaluate(
    async ([camino, desde]) => {
      const { rig, camJuego }: Registro = Reflect.get(globalThis, '__qvr')
      let alReves = 0
      const paso = (n = 1) => {
        for (; n > 0; n--) {
          camJuego.cuadro({ pos: rig.position, postura: 0, rumbo: 0 })
          if (camJuego.W.trg.z >= camJuego.W.pos.z) alReves++
        }
      }
      const antes = camJuego.camActual
      let hecho = desde
      while (hecho < camino.length - 1 && camJuego.camActual === antes) {
        const i = Math.floor(hecho)
        const [a, b] = [camino[i], camino[i + 1]]
        hecho = Math.min(hecho + 0.11 / Math.hypot(b[0] - a[0], b[2] - a[2]), i + 1)
        const en = (e: 0 | 1 | 2) => a[e] + (b[e] - a[e]) * (hecho - i)
        rig.position.set(en(0), en(1), en(2))
        paso()
      }
      paso(40)
      Reflect.get(globalThis, 'seguir')?.()
      for (let i = 0; i < 3; i++) await new Promise(si => requestAnimationFrame(si))
      Reflect.get(globalThis, 'detener')?.()
      const { x, y, z } = rig.position
      const donde = [x, y, z].map(v => v.toFixed(1)).join()
      return { hecho, donde, alReves, camara: camJuego.camActual, rumbo: camJuego.resultado().rumboPad }
    },
    [camino, desde] as const,
  )

test.each(Object.entries(RUTAS))('%s, from above', async (esc, { camino, camaras, rincones = [] }) => {
  const { pagina, errores, cerrar } = await entrar(esc, 'arriba')
  await pagina.evaluate('globalThis.detener?.()')
  const vistas = new Set<number>()
  const tapado: string[] = []
  for (let desde = 0, n = 0; desde < camino.length - 1; n++) {
    const { hecho, donde, alReves, camara, rumbo } = await andar(pagina, camino, desde)
    desde = hecho
    vistas.add(camara)
    expect([rumbo, alReves], `${donde}: the stick keeps its meaning, and north is up`).toEqual([0, 0])
    const parte = await visible(pagina)
    if (parte < 0.45) tapado.push(`${donde}: ${parte.toFixed(2)} (camera ${camara})`)
    if (FOTOS) {
      mkdirSync(FOTOS, { recursive: true })
      writeFileSync(`${FOTOS}/${esc}-${n}.png`, await pagina.screenshot())
      console.log(esc, n, donde, camara, parte.toFixed(2))
    }
  }
  for (const p of rincones) {
    const { donde } = await andar(pagina, [p, p], 0)
    const parte = await visible(pagina)
    if (parte < 0.45) tapado.push(`${donde}: ${parte.toFixed(2)}`)
  }
  expect(tapado).toEqual([])
  expect([...vistas].sort((a, b) => a - b)).toEqual(camaras)
  expect(errores.filter(e => !e.includes('404'))).toEqual([])
  await cerrar()
})

test('the story takes him to the ladder, up to the roof, and gives the pad back', async () => {
  const { pagina, cerrar } = await entrar('salina', 'primera')
  const { x, z, abajo, arriba } = ESCALERA
  await pagina.evaluate(`{ __qvr.rig.position.set(${x - 0.3}, ${abajo}, ${z + 0.2}); __qvr.yaw = 0 }`)
  // He looks there.
  await cuadros(pagina, 3)
  await jugada(
    pagina,
    () => pagina.keyboard.press('KeyG'),
    '__qvr.trabas.motion && __qvr.trabas.sinPad && (globalThis.subiendo = (globalThis.subiendo ?? 0) + 1) > 9',
    // Outside, he sees himself climb.
    async () => {
      expect(await pagina.textContent('#opt-vista')).toContain('original')
      expect(await visible(pagina)).toBeGreaterThan(0.45)
    },
    '!__qvr.trabas.motion && !__qvr.trabas.sinPad',
  )
  const arribaYa = await pagina.evaluate(
    '[__qvr.rig.position.y, document.getElementById("opt-vista").textContent]',
  )
  expect(arribaYa).toEqual([expect.closeTo(arriba, 1), expect.stringContaining('first person')])
  await mientras(pagina, 'KeyW', `__qvr.rig.position.z < ${z - 1.2}`)
  await cerrar()
})

test('the story opens a grate, takes him through the duct, and gives the pad back', async () => {
  const { pagina, cerrar } = await entrar('bombas', 'arriba')
  await pagina.evaluate(`__qvr.rig.position.set(${PASO.x - 0.2}, 0, ${PASO.sur + 0.4})`)
  // He looks at the grate.
  await mientras(pagina, 'KeyW', `__qvr.rig.position.z < ${PASO.sur + 0.3}`)
  await jugada(
    pagina,
    () => pagina.keyboard.press('KeyG'),
    '__qvr.trabas.motion && __qvr.trabas.sinPad && __qvr.trabas.reptando',
    // Inside, he sees through his own eyes.
    '__qvr.camJuego.primeraPersona',
    '!__qvr.trabas.motion && !__qvr.trabas.sinPad',
  )
  const fin = await pagina.evaluate(
    '[__qvr.rig.position.y, __qvr.rig.position.z, __qvr.camJuego.primeraPersona]',
  )
  expect(fin).toEqual([expect.closeTo(0, 1), expect.closeTo(PASO.norte - 0.2, 1), false])
  await mientras(pagina, 'KeyW', `__qvr.rig.position.z < ${PASO.norte - 0.5}`)
  await cerrar()
})

test('through the gap in the railing he falls into the boiling brine, and begins again beside it', async () => {
  const { pagina, cerrar } = await entrar('bombas', 'hombro')
  await pagina.evaluate('{ __qvr.rig.position.set(21.2, -3.6, -1.4); __qvr.yaw = 0 }')
  await hasta(pagina, '__qvr.trabas.enSuelo')
  await mientras(pagina, 'KeyW', '__qvr.juego.muerto && __qvr.juego.vida === 0')
  expect(await pagina.textContent('#aviso')).toContain('Nobody climbs out')
  await empezarDeNuevo(pagina)
  // The story has a save point there.
  const [x, , z] = AQUI
  const donde = await pagina.evaluate('[__qvr.rig.position.x, __qvr.rig.position.z, __qvr.juego.vida]')
  expect(donde).toEqual([expect.closeTo(x, 1), expect.closeTo(z, 1), 1])
  await cerrar()
})
