// What the title shows while nobody plays: the pack's opening scenes, then somebody's recorded way through a stage.
import { CODIGO } from '../../comun/codigos_sonido'
import { mensajeDe, registrarError } from '../../comun/registro'
import { cargarCadenas } from '../../demo'
import { sonido } from '../../sonido'
import { enVR } from '../escena_base'
import { cortarPadDemo, padDemo } from '../escenas/pad_grabado'
import { E } from '../estado'
import { ponerModo } from '../modos'
import { cargarEscenario, dejarEscenario } from '../nivel/cargador'
import { leerIndice } from '../nivel/indice'
import { correrDemos, pararDemos } from './demo'

/** Looks so often whether the recording still plays, ms. */
const MIRA = 200

const pausa = (ms: number) => new Promise(si => setTimeout(si, ms))

/** The recording has ended, or the night went another way than when it was made. */
const pasea = (st: string) => padDemo.activo && E.nivel?.id === st && !E.juego?.muerto && !E.cambiando

async function mostrar(sigue: () => boolean): Promise<void> {
  // A radio call waits for somebody who answers, and takes the key that should bring the title back.
  const apertura = ((await cargarCadenas())?.apertura.pasos ?? []).filter(p => !p.radio && !p.radio_c)
  if (apertura.length && sigue()) await correrDemos(apertura, { galeria: true })
  const { paseo } = await leerIndice()
  // In a headset the recorded way would carry the player about: whoever puts it on ends it.
  const puede = () => sigue() && !enVR()
  if (!paseo || !puede()) return
  const { st, grabacion } = paseo
  await cargarEscenario(st)
  if (!puede() || E.nivel?.id !== st) return
  padDemo.iniciar({ tipo: 'PADDEMO', nombre: 0, opts: { d: [grabacion] } }, { st, vozLista: () => true })
  while (puede() && pasea(st)) await pausa(MIRA)
}

/** Nothing of it stays: neither the stage nor its sound. */
async function recoger(): Promise<void> {
  cortarPadDemo()
  sonido.codigo(CODIGO.para)
  await dejarEscenario()
}

/** After the title has been made. */
export function conectarAtraccion(): void {
  const { titulo } = E
  if (!titulo) return
  titulo.alDemo = fin => {
    let sigue = true
    const terminar = () => {
      if (!sigue) return null
      sigue = false
      titulo.demoAtraccion = false
      ponerModo('galeria')
      return recoger()
    }
    titulo.demoAtraccion = true
    void mostrar(() => sigue)
      .catch((e: unknown) => registrarError('título', `demo: ${mensajeDe(e)}`))
      .then(async () => {
        const recogida = terminar()
        if (!recogida) return
        await recogida
        fin(false)
      })
    return () => {
      pararDemos()
      void terminar()
    }
  }
}
