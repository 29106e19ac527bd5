/*
 * Drives the rows of the headset's menu as a player would, with left, right and choose, and reads
 * back their text, the live settings and the storage. Each test loads the modules anew through
 * `pagina`, after its stored values are in place, because settings and menu title live in module
 * state. The rows are found by how their English text begins.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { almacenFalso } from '../../comun/almacen_falso'
import type { EntradaMenu } from '../../vr_paneles'

const guardado = new Map<string, string>()

/** The page as it starts with these stored settings. */
async function pagina(ajustes: Record<string, string> = {}) {
  for (const [k, v] of Object.entries(ajustes)) guardado.set(k, v)
  // Without it the imports below would hand back the modules of the last call, with the settings
  // that those had read.
  vi.resetModules()
  const { menuAjustesVR } = await import('./menu_ajustes')
  const { menuBotonesVR } = await import('./menu_botones')
  const { menuControlesVR } = await import('./menu_controles')
  const { menuVR } = await import('./menu')
  const { AJ, vr } = await import('./ajustes')
  const { quest } = await import('../../controles')
  const volver: EntradaMenu = { texto: '' }
  return {
    ...{ AJ, vr, menuVR, quest },
    finos: menuAjustesVR(volver),
    botones: menuBotonesVR(volver),
    controles: menuControlesVR(),
  }
}

const dice = ({ en, texto }: EntradaMenu): string => {
  const r = en ?? texto
  return typeof r === 'string' ? r : r()
}
const fila = (l: readonly EntradaMenu[], empieza: string): EntradaMenu => {
  const e = l.find(e => dice(e).startsWith(empieza))
  if (!e) throw new Error(`no row ${empieza}`)
  return e
}

beforeEach(() => {
  guardado.clear()
  vi.stubGlobal('localStorage', almacenFalso(guardado))
})

// The steps are 1, 2, 3, 5. Text that is no number gives the factory's 3; 4 is not among them and
// steps as if it were 1: right to 2, left round to 5. From 5, right goes round to 1.
test.each([
  ['abc', 'X3', '5', '2'],
  ['4', 'X4', '2', '5'],
  ['5', 'X5', '1', '3'],
  ['1', 'AS IN THE ORIGINAL', '2', '5'],
])('a stored lock-on of "%s" reads %s, and steps to %s or %s', async (valor, muestra, der, izq) => {
  const f = fila((await pagina({ hw_aj_harpool: valor })).finos, 'HARPOOL')
  expect(dice(f)).toBe(`HARPOOL LOCK-ON: ${muestra}`)
  f.der?.()
  expect(guardado.get('hw_aj_harpool')).toBe(der)
  const g = fila((await pagina({ hw_aj_harpool: valor })).finos, 'HARPOOL')
  g.izq?.()
  expect(guardado.get('hw_aj_harpool')).toBe(izq)
})

test('the last START stays where it is, and the title says why', async () => {
  const { botones, menuVR } = await pagina()
  const click = fila(botones, 'LEFT STICK CLICK')
  click.der?.()
  expect([dice(click), menuVR.titulo?.en]).toEqual([
    'LEFT STICK CLICK: MENU / PAUSE',
    'START MUST STAY ON A BUTTON',
  ])
  // With a second one it may go.
  const x = fila(botones, 'X:')
  // Bounded, so that a row that never gets there fails the test rather than hanging it.
  for (let i = 0; !dice(x).endsWith('PAUSE') && i < 20; i++) x.der?.()
  click.der?.()
  expect([dice(click), menuVR.titulo?.en]).toEqual(['LEFT STICK CLICK: VOCAST', 'CONTROLLER BUTTONS'])
})

test('a left-handed player finds and changes on A what others have on X', async () => {
  const { botones, quest } = await pagina({ hw_vrzurdo: '1' })
  const a = fila(botones, 'A:')
  expect(dice(a)).toBe('A: TRIANGLE')
  a.izq?.()
  // A is on the right controller, yet its change lands in `mapa.left`: the map is kept as for a
  // right-handed player.
  expect([dice(a), quest.mapa.left[4], quest.mapa.right[4]]).toEqual(['A: CROUCH / BACK', 'cruz', 'circulo'])
})

test('each reset leaves the other settings alone', async () => {
  const { AJ, vr, quest, finos, controles } = await pagina({ hw_aj_golpe: '3.2', hw_vrtanque: '1' })
  fila(controles, 'DEAD ZONE').der?.()
  fila(finos, 'RESET').accion?.()
  // 0.2 is the dead zone one step up from its 0.15; the reset of the fine settings must not touch
  // it.
  expect([AJ.golpe, quest.zonaMuerta, vr.tanque]).toEqual([2.4, 0.2, true])
  fila(finos, 'PUNCH').der?.()
  fila(controles, 'RESET').accion?.()
  expect([AJ.golpe, quest.zonaMuerta, vr.tanque]).toEqual([3.2, 0.15, true])
})

test('storage that refuses leaves the factory values, and they can be changed all the same', async () => {
  const niega = () => {
    throw new DOMException('no', 'SecurityError')
  }
  vi.stubGlobal('localStorage', { getItem: niega, setItem: niega, removeItem: niega })
  const { AJ, vr, finos, controles } = await pagina()
  expect([AJ.cruce, vr.cine, vr.sentado]).toEqual([2, true, false])
  fila(finos, 'ODREL').der?.()
  fila(controles, 'TANK').accion?.()
  expect([AJ.cruce, vr.tanque]).toEqual([3, true])
})
