/*
 * Checks how characters come and go through the dispatcher, with a registered class, Perro, whose
 * start ends when the test calls `llega`. That holds the time between being made and being ready
 * open for as long as a test needs. `escenario` registers the type and hands back a maker; what a
 * test adds to the module's shared tables is taken out again after it.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { actor } from '../guion_vivo/pruebas_guion'
import type { Juego } from '../juego'
import { juegoPrueba } from '../juego/maqueta'
import { crearIdria, destruirIdria, esIdria, FAMILIAS, personajesDe, TIPOS_IDRIA } from './despachador'
import { Personaje } from './personaje'

const suyos: Juego[] = []
afterEach(() => {
  for (const J of suyos.splice(0)) J.destruir()
  TIPOS_IDRIA.clear()
  // Cutting to 1 drops the families that a test pushed and keeps the one the module starts with.
  FAMILIAS.length = 1
  vi.restoreAllMocks()
})

/** Is there when the test says so. */
class Perro extends Personaje {
  llega!: (error?: Error) => void
  pasos = 0
  iniciar() {
    return new Promise<void>((si, no) => {
      // Usable at once after `crearIdria`, which runs `iniciar` up to its first wait before it
      // returns.
      this.llega = e => (e ? no(e) : si())
    })
  }
  override cuadro() {
    this.pasos++
  }
}

function escenario() {
  const juego = juegoPrueba(null, [])
  suyos.push(juego)
  TIPOS_IDRIA.set('PERRO', Perro)
  const crear = (nombre = 1) => {
    const a = actor('PERRO', nombre)
    const p = crearIdria(a, { juego, vocesSimuladas: true })
    if (!(p instanceof Perro)) throw new Error('no dog')
    return { a, p }
  }
  return { juego, crear }
}

test('he is answered at once, and stepped when his body is there', async () => {
  const { juego, crear } = escenario()
  const { a, p } = crear()
  juego.cuadro()
  expect([p.pasos, a._idria]).toEqual([0, undefined])
  p.llega()
  expect(await p.cargando).toBe(p)
  juego.cuadro()
  expect([p.pasos, a._idria]).toEqual([1, p])
  expect([destruirIdria(a), destruirIdria(a), p.vivo, a._idria]).toEqual([true, false, false, undefined])
})

test('one of a type at a time', () => {
  const { crear } = escenario()
  const { p: antes } = crear(1)
  // Another name but the same type, so he displaces the first, who is still loading.
  const { p: ahora } = crear(2)
  expect([antes.vivo, ahora.vivo]).toEqual([false, true])
})

test('who cannot start is dead, and says why', async () => {
  const aviso = vi.spyOn(console, 'warn').mockImplementation(() => {})
  const { crear } = escenario()
  const { a, p } = crear()
  p.llega(new Error('no model'))
  expect(await p.cargando).toBeNull()
  expect([p.vivo, p.listo, a._idria]).toEqual([false, false, undefined])
  expect(aviso.mock.calls[0][0]).toMatch(/idria.*PERRO.*no model/)
})

test('a restart of the script also removes who is still on his way', async () => {
  const { crear } = escenario()
  const { a, p } = crear()
  // `_idria` isn't set yet: he is found through the manager's list, which he joined before his
  // start.
  expect(destruirIdria(a)).toBe(true)
  p.llega()
  expect(await p.cargando).toBeNull()
  expect([p.listo, a._idria]).toEqual([false, undefined])
})

test('the first family that knows a type makes him; others are no characters', () => {
  const { juego } = escenario()
  const primera = vi.fn(() => null)
  const segunda = vi.fn(() => null)
  for (const crear of [primera, segunda]) FAMILIAS.push({ es: a => a.tipo === 'GATO', crear })
  crearIdria(actor('GATO', 1), { juego })
  // Null from the first family is final; the second isn't asked although it knows the type too.
  expect([primera.mock.calls.length, segunda.mock.calls.length]).toEqual([1, 0])
  expect([esIdria(actor('GLASS', 1)), esIdria(null), crearIdria(actor('GLASS', 1), { juego })]).toEqual([
    ...[false, false, null],
  ])
  // Without rules even a registered type gives null. The calls above all returned before
  // `Sistema.de`, so these rules have no system either.
  expect([crearIdria(actor('PERRO', 1), {}), personajesDe(juego), personajesDe(null)]).toEqual([
    null,
    null,
    null,
  ])
})
