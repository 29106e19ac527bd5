// The lists of scenes and of songs, as the title opens them, and its photo album.
import { Galeria, Reproductor } from '../../galeria'
import { sonido } from '../../sonido'
import { PANTALLAS } from '../../titulo'
import { enVR } from '../escena_base'
import { ponerModo } from '../modos'
import { verDeGaleria } from './demo'
import { grabaCine, ponerGrabarCine, puedeGrabar } from './grabador'
import { alElegir } from './titulo'

/** Done when the player goes back to the title. Nothing of a stage runs meanwhile. */
async function abrirExtra(l: { cargar(): Promise<unknown>; abrir(): Promise<void> }): Promise<boolean> {
  ponerModo('galeria')
  await l.cargar()
  await l.abrir()
  return false
}

export function conectarGaleria(): void {
  const galeria = new Galeria({
    jugar: p => verDeGaleria({ ...p, st: p.st ?? '' }),
    enVR,
    ...(puedeGrabar() && { grabar: { get: grabaCine, poner: () => void ponerGrabarCine() } }),
  })
  const reproductor = new Reproductor({ sonido })
  alElegir.cine = () => abrirExtra(galeria)
  alElegir.musica = () => abrirExtra(reproductor)
  PANTALLAS.album = () => import('../../album')
}
