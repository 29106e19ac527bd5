/*
 * Writes the photo sessions into a fresh pack, then reads each session's JSON back and gathers the
 * files it names that the pack lacks, so one failure lists them all.
 */
import { expect, test } from 'vitest'
import { registro } from '../../visor/comun/leer'
import { leerBloque } from '../../visor/foto_vr'
import { Paquete } from '../paquete'
import { EFECTOS_FOTO } from '../sonido/efectos_foto'
import { fotos, SESIONES } from './foto'

test('whatever a session names is in the pack, for each number of cleared missions', () => {
  const p = new Paquete()
  fotos(p)
  const rutas = new Set(p.rutas)
  const faltan = new Set<string>()
  const buscar = (v: unknown): void => {
    if (typeof v === 'string' && /\.(glb|json|png)$/.test(v) && !rutas.has(v)) faltan.add(v)
    else if (v instanceof Map || v instanceof Set) for (const x of v.values()) buscar(x)
    else if (typeof v === 'object' && v) for (const x of Object.values(v)) buscar(x)
  }
  for (const { clave } of SESIONES) {
    const { mapas, vr } = JSON.parse(new TextDecoder().decode(p.leer(`vr/disco/${clave}.json`)))
    const { sgq, qtn } = vr.disco.sonido
    // Sessions name their sounds without folder or extension, so `buscar` would pass over them:
    // 'foto' has to be in the pack as vr/disco/sonido/foto.qtn.
    for (const n of [`${sgq}.sgq`, `${qtn}.qtn`]) if (!rutas.has(`vr/disco/sonido/${n}`)) faltan.add(n)
    buscar(mapas)
    // The empty `foto` tests the base block alone; each category is then laid over that base, not
    // over the category before it.
    for (const { foto } of [{ foto: {} }, ...vr.foto.categorias]) {
      const b = leerBloque({ ...vr.foto, ...registro(foto) })
      buscar(b)
      expect(b.radios).toHaveLength(6)
      for (const { sonido } of b.escenario?.set1?.sucesos ?? [])
        if (sonido >= 128) expect(EFECTOS_FOTO).toHaveProperty([sonido])
    }
  }
  expect([...faltan]).toEqual([])
})
