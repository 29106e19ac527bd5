/*
 * Writes the whole catalogue into one package, then reads its files back with the viewer's own
 * readers, so that writer and reader are held to the same format. The tests share that package and
 * only read from it. They check that the order of unlocking reaches everything, that the texts
 * leave room for the results, and that each mission's rules, buttons and traps point to things
 * that exist.
 */
import { expect, test } from 'vitest'
import { leerReglas } from '../../../visor/cendral/reglas'
import { registro } from '../../../visor/comun/leer'
import { ACCIONES } from '../../../visor/controles'
import { leerCatalogo, progresoDe } from '../../../visor/menu_vr_disco/catalogo'
import { Fuente } from '../../../visor/pantallas_vr'
import { leerDocumento } from '../../../visor/vocast_zsl'
import { sinAcentos } from '../../../visor/vr_textos'
import { Paquete } from '../../paquete'
import { MISIONES, misiones } from '.'

const p = new Paquete()
misiones(p)
/**
 * Paths are relative to the catalogue's folder.
 */
const leer = (ruta: string): unknown => JSON.parse(new TextDecoder().decode(p.leer(`vr/disco/${ruta}`)))

// Plays the catalogue through: each round clears one open entry not yet cleared, until none is
// left. Missions that wait for each other, or for a key that doesn't exist, would never open and
// would be absent from `hechas`.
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

/** The catalogue's panel: first row, the last one for a result, and the width of a line. */
const PANEL = { y: 50, fin: 172, ancho: 107 } as const
const RENGLON = 9

test.each(['en', 'es'] as const)('%s: beside every mission is room for its three results', lengua => {
  const letras = new Fuente(null)
  const bajas = MISIONES.flatMap(({ clave, titulo, limite, cuarto }) => {
    const lineas = [...titulo, ...cuarto.dice[lengua]].flatMap(l => letras.partir(sinAcentos(l), PANEL.ancho))
    // Where the third result's row begins. Four unbroken lines and a limit give 50 + 36 + 6 + 10 +
    // 18 = 120; nine lines still fit at 165, ten would reach 174 and pass 172.
    const tercera = PANEL.y + lineas.length * RENGLON + 6 + (limite ? 10 : 0) + 2 * RENGLON
    return tercera > PANEL.fin ? [clave] : []
  })
  expect(bajas).toEqual([])
})

test.each(MISIONES.map(m => m.clave))('%s: the engine reads all that its file says', clave => {
  const { disco, ventana, meta, vr2, ranking, clear, consejo } = leerReglas(
    registro(leer(`${clave}.json`)).vr,
  )
  // A button that nobody has would read as nothing.
  const botones = [consejo?.en, consejo?.es].map(t =>
    [...(t ?? '').matchAll(/\{(\w+)\}/g)].map(m => m[1]).sort(),
  )
  // Sorted, because the two languages may name the same buttons in a different order.
  expect(botones[0]).toEqual(botones[1])
  expect(botones[0]?.length).toBeGreaterThan(0)
  for (const b of botones[0] ?? []) expect(['mover', 'tenderse', ...ACCIONES.map(a => a.id)]).toContain(b)
  expect(ventana?.ancho).toBeLessThanOrEqual(300)
  // Somewhere to go, or points to collect; and a way on that exists.
  expect([meta !== null || vr2 !== null, ranking?.inicial.length]).toEqual([true, 3])
  for (const o of clear.opciones)
    if (o?.clave !== undefined) expect(MISIONES.map(m => m.clave)).toContain(o.clave)
  // Missions without a script end here. For the others the folder is cut off the path, since
  // `leer` puts it on again.
  if (!disco?.guion) return
  const guion = leerDocumento(leer(disco.guion.replace('vr/disco/', '')))
  for (const t of disco.trampas) {
    const { zona, proc } = registro(t)
    // A trap needs a zone listed in the same block and a procedure with something in it; `guionDe`
    // writes an empty one when a trap carries no block.
    expect([disco.zonas.has(Number(zona)), (guion?.procs[String(proc)] ?? []).length > 0]).toEqual([
      true,
      true,
    ])
  }
})
