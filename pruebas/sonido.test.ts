import { expect, test } from 'vitest'
import type { Sonido } from '../visor/sonido'
import { abrirVisor } from './sitio'

test('the first key brings the stage’s music, an alarm its other song', async () => {
  const { pagina, cerrar } = await abrirVisor('index.html?esc=salina')
  await pagina.waitForFunction("window.__qvr?.audio?.escenario === 'salina'")
  await pagina.keyboard.press('ShiftLeft')
  await pagina.waitForFunction('window.__qvr.audio.modo === 0')
  const sonido = await pagina.evaluateHandle<Sonido>('window.__qvr.audio')
  const oido = await sonido.evaluate(async s => {
    const esperar = (ms: number) => new Promise(f => setTimeout(f, ms))
    const analizador = s.ctx!.createAnalyser()
    s.nodo!.connect(analizador, 0)
    const onda = new Float32Array(analizador.fftSize)
    /** Peak and song once the mix is heard, at most a minute later. */
    const escuchar = async () => {
      let pico = 0
      for (let i = 0; i < 3000 && pico < 0.02; i++) {
        await esperar(20)
        analizador.getFloatTimeDomainData(onda)
        pico = Math.max(...onda.map(Math.abs))
      }
      const cancion = await new Promise<number>(f => {
        s.alMensaje = m => f(m.play & 15)
        s.enviar({ tipo: 'estado' })
      })
      return { suena: pico >= 0.02, cancion }
    }
    const calma = await escuchar()
    s.alerta(1)
    await esperar(200)
    return [calma, await escuchar()]
  })
  expect(oido).toEqual([
    { suena: true, cancion: 1 },
    { suena: true, cancion: 2 },
  ])
  await cerrar()
})
