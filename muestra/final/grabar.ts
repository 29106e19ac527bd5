// Makes the video of the credits anew: the page plays the valley's scene frame by frame and records it, and the theme
// is set to it. `npx tsx muestra/final/grabar.ts`, after a build; needs ffmpeg. The sample pack then wants a build, too.
// With the word `sonido` the pictures stay, and only the theme is set to them anew.
import { fileURLToPath } from 'node:url'
import { abrirNavegador } from '../../pruebas/navegador'
import { CONSTRUIDO, PAQUETE } from '../../taller/rutas.mjs'
import { servir } from '../../taller/servidor.mjs'
import { amanecer } from '../escenarios/valle/final'
import { CANCIONES } from '../sonido/canciones'
import { grabarCancion } from '../sonido/grabar'
import { VIDEO } from '.'
import { conTaller, montar, sonorizar } from './montar'

const { archivo, w, h, fps } = VIDEO
/** The picture is drawn larger and made small afterwards: that is softer, and smaller to store. */
const GRANDE = 2
const PLAZO = 900_000 // ms

async function grabarEscena(destino: string): Promise<void> {
  const servidor = await servir({ sitio: CONSTRUIDO, paquete: PAQUETE })
  const navegador = await abrirNavegador()
  try {
    const pagina = await navegador.newPage({ viewport: { width: w * GRANDE, height: h * GRANDE } })
    const hasta = (que: string) =>
      pagina.waitForFunction(`window.__qvr && (${que})`, null, { timeout: PLAZO })
    await pagina.goto(`${servidor.url}visor/?esc=valle&escenas`)
    await hasta('__qvr.demo.ocupada && !__qvr.trabas.carga')
    // Past the closing scene, whose credits aren't wanted either.
    while (!(await pagina.evaluate('__qvr.movie.activo'))) {
      await pagina.keyboard.press('Enter')
      await pagina.waitForTimeout(500)
    }
    const bajada = pagina.waitForEvent('download', { timeout: PLAZO })
    // However long a frame takes to draw, it shows the next twelfth of a second.
    await pagina.evaluate(`(() => {
      __qvr.movie.cortar()
      HTMLMediaElement.prototype.play = () => Promise.reject(new DOMException('', 'NotAllowedError'))
      const { demo } = __qvr
      const paso = demo.update.bind(demo)
      demo.update = () => paso(${1 / fps})
      document.getElementById('opt-grabar').click()
      void __qvr.guion.op.demo(${amanecer.numero}, { st: 'valle' })
    })()`)
    await (await bajada).saveAs(destino)
  } finally {
    await navegador.close()
    await servidor.cerrar()
  }
}

await conTaller(async en => {
  const salida = fileURLToPath(new URL(archivo, import.meta.url))
  const tema = grabarCancion(CANCIONES.titulo.creditos(), VIDEO.segundos)
  if (process.argv[2] === 'sonido') {
    sonorizar(en, salida, tema, VIDEO.segundos, salida)
    return
  }
  await grabarEscena(en('crudo.webm'))
  montar(en, ['-i', 'crudo.webm'], tema, VIDEO, salida)
})
