// The captured mouse. Phones and tablets know of none: there it is never captured, and can be let go all the same.

export const mouseTomado = (): boolean => !!document.pointerLockElement

/** Lets go of it. Answers whether it was captured, for whoever wants it back later. */
export function soltarMouse(): boolean {
  const tomado = mouseTomado()
  document.exitPointerLock?.()
  return tomado
}
