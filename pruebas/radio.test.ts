// Talks on the radio as a player does: answers, dials by hand and from memory, chooses what to say, has the night
// written down. By keys, and by a finger.
import type { BrowserContextOptions, Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { FRECUENCIA } from '../muestra/radio/gente'
import { ESTADO } from '../visor/vocast/tipos'
import { insistir, partidaNueva, TELEFONO } from './navegador'
import { abrirVisor, detenerCuando, hasta, jugada, mientras, RITMO, sinGuardias } from './sitio'

const CHICA = { viewport: { width: 640, height: 448 } }

/** As many frames as there are: the radio runs by them. */
const SEGUIDO = RITMO.replace('CADA = 80', 'CADA = 0')

/** The first stage, with nobody to disturb him. */
async function entrar(direccion: string, opciones: BrowserContextOptions = CHICA) {
  const p = await abrirVisor(direccion || '?inicio=0', opciones, SEGUIDO)
  // Only a campaign can be written down.
  if (!direccion) await partidaNueva(p.pagina)
  await hasta(p.pagina, "__qvr.nivel?.id === 'salina' && !__qvr.trabas.carga && __qvr.vocast.listo")
  await sinGuardias(p.pagina)
  await p.pagina.evaluate('{ globalThis.v = __qvr.vocast }')
  return p
}

/** The first call comes after ten seconds of the story; a busy machine would take minutes for them. */
const llaman = (pagina: Page) =>
  pagina.evaluate('for (let n = 0; n < 600 && !v.entrante.freq; n++) __qvr.guion.update(1 / 30)')

/** Ends a voice that speaks. The radio stands still until then: once the call is over, the same button hangs up. */
const callar = (pagina: Page, cortar: () => Promise<void>) =>
  jugada(pagina, `v.estado === ${ESTADO.voz}`, cortar)

/** Goes on until the radio is there; each line is waited for and put away. */
async function escuchar(pagina: Page, fin: keyof typeof ESTADO, seguir: () => Promise<void>) {
  const fines = [ESTADO[fin], ESTADO.linea]
  for (;;) {
    await hasta(pagina, `${JSON.stringify(fines)}.includes(v.estado)`)
    if (await pagina.evaluate(`v.estado === ${ESTADO[fin]}`)) return
    const linea = JSON.stringify(await pagina.evaluate('v.mensaje'))
    const sigue = `v.estado !== ${ESTADO.linea} || v.mensaje !== ${linea}`
    // One press for each line, or the last would answer the question that follows. A line that has only just come
    // doesn't hear it.
    let fue = false
    const apurar = async () => {
      await seguir()
      fue = await pagina.evaluate<boolean>(`new Promise(listo => {
        // Four seconds of the game: a busy machine may take as long for a frame.
        let falta = 4000
        let antes = performance.now()
        const mirar = () => {
          const ahora = performance.now()
          falta -= Math.min(ahora - antes, 100)
          antes = ahora
          if (${sigue}) listo(true)
          else if (falta < 0) listo(false)
          else requestAnimationFrame(mirar)
        }
        mirar()
      })`)
    }
    await insistir(async () => fue, apurar)
  }
}

/** Colours of a portrait on the screen; a face has many, an empty frame few. */
const colores = (pagina: Page, x: number) =>
  pagina.evaluate<number>(`(() => {
    const { data } = v.canvas.getContext('2d').getImageData(${x}, 40, 52, 60)
    return new Set(new Uint32Array(data.buffer)).size
  })()`)

test('keys: a call is answered, both friends are dialled, the night is written down', async () => {
  const { pagina, errores, cerrar } = await entrar('')
  /** Two keys in one slow frame would be one. */
  const tecla = async (k: string) => {
    await pagina.keyboard.press(k, { delay: 100 })
    await hasta(pagina, '!v.pad.latchP')
  }
  const seguir = () => tecla('Enter')
  const cortar = () => pagina.keyboard.press('Escape')

  // A campaign begins with a scene.
  await hasta(pagina, '__qvr.demo.activa')
  await tecla('Enter')
  await hasta(pagina, '!__qvr.demo.ocupada')
  await llaman(pagina)
  await pagina.locator('.vocast-aviso').waitFor()
  await tecla('KeyT')
  await detenerCuando(pagina, `v.estado === ${ESTADO.voz} && v.mensaje && v.cs.lados.every(l => l.vel === 0)`)
  expect(await pagina.evaluate('v.freq')).toBe(FRECUENCIA.mirta)
  for (const x of [31, 237]) expect(await colores(pagina, x)).toBeGreaterThan(30)
  // The game stands still, and no key reaches it.
  const antes = await pagina.evaluate('[__qvr.juego.frame, { ...__qvr.rig.position }]')
  await jugada(pagina, () => pagina.keyboard.press('KeyW'), '!v.pad.latchP')
  await callar(pagina, cortar)
  await escuchar(pagina, 'dial', seguir)
  expect(await pagina.evaluate('[__qvr.juego.frame, { ...__qvr.rig.position }]')).toEqual(antes)

  // By hand: the key turns the dial for as long as it is held.
  await mientras(pagina, 'ArrowRight', `v.freq >= ${FRECUENCIA.sabel - 6}`)
  await insistir(
    () => pagina.evaluate(`v.freq === ${FRECUENCIA.sabel}`),
    async () =>
      tecla((await pagina.evaluate<number>('v.freq')) < FRECUENCIA.sabel ? 'ArrowRight' : 'ArrowLeft'),
  )
  await tecla('ArrowUp')
  await callar(pagina, cortar)
  await escuchar(pagina, 'pregunta', seguir)
  await tecla('Enter')
  const ranuras = pagina.locator('#partida-ui')
  await ranuras.waitFor()
  await tecla('Enter')
  await hasta(pagina, "localStorage.getItem('qvr_vocast_save_0') !== null")
  await insistir(
    () => ranuras.isHidden(),
    () => tecla('Escape'),
  )
  await escuchar(pagina, 'dial', seguir)

  // From memory, where she stands first.
  await tecla('ArrowDown')
  await hasta(pagina, 'v.mem?.cont <= 0')
  await tecla('ArrowLeft')
  await tecla('Enter')
  await callar(pagina, cortar)
  expect(await pagina.evaluate('v.freq')).toBe(FRECUENCIA.mirta)
  await escuchar(pagina, 'pregunta', seguir)
  await insistir(
    () => pagina.evaluate('v.cs.indice === v.cs.opciones.length - 1'),
    () => tecla('ArrowDown'),
  )
  await tecla('Enter')
  await escuchar(pagina, 'dial', seguir)

  // Held too long, the key that closes it doesn't open it again.
  await pagina.keyboard.down('KeyT')
  await hasta(pagina, '!v.abierto')
  await pagina.keyboard.down('KeyT')
  expect(await pagina.evaluate('v.abierto')).toBe(false)
  await pagina.keyboard.up('KeyT')
  await hasta(pagina, `__qvr.juego.frame > ${Object(antes)[0]}`)
  expect(errores).toEqual([])
  await cerrar()
})

test('a finger does the same on a phone', async () => {
  const { pagina, errores, cerrar } = await entrar('?esc=salina', TELEFONO)
  const boton = pagina.locator('.vocast-boton')
  const pantalla = pagina.locator('.vocast-capa canvas')
  /** A point of the 320×224 picture. */
  const tocar = async (x: number, y: number) => {
    const c = await pantalla.boundingBox()
    if (c) await pagina.touchscreen.tap(c.x + (x * c.width) / 320, c.y + (y * c.height) / 224)
  }
  const seguir = () => tocar(160, 160)
  const cortar = () => pagina.locator('.vocast-cruz').tap()

  await llaman(pagina)
  await pagina.locator('.vocast-boton.llama').waitFor()
  await boton.tap()
  await detenerCuando(pagina, `v.estado === ${ESTADO.voz}`)
  expect(await boton.isVisible()).toBe(false)
  await callar(pagina, cortar)
  await escuchar(pagina, 'dial', seguir)

  const freq = await pagina.evaluate<number>('v.freq')
  await tocar(218, 73)
  await hasta(pagina, `v.freq === ${freq + 1}`)
  await tocar(160, 113)
  await hasta(pagina, 'v.mem?.cont <= 0')
  // The second name, while the first one is highlighted.
  await tocar(230, 141)
  await callar(pagina, cortar)
  expect(await pagina.evaluate('v.freq')).toBe(FRECUENCIA.sabel)
  await escuchar(pagina, 'pregunta', seguir)
  // The second answer: the first one, which is highlighted, would write the night down.
  await tocar(160, 162)
  await escuchar(pagina, 'dial', seguir)
  await pagina.locator('.vocast-select').tap()
  await hasta(pagina, '!v.abierto')
  await boton.waitFor()
  expect(errores).toEqual([])
  await cerrar()
})
