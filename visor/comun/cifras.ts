// Numbers and moments as they are written on screens and in the names of files.

export const dosCifras = (n: number): string => String(n).padStart(2, '0')

/** Day in the player's own time: "20270131". */
export const diaDe = (d: Date): string =>
  `${String(d.getFullYear()).padStart(4, '0')}${dosCifras(d.getMonth() + 1)}${dosCifras(d.getDate())}`

/** For a file that is made now: "20270131_235959". */
export function selloDeAhora(): string {
  const d = new Date()
  return `${diaDe(d)}_${[d.getHours(), d.getMinutes(), d.getSeconds()].map(dosCifras).join('')}`
}
