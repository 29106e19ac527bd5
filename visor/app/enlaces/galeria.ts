// The lists of scenes and of songs, as the title opens them, and its photo album.
import { Galeria, type PantallaLista, Reproductor } from '../../galeria'
import { decir, type Frase } from '../../idioma'
import { sonido } from '../../sonido'
import { PANTALLAS } from '../../titulo'
import type { Entradas } from '../../vr_paneles'
import { abrirListaVR, MIRA } from '../casco/listas'
import { enVR } from '../escena_base'
import { E } from '../estado'
import { enEscena, ponerModo } from '../modos'
import { verDeGaleria } from './demo'
import { grabaCine, ponerGrabarCine, puedeGrabar } from './grabador'
import { alElegir } from './titulo'

interface Extra {
  readonly activa: boolean
  /** What it shows now, instead of its list. */
  readonly jugando?: unknown
  sel: number
  readonly lista: PantallaLista
  cargar(): Promise<unknown>
  abrir(): Promise<void>
  entradasVR(): Entradas
}

/** Whoever puts the headset on or takes it off finds the list where he is; whoever closed it finds it again. */
function mantener(l: Extra, titulo: Frase): void {
  if (!l.activa || l.jugando || enEscena()) return
  if (enVR()) {
    l.lista.cerrar()
    if (!E.paneles?.menuAbierto) abrirListaVR(l.entradasVR(), decir(titulo))
  } else if (!l.lista.abierta) l.lista.abrir(l.sel)
}

/** Done when the player goes back to the title. Nothing of a stage runs meanwhile. */
async function abrirExtra(l: Extra, titulo: Frase): Promise<boolean> {
  ponerModo('galeria')
  await l.cargar()
  const fin = l.abrir()
  const mirar = () => mantener(l, titulo)
  mirar()
  const reloj = setInterval(mirar, MIRA)
  try {
    await fin
  } finally {
    clearInterval(reloj)
  }
  E.paneles?.cerrarMenu()
  return false
}

const CINE = { en: 'SCENES', es: 'CINEMATICAS' }
const MUSICA = { en: 'MUSIC', es: 'MUSICA' }

export function conectarGaleria(): void {
  const galeria = new Galeria({
    jugar: p => verDeGaleria({ ...p, st: p.st ?? '' }),
    enVR,
    reabrirVR: () => void abrirListaVR(galeria.entradasVR(), decir(CINE)),
    ...(puedeGrabar() && { grabar: { get: grabaCine, poner: () => void ponerGrabarCine() } }),
  })
  const reproductor = new Reproductor({ sonido })
  alElegir.cine = () => abrirExtra(galeria, CINE)
  alElegir.musica = () => abrirExtra(reproductor, MUSICA)
  PANTALLAS.album = () => import('../../album')
}
