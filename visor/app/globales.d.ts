// Globals that the page shares with its shells and with modules loaded beside it.

interface OfflineDeLaPagina {
  /** One of five states; `en` says the same in English. */
  rotulo: string
  en: string
  abrir(): void
  fallo: typeof import('../sin_senal/fallo').mostrarFallo
}

interface Window {
  /** Set by the module that keeps the pack on the device. */
  qvrOffline?: OfflineDeLaPagina
  /** The phone shell. */
  QVRApp?: { elegirArchivo?(): void; guardarArchivo?(nombre: string, tipo: string, base64: string): void }
  /** Present when the pages run inside the headset shell. */
  QVRCasco?: unknown
}
