// What can stop a pack on its way in. "formato", "abrir" and "mover" are also the values with which a shell reopens
// the first screen.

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
  texto?: string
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
    super(detalle.texto ?? codigo)
  }
}

const TEXTOS: Record<CodigoFallo, string> = {
  formato: 'Ese archivo no es un paquete de datos, o está cortado. Copialo de nuevo y elegí el .zip entero.',
  dañado: 'El paquete está dañado. Copialo otra vez de donde lo sacaste y elegilo de nuevo.',
  abrir: 'No se pudo leer el archivo. Revisá que siga en su lugar y elegilo otra vez.',
  mover: 'No se pudo guardar el paquete. Hacé lugar en el dispositivo y elegilo otra vez.',
  espacio: 'No hay lugar para el paquete.',
  lugar:
    'Este navegador no puede guardar el paquete. Abrí la página por https y fuera de una ventana privada, o actualizá el navegador.',
  cancelado: 'Copia detenida.',
}

export const esCodigo = (v: unknown): v is CodigoFallo => typeof v === 'string' && Object.hasOwn(TEXTOS, v)

export function tamaño(bytes: number): string {
  const mb = bytes / 1e6
  return mb >= 995 ? `${(mb / 1000).toFixed(1).replace('.', ',')} GB` : `${Math.max(1, Math.ceil(mb))} MB`
}

/** What happened and what to do about it. */
export function textoFallo(codigo: CodigoFallo, { texto, faltan, archivo }: DetalleFallo = {}): string {
  if (texto) return texto
  if (archivo)
    return `El paquete trae dañado «${archivo}». Copialo otra vez de donde lo sacaste y elegilo de nuevo.`
  if (codigo === 'espacio' && faltan)
    return `Faltan unos ${tamaño(faltan)} de lugar. Borrá algo del dispositivo y elegí el paquete otra vez.`
  return TEXTOS[codigo]
}
