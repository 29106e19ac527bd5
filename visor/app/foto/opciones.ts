// Photo mode's own options, its buttons' labels and its line of help.

import { ajustes } from '../../ajustes_imagen'
import { guardar, leer } from '../../comun/preferencias'
import { nombreLlega } from '../../controles'
import { decir, type Frase } from '../../idioma'
import { texturasPixel } from '../../texturas_pixel'
import { cambiarAjuste } from '../enlaces/imagen'
import { TACTIL } from '../escena_base'

const CLAVE = 'hw_foto_suave'

/**
 * `modo.ts` fills `pixelPrevio` on entering, and on leaving hands it back to the textures and
 * clears it. `suave` outlasts the visit; anything stored but '1', or nothing at all, counts as
 * off.
 */
export const fotoOp = {
  /** Pictures without stairs at their edges, and smooth textures meanwhile. */
  suave: leer(CLAVE) === '1',
  /** How the player has his textures; null outside photo mode. */
  pixelPrevio: null as boolean | null,
}

const CON_DEDOS = {
  en: 'CAMERA MODE · stick = move · drag = look · PHOTO / 360 = save',
  es: 'MODO CÁMARA · palanca = mover · arrastrar = mirar · FOTO / 360 = guardar',
}

/** The keys may be others than these by now. */
function conTeclas(): Frase {
  const k = nombreLlega
  const pasos = ['KeyW', 'KeyA', 'KeyS', 'KeyD'].map(k)
  // Names of one character run together, as in WASD; a single longer one puts spaces between all
  // four.
  const anda = pasos.join(pasos.every(n => n.length === 1) ? '' : ' ')
  const [f, p, b, t, o, q, e] = ['KeyF', 'KeyP', 'KeyB', 'KeyT', 'KeyO', 'KeyQ', 'KeyE'].map(k)
  const [rapido, lento] = [k('ShiftLeft'), k('ControlLeft')]
  return {
    en:
      `CAMERA MODE · ${o} = exit · ${anda} + mouse · ${q}/${e} down/up · ${rapido}/${lento} fast/slow · wheel = zoom · ` +
      `${b} = brightness · ${t} = smooth · ${f} = photo 4K · ${p} = photo 360 · ${rapido}+${f} / ${rapido}+${p} = 8K`,
    es:
      `MODO CÁMARA · ${o} = salir · ${anda} + mouse · ${q}/${e} bajar/subir · ${rapido}/${lento} rápido/lento · ` +
      `rueda = zoom · ${b} = brillo · ${t} = suave · ${f} = foto 4K · ${p} = foto 360 · ${rapido}+${f} / ${rapido}+${p} = 8K`,
  }
}

/** What the line above the picture says. */
export function anunciar(texto: string): void {
  // Without the element the text is dropped silently, so callers needn't check for it.
  const e = document.getElementById('cam-aviso')
  if (e) e.textContent = texto
}

/**
 * Put together on each call, so keys that were changed since show their new names.
 */
export const ayuda = (): void => anunciar(decir(TACTIL ? CON_DEDOS : conTeclas()))

const SUAVE = {
  si: { en: 'SMOOTH: YES', es: 'SUAVE: SÍ' },
  no: { en: 'SMOOTH: NO', es: 'SUAVE: NO' },
}

function boton(c: string, texto: string): void {
  const b = document.querySelector(`#cam-botones [data-c="${c}"]`)
  if (b) b.textContent = texto
}

/**
 * The labels don't follow the values by themselves: this runs on entering photo mode and after
 * each change below.
 */
export function pintarFotoOp(): void {
  boton('brillo', `${decir({ en: 'LIGHT', es: 'BRILLO' })}: ${ajustes.nombre('brillo')}`)
  boton('suave', decir(SUAVE[fotoOp.suave ? 'si' : 'no']))
}

export function cambiarBrilloFoto(): void {
  cambiarAjuste('brillo', 1, true)
  pintarFotoOp()
}

/**
 * Flips the option and stores it at once, so it holds for the next page load, too.
 */
export function cambiarSuaveFoto(): void {
  fotoOp.suave = !fotoOp.suave
  guardar(CLAVE, fotoOp.suave ? '1' : '0')
  pintarFotoOp()
  // Null means photo mode is off, and then the game's textures stay as they are. Inside it, with
  // `pixelPrevio` true, switching on passes false, and switching off passes true again.
  // `pixelPrevio` itself isn't touched, so leaving still restores the player's own choice.
  if (fotoOp.pixelPrevio !== null) texturasPixel.poner(fotoOp.suave ? false : fotoOp.pixelPrevio, false)
}
