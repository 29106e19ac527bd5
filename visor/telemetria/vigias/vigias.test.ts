// The watchers beside real rules and a real inventory: what they tell, and that the game doesn't notice them.
import { Vector3 } from 'three'
import { beforeEach, expect, test, vi } from 'vitest'
import { inventarioPrueba } from '../../inventario/maqueta'
import { guardiaPrueba, juegoPrueba, zqc } from '../../juego/maqueta'
import type { Modo } from '../../juego/tipos'
import type { Evento } from '../sonda'
import type { Mirador, PaginaVista, SalasVistas } from '../vista'
import { CADA, Vigias } from '.'

// An empty storage for `Opciones`, which reads the global one at every twentieth look.
beforeEach(() => void vi.stubGlobal('localStorage', { length: 0, key: () => null, getItem: () => null }))

/**
 * Builds the watchers on a page that the tests alter directly, with a list of the events and a
 * clock that moves only in `pasar`.
 */
function preparar() {
  const guardia = guardiaPrueba([{ p: [3, 4] }], {})
  // The rig stands at the origin, so a guard at 3, 4 is 5 away; the alert test counts on it.
  guardia.o.position.set(3, 0, 4)
  const juego = juegoPrueba(zqc({}), [guardia])
  const { inv } = inventarioPrueba()
  const sala: SalasVistas = {
    estado: 'off',
    mision: 'vr01',
    st: 'vr01',
    modo: 1,
    tiempo: 0,
    resultado: null,
    causa: 'tiempo',
  }
  // The same fields without readonly, so that a test can swap the game or the `trabas` as a
  // running page would.
  const pagina: { -readonly [K in keyof PaginaVista]: PaginaVista[K] } = {
    juego,
    inventario: inv,
    guion: null,
    rig: { position: new Vector3() },
    demo: null,
    vocast: null,
    vr: sala,
    titulo: null,
    trabas: {},
  }
  const eventos: Evento[] = []
  const marcas: string[] = []
  let t = 0
  const m: Mirador = {
    pagina: () => pagina,
    poner: e => void eventos.push(e),
    esc: () => 'salina',
    modo: () => 'juego',
    xr: () => false,
    ahora: () => t,
    ultimoError: () => undefined,
    nombreArma: i => `arma${i}`,
    nombreItem: i => `item${i}`,
    marcar: motivo => void marcas.push(motivo),
    marcarUnaVez: () => {},
    vigilar: () => {},
  }
  const v = new Vigias(m)
  // Four looks for a second. `durante` runs before each of them, at the same clock time as the
  // look that follows.
  const pasar = (s: number, durante = () => {}) => {
    for (const fin = t + s * 1000; t < fin; t += CADA) {
      durante()
      v.sondear()
    }
  }
  const de = (tipo: string) => eventos.filter(e => e.tipo === tipo)
  // The first looks wrap the methods and take the starting levels. Without them a test's first
  // change would be taken for the beginning.
  pasar(1)
  return { v, juego, inv, guardia, pagina, sala, pasar, de, marcas }
}

test('an alert names the guard who saw him, how often it came back, and ends once', () => {
  const { juego, guardia, pasar, de, pagina } = preparar()
  /** The rules' next tick takes it over. */
  const poner = (modo: Modo) => {
    juego.ponerModo(modo)
    // Done by hand because no tick runs here, and the watchers would go on seeing the old mode.
    juego.modo = juego.com.modo
  }
  juego.ponerMarca(guardia, 0)
  expect(guardia.marca).not.toBeNull()
  // Two seconds each: mode 2 comes twice, which makes the 4 s of evasion, and the step from 2 back
  // to 1 is the one return.
  for (const modo of [1, 2, 1, 2, 0] as const) {
    poner(modo)
    pasar(2)
  }
  expect(de('alerta')).toMatchObject([
    { quien: 'guardia 0', dist: 5, vueltas: 1, evasion_s: 4, fin: 'terminó' },
  ])
  poner(1)
  pasar(1)
  // The second alert is still open when the game goes, so `conocer` has to close it.
  pagina.juego = null
  pasar(1)
  expect(de('alerta')[1]).toMatchObject({ fin: 'cambio de escenario' })
})

