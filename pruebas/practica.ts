// The way into the practice rooms that their tests begin with.
import type { Page } from 'playwright-core'
import { abrirVisor, alMenuTitulo, hasta, jugada } from './sitio'

/** What holds of the rooms' menu `m`. */
export const enMenu = (condicion: string) => `(m => m?.activo && ${condicion})(__qvr.vr?.menuVR)`
export const menu = (pagina: Page, condicion: string) => hasta(pagina, enMenu(condicion))

/** From the title into the rooms' menu. */
export async function abrirPractica(opciones: Parameters<typeof abrirVisor>[1]) {
  const abierta = await abrirVisor('', opciones)
  const { pagina } = abierta
  await alMenuTitulo(pagina)
  await jugada(pagina, () => pagina.keyboard.press('ArrowDown'), '__qvr.titulo.rueda.sel === 1')
  await pagina.keyboard.press('Enter')
  await menu(pagina, 'm.f > 30')
  return abierta
}
