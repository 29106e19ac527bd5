// What plays by itself: the end of the night, a recorded scene, and what the title shows while nobody is there.
import type { Page } from 'playwright-core'
import { afterEach, expect, inject, test } from 'vitest'
import { abrirPagina } from './navegador'
import { hasta, jugada, navegador, RITMO, sinDibujo } from './sitio'

let pagina: Page
let errores: string[]
let cerrar: () => Promise<void>
// Runs after a failed test too; it closes the page that `abrir` stored last.
afterEach(() => cerrar())

/**
 * Requests that a service worker answers would pass by `pagina.route`, so workers are blocked. The
 * recorded video is expected in this same size.
 */
const CHICA = { viewport: { width: 320, height: 180 }, serviceWorkers: 'block' as const }

/**
 * Starts on a blank page so that the 404 for `sinArchivo` is in place before the player page asks
 * for its first file.
 */
async function abrir(direccion: string, sinArchivo?: string): Promise<void> {
  ;({ pagina, errores, cerrar } = await abrirPagina(navegador, 'about:blank', CHICA, RITMO))
  if (sinArchivo) await pagina.route(`**/assets/${sinArchivo}`, r => r.fulfill({ status: 404 }))
  await pagina.goto(`${inject('sitio')}visor/${direccion}`)
}

/** Nothing of a stage runs below the title. */
const enTitulo = async () => {
  await hasta(pagina, "__qvr.titulo?.visible && __qvr.titulo.estado === 'menu'")
  expect(
    await pagina.evaluate(
      '[__qvr.nivel, __qvr.juego, __qvr.movie.activo, !!document.querySelector(".movie"), __qvr.trabas.cambiando]',
    ),
  ).toEqual([null, null, false, false, false])
}

test('the credits roll over the valley, and the end leads to the title', async () => {
  await abrir('?esc=valle')
  // A current time above 0 shows that the video really runs, not merely that it was started.
  await hasta(pagina, "__qvr.movie.estado === 'reproduciendo' && __qvr.movie.media.currentTime > 0")
  // The theme plays with the picture.
  expect(await pagina.evaluate('[__qvr.movie.media.videoWidth, __qvr.movie.media.duration > 60]')).toEqual([
    384,
    true,
  ])
  // An untouched canvas reads as zeros throughout, so a single value above 0 means that something
  // has been drawn.
  const escrito = `(() => {
    const { lienzo } = __qvr.movie
    return lienzo.getContext('2d').getImageData(0, 0, lienzo.width, lienzo.height).data.some(v => v > 0)
  })()`
  await pagina.evaluate('__qvr.movie.tRodillo = 6')
  await hasta(pagina, escrito)
  // Leaves 0.3 seconds of video, so that it reaches its end by itself without the test sitting
  // through more than a minute.
  await pagina.evaluate(
    '__qvr.movie.tRodillo = 99, __qvr.movie.media.currentTime = __qvr.movie.media.duration - 0.3',
  )
  await enTitulo()
  expect(errores).toEqual([])
})

test('without its video the end still leads to the title', async () => {
  // The pattern takes in just the JSON files directly in that folder; other requests go through as
  // usual.
  await abrir('?esc=valle', 'demos/movie/*.json')
  await enTitulo()
})

test('a friend shows him the way on through his binoculars; who has seen enough cuts that', async () => {
  await abrir('?esc=bombas')
  await hasta(pagina, '__qvr.R')
  await sinDibujo(pagina)
  await hasta(pagina, '__qvr.guion.t > 10 && !__qvr.trabas.carga')
  // W stays down until the pad is taken from the player, and is let go before the scene goes on.
  await jugada(
    pagina,
    () => pagina.keyboard.down('KeyW'),
    '__qvr.trabas.padSuelto',
    () => pagina.keyboard.up('KeyW'),
    // She speaks in her own time, however slowly he looks.
    '__qvr.padDemo.activo && __qvr.vocast.vozJuego',
    '__qvr.armas.zoomItem > 500',
    async () => {
      // Straight ahead, across the pit.
      const hacia = '__qvr.cam.getWorldDirection(__qvr.cam.position.clone()).z'
      // The direction has length 1, so a z below -0.99 means less than about 8 degrees off the
      // negative z axis.
      expect(await pagina.evaluate(hacia)).toBeLessThan(-0.99)
      await pagina.keyboard.press('KeyC')
    },
    '!__qvr.padDemo.activo && __qvr.inventario.item < 0 && __qvr.armas.zoomItem < 330',
  )
  expect(await pagina.evaluate('[__qvr.trabas.padSuelto, !!__qvr.vocast.vozJuego]')).toEqual([false, false])
  // And he walks on.
  await pagina.keyboard.down('KeyW')
  // W is still held here, so the position can fall below 7 only if the controls are his again.
  await hasta(pagina, '__qvr.rig.position.z < 7')
  expect(errores).toEqual([])
})

