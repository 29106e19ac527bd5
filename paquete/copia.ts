// One import as a page sees it: starts the worker, reports, and can be stopped.
import type { DetalleFallo } from './fallo'
import { FalloPaquete } from './fallo'
import direccion from './importador?worker&url'
import type { AvisoImportador, PedidoImportador } from './mensajes'

export interface OyenteCopia {
  /** `viejos`: these bytes are only being proved. */
  progreso(hecho: number, total: number, viejos: boolean): void
  /** Another tab copies; this copy waits for its turn. */
  enEspera(): void
  /** The old pack is about to be deleted. */
  soltarViejo?(): void
}

export interface Copia {
  /** Answers whether the pack is another one than before; fails with a `FalloPaquete`. */
  final: Promise<boolean>
  cancelar(): void
}

/** `origen` is the chosen file, or the address of one. */
export function copiarPaquete(origen: File | URL, borrarViejo: boolean, oyente: OyenteCopia): Copia {
  // The answer is only a hint to the browser; some ask the player, who needn't hurry.
  void navigator.storage.persist?.().catch(() => false)
  const hilo = new Worker(new URL(direccion, location.href), { type: 'module' })
  const pedir = (m: PedidoImportador) => hilo.postMessage(m)
  const final = new Promise<boolean>((si, no) => {
    const fallar = (codigo: FalloPaquete['codigo'], detalle?: DetalleFallo) =>
      no(new FalloPaquete(codigo, detalle))
    hilo.onerror = () => fallar('mover')
    hilo.onmessage = ({ data }: MessageEvent<AvisoImportador>) => {
      if (data.tipo === 'progreso') oyente.progreso(data.hecho, data.total, data.viejos)
      else if (data.tipo === 'espera') oyente.enEspera()
      else if (data.tipo === 'soltar') oyente.soltarViejo?.()
      else if (data.tipo === 'listo') si(data.cambio)
      else fallar(data.codigo, data.detalle)
    }
  }).finally(() => hilo.terminate())
  pedir({ tipo: 'importar', origen: origen instanceof URL ? origen.href : origen, borrarViejo })
  return { final, cancelar: () => pedir({ tipo: 'cancelar' }) }
}
