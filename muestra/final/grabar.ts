// Makes the video of the credits anew: the page plays the valley's scene frame by frame and records it, and the theme
// is set to it. `npx tsx muestra/final/grabar.ts`, after a build; needs ffmpeg. The sample pack then wants a build, too.
import { execFileSync } from 'node:child_process'
import { mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { fileURLToPath } from 'node:url'
import { abrirNavegador } from '../../pruebas/navegador'
import { CONSTRUIDO, PAQUETE } from '../../taller/rutas.mjs'
import { servir } from '../../taller/servidor.mjs'
import { amanecer } from '../escenarios/valle/final'
import { CANCIONES } from '../sonido/canciones'
import { grabarCancion } from '../sonido/grabar'
import { VIDEO } from '.'

const { archivo, w, h, fps, segundos } = VIDEO
/** The picture is drawn larger and made small afterwards: that is softer, and smaller to store. */
const GRANDE = 2
const HZ = 44_100
/** Kilobits a second. */
const KBPS = { imagen: 66, sonido: 40 } as const
const PLAZO = 900_000 // ms

const taller = mkdtempSync(join(tmpdir(), 'amanecer-'))
const en = (nombre: string) => join(taller, nombre)
const ffmpeg = (...args: (string | number)[]) =>
  execFileSync('ffmpeg', ['-y', '-loglevel', 'error', ...args.map(String)], { cwd: taller, stdio: 'inherit' })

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

function grabarTema(destino: string): void {
  const [izq, der] = grabarCancion(CANCIONES.titulo.creditos(), segundos)
  const juntos = new Float32Array(izq.length * 2)
  for (const [i, v] of izq.entries()) juntos.set([v, der[i] ?? 0], 2 * i)
  writeFileSync(en('tema.f32'), new Uint8Array(juntos.buffer))
  const filtro = `volume=1.6,afade=t=out:st=${segundos - 2}:d=2`
  const entrada = ['-f', 'f32le', '-ar', HZ, '-ac', 2, '-i', 'tema.f32']
  ffmpeg(...entrada, '-t', segundos, '-af', filtro, '-ar', 48_000, '-b:a', `${KBPS.sonido}k`, destino)
}

try {
  grabarTema('tema.opus')
  await grabarEscena(en('crudo.webm'))
  const filtro = `setpts=N/${fps}/TB,fps=${fps},scale=${w}:${h}:flags=area,hqdn3d=1.5:1.5:4:4`
  const imagen = ['-i', 'crudo.webm', '-vf', filtro, '-an', '-t', segundos, '-c:v', 'libvpx-vp9']
  const calidad = ['-b:v', `${KBPS.imagen}k`, '-maxrate', '140k', '-g', 20 * fps, '-cpu-used', 1]
  ffmpeg(...imagen, ...calidad, '-pass', 1, '-f', 'null', '/dev/null')
  ffmpeg(...imagen, ...calidad, '-pass', 2, 'imagen.webm')
  const salida = fileURLToPath(new URL(archivo, import.meta.url))
  // The recorder's notes say that the picture is see-through: some browsers then look for what isn't there.
  const juntar = ['-c', 'copy', '-map', '0:v', '-map', '1:a', '-map_metadata', -1]
  ffmpeg('-i', 'imagen.webm', '-i', 'tema.opus', ...juntar, salida)
} finally {
  rmSync(taller, { recursive: true })
}
