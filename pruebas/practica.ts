// The way into the practice rooms that their tests begin with.
import type { Page } from 'playwright-core'
import { abrirVisor, hasta } from './sitio'

/** Waits for what holds of the rooms' menu `m`. */
export const menu = (pagina: Page, condicion: string) =>
  hasta(pagina, `(m => m?.activo && ${condicion})(__qvr.vr?.menuVR)`)

/** From the title into the rooms' menu. */
export async function abrirPractica(opciones: Parameters<typeof abrirVisor>[1]) {
  const abierta = await abrirVisor('', opciones)
  const { pagina } = abierta
  await hasta(pagina, '__qvr.titulo?.registro.length > 0')
  while ((await pagina.evaluate('__qvr.titulo.estado')) !== 'menu') {
    await pagina.keyboard.press('Enter')
    await pagina.waitForTimeout(200)
  }
  await pagina.keyboard.press('ArrowDown')
  await hasta(pagina, '__qvr.titulo.rueda.sel === 1')
  await pagina.keyboard.press('Enter')
  await menu(pagina, 'm.f > 30')
  return abierta
}
