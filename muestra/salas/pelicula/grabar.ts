// Makes the film anew: the page draws each state of the loft, frame by frame, and the music box plays to it.
// `npx tsx muestra/salas/pelicula/grabar.ts`, after a build; needs ffmpeg. The sample pack then wants a build, too.
// With the word `sonido` the pictures stay, and only the music is set to them anew.
import { writeFileSync } from 'node:fs'
import { fileURLToPath } from 'node:url'
import type { Page } from 'playwright-core'
import { abrirNavegador } from '../../../pruebas/navegador'
import { CONSTRUIDO, PAQUETE } from '../../../taller/rutas.mjs'
import { servir } from '../../../taller/servidor.mjs'
import { conTaller, montar, sonorizar } from '../../final/montar'
import type { V3 } from '../../mundo/horno'
import { CANCIONES } from '../../sonido/canciones'
import { grabarCancion } from '../../sonido/grabar'
import { grabarEfecto } from '../../sonido/grabar_efecto'
import { PELICULA } from '.'
import { estado, OBRA, TOMAS } from './obra'

const { archivo, w, h, fps, segundos } = PELICULA
const GRANDE = 2
const CUADROS = fps * segundos
/** Seconds of an empty room, and at the end of a finished one. */
const ANTES = 3
const DESPUES = 7
/** Frames for which the floor trembles under something new, and how much, m. */
const TIEMBLA = [0.035, -0.02, 0.01] as const
const PLAZO = 200_000 // ms
/** Something heavy is set down on boards. */
const GOLPE = { id: 51, fuerza: 0.5 } as const

/** At which frame each thing is there. */
const llegadas = OBRA.map((_, i) =>
  Math.round(fps * (ANTES + (i * (segundos - ANTES - DESPUES)) / (OBRA.length - 1))),
)

const entre = (a: V3, b: V3, k: number): V3 => [
  a[0] + (b[0] - a[0]) * k,
  a[1] + (b[1] - a[1]) * k,
  a[2] + (b[2] - a[2]) * k,
]

function camara(cuadro: number): { ojo: V3; mira: V3 } {
  const t = (cuadro / CUADROS) * TOMAS.length
  const toma = TOMAS[Math.min(TOMAS.length - 1, Math.floor(t))]
  if (!toma) throw new Error('no shot')
  const k = t - Math.floor(t)
  const suave = k * k * (3 - 2 * k)
  const ultima = llegadas.findLast(c => c <= cuadro)
  const sacude = ultima === undefined ? 0 : (TIEMBLA[cuadro - ultima] ?? 0)
  const [x, y, z] = entre(...toma.ojo, suave)
  return { ojo: [x, y + sacude, z], mira: entre(...toma.mira, suave) }
}

/** A scene of its own on the page's renderer: nothing of the game draws any more. */
async function preparar(pagina: Page): Promise<void> {
  await pagina.evaluate(
    ([w, h]) => {
      const { escena, cam, R } = window.__qvr
      window.requestAnimationFrame = () => 0
      const S = escena.clone(false).clear()
      const c = cam.clone()
      Object.assign(c, { aspect: w / h, fov: 46, near: 0.05, far: 60 })
      c.updateProjectionMatrix()
      R.setPixelRatio(1)
      R.setSize(w, h, false)
      Object.assign(window, { altillo: { S, c } })
    },
    [w * GRANDE, h * GRANDE] as const,
  )
}

async function grabarObra(en: (nombre: string) => string): Promise<void> {
  const servidor = await servir({ sitio: CONSTRUIDO, paquete: PAQUETE })
  const navegador = await abrirNavegador()
  try {
    const pagina = await navegador.newPage({ viewport: { width: w * GRANDE, height: h * GRANDE } })
    await pagina.route(/altillo_\d+\.glb$/, r => {
      const n = Number(/(\d+)\.glb$/.exec(r.request().url())?.[1])
      return r.fulfill({ body: Buffer.from(estado(n)), contentType: 'model/gltf-binary' })
    })
    await pagina.goto(`${servidor.url}visor/?esc=prueba`)
    await pagina.waitForFunction('window.__qvr?.juego && !__qvr.trabas.carga', null, { timeout: PLAZO })
    await preparar(pagina)
    let puesto = -1
    for (let i = 0; i < CUADROS; i++) {
      const n = llegadas.filter(c => c <= i).length
      if (n !== puesto)
        await pagina.evaluate(`(async () => {
          const o = await __qvr.vr.ctx.cargarGlb('altillo_${n}.glb')
          // From above one looks between the rafters, as in the rooms.
          o.traverse(m => m.material && (m.material.side = 1))
          altillo.S.clear().add(o)
        })()`)
      puesto = n
      const { ojo, mira } = camara(i)
      const url = await pagina.evaluate<string>(`(() => {
        const { S, c } = altillo
        c.position.set(${ojo.join()})
        c.lookAt(${mira.join()})
        __qvr.R.render(S, c)
        return __qvr.R.domElement.toDataURL('image/jpeg', 0.94)
      })()`)
      writeFileSync(
        en(`c${String(i).padStart(4, '0')}.jpg`),
        Buffer.from(url.slice(url.indexOf(',') + 1), 'base64'),
      )
    }
  } finally {
    await navegador.close()
    await servidor.cerrar()
  }
}

function musica(): [Float32Array, Float32Array] {
  const canales = grabarCancion(CANCIONES.salas.cajita(), segundos)
  const golpe = grabarEfecto(GOLPE.id, 0.8)
  const hz = canales[0].length / segundos
  for (const cuadro of llegadas)
    for (const [c, canal] of canales.entries()) {
      const desde = Math.round((cuadro / fps) * hz)
      for (const [i, v] of (golpe[c] ?? []).entries())
        if (desde + i < canal.length) canal[desde + i] = (canal[desde + i] ?? 0) + v * GOLPE.fuerza
    }
  return canales
}

await conTaller(async en => {
  const salida = fileURLToPath(new URL(archivo, import.meta.url))
  if (process.argv[2] === 'sonido') {
    sonorizar(en, salida, musica(), segundos, salida)
    return
  }
  await grabarObra(en)
  const cuadros = ['-framerate', fps, '-i', 'c%04d.jpg']
  montar(en, cuadros, musica(), PELICULA, salida)
})
