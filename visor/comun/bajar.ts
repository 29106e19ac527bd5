// Hands a file to the player: through the phone's shell, which asks him where it goes, else as a download.

/** The browser reads the address only a moment after the click. */
const SOLTAR = 2000 // ms
/** Arguments that one call may take. */
const BLOQUE = 32_768

export async function bajar(nombre: string, archivo: Blob): Promise<void> {
  if (window.QVRApp?.guardarArchivo) {
    const bytes = new Uint8Array(await archivo.arrayBuffer())
    const partes: string[] = []
    for (let i = 0; i < bytes.length; i += BLOQUE)
      partes.push(String.fromCharCode(...bytes.subarray(i, i + BLOQUE)))
    window.QVRApp.guardarArchivo(nombre, archivo.type, btoa(partes.join('')))
    return
  }
  const a = document.createElement('a')
  a.href = URL.createObjectURL(archivo)
  a.download = nombre
  a.hidden = true
  document.body.append(a)
  a.click()
  setTimeout(() => {
    URL.revokeObjectURL(a.href)
    a.remove()
  }, SOLTAR)
}
