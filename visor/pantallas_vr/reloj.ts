// Ticks of 1/30 s as the clocks of the challenge rooms write them: minutes, seconds, hundredths.

/**
 * The last digit for a result of this many ticks. A tick is three hundredths and a bit, so the true digit would be 0, 3
 * or 6 for ever: this adds something to it that looks random and belongs to the result.
 */
function sal(resultado: number): number {
  const g = resultado % 30
  const e = Math.floor((g * 100) / 30) % 10
  const k = (Math.floor(resultado / 30) + 29 * e) * Math.floor(g / 3)
  const j = (k & 0xff) >> 1
  return e === 6 ? j & 3 : j % 3
}

/**
 * `MM:SS:CC`. A clock that runs towards a result names it as `final`, so that its last digit doesn't flicker on the way.
 */
export function tiempoTexto(ticks: number, final = ticks): string {
  const t = Math.max(0, Math.trunc(ticks))
  const s = Math.floor(t / 30)
  const f = t % 30
  const m = Math.floor(s / 60)
  const centesimas = Math.floor((f * 100) / 30)
  const ultima = (centesimas % 10) + sal(Math.max(0, Math.trunc(final)))
  return `${Math.floor(m / 10) % 10}${m % 10}:${Math.floor(s / 10) % 6}${s % 10}:${Math.floor(f / 3)}${ultima}`
}
