// Opens a dialog over the game.

export function abrirModal(ventana: HTMLDialogElement): void {
  if (ventana.open) return
  ventana.showModal()
  // Without it the dialog still works by mouse and finger.
  import('./gobierno').then(
    m => {
      if (ventana.open) m.gobernar(ventana)
    },
    () => {},
  )
}
