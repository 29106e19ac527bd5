// What the pages, the import worker and the service worker say to each other.
import type { CodigoFallo, DetalleFallo } from './fallo'

export type PedidoImportador =
  | {
      tipo: 'importar' /** A file, or the full address of one. */
      origen: File | string
      borrarViejo: boolean
    }
  | { tipo: 'cancelar' }

export type AvisoImportador =
  /** `viejos`: these bytes are only being proved. */
  | { tipo: 'progreso'; hecho: number; total: number; viejos: boolean }
  /** Another tab copies a pack. */
  | { tipo: 'espera' }
  /** The old pack is about to be deleted. */
  | { tipo: 'soltar' }
  | { tipo: 'listo'; id: string; cambio: boolean }
  | { tipo: 'fallo'; codigo: CodigoFallo; detalle: DetalleFallo }

/** Page to service worker; `estado` is answered through the message's port. */
export type PedidoServicio = { tipo: 'estado' } | { tipo: 'reclamar' } | { tipo: 'paquete' }

export interface EstadoServicio {
  version: string
  /** What lies on the device. */
  paquete: { id: string; bytes: number; archivos: number } | null
  /** The pack that answers `assets/`, null when the host does. */
  sirve: string | null
}

/** Service worker to pages. */
export type AvisoServicio = { tipo: 'paquete'; sirve: string | null } | { tipo: 'version'; version: string }