test('a recorded scene is a video with picture and sound', async () => {
  await abrir('?esc=prueba&escenas')
  await hasta(pagina, '__qvr.juego && !__qvr.trabas.carga')
  // A first gesture starts the sound.
  await pagina.keyboard.press('ShiftLeft')
  await hasta(pagina, '__qvr.audio.nodo')
  // The wrapper must be in place before recording starts, as it catches the finished video on its
  // way to an object URL. `void` drops the scene's promise, so `evaluate` returns while the scene
  // still plays.
  await pagina.evaluate(`(() => {
    const crear = URL.createObjectURL
    URL.createObjectURL = b => {
      if (/^video/.test(b.type)) window.grabado = b
      return crear.call(URL, b)
    }
    document.getElementById('opt-grabar').click()
    void __qvr.guion.op.demo(110, { st: 'prueba' })
  })()`)
  // Enough must be recorded before Enter cuts the scene, since the check below plays the video
  // past 0.2 seconds.
  await hasta(pagina, '__qvr.demo.tiempo > 1.5')
  await pagina.keyboard.press('Enter')
  await hasta(pagina, '!!window.grabado')
  // Muted, the video may play without a gesture, and its audio track is still counted. The size is
  // read once pictures are running.
  const visto = await pagina.evaluate(`(async () => {
    const v = document.createElement('video')
    v.muted = true
    v.src = URL.createObjectURL(window.grabado)
    await v.play()
    while (!(v.currentTime > 0.2)) await new Promise(requestAnimationFrame)
    return [v.videoWidth, v.videoHeight, v.captureStream().getAudioTracks().length]
  })()`)
  expect(visto).toEqual([320, 180, 1])
})

test('left alone the title shows somebody on his way; any key ends that', async () => {
  await abrir('?inicio=0')
  await hasta(pagina, "__qvr.titulo?.estado === 'tocar'")
  await jugada(
    pagina,
    () => pagina.keyboard.press('Enter'),
    "__qvr.titulo.estado === 'logo1'",
    () => pagina.evaluate('__qvr.titulo.avanzar(206)'),
    '__qvr.padDemo.activo && __qvr.rig.position.z < 24',
    async () => {
      // The demo has a real stage loaded, but no game of the player's own belongs to it.
      expect(await pagina.evaluate('[__qvr.titulo.estado, __qvr.nivel.id, __qvr.partida]')).toEqual([
        'demo',
        'salina',
        null,
      ])
      // Somebody calls: what is said once waits for whoever plays, and nobody can answer.
      await pagina.evaluate('__qvr.vocast.llamadaEntrante(30005, 0), globalThis.pasan = 0')
      // The condition after this step counts its own evaluations: `pasan` goes from 0 to 10 before
      // it holds, so the call and the key have had time to show an effect.
      await pagina.keyboard.press('KeyT')
    },
    '++pasan > 9',
    async () => {
      // The call came in and T was pressed, yet the notice stays hidden and the screen is still
      // the demonstration.
      expect(await pagina.evaluate('[__qvr.pantalla, __qvr.vocast.cvAviso.hidden]')).toEqual([
        'demostracion',
        true,
      ])
      // Hints leave keys with this prefix in storage; an empty list means the demo has used up
      // none of them.
      const consejos = 'Object.keys(localStorage).filter(k => k.startsWith("hw_consejo"))'
      expect(await pagina.evaluate(consejos)).toEqual([])
      await pagina.keyboard.press('ArrowLeft')
    },
    "__qvr.titulo.estado === 'start' && !__qvr.nivel && !__qvr.trabas.carga",
  )
  // Stopping must also give up the demo's pad and its game, not just bring the title back.
  expect(await pagina.evaluate('[__qvr.padDemo.activo, __qvr.juego]')).toEqual([false, null])
  // The theme is back.
  await hasta(pagina, "__qvr.audio.escenario === 'title'")
  expect(errores).toEqual([])
})
