// Turns what goes wrong anywhere in the page into records: console errors and warnings, uncaught errors,
// rejected promises.

type Escribir = (tipo: string, msg: string, extra?: string) => void

const MAX_OBJETO = 300

/** One console argument as text. */
export function textoDe(v: unknown): string {
  if (v instanceof Error) return `${v.name}: ${v.message}`
  if (typeof v === 'object' && v !== null)
    try {
      return (JSON.stringify(v) ?? String(v)).slice(0, MAX_OBJETO)
    } catch {
      return String(v)
    }
  return String(v)
}

const pila = (v: unknown, max: number) => (v instanceof Error ? v.stack?.slice(0, max) : undefined)

/** The console's own outputs, for those who want to be read there without another record. */
export const consola = { error: console.error.bind(console), warn: console.warn.bind(console) }

export function capturar(escribir: Escribir): void {
  const envolver = (salida: 'error' | 'warn', tipo: string) => {
    console[salida] = (...args: unknown[]) => {
      consola[salida](...args)
      escribir(
        tipo,
        args.map(textoDe).join(' '),
        pila(
          args.find(a => a instanceof Error),
          800,
        ),
      )
    }
  }
  envolver('error', 'error')
  envolver('warn', 'aviso')
  addEventListener('error', e => {
    // Failed images and scripts raise this event too, without a message; they don't bubble up to here.
    const archivo = e.filename.split('/').pop() ?? ''
    escribir('error', `${e.message} @ ${archivo}:${e.lineno}:${e.colno}`, pila(e.error, 600))
  })
  addEventListener('unhandledrejection', e =>
    escribir('error', `promesa: ${textoDe(e.reason)}`, pila(e.reason, 600)),
  )
}
