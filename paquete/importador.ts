// The worker that copies a pack onto the device: only here may a file be written without a copy in memory.
import { FalloPaquete } from './fallo'
import { deArchivo, deDireccion, nombreDe } from './fuente'
import { importar } from './importar'
import type { AvisoImportador, PedidoImportador } from './mensajes'
import { cadaTanto } from './ritmo'

/** Milliseconds between two reports. */
const CADA = 100

/**
 * An abort can't be undone, so a worker serves one import; `copiarPaquete` starts a new one each
 * time.
 */
const cancelacion = new AbortController()
/**
 * `listo` and `fallo` must come last: on either the page terminates the worker.
 */
const avisar = (m: AvisoImportador) => postMessage(m)

async function atender(pedido: Extract<PedidoImportador, { tipo: 'importar' }>): Promise<void> {
  const { origen, borrarViejo } = pedido
  const toca = cadaTanto(CADA)
  try {
    // `deDireccion` already asks the server for the size, so it stands inside the `try`: its
    // failure is reported too.
    const r = await importar(typeof origen === 'string' ? await deDireccion(origen) : deArchivo(origen), {
      ...(typeof origen === 'string' && { url: origen }),
      nombre: nombreDe(origen),
      borrarViejo,
      señal: cancelacion.signal,
      progreso(hecho, total, viejos) {
        if (toca(hecho, total, viejos)) avisar({ tipo: 'progreso', hecho, total, viejos })
      },
      enEspera: () => avisar({ tipo: 'espera' }),
      soltarViejo: () => avisar({ tipo: 'soltar' }),
    })
    avisar({ tipo: 'listo', ...r })
  } catch (e) {
    // Asked first, because a cancelled wait for the lock rejects with an `AbortError`, not a
    // `FalloPaquete`, and would be reported as `mover`.
    if (cancelacion.signal.aborted) avisar({ tipo: 'fallo', codigo: 'cancelado', detalle: {} })
    else if (e instanceof FalloPaquete) avisar({ tipo: 'fallo', codigo: e.codigo, detalle: e.detalle })
    else {
      console.error(e)
      avisar({ tipo: 'fallo', codigo: 'mover', detalle: {} })
    }
  }
}

addEventListener('message', (e: MessageEvent<PedidoImportador>) => {
  // This only sets the signal: the copy stops at its next `seguir`, and after the last one it
  // still ends with `listo`.
  if (e.data.tipo === 'cancelar') cancelacion.abort()
  else void atender(e.data)
})
