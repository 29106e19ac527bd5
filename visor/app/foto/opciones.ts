// Photo mode's own options, its buttons' labels and its line of help.

import { ajustes } from '../../ajustes_imagen'
import { guardar, leer } from '../../comun/preferencias'
import { decir } from '../../idioma'
import { texturasPixel } from '../../texturas_pixel'
import { cambiarAjuste } from '../enlaces/imagen'
import { TACTIL } from '../escena_base'

const CLAVE = 'hw_foto_suave'

export const fotoOp = {
  /** Pictures without stairs at their edges, and smooth textures meanwhile. */
  suave: leer(CLAVE) === '1',
  /** How the player has his textures; null outside photo mode. */
  pixelPrevio: null as boolean | null,
}

const AYUDA = TACTIL
  ? {
      en: 'CAMERA MODE · stick = move · drag = look · PHOTO / 360 = save',
      es: 'MODO CÁMARA · palanca = mover · arrastrar = mirar · FOTO / 360 = guardar',
    }
  : {
      en:
        'CAMERA MODE · O = exit · WASD + mouse · Q/E down/up · Shift/Ctrl fast/slow · wheel = zoom · ' +
        'B = brightness · T = smooth · F = photo 4K · P = photo 360 · Shift+F / Shift+P = 8K',
      es:
        'MODO CÁMARA · O = salir · WASD + mouse · Q/E bajar/subir · Shift/Ctrl rápido/lento · rueda = zoom · ' +
        'B = brillo · T = suave · F = foto 4K · P = foto 360 · Shift+F / Shift+P = 8K',
    }

/** What the line above the picture says. */
export function anunciar(texto: string): void {
  const e = document.getElementById('cam-aviso')
  if (e) e.textContent = texto
}

export const ayuda = (): void => anunciar(decir(AYUDA))

const SUAVE = {
  si: { en: 'SMOOTH: YES', es: 'SUAVE: SÍ' },
  no: { en: 'SMOOTH: NO', es: 'SUAVE: NO' },
}

function boton(c: string, texto: string): void {
  const b = document.querySelector(`#cam-botones [data-c="${c}"]`)
  if (b) b.textContent = texto
}

export function pintarFotoOp(): void {
  boton('brillo', `${decir({ en: 'LIGHT', es: 'BRILLO' })}: ${ajustes.nombre('brillo')}`)
  boton('suave', decir(SUAVE[fotoOp.suave ? 'si' : 'no']))
}

export function cambiarBrilloFoto(): void {
  cambiarAjuste('brillo', 1, true)
  pintarFotoOp()
}

export function cambiarSuaveFoto(): void {
  fotoOp.suave = !fotoOp.suave
  guardar(CLAVE, fotoOp.suave ? '1' : '0')
  pintarFotoOp()
  if (fotoOp.pixelPrevio !== null) texturasPixel.poner(fotoOp.suave ? false : fotoOp.pixelPrevio, false)
}
