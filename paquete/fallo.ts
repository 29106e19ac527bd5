// What can stop a pack on its way in. "formato", "abrir" and "mover" are also the values with which a shell reopens
// the first screen.
import { decir, enCastellano, type Frase } from './frases'

export type CodigoFallo =
  /** The file is no pack that this player can read. */
  | 'formato'
  /** A file inside the pack isn't what the pack's directory says. */
  | 'dañado'
  /** The file can't be read (any more). */
  | 'abrir'
  /** The copy failed. */
  | 'mover'
  /** There isn't enough room for it. */
  | 'espacio'
  /** This browser or address can't keep a pack. */
  | 'lugar'
  | 'cancelado'

export interface DetalleFallo {
  /** Replaces the code's own text. */
  texto?: Frase
  /** Name of the damaged file inside the pack. */
  archivo?: string
  /** Bytes that are missing. */
  faltan?: number
  /** Deleting the present pack would make room. */
  cabeSinViejo?: boolean
}

export class FalloPaquete extends Error {
  constructor(
    readonly codigo: CodigoFallo,
    readonly detalle: DetalleFallo = {},
  ) {
    super(detalle.texto?.en ?? codigo)
  }
}

const TEXTOS: Record<CodigoFallo, Frase> = {
  formato: {
    en: 'That file is no data pack, or it is cut off. Copy it again and choose the whole .zip.',
    es: 'Ese archivo no es un paquete de datos, o está cortado. Cópialo de nuevo y elige el .zip entero.',
  },
  dañado: {
    en: 'The pack is damaged. Copy it again from where you got it, then choose it once more.',
    es: 'El paquete está dañado. Cópialo otra vez de donde lo sacaste y elígelo de nuevo.',
  },
  abrir: {
    en: 'The file could not be read. See that it is still there and choose it again.',
    es: 'No se pudo leer el archivo. Revisa que siga en su lugar y elígelo otra vez.',
  },
  mover: {
    en: 'The pack could not be stored. Make room on the device and choose it again.',
    es: 'No se pudo guardar el paquete. Haz lugar en el dispositivo y elígelo otra vez.',
  },
  espacio: { en: 'There is no room for the pack.', es: 'No hay lugar para el paquete.' },
  lugar: {
    en: 'This browser can not store the pack. Open the page over https and outside a private window, or update the browser.',
    es: 'Este navegador no puede guardar el paquete. Abre la página por https y fuera de una ventana privada, o actualiza el navegador.',
  },
  cancelado: { en: 'Copy stopped.', es: 'Copia detenida.' },
}

export const esCodigo = (v: unknown): v is CodigoFallo => typeof v === 'string' && Object.hasOwn(TEXTOS, v)

export function tamaño(bytes: number): string {
  const mb = bytes / 1e6
  return mb >= 995
    ? `${(mb / 1000).toFixed(1).replace('.', enCastellano() ? ',' : '.')} GB`
    : `${Math.max(1, Math.ceil(mb))} MB`
}

/** What happened and what to do about it. */
export function textoFallo(codigo: CodigoFallo, { texto, faltan, archivo }: DetalleFallo = {}): string {
  if (texto) return decir(texto)
  if (archivo)
    return decir({
      en: `“${archivo}” in the pack is damaged. Copy the pack again from where you got it, then choose it once more.`,
      es: `El paquete trae dañado «${archivo}». Cópialo otra vez de donde lo sacaste y elígelo de nuevo.`,
    })
  if (codigo === 'espacio' && faltan)
    return decir({
      en: `About ${tamaño(faltan)} of room are missing. Delete something from the device and choose the pack again.`,
      es: `Faltan unos ${tamaño(faltan)} de lugar. Borra algo del dispositivo y elige el paquete otra vez.`,
    })
  return decir(TEXTOS[codigo])
}
