// The edition of the game that is played. Add-ons would come with the pack; without any it is the original.

export interface Edicion {
  /** Completes when the others may be asked. */
  listo: Promise<unknown>
  /** The pack holds the edition's add-ons. */
  hay(): boolean
  activa(): string
  /** Script variables that a very easy game starts with. */
  varsMuyFacil(): Readonly<Record<string, number>> | null
}

export const ORIGINAL = 'original'

export const plenar: Edicion = {
  listo: Promise.resolve(),
  hay: () => false,
  activa: () => ORIGINAL,
  varsMuyFacil: () => null,
}
