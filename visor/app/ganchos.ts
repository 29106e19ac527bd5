// Calls upwards: lower rooms of the page call these, higher ones set them when they start.
import type { Vector3 } from 'three'
import type { Actor } from '../comun/tipos_nivel'

export const ganchos = {
  /** Plays an effect of the resident bank; without a point it is heard everywhere. */
  seEn: null as ((id: number, pos?: Vector3 | null, vol?: number, modo?: string) => void) | null,
  /** Plays one of the rules' named sounds ("pegar", "toc", …). */
  sonido: null as ((clave: string, pos?: Vector3 | null) => void) | null,
  /** Sends a code word to the sound driver. */
  codigoSonido: null as ((codigo: number) => void) | null,
  /** Fires from the view, as every fire input does. */
  disparar: null as (() => void) | null,
  /** The fire button is let go: ends a burst, throws a held grenade. */
  soltarDisparo: null as (() => void) | null,
  /** Speed of the player's move motion of this kind in m/s, by the weapon in hand. */
  velOrvek: null as ((arma: number, clase: string) => number) | null,
  /** Shows this weapon in the body's hand, or none. */
  armaEnManoTercera: null as ((arma: number, ver: boolean) => void) | null,
  /** Circle and cross of pad and fingers zoom now: true keeps the press from the body. */
  botonMira: null as (() => boolean) | null,
  /** A switch or the like is in reach and takes the action button. */
  enLaMano: null as (() => boolean) | null,
  /** The fire button would grab somebody now. */
  agarra: null as (() => boolean) | null,
  /** Fades the player's body by its distance to the camera; null shows all of it. */
  alfaCuerpo: null as ((distancia: number | null) => void) | null,
  /** The script's clock in ticks. */
  tiempoGuion: null as (() => number) | null,
  /** A trap of the script would fire here if the player stood. */
  trampaDePie: null as (() => boolean) | null,
  /** Photo mode: on and off, and its keys. */
  modoCamara: null as (() => void) | null,
  teclaFoto: null as ((codigo: string, grande: boolean) => void) | null,
  /** Next way of showing textures: sharp or smooth. */
  alternarPixel: null as (() => void) | null,
  /** Toggles the menu panel. */
  alternarMenu: null as (() => void) | null,
  /** Toggles between console and modern light. */
  alternarLuz: null as (() => void) | null,
  /** A script message to the player; he takes every one. */
  mensajeOrvek: null as ((v: readonly number[], info: { entrada: boolean }) => boolean) | null,
  /** Ends a motion that the script plays, without its last pose. */
  cortarMotion: null as (() => void) | null,
  /** Extra motions of this stage, by the 16-bit name of their set; null for none. */
  keshOrvek: null as ((id: number | null) => void) | null,
  /** The script puts the player somewhere, in the posture of its own variable. */
  colocarOrvek: null as ((a: Actor, postura: number) => void) | null,
  /** The player's weapon has changed hands in the headset. */
  cambioDeMano: null as (() => void) | null,
  /** Runs a procedure of the stage script now. */
  correrProc: null as ((id: number, args?: number[]) => void) | null,
  /** An item of the stage was picked up: runs what its script has for that. */
  alTomarItem: null as ((a: Actor) => void) | null,
  /** An actor that the script makes: encounters are asked first, then characters, then the stage's own builders.
   * Null: not their type. */
  crearJefe: null as ((a: Actor) => Promise<boolean> | null) | null,
  crearIdria: null as ((a: Actor) => Promise<boolean> | null) | null,
  /** He melts at this point for so many ticks. */
  derretir: null as ((p: Vector3, ticks: number) => void) | null,
  /** The player died: shows why and offers to go on. */
  gameOver: null as ((motivo?: string) => void) | null,
  /** The campaign has ended: tells how it went, until the player has read it. */
  rango: null as (() => Promise<void>) | null,
  /** Leaves what is played for the title's menu. */
  irAlTitulo: null as (() => void) | null,
  /** Begins the stage once more, where no session knows a save point. */
  reempezar: null as (() => Promise<void>) | null,
}
