// The page's ears and its sound option; everything that is heard in a stage goes through here.

import { Vector3 } from 'three'
import { caption } from '../../caption'
import { GUARDADA } from '../../comun/guardadas'
import { mensajeDe, registrarError } from '../../comun/registro'
import { vibrarSE } from '../../controles'
import { ducto } from '../../ducto'
import { conSiNo, decir } from '../../idioma'
import { sfx } from '../../juego'
import { type ContextoLugar, seEn, seReglas, sonido } from '../../sonido'
import { cam, enVR, R, rig } from '../escena_base'
import { E } from '../estado'
import { ganchos } from '../ganchos'
import { camaraJuegoActiva } from '../jugador/vistas'
import { OPCIONES } from '../menu_lateral'
import { PASOS, ponerComponente } from '../orden'
import { alModo } from './juego'
import { miraAlgo } from './miras'

let activo = GUARDADA.sonido.leer()
const VOLUMEN = 0.9
const SE_EXPLOSION = 41

const oido = new Vector3()
const mirada = new Vector3()
const arriba = new Vector3()
const vistaCamara = () => !camaraJuegoActiva()

const ctx: ContextoLugar = {
  sonido,
  activo: () => activo,
  vistaCamara,
  oido: () => (vistaCamara() ? cam.getWorldPosition(oido) : rig.position),
  mirada: () => cam.getWorldDirection(mirada),
}

/** Part of a stage: its sound set begins to load at once; nobody waits for it. */
ponerComponente('sonido', {
  precargar(st: string): void {
    sonido.cargarEscenario(st).catch(e => registrarError('sonido', mensajeDe(e)))
  },
})

const despertar = () => {
  if (activo) void sonido.iniciar()
}

/** The sound option: of the stage, of the radio's voices, and whether the next gesture starts it. */
export function ponerSonido(si: boolean): void {
  activo = si
  GUARDADA.sonido.guardar(si)
  sonido.setVolumen(si ? VOLUMEN : 0)
  E.vocast?.voces.ponerVolumen(si ? VOLUMEN : 0)
  despertar()
}

export function conectarSonido(): void {
  ganchos.seEn = (id, pos, vol, modo) => seEn(ctx, id, pos, vol, modo === 'bomba' ? 'bomba' : null)
  ganchos.sonido = (clave, pos) => seReglas(ctx, clave, pos)
  ganchos.codigoSonido = c => sonido.codigo(c)
  sfx.hook = (tipo, pos) => {
    // A blast nearby is felt, too; what guards hold in their hands isn't.
    if (tipo === SE_EXPLOSION) vibrarSE(tipo, undefined, pos?.distanceTo(rig.position))
    return seReglas(ctx, tipo, pos)
  }
  alModo.push(m => (m === 'fin' ? sonido.finEvasion() : sonido.alerta(m)))
  sonido.setVolumen(activo ? VOLUMEN : 0)

  addEventListener('pointerdown', despertar, true)
  addEventListener('keydown', despertar, true)
  // In another window or behind a locked screen the game stands still, and so does its music.
  document.addEventListener('visibilitychange', () => {
    if (!sonido.ctx || enVR()) return
    if (document.hidden) void sonido.ctx.suspend()
    else despertar()
  })
  // In the headset a sound comes from where it is, however the head turns.
  R.xr.addEventListener('sessionstart', () => sonido.setEspacial(true))
  R.xr.addEventListener('sessionend', () => sonido.setEspacial(false))

  OPCIONES.push(
    {
      id: 'opt-sonido',
      rotulo: () => conSiNo({ en: 'Sound', es: 'Sonido' }, activo),
      alPulsar: () => ponerSonido(!activo),
    },
    {
      id: 'opt-mono',
      rotulo: () =>
        decir(
          sonido.mono
            ? { en: 'Sound: mono', es: 'Sonido: mono' }
            : { en: 'Sound: stereo', es: 'Sonido: estéreo' },
        ),
      alPulsar: () => void sonido.setMono(!sonido.mono),
    },
    {
      id: 'opt-caption',
      rotulo: () => conSiNo({ en: 'Captions', es: 'Subtítulos' }, caption.on),
      alPulsar: () => void caption.poner(),
    },
  )
  PASOS.pantalla.sonido = () => {
    // While the radio is open the music is its own.
    if (!E.vocast?.abierto) sonido.primeraPersona(ducto.activo || miraAlgo())
    if (sonido.espacial) sonido.oyente(ctx.oido(), ctx.mirada(), arriba.set(0, 1, 0))
  }
}
