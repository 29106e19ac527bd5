// Units of the console data that the engine plays, and how they become metres, radians and seconds.

/** Millimetres of the data to metres of the scene. */
export const MM = 0.001
/** Metres as the records have them: whole millimetres. */
export const aMm = (metros: number): number => Math.round(metros * 1000)
/** 4096ths of a turn to radians. */
export const ANG = (Math.PI * 2) / 4096
/** Sine of so many 4096ths of a turn; 4096 stands for 1. */
export const rsin = (a: number): number => Math.round(Math.sin(a * ANG) * 4096)
/** In 4096ths of a turn, −2048..2048. */
export const ratan2 = (y: number, x: number): number => Math.round(Math.atan2(y, x) / ANG)
/** Rules, scripts and 2D screens count ticks of 1/30 s. */
export const FPS = 30

/** Pull of the rules on guards, grenades and whatever else falls, m a tick². */
export const GRAVEDAD = 0.016

export const limitar = (v: number, min: number, max: number) => Math.min(max, Math.max(min, v))

/** An angle in radians brought into −π..π. */
export const normalizarAngulo = (a: number) => a - Math.PI * 2 * Math.round(a / (Math.PI * 2))
