// Bringing a pack of 1 GB with 30,000 files onto the device, and being served from it, each against the plain way:
// a bare copy of the same bytes, and a static web server.
import { randomBytes } from 'node:crypto'
import { mkdir, mkdtemp, readFile, rm, writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { type Browser, chromium, type Page } from 'playwright-core'
import { exigirChromium } from '../taller/chromium.mjs'
import { CONSTRUIDO } from '../taller/rutas.mjs'
import { servir } from '../taller/servidor.mjs'
import { type ArchivoCarpeta, armarZip, leerZip } from '../taller/zip.mjs'

const CHICOS = 30_000
const JUNTOS = 300
const GRANDES = 9
const GRANDE = 100e6

/** Writes the pack and the small files that the static server answers. Few files on the disk serve many names. */
async function preparar(carpeta: string): Promise<string> {
  // Writes one real file and answers its entry for the pack. The size is the data's length, which
  // is bytes for a Buffer but characters for a string; the two agree here because the one string
  // passed is plain ASCII.
  const suelto = async (nombre: string, datos: Buffer | string): Promise<ArchivoCarpeta> => {
    const archivo = join(carpeta, 'sueltos', nombre)
    await writeFile(archivo, datos)
    return { archivo, nombre, size: datos.length, mtimeMs: 0 }
  }
  // The folder must be there before the first call of suelto, which only writes into it.
  await mkdir(join(carpeta, 'sueltos'))
  const archivos = [await suelto('paquete.json', '{"formato":"hw-paquete","version":1}')]
  const chicos: ArchivoCarpeta[] = []
  // Sizes climb in steps of 20 bytes, from 1,000 for file 0 to 6,980 for file 299, so the pack
  // holds a spread of small sizes. Random bytes also keep compression from shrinking them.
  for (let i = 0; i < JUNTOS; i++) chicos.push(await suelto(`${i}.json`, randomBytes(1000 + i * 20)))
  // Each of the 300 files on the disk goes in under 100 names: entry 301 is called 301.json but
  // still reads 1.json. The copy replaces only the name, so path and size stay those of the real
  // file. Together they come to about 120 MB.
  for (let i = 0; i < CHICOS; i++) archivos.push({ ...chicos[i % JUNTOS]!, nombre: `${i}.json` })
  const grande = await suelto('grande', randomBytes(GRANDE))
  // One file of 100 MB under nine names gives 900 MB, which with the small files makes up the 1
  // GB.
  for (let i = 0; i < GRANDES; i++) archivos.push({ ...grande, nombre: `grande/${i}.bin` })
  const zip = await armarZip(archivos)
  const destino = join(carpeta, 'paquete.zip')
  // The end of the range is the last byte itself, not the one after it, hence the minus one.
  await writeFile(destino, leerZip(zip, 0, zip.bytes - 1))
  return destino
}

/** Runs in a worker: the least that a copy can be. */
const COPIA = `onmessage = async ({ data: archivo }) => {
  const t = performance.now()
  const raiz = await navigator.storage.getDirectory()
  const mango = await (await raiz.getFileHandle('copia', { create: true })).createSyncAccessHandle()
  for (let en = 0; en < archivo.size; en += 8 << 20)
    mango.write(await archivo.slice(en, en + (8 << 20)).arrayBuffer(), { at: en })
  mango.flush()
  mango.close()
  await raiz.removeEntry('copia')
  postMessage(performance.now() - t)
}`

async function copiaSimple(pagina: Page, archivo: string): Promise<number> {
  // The worker's source goes in as an argument, because a function that runs in the page can't see
  // this module's constants.
  await pagina.evaluate(codigo => {
    const entrada = document.createElement('input')
    entrada.type = 'file'
    entrada.id = 'simple'
    document.body.append(entrada)
    entrada.onchange = () => {
      const hilo = new Worker(URL.createObjectURL(new Blob([codigo])))
      hilo.onmessage = e => {
        entrada.dataset.ms = e.data
      }
      hilo.postMessage(entrada.files![0])
    }
  }, COPIA)
  // Setting the file fires the input's change event, which starts the worker. Its answer lands in
  // data-ms, so the locator below matches nothing until the copy is done.
  await pagina.setInputFiles('#simple', archivo)
  const ms = pagina.locator('#simple[data-ms]')
  await ms.waitFor({ state: 'attached', timeout: 300_000 })
  const r = Number(await ms.getAttribute('data-ms'))
  // Leaves the page without this input, so that the next copy finds just one with this id and
  // importar's selector for file inputs doesn't meet a second one.
  await pagina.evaluate("document.getElementById('simple').remove()")
  return r
}

/** Memory of all pages and workers, in MB; null where the system doesn't tell. */
async function memoria(navegador: Browser | null): Promise<number | null> {
  if (!navegador) return null
  const cdp = await navegador.newBrowserCDPSession()
  const { processInfo } = await cdp.send('SystemInfo.getProcessInfo')
  await cdp.detach()
  try {
    // Each tab and its workers live in renderer processes, so the browser's own process and the
    // GPU's are left out of the sum.
    const paginas = processInfo.filter(p => p.type === 'renderer')
    const estados = await Promise.all(paginas.map(p => readFile(`/proc/${p.id}/status`, 'utf8')))
    // The system gives VmRSS in kB, so a line with 250000 kB counts as 250 MB. Where /proc can't
    // be read, or a process ends before its file is opened, the whole answer is null rather than a
    // partial sum.
    return estados.reduce((n, e) => n + Number(/VmRSS:\s*(\d+)/.exec(e)?.[1]) / 1000, 0)
  } catch {
    return null
  }
}

/** Answers milliseconds, and by how many MB memory grew at most. */
async function importar(
  navegador: Browser | null,
  pagina: Page,
  archivo: string,
): Promise<[number, number | null]> {
  const antes = await memoria(navegador)
  let mas = 0
  // The wait is set up before the file is handed over, so that a quick import can't navigate
  // unnoticed. It ends as soon as the new page is committed, without its loading time.
  const llegada = pagina.waitForURL('**/visor/index.html', { waitUntil: 'commit', timeout: 300_000 })
  const t = performance.now()
  let sigue = true
  const vigia = (async () => {
    while (sigue) {
      // Memory is sampled with a pause of 200 ms, so a shorter peak can slip through. A sample
      // that fails counts as 0, which less the start is negative and so leaves the maximum as it
      // was.
      mas = Math.max(mas, ((await memoria(navegador)) ?? 0) - (antes ?? 0))
      await new Promise(f => setTimeout(f, 200))
    }
  })()
  await pagina.setInputFiles('input[type=file]', archivo)
  await llegada
  const ms = performance.now() - t
  // The time is already taken, so waiting for the watcher's last round adds nothing to it. That
  // wait makes sure that no sample is still changing the maximum when it is returned.
  sigue = false
  await vigia
  return [ms, antes === null ? null : mas]
}

/**
 * Asks for all small files at once and stops the clock when the last body has been read in full.
 * The no-store option keeps the browser's HTTP cache from answering in place of the server or the
 * service worker.
 */
const pedirJuntos = (pagina: Page, base: string): Promise<number> =>
  pagina.evaluate(
    async ([desde, n]) => {
      const t = performance.now()
      const uno = async (i: number) => (await fetch(`${desde}${i}.json`, { cache: 'no-store' })).arrayBuffer()
      await Promise.all(Array.from({ length: n }, (_, i) => uno(i)))
      return performance.now() - t
    },
    [base, JUNTOS] as const,
  )

/**
 * Sorts the list it is given in place. With three values it takes index 1 and with seven index 3;
 * an even count would give the upper of the two in the middle.
 */
const mediana = (v: number[]) => v.sort((a, b) => a - b)[v.length >> 1]!

export async function medir(): Promise<Record<string, number | string>> {
  const carpeta = await mkdtemp(join(tmpdir(), 'medir-paquete-'))
  // With a profile on the disk, as players have it: without one the browser keeps the pack in its memory.
  const contexto = await chromium.launchPersistentContext(join(carpeta, 'perfil'), {
    executablePath: exigirChromium(),
  })
  const navegador = contexto.browser()
  const sitio = await servir({ sitio: CONSTRUIDO, paquete: null })
  const estatico = await servir({ sitio: CONSTRUIDO, paquete: join(carpeta, 'sueltos') })
  try {
    const archivo = await preparar(carpeta)
    const pagina = await contexto.newPage()
    // The loader that runs this file names functions through a helper that the page lacks.
    await contexto.addInitScript('globalThis.__name = f => f')
    await pagina.goto(`${sitio.url}app/index.html`)
    // Two bare copies come before the import and one after it, so that the median isn't tied to
    // the state of the disk at one moment.
    const simple = [await copiaSimple(pagina, archivo), await copiaSimple(pagina, archivo)]
    const [ms, mas] = await importar(navegador, pagina, archivo)
    // The import has left the page at the viewer, so it goes back to the app before the last copy.
    simple.push(await pagina.goto(`${sitio.url}app/index.html`).then(() => copiaSimple(pagina, archivo)))
    const copia = mediana(simple)

    const cdp = await contexto.newCDPSession(pagina)
    await cdp.send('ServiceWorker.enable')
    const frio: number[] = []
    const juntos: number[] = []
    const delEstatico: number[] = []
    const otra = await contexto.newPage()
    // This tab has to stand on the static server's own origin, or its requests for the small files
    // would be cross-origin.
    await otra.goto(`${estatico.url}icono.svg`)
    for (let i = 0; i < 7; i++) {
      // Stopping the workers in each round forces the single request below to start one again, and
      // that start is what it times. The 300 requests that follow then meet a worker that is
      // already awake.
      await cdp.send('ServiceWorker.stopAllWorkers')
      frio.push(
        await pagina.evaluate(async url => {
          const t = performance.now()
          await (await fetch(url)).text()
          return performance.now() - t
        }, `${sitio.url}visor/assets/paquete.json`),
      )
      juntos.push(await pedirJuntos(pagina, `${sitio.url}visor/assets/`))
      delEstatico.push(await pedirJuntos(otra, `${estatico.url}assets/`))
    }
    return {
      'import of 1 GB (s)': Number((ms / 1000).toFixed(1)),
      'bare copy of it (s)': Number((copia / 1000).toFixed(1)),
      'import against bare copy': Number((ms / copia).toFixed(2)),
      'memory while importing (MB more)': mas === null ? 'unknown here' : Math.round(mas),
      'first answer of a cold worker (ms)': Math.round(mediana(frio)),
      '300 small files at once (ms)': Math.round(mediana(juntos)),
      '300 small files from a static server (ms)': Math.round(mediana(delEstatico)),
    }
  } finally {
    // The profile and the served files lie inside the folder, so the browser and both servers are
    // closed before it is deleted.
    await contexto.close()
    await sitio.cerrar()
    await estatico.cerrar()
    await rm(carpeta, { recursive: true })
  }
}
