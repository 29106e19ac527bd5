// `npm test`: types, style, every test in Node and in a real browser, on a freshly built site and pack.
import { exigirChromium } from './chromium.mjs'
import { correr, herramienta, instalar } from './instalar.mjs'

instalar()
process.env.HW_CHROMIUM = exigirChromium()
const shell = process.platform === 'win32'
correr(herramienta('tsc'), ['--noEmit'], { shell })
correr(herramienta('biome'), ['check'], { shell })
correr(herramienta('tsx'), ['muestra/construir.ts'], { shell })
const { construirSitio } = await import('./sitio.mjs')
await construirSitio()
correr(herramienta('vitest'), ['run', ...process.argv.slice(2)], { shell })
