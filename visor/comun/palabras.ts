// The words that level scripts, the engine and its actors say to each other: names of those who are spoken to, and
// messages. Only their hashes travel; the numbers are data of the packs. Each word stands here and nowhere else.
//
// One word can mean different things to different actors: `ENTRAR` tells a trap that somebody came in, and a wheel
// that it was turned. So a component gives the words that it hears names of its own: `{ gira: PALABRA.ENTRAR }`.
// An English name is, in small letters, the very word that scripts hash (see `strcode`), but for `ON2`, `OFF2`,
// `SOUND_ON` and `SOUND_OFF`. Of the others only the number is known.

export const PALABRA = {
  // ---- who is spoken to, though no stage lists him
  /** Any zone, anybody, any event. */
  TODO: 0x14c9,
  /** The player. */
  ORVEK: 0x21ca,
  /** The game's camera, and that of scenes. */
  CAMARA: 0xc356,
  CAMARA_ESCENA: 0xced3,
  /** The view in focus, the weapons' sight, the guided missile. */
  ENFOQUE: 0xac05,
  MIRA: 0x30da,
  MISIL: 0x15a9,
  FUNDIDOS: 0x62fe,
  NIEVE: 0x18e3,
  /** All scrolling textures. */
  TEXTURAS: 0x53b6,

  // ---- what many understand
  /** Ends or removes whatever bears the name. */
  KILL: 0x3223,
  /** Came into the zone, left it; `LEAVE` is the second form that scripts send. */
  ENTRAR: 0x0dd2,
  SALIR: 0xd5cc,
  LEAVE: 0x1a19,
  /** Lamps, cameras, snow; also shows and hides things. */
  ON: 0x0e4e,
  OFF: 0xc927,
  /** Electric current, sparks, alarms. */
  ON2: 0xd182,
  OFF2: 0x006b,
  /** People walk on, stand still. */
  START: 0x9a1f,
  STOP: 0x5e8b,
  /** Things that go on by themselves, and encounters. */
  EMPIEZA: 0x4aa7,
  PARA: 0xa5b6,
  /** Doors, shutters, warning lamps. */
  ABRE: 0x418b,
  CIERRA: 0x3a02,
  OPEN: 0x4d47,
  CLOSE: 0xd12c,
  ROMPE: 0xc39b,
  /** Steps, motors, heartbeat. */
  SOUND_ON: 0x2761,
  SOUND_OFF: 0xed7f,
  MAPA: 0xf9ad,

  // ---- people, the player among them
  /** Plays a motion; to the player both are the same. */
  MOTION: 0x937a,
  GO_MOTION: 0xbe0a,
  MOVE: 0x4b5d,
  /** Runs to a point. */
  RUN_MOVE: 0x70fb,
  TURN: 0xe2e9,
  STANCE: 0x3238,
  VOICE: 0x385e,
  MODE: 0x491d,
  OPERATION: 0x4f34,
  END: 0xa225,
  /** Stands at a point at once: his feet, his control point. */
  POSITION: 0x62b6,
  PUNTO_CONTROL: 0x89cb,
  /** The pad is taken from the player, and given back. */
  PADOFF: 0xaf6a,
  PADON: 0x2580,
  /** The player takes these, and does nothing. */
  SLOW: 0x3e92,
  TABAKO: 0x8012,
  /** He looks back, and is his own master again. */
  VUELVE: 0x42dc,
  /** Who can only turn his head: where it rests. */
  REPOSO: 0x7e11,

  // ---- guards
  /** Take another route, fade out, come back. */
  RUTA: 0x430f,
  DESAPARECE: 0xf1bd,
  APARECE: 0x1dc4,

  // ---- security devices
  VE: 0x08a7,
  CIEGA: 0x869b,
  /** Goes on turning, halts. */
  VIGILA: 0xdf5e,
  QUIETA: 0x5898,
  /** Beams are seen without goggles, or no more. */
  RAYO_APARECE: 0xdcfc,
  RAYO_SE_VA: 0xe102,

  // ---- lifts
  /** Go to the end or the start point; the `_CON` forms carry the actor named next. */
  SUBIR: 0xacdc,
  BAJAR: 0x085b,
  SUBIR_CON: 0x804b,
  BAJAR_CON: 0xdbc9,
  /** A tower's lift: the panel at a stop. */
  PANEL_ABAJO: 0xe0cf,
  PANEL_ARRIBA: 0x5f2b,
  /** What they tell their script: leaves towards an end, has arrived there. */
  SALE_ARRIBA: 0x361e,
  LLEGA_ARRIBA: 0xadbf,
  SALE_ABAJO: 0xf624,
  LLEGA_ABAJO: 0xedb8,

  // ---- towers
  /** Which camera looks, and from where. */
  TORRE_CAMARA: 0x4548,
  TORRE_PUNTO: 0x72d2,

  // ---- lamps and their programs
  TEX: 0xdd19,
  LOOP: 0xca87,
  CHANGE: 0x11f8,
  /** Runs another program. */
  PLAY: 0xbcd2,

  // ---- other things of a stage
  SCROLL_SIGUE: 0x448b,
  SCROLL_PARA: 0xa8a4,
  /** Machines. */
  TIEMBLA: 0xd368,
  FIRME: 0x9873,
  /** The horn of a warning lamp. */
  SE_ON: 0x11b2,
  SE_OFF: 0x35a8,
  /** Sounds of a place. */
  LUGAR_SUENA: 0x560e,
  LUGAR_CALLA: 0xba27,
  BURBUJA_REVIENTA: 0x4085,
  /** How the player came out of an electric shock. */
  MUERTO: 0x1a75,
  VIVO: 0xf95a,

  // ---- water
  /** The next to go in makes a splash, or none. */
  SALPICA: 0x43d3,
  NO_SALPICA: 0x4235,
  /** Told to their script: the player's head, or his eye, has come out or gone under. */
  CABEZA_SALE: 0xf26e,
  CABEZA_ENTRA: 0x2a74,
  OJO_SALE: 0xbed3,
  OJO_ENTRA: 0xf6d8,

  // ---- bad air
  AHOGA: 0x6fe7,
  DEJA_RESPIRAR: 0x92e5,
  /** It hurts whether he has air or not, or no more. */
  QUEMA: 0x4e29,
  NO_QUEMA: 0x9a5e,
  /** Air that a step takes, then the harm once there is none; the harm of what burns; the mask's divisor. */
  GASTO: 0xfaa5,
  ARDOR: 0xd8e7,
  MASCARA: 0x344b,
  /** Told to its script: the player died lying, or otherwise. */
  MUERE_TENDIDO: 0xef61,
  MUERE: 0xb9aa,

  // ---- encounters
  BULLET_ON: 0xce9d,
  BULLET_OFF: 0xd31f,
  DESTROY: 0xa7de,
  CRASH: 0x9932,
  /** "Break", in Japanese. */
  ROMPER: 0xd573,

  // ---- challenge rooms
  /** The room itself, the player's coming and going, and the goal. */
  SALA: 0xed86,
  ORVEKWARP: 0x672e,
  META: 0x4ae1,
  /** The way out opens; the goal lies in its other place (`CHANGE`); one more counts. */
  META_ABRE: 0x8c8f,
  PLUS: 0xbf4c,
  GOAL: 0x48c1,
  /** It is lost; and the room's voice says so. */
  VROVER: 0x586c,
  VOICEOVER: 0xeb2e,
  /** Somebody is suspected. */
  SOSPECHA: 0xd359,
  RELOJ_PARA: 0x3041,
  RELOJ_SIGUE: 0x2f6b,
  /** The clock starts, its display goes; the room is won; the results offer to go on. */
  RELOJ: 0xb247,
  BORRAR_HUD: 0xec10,
  CLEAR: 0xa6f9,
  CONTINUE: 0xedaf,

  // ---- layers over the picture
  /** Clears a fade. */
  FUNDIDO_ENTRA: 0x71f1,
  /** The bars of a scene fade away, or go at once. */
  CINE_FIN: 0xd420,
  CINE_BORRA: 0x745d,
  /** Lets go of a credit card. */
  SUELTA_TARJETA: 0x29b9,
} as const
