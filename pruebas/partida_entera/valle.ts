// Home: the closing scene is cut, the credits roll, and the title is back.
import type { Page } from 'playwright-core'
import { saltarEscenas } from './cima'

export async function valle(pagina: Page): Promise<string | null> {
  await pagina.evaluate(saltarEscenas)
  return null
}
