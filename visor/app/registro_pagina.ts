// `window.__qvr`: the page as others see it, from diagnostics to encounters. Getters, so that a reader
// always gets the object of the present stage.
import type { GuionVivo } from '../guion_vivo'
import type { Jefes } from '../jefes'
import type { Movie } from '../paddemo'
import type { Partida } from '../partida'
import type { Sonido } from '../sonido'
import type { VRPaneles } from '../vr_paneles'
import { cam, enVR, R, rig, scene } from './escena_base'
import { E } from './estado'
import { pantalla } from './modos'
import { enPausa } from './pausa'
import type { RES } from './resolucion'

/**
 * One object serves for the life of the page. Components add their fields to it later, so it must
 * not be copied or frozen.
 */
const registro = {
  get nivel() {
    return E.nivel
  },
  get juego() {
    return E.juego
  },
  get armas() {
    return E.armas
  },
  get sensores() {
    return E.sensores
  },
  get din() {
    return E.din
  },
  get cuerpo() {
    return E.cuerpo
  },
  get inventario() {
    return E.inventario
  },
  get camJuego() {
    return E.camJuego
  },
  get colParedes() {
    return E.colParedes
  },
  get vocast() {
    return E.vocast
  },
  get demo() {
    return E.demo
  },
  get titulo() {
    return E.titulo
  },
  get vr() {
    return E.cendral
  },
  // Gives out just whether there is one, unlike the getters above that hand over the object
  // itself.
  get pared() {
    return E.pared !== null
  },
  get enVR() {
    return enVR()
  },
  // Yaw and pitch can be set from outside but not read back: without a getter, reading them gives
  // undefined.
  set yaw(v: number) {
    E.yaw = v
  },
  set pitch(v: number) {
    E.pitch = v
  },
  R,
  cam,
  rig,
  escena: scene,
  /** Whose the screen is. */
  get pantalla() {
    return pantalla()
  },
  /** What keeps the player from moving, read anew each time. */
  get trabas() {
    const s = E.orvekScript
    // The contact point is rounded to centimetres for reading, so 1.23456 becomes 1.23; `Number`
    // turns the text of `toFixed` back into a number. Without a contact the field is null.
    const c = E.choquePared?.punto
    return {
      misiones: E.cendral?.bloqueaControl ?? false,
      carga: E.cargaNivel !== null,
      cambiando: E.cambiando,
      esperaSalida: E.esperaSalida,
      muerte: E.muerteOrvek !== null,
      frenado: s.frenado,
      sinPad: s.sinPad,
      destino: s.destino !== null,
      motion: s.motion !== null,
      jefe: E.congeladoJefe,
      orvekBloq: E.juego?.orvekBloqueado() ?? false,
      padSuelto: E.padGuion.suelto,
      vocastPad: E.vocast?.padTrabado ?? false,
      ascensor: E.din?.bloqueaControl ?? false,
      pausa: enPausa(),
      vuelo: E.vuelo,
      enSuelo: E.enSuelo,
      pared: E.pared !== null,
      choque: c ? [c.x, c.y, c.z].map(v => Number(v.toFixed(2))) : null,
      agachado: E.agachado,
      reptando: E.reptando,
    }
  },
}

/** Fields that components register themselves. */
export interface RegistroPagina extends Registro {
  /**
   * These are promises to the type checker alone. Until `registrarEnPagina` has run for a name,
   * reading it gives undefined.
   */
  guion: GuionVivo
  audio: Sonido
  jefes: Jefes | null
  movie: Movie
  partida: Partida | null
  paneles: VRPaneles
  resolucion: typeof RES
}
type Registro = typeof registro

declare global {
  interface Window {
    __qvr: RegistroPagina
  }
}

/** Adds a field to the registry, replacing one of the same name. */
export function registrarEnPagina<T>(nombre: string, leer: () => T): void {
  // `leer` runs again at each read, so it should be cheap and free of side effects. `configurable`
  // is what lets a second registration of a name replace the first instead of throwing.
  Object.defineProperty(registro, nombre, { get: leer, configurable: true, enumerable: true })
}

// Without `writable`, a plain assignment to `window.__qvr` can't replace the registry, while
// fields can still be added to the object.
Object.defineProperty(window, '__qvr', { value: registro, configurable: true })
