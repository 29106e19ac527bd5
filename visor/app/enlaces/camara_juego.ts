// Gives each stage its own camera, for the view from above.
import { CamaraJuego } from '../../camara_juego'
import { mensajeDe, registrar } from '../../comun/registro'
import { olvidarTicks } from '../entre_ticks'
import { rig } from '../escena_base'
import { E, postura } from '../estado'
import { alCambiarVista, camaraJuegoActiva } from '../jugador/vistas'
import type { Carga } from '../nivel/cargador'
import { PASOS, ponerComponente } from '../orden'

/**
 * Puts the camera where it belongs at once. It takes some ticks: the place's zones speak in the first, and
 * their cameras answer in the next ones.
 */
function colocar(): void {
  const c = E.camJuego
  if (!c) return
  c.sinDibujo = 4
  const aqui = { pos: rig.position, postura: postura(), rumbo: E.rumbo }
  for (let i = 0; i < 3; i++) c.cuadro(aqui)
  olvidarTicks()
}

ponerComponente('camara', {
  async construir({ nivel, vigente }: Carga): Promise<void> {
    const camara = new CamaraJuego({
      alerta: () => E.juego?.com.modo ?? 0,
      ruido: () => E.juego?.ruido,
      alMensaje: (destino, valores) => E.sensores?.mensaje(destino, valores[0]),
    })
    E.camJuego = camara
    const vacia = camara.datos
    await vigente(
      camara.cargar(nivel.id).catch(e => {
        // Without data a plain camera follows. A room may have brought its own meanwhile.
        if (E.camJuego === camara && camara.datos === vacia) E.camJuego = null
        registrar('carga', mensajeDe(e))
      }),
    )
    colocar()
  },
  soltar(): void {
    E.camJuego = null
  },
})

export function conectarCamara(): void {
  alCambiarVista.push(() => {
    // A room steps the camera by itself while it holds it.
    if (E.vista === 'arriba' && !E.cendral?.manejaCamara) colocar()
  })
  PASOS.escenario.camara = () => {
    const sala = E.cendral
    if (!camaraJuegoActiva() && !sala?.manejaCamara && sala?.estado !== 'cargando') E.camJuego?.descansar()
  }
}
