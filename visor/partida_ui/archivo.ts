// Asks the player for a file.

/** Some phones call a JSON file a text, others know nothing of it. */
const TIPOS = '.json,.qvr,application/json,text/plain,application/octet-stream'
/** After the window has the focus again, the file may take a moment. */
const ESPERA = 400 // ms

/** Null when he chose none. A phone may hand the file over later than that: `tarde` gets it then. */
export function elegirArchivo(tarde: (f: File) => void): Promise<File | null> {
  return new Promise(listo => {
    const input = document.createElement('input')
    input.type = 'file'
    input.accept = TIPOS
    let esperando = true
    const decidir = (f: File | null) => {
      if (esperando) listo(f)
      else if (f) tarde(f)
      esperando = false
    }
    input.addEventListener('change', () => decidir(input.files?.[0] ?? null))
    input.addEventListener('cancel', () => decidir(null))
    addEventListener('focus', () => setTimeout(() => decidir(null), ESPERA), { once: true })
    input.click()
  })
}
