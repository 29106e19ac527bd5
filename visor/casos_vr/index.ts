// Practice rooms in which a culprit has to be found.
import type { ActorSala, Cendral, ContenidoSalas } from '../cendral'
import { registrarError } from '../comun/registro'
import { Caso, TIPOS } from './caso'
import { sumarMovimientos } from './movimientos'
import { elegirVariante } from './variantes'

/** What the rooms' runner asks of whoever brings such rooms. */
export function contenidoCasos(): ContenidoSalas {
  // One case at a time, shared by the callbacks below. While there is none, messages and the goal
  // answer false and the other calls do nothing.
  let caso: Caso | null = null
  return {
    tipos: new Set(Object.values(TIPOS)),
    variante: (_c, datos, cual) => elegirVariante(datos, cual),
    movimientos: c => sumarMovimientos(c),
    async armar(c: Cendral, actores: readonly ActorSala[]) {
      // Cleared first, so that an early return leaves no earlier case answering.
      caso = null
      if (!c.J || actores.length === 0) return
      const suyo = new Caso(c, c.J, actores)
      // Set before the wait for the models, so that ticks, messages and soltar reach this case
      // while its things still load.
      caso = suyo
      if (suyo.sospechosos.length > 0 && !suyo.sospechosos.some(s => s.culpable))
        registrarError('vr', `${c.st}: nobody has done it`)
      await suyo.cargar()
    },
    cuadro: () => caso?.cuadro(),
    mensaje: (_c, a, que) => caso?.mensaje(a, que) === true,
    meta: () => caso?.meta() === true,
    golpe: (_c, p, frente) => caso?.puño(p, frente),
    huella: (_c, g, pie) => caso?.huella(g, pie),
    soltar() {
      caso?.soltar()
      caso = null
    },
  }
}
