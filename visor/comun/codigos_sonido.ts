// The words that the page sends to the sound driver. They act on the song that plays; one from `cancion` on begins it.

export const CODIGO = {
  /** Plus the song's number in the loaded set, 1 to 15. */
  cancion: 0x01000000,
  /** Plus the byte by which a script orders one of the following. */
  orden: 0x01ffff00,
  /** The song stands still, and goes on from there. */
  calla: 0x01ffff01,
  sigue: 0x01ffff02,
  /** It comes up from silence. */
  entra1s: 0x01ffff03,
  entra3s: 0x01ffff04,
  entra5s: 0x01ffff05,
  /** It goes on unheard. */
  sale05s: 0x01ffff06,
  sale1s: 0x01ffff07,
  sale3s: 0x01ffff08,
  sale5s: 0x01ffff09,
  /** It fades to its end. */
  termina05s: 0x01ffff0a,
  termina1s: 0x01ffff0b,
  termina3s: 0x01ffff0c,
  termina5s: 0x01ffff0d,
  evasion: 0x01ffff10,
  primeraPersona: 0x01ffff20,
  terceraPersona: 0x01ffff21,
  para: 0x01ffffff,
  mono: 0xff000005,
  estereo: 0xff000006,
  /** Ends the effects that sound until they are told. */
  cortaBucles: 0xff0000fe,
} as const
