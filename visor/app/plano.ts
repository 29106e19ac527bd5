// Who has the camera now: the player's own view, or somebody else's shot. Whoever shows what belongs to his eye or his
// hand asks here; his display asks `sinDisplay`.
import { apoyoActual } from '../jefes'
import { enVR } from './escena_base'
import { E } from './estado'
import { camaraEnMisil, vrModo } from './jugador/vistas'
import { hayEscena } from './modos'
import type { TomaCamara } from './piezas'

/** The headset's wearer keeps his own eyes; only its big screen has a camera that could be taken from him. */
const conservaOjos = () => enVR() && vrModo() !== 'pantalla'

/**
 * The shot in place of his view: a script actor's, an encounter's or a room's, in this order. The guided missile isn't
 * somebody else's: he steers it, and only an actor takes its picture from him.
 */
export function tomaAjena(): TomaCamara | null {
  const deActor = E.camaraActor?.()
  if (deActor || camaraEnMisil()) return deActor ?? null
  return (conservaOjos() ? null : E.jefes?.camaraEspecial?.()) ?? E.cendral?.camaraEspecial() ?? null
}

/** An encounter has put its camera over the finished frame. */
const camaraEncima = () => !enVR() && !!apoyoActual()?.camara

/** The picture isn't what he sees: a scene plays, or somebody else has the camera. */
export const planoAjeno = (): boolean => hayEscena() || camaraEncima() || tomaAjena() !== null

/** Such a shot shows him from outside, whatever view he has chosen. */
export const planoConOrvek = (): boolean => camaraEncima() || tomaAjena()?.verOrvek === true

/** An encounter fades the picture, or lays black bars over it. */
export const fundeJefe = (): boolean => {
  const hud = E.jefes?.hud
  return !!hud && (hud.negro > 0 || hud.blanco > 0 || hud.cine > 0)
}