test('damage is summed by what did it, and a death is told once', () => {
  const { v, juego, inv, pasar, de } = preparar()
  expect(juego.dañoOrvek(0.25, 1)).toBe(true)
  // Life is lowered by hand right after the hit. The next look finds 32 less and a source 0 ms
  // old, hence `bala`.
  inv.setVida(inv.getVida() - 32)
  pasar(1)
  v.resumir()
  expect(de('daño')).toMatchObject([{ total: 32, fuentes: { bala: 32 } }])
  // The log comes first and the look at life second, so `origen` is `juego` and the second notice
  // must add nothing.
  v.leer('juego', 'Orvek muere')
  juego.muerto = true
  inv.setVida(0)
  // The hit is now one second old: too old to explain a loss, but well within the 5 s for a cause
  // of death.
  pasar(1)
  v.leer('juego', 'GAME OVER')
  expect(de('muerte')).toMatchObject([{ causa: 'bala', origen: 'juego' }])
  expect(de('gameover')).toHaveLength(1)
})

test('what he picks up and uses is counted; a whole inventory that is loaded is not', () => {
  const { v, inv, pasar, de } = preparar()
  inv.armas[0] = 10
  pasar(1)
  // Ten came in and three went out; the two directions are summed apart and don't cancel to seven.
  inv.armas[0] = 7
  pasar(1)
  v.resumir()
  expect(de('items')).toMatchObject([{ recoge: { arma0: 10 }, usa: { arma0: 3 } }])
  // Five kinds at once are taken for a loaded inventory, so the count of events stays at one.
  for (let i = 1; i < 6; i++) inv.items[i] = 5
  pasar(1)
  v.resumir()
  expect(de('items')).toHaveLength(1)
})

test('a door is told of when he insists, not when he brushes past it', () => {
  const { inv, pasar, de } = preparar()
  const puerta = { nombre: 0x12ab, nivel: 5 }
  const empujar = () => expect(inv.puedeAbrir(puerta).abre).toBe(false)
  // The last push falls 750 ms after the first, short of the 1500 that a run needs.
  pasar(1, empujar)
  // Longer than the pause of 3 s, so the pushes after it begin a run of their own.
  pasar(4)
  expect(de('puerta')).toEqual([])
  pasar(4, empujar)
  expect(de('puerta')).toMatchObject([{ puerta: '#12ab', nivel: 5 }])
})

test('who cannot move for eight seconds is marked; whoever pauses is left alone', () => {
  const { pagina, pasar, de, marcas } = preparar()
  // `frenado` alone would be reported; the pause explains it, and even 10 s give no mark.
  pagina.trabas = { frenado: true, pausa: true }
  pasar(10)
  expect(marcas).toEqual([])
  // `agachado` is among the ignored reasons, so only `frenado` may show up in the event.
  pagina.trabas = { frenado: true, agachado: true }
  // Far beyond the 8 s, to show that one hold is told once and not again at later looks.
  pasar(20)
  expect(de('traba')).toMatchObject([{ motivos: ['frenado'] }])
  expect(marcas).toEqual(['traba'])
})

test('a room that was paused goes on and is no new one', () => {
  const { sala, pasar, de } = preparar()
  for (const estado of ['juego', 'pausa', 'juego', 'pausa', 'menu']) {
    // The clock of the rooms counts 30 ticks to the second, so 60 are the 2 s expected at the end.
    Object.assign(sala, { estado, tiempo: 60 })
    pasar(1)
  }
  expect(de('cend')).toMatchObject([{ fase: 'inicio' }, { fase: 'abandona', tiempo_s: 2 }])
})
