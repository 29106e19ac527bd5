/** Byte range of a request header as [first, last], null without one, false when it can't be satisfied. */
export function rango(cabecera, largo) {
  const m = /^bytes=(\d*)-(\d*)$/.exec(cabecera ?? '')
  if (!m || (m[1] === '' && m[2] === '')) return null
  const desde = m[1] === '' ? Math.max(0, largo - Number(m[2])) : Number(m[1])
  const hasta = m[1] === '' || m[2] === '' ? largo - 1 : Math.min(Number(m[2]), largo - 1)
  return desde > hasta ? false : [desde, hasta]
}
