/*
 * Listens to what the page really plays, through analysers hooked into its audio graph. One test
 * follows the song number that the player reports together with the signal, before and after an
 * alarm; the other keeps the highest peak while a steady tone runs under repeated effects. In
 * both, a key press comes before the audio is used, since browsers hold sound back until the user
 * does something.
 */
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
    /** Whether the mix is heard, and the song, once they are as expected: at most a minute later. */
    const escuchar = async (esperada: number) => {
      let suena = false
      let cancion = -1
      for (let i = 0; i < 3000 && !(suena && cancion === esperada); i++) {
        await esperar(20)
        analizador.getFloatTimeDomainData(onda)
        suena = Math.max(...onda.map(Math.abs)) >= 0.02
        // The handler is set before the question is sent, so the answer can't slip by. Only the
        // low four bits name the song: 130 & 15 is 2.
        cancion = await new Promise<number>(f => {
          s.alMensaje = m => f(m.play & 15)
          s.enviar({ tipo: 'estado' })
        })
      }
      return { suena, cancion }
    }
    // The calm song has to be heard before the alarm is raised; only then is the second number a
    // change.
    const calma = await escuchar(1)
    s.alerta(1)
    return [calma, await escuchar(2)]
  })
  expect(oido).toEqual([
    { suena: true, cancion: 1 },
    { suena: true, cancion: 2 },
  ])
  await cerrar()
})

test('a voice among blasts and shots does not clip, however much meets', async () => {
  const { pagina, cerrar } = await abrirVisor('index.html?esc=salina')
  await pagina.waitForFunction("window.__qvr?.audio?.escenario === 'salina'")
  // Hears along with whoever sits before the loudspeaker, from the first sound on.
  const oreja = await pagina.evaluateHandle(() => {
    const { connect } = AudioNode.prototype
    const oidos: AnalyserNode[] = []
    // Patched before the key press, since a connection made earlier would go unheard. Whatever is
    // joined to the loudspeaker is joined to an analyser too; both calls go through the original
    // connect, so the patch doesn't call itself.
    AudioNode.prototype.connect = function (this: AudioNode, a: AudioNode | AudioParam, ...r: number[]) {
      if (a instanceof AudioDestinationNode) {
        const oido = new AnalyserNode(this.context, { fftSize: 32768 })
        Reflect.apply(connect, this, [oido])
        oidos.push(oido)
      }
      return Reflect.apply(connect, this, [a, ...r])
    } as typeof connect
    return oidos
  })
  await pagina.keyboard.press('ShiftLeft')
  await pagina.waitForFunction('window.__qvr.audio.modo === 0')
  const sonido = await pagina.evaluateHandle<Sonido>('window.__qvr.audio')
  const picos = await sonido.evaluate(async (s, oidos) => {
    const voz = new OscillatorNode(s.ctx!, { frequency: 200 })
    voz.connect(s.salidaDe(s.ctx!))
    voz.start()
    // At 48 kHz these samples span about 0.68 s, more than the 250 ms between two readings, so the
    // windows overlap and no peak falls in between.
    const onda = new Float32Array(32768)
    let pico = 0
    for (let i = 0; i < 20; i++) {
      for (const id of [41, 27, 66, 76]) s.se(id)
      await new Promise(f => setTimeout(f, 250))
      oidos[0]!.getFloatTimeDomainData(onda)
      pico = onda.reduce((m, v) => Math.max(m, Math.abs(v)), pico)
    }
    return { caminos: oidos.length, pico }
  }, oreja)
  // With a single way to the loudspeaker, the first analyser has heard everything.
  expect(picos.caminos).toBe(1)
  expect(picos.pico).toBeGreaterThan(0.5)
  // Full scale is 1, so this leaves some room; the lower bound shows that it was loud at all.
  expect(picos.pico).toBeLessThan(0.89)
  await cerrar()
})
