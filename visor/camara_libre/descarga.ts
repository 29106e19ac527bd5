// Gives the player a file.

/** The browser may still be reading it. */
const SOLTAR = 60_000 // ms

const enBase64 = (b: Blob): Promise<string> =>
  new Promise((si, no) => {
    const l = new FileReader()
    l.onload = () => si(String(l.result).replace(/^[^,]*,/, ''))
    l.onerror = () => no(l.error)
    l.readAsDataURL(b)
  })

export async function descargar(archivo: Blob, nombre: string): Promise<void> {
  // The phone's shell asks where it goes.
  if (window.QVRApp?.guardarArchivo) {
    window.QVRApp.guardarArchivo(nombre, archivo.type, await enBase64(archivo))
    return
  }
  const a = document.createElement('a')
  a.href = URL.createObjectURL(archivo)
  a.download = nombre
  a.click()
  setTimeout(() => URL.revokeObjectURL(a.href), SOLTAR)
}
