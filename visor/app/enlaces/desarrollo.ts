// The developer room as the title opens it, and the way to the page of unused models.
import { mensajeDe, registrarError } from '../../comun/registro'
import { vibrar } from '../../controles'
import { SalaDesarrollo } from '../../desarrollo'
import { decir } from '../../idioma'
import { aviso } from '../avisos'
import { abrirListaVR, MIRA } from '../casco/listas'
import { enVR } from '../escena_base'
import { E } from '../estado'
import { enEscena, ponerModo } from '../modos'
import { verDeGaleria } from './demo'
import { empezarEn } from './partida'
import { alElegir } from './titulo'

/**
 * Fills two of the title's choices: one runs the room until it closes, the other leaves for
 * another page. While the room is open, a timer repeats mirar, which moves it between flat screen
 * and headset list. A result from the room starts a stage.
 */
const TITULO = { en: 'DEVELOPMENT', es: 'DESARROLLO' }
const PAGINA = 'sin_usar.html'

const sala = new SalaDesarrollo({
  demo: ({ id, st }) => verDeGaleria({ tipo: 'demo', id, st }),
  voz: id => E.vocast?.reproducirVoz(id) ?? Promise.resolve(false),
  pararVoz: () => E.vocast?.pararVozJuego(),
  // A motor at 0 or without a value is left out: m1 = 0, m2 = 80 passes only m2.
  vibrar: ({ m1, m2 }) => void vibrar({ ...(m1 && { m1 }), ...(m2 && { m2 }) }),
  enVR,
  reabrirVR: () => void abrir(),
})

const abrir = () => abrirListaVR(sala.entradasVR(), decir(TITULO))

/** Whoever puts the headset on or takes it off finds the room where he is. */
function mirar(): void {
  if (!sala.activa || sala.jugando || enEscena()) return
  if (!enVR()) sala.mostrar()
  else {
    sala.ocultar()
    // The timer comes back here, so a menu already open stays as it is.
    if (!E.paneles?.menuAbierto) abrir()
  }
}

async function entrar(): Promise<boolean> {
  ponerModo('galeria')
  await sala.cargar()
  // Not awaited yet, since mirar and its timer must run until the room closes.
  const fin = sala.abrir()
  mirar()
  const reloj = setInterval(mirar, MIRA)
  const r = await fin.finally(() => clearInterval(reloj))
  E.paneles?.cerrarMenu()
  if (!r) return false
  try {
    // Without this await, a rejected start would slip past the catch.
    return await empezarEn(r.carga.crudo)
  } catch (e) {
    registrarError('desarrollo', mensajeDe(e))
    aviso(decir({ en: 'That stage could not be started.', es: 'Ese escenario no se pudo empezar.' }))
    return false
  }
}

export function conectarDesarrollo(): void {
  alElegir.desarrollo = entrar
  alElegir.sin_usar = async () => {
    location.assign(PAGINA)
    return true
  }
}
