// The player's weapon as he sees it: before his eyes, or in the hand of his body.
import { pasarEfectos, ponerEfectos, recogerEfectos } from '../arma/efectos'
import { actualizarLaser } from '../arma/laser'
import { armaEnManoTercera } from '../arma/mano'
import { animarArma, ponerArmaEnMano, prepararArma } from '../arma/vista'
import { enVR, R } from '../escena_base'
import { ganchos } from '../ganchos'
import { PASOS, ponerComponente } from '../orden'

/** A headset's controllers have no place yet when it begins to show; ms. */
const ESPERA_CASCO = 300

ponerComponente('armaVista', { construir: prepararArma, soltar: recogerEfectos })

export function conectarArmaVista(): void {
  ponerEfectos()
  ganchos.armaEnManoTercera = armaEnManoTercera
  PASOS.pantalla.armaVista = dt => {
    pasarEfectos(dt)
    animarArma(dt)
    actualizarLaser()
  }
  const enCasco = () => {
    if (enVR()) ponerArmaEnMano()
  }
  R.xr.addEventListener('sessionstart', () => setTimeout(ponerArmaEnMano, ESPERA_CASCO))
  R.xr.addEventListener('sessionend', ponerArmaEnMano)
  for (const i of [0, 1]) R.xr.getController(i).addEventListener('connected', enCasco)
}
