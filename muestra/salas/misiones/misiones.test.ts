import { expect, test } from 'vitest'
import { leerReglas } from '../../../visor/cendral/reglas'
import { registro } from '../../../visor/comun/leer'
import { leerCatalogo, progresoDe } from '../../../visor/menu_vr_disco/catalogo'
import { leerDocumento } from '../../../visor/vocast_zsl'
import { Paquete } from '../../paquete'
import { MISIONES, misiones } from '.'

const p = new Paquete()
misiones(p)
const leer = (ruta: string): unknown => JSON.parse(new TextDecoder().decode(p.leer(`vr/disco/${ruta}`)))

test('whoever clears what is open comes to every mission', () => {
  const c = leerCatalogo(leer('catalogo.json'))
  if (!c) throw new Error('no catalogue')
  const hechas: string[] = []
  for (;;) {
    const sigue = [...progresoDe(c, hechas).abiertas].find(k => !hechas.includes(k))
    if (!sigue) break
    hechas.push(sigue)
  }
  expect(hechas.sort()).toEqual(c.misiones.map(m => m.clave).sort())
})

test.each(MISIONES.map(m => m.clave))('%s: the engine reads all that its file says', clave => {
  const { disco, ventana, meta, vr2, ranking, clear } = leerReglas(registro(leer(`${clave}.json`)).vr)
  expect(ventana?.ancho).toBeLessThanOrEqual(300)
  // Somewhere to go, or points to collect; and a way on that exists.
  expect([meta !== null || vr2 !== null, ranking?.inicial.length]).toEqual([true, 3])
  for (const o of clear.opciones)
    if (o.clave !== undefined) expect(MISIONES.map(m => m.clave)).toContain(o.clave)
  if (!disco?.guion) return
  const guion = leerDocumento(leer(disco.guion.replace('vr/disco/', '')))
  for (const t of disco.trampas) {
    const { zona, proc } = registro(t)
    expect([disco.zonas.has(Number(zona)), (guion?.procs[String(proc)] ?? []).length > 0]).toEqual([
      true,
      true,
    ])
  }
})
