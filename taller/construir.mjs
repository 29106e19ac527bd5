// Makes the static site that any web server can host.
import { instalar } from './instalar.mjs'

instalar()
const { construirSitio } = await import('./sitio.mjs')
await construirSitio()
