// A player brings a data pack: picks it on the first screen of a site that has none, and plays from it.
import { cp, mkdtemp, readdir, readFile, rm, writeFile } from 'node:fs/promises'
import { createServer } from 'node:http'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import type { Browser, BrowserContext, Page } from 'playwright-core'
import { afterAll, afterEach, beforeAll, beforeEach, describe, expect, test } from 'vitest'
import { deArchivo } from '../paquete/fuente'
import { empaquetar } from '../paquete/maqueta'
import { leerTabla } from '../paquete/tabla'
import { CONSTRUIDO, PAQUETE } from '../taller/rutas.mjs'
import { enviarArchivo, servir } from '../taller/servidor.mjs'
import { armarZip, huellaCarpeta, leerZip } from '../taller/zip.mjs'
import { abrirNavegador, cerrarContexto, ESPERA, enEscenario, esperarJuego } from './navegador'

/**
 * The browser and the temporary folder last for the whole file, while each test gets its own
 * context and server, so what one test stores in the browser doesn't reach the next. `sitio` can
 * be swapped in the middle of a test by `sitioCon`, so the helpers read `sitio.url` at the time of
 * each call.
 */
let navegador: Browser
let carpeta: string
let contexto: BrowserContext
let sitio: Awaited<ReturnType<typeof servir>>

beforeAll(async () => {
  carpeta = await mkdtemp(join(tmpdir(), 'paquete-'))
  navegador = await abrirNavegador()
})
afterAll(async () => {
  await navegador.close()
  await rm(carpeta, { recursive: true })
})
beforeEach(async () => {
  sitio = await servir({ sitio: CONSTRUIDO, paquete: null })
  contexto = await navegador.newContext({ viewport: { width: 640, height: 360 } })
  contexto.setDefaultTimeout(ESPERA)
})
afterEach(async () => {
  await cerrarContexto(contexto)
  // The first test has already closed its server when this runs, so closing has to bear a second
  // call.
  await sitio.cerrar()
})

type Datos = Buffer | AsyncIterable<Buffer>

/** Chooses a file with these bytes on the page's file picker. */
async function elegir(pagina: Page, datos: Datos): Promise<void> {
  // Each call overwrites the same file. The name matters: the test of the damaged pack expects the
  // page's message to begin with it.
  const archivo = join(carpeta, 'paquete.zip')
  await writeFile(archivo, datos)
  await pagina.setInputFiles('input[type=file]', archivo)
}

/**
 * Done only when the page moves on to the viewer by itself. A file that is refused never gets
 * there and would run into the timeout, so tests of bad files call `elegir` and wait for the
 * message instead.
 */
async function importar(pagina: Page, datos: Datos): Promise<void> {
  await pagina.goto(`${sitio.url}app/index.html`)
  await elegir(pagina, datos)
  await pagina.waitForURL('**/visor/index.html')
}

/** Status, type, range and text of a pack file, as the pages get it. */
const pedir = (pagina: Page, ruta: string, rango = '') =>
  pagina.evaluate(
    async ([url, Range]) => {
      const r = await fetch(url!, { headers: Range ? { Range } : {} })
      return [r.status, r.headers.get('Content-Type'), r.headers.get('Content-Range'), await r.text()]
    },
    [`${sitio.url}visor/assets/${ruta}`, rango],
  )

/** The same site; one of its workers first runs `antes`, which changes what it finds in the browser. */
async function sitioCon(hilo: string, antes: string): Promise<void> {
  // The change goes into a copy, so the built site stays as it is for the other tests. Call this
  // before opening pages: those already open would still point at the server closed here.
  const copia = await mkdtemp(join(carpeta, 'sitio-'))
  await cp(CONSTRUIDO, copia, { recursive: true })
  const codigo = join(copia, 'codigo')
  // Only the beginning of the worker's file name is given. If no name begins so, `join` gets
  // undefined and throws, which ends the test at once.
  const archivo = join(codigo, (await readdir(codigo)).find(n => n.startsWith(hilo))!)
  await writeFile(archivo, `${antes};${await readFile(archivo, 'utf8')}`)
  await sitio.cerrar()
  sitio = await servir({ sitio: copia, paquete: null })
}

test('the pack is picked once; then the game plays with the server off', async () => {
  const pagina = await contexto.newPage()
  // The launcher finds nothing to play.
  await pagina.goto(sitio.url)
  await pagina.waitForURL('**/app/index.html')
  const zip = await armarZip((await huellaCarpeta(PAQUETE)).archivos)
  // The last position is counted in, so 0 to `bytes - 1` is the whole zip. It comes as a stream,
  // and the real pack needn't be held in memory.
  await importar(pagina, leerZip(zip, 0, zip.bytes - 1))
  // From here on the page, its code and the pack can come only from what the browser has stored.
  await sitio.cerrar()
  await pagina.goto(`${sitio.url}visor/?esc=prueba`)
  await enEscenario(pagina)
  const cdp = await contexto.newCDPSession(pagina)
  await cdp.send('ServiceWorker.enable')
  // Stopping the workers drops what they held in memory. The request below starts the service
  // worker anew, and it has to find the pack again from storage.
  await cdp.send('ServiceWorker.stopAllWorkers')
  expect((await pedir(pagina, 'paquete.json'))[0]).toBe(200)
  await pagina.waitForFunction("qvrOffline.rotulo === 'LISTO'")
})

test('files are answered whole and by ranges, and none becomes a page', async () => {
  const pagina = await contexto.newPage()
  // The digit at each position is the position modulo 10, so an answer shows where it was cut:
  // 12-15 gives 2345, and the last two bytes, 4998 and 4999, give 89.
  const voz = Array.from({ length: 5000 }, (_, i) => i % 10).join('')
  await importar(pagina, await empaquetar({ 'voz/uno.wav': voz, 'nin\u0303o.txt': 'hola', 'a.html': '<p>' }))
  const wav = 'audio/wav'
  expect(await pedir(pagina, 'voz/uno.wav')).toEqual([200, wav, null, voz])
  expect(await pedir(pagina, 'voz/uno.wav', 'bytes=12-15')).toEqual([206, wav, 'bytes 12-15/5000', '2345'])
  expect(await pedir(pagina, 'voz/uno.wav', 'bytes=-2')).toEqual([206, wav, 'bytes 4998-4999/5000', '89'])
  // The last byte is number 4999, so a range from 5000 holds nothing and can't be satisfied.
  expect((await pedir(pagina, 'voz/uno.wav', 'bytes=5000-'))[0]).toBe(416)
  // The pack spells this name with an n and a separate combining tilde, the request with the
  // single letter ñ. Both spellings must lead to the same file.
  expect((await pedir(pagina, 'ni%C3%B1o.txt', 'bytes=1-'))[3]).toBe('ola')
  expect((await pedir(pagina, 'a.html'))[1]).toBe('application/octet-stream')
  expect((await pedir(pagina, 'voz'))[0]).toBe(404)
  // A fetch of this file gets its bytes under a neutral type, but opening it as a page is refused,
  // so HTML inside a pack never runs as part of the site.
  expect((await pagina.goto(`${sitio.url}visor/assets/a.html`))?.status()).toBe(404)
})

test('a wrong file says what to do, and the old pack stays', async () => {
  const pagina = await contexto.newPage()
  await importar(pagina, await empaquetar({ 'cual.txt': 'viejo' }))
  const bueno = await empaquetar({ 'cual.txt': 'nuevo' })
  await pagina.goto(`${sitio.url}app/index.html`)
  // A zip ends with a record of at least 22 bytes that tells where its index lies. Without the
  // last 30 bytes the index can't be found.
  await elegir(pagina, bueno.subarray(0, bueno.length - 30))
  await pagina.waitForSelector('.copia-linea.mal')
  expect(await pagina.textContent('.copia-linea')).toContain('choose the whole .zip')
  expect((await pedir(pagina, 'cual.txt'))[3]).toBe('viejo')
})

test('an interrupted copy goes on, and who plays from the old pack gets the new one', async () => {
  // To its own clock the copy takes no time at all, as on the quickest disk.
  await sitioCon('importador', 'performance.now = () => 0')
  const otra = await contexto.newPage()
  await importar(otra, await empaquetar({ 'cual.txt': 'viejo' }))
  await esperarJuego(otra)

  const ceros = new Uint8Array(20e6)
  // Level 0 stores the zeros uncompressed, so the zip really is over 20 MB and reaches into a
  // third block of 8 MiB.
  const zip = await empaquetar({ 'cual.txt': 'nuevo', 'ceros.bin': ceros }, { level: 0 })
  // The leftover must carry the name that the import will look for, so it is worked out from the
  // table of the same zip.
  const { id } = await leerTabla(deArchivo(new Blob([new Uint8Array(zip)])))
  const pagina = await contexto.newPage()
  await pagina.goto(`${sitio.url}app/index.html`)
  // What a browser that died in the middle left: two blocks and a bit, the second of them never written.
  await pagina.evaluate(
    async ([nombre, comienzo]) => {
      const raiz = await navigator.storage.getDirectory()
      const dir = await raiz.getDirectoryHandle('paquetes')
      const parte = await (await dir.getFileHandle(nombre!, { create: true })).createWritable()
      const principio = Uint8Array.from(atob(comienzo!), c => c.charCodeAt(0))
      await parte.write(principio)
      // The first 1000 bytes are followed by zeros up to 8 MiB, just as in the real zip, so the
      // first block is good. The 9 MiB of sevens after it fill the second block and one MiB of the
      // third, and must all be replaced.
      await parte.write(new Uint8Array((8 << 20) - principio.length))
      await parte.write(new Uint8Array(9 << 20).fill(7))
      await parte.close()
      const barra = document.querySelector('progress')!
      const linea = document.querySelector('.copia-linea')!
      // Set up before the file is picked, or the first number could pass unseen. `??=` keeps only
      // the first value, and session storage carries it over the move to the viewer.
      new MutationObserver(() => {
        // What was there is proved first.
        if (/^\d/.test(linea.textContent)) sessionStorage.visto ??= barra.value
      }).observe(linea, { childList: true })
    },
    [`${id}.zip`, zip.subarray(0, 1000).toString('base64')],
  )
  // The wait begins before the pick, because the other tab may reload before this one has reached
  // the viewer.
  const recarga = otra.waitForEvent('framenavigated')
  await elegir(pagina, zip)
  await pagina.waitForURL('**/visor/index.html')
  expect(Number(await pagina.evaluate('sessionStorage.visto'))).toBeGreaterThanOrEqual(8 << 20)
  await recarga
  await esperarJuego(otra)
  expect((await pedir(otra, 'cual.txt'))[3]).toBe('nuevo')
  // These 11 bytes lie around the 16 MiB mark, where the leftover held sevens. A seven here would
  // mean that old content was taken for copied.
  expect((await pedir(otra, 'ceros.bin', 'bytes=16777210-16777220'))[3]).toBe('\0'.repeat(11))
})

test('a damaged pack is named by the file in it; the sound one goes on with its copy and is played', async () => {
  const pagina = await contexto.newPage()
  const bueno = await empaquetar({ 'uno.txt': 'uno', 'dos.txt': 'dos'.repeat(99) }, { level: 0 })
  const malo = Buffer.from(bueno)
  // One bit changes inside the stored text, which level 0 leaves readable. Length and index stay
  // the same, so only the checksum of the content can tell. `Buffer.from` made a copy, so `bueno`
  // is untouched.
  malo[malo.indexOf('dosdosdos') + 50]! ^= 1
  await pagina.goto(`${sitio.url}app/index.html`)
  await elegir(pagina, malo)
  await pagina.waitForSelector('.copia-linea.mal')
  expect(await pagina.textContent('.copia')).toMatch(/^paquete\.zip.*“dos\.txt”/)
  await pagina.reload()
  await pagina.getByText('are copied. Choose the same file').waitFor()
  // Both zips have the same index, so the sound one can take up the part that the damaged one
  // left.
  await importar(pagina, bueno)
  expect((await pedir(pagina, 'dos.txt'))[3]).toBe('dos'.repeat(99))
})

// Each row has the words for the title and the script that spoils the record: one deletes it, the
// other makes it name a pack that isn't stored.
test.each([
  ['its record', "caches.delete('hw-estado')"],
  [
    'the pack that its record names',
    'caches.open(\'hw-estado\').then(async c => c.put((await c.keys())[0], new Response(\'{"id":"5-x"}\')))',
  ],
])('a browser that lost %s finds the whole pack again, not the part', async (_, perder) => {
  const pagina = await contexto.newPage()
  await importar(pagina, await empaquetar({ 'cual.txt': 'entero' }))
  // What a browser that was ended in the middle of the next import left: an index without content.
  await pagina.evaluate(async () => {
    const dir = await (await navigator.storage.getDirectory()).getDirectoryHandle('paquetes')
    const parte = await (await dir.getFileHandle('9-f.zip', { create: true })).createWritable()
    await parte.write('PK 345678')
    await parte.close()
    // Creating the handle without writing leaves a file of zero bytes. The search must pass over
    // this pair and settle on the complete pack.
    await dir.getFileHandle('9-f.indice', { create: true })
  })
  // The record is spoiled first and the workers are stopped after, so the next start has neither
  // the record nor anything remembered.
  await pagina.evaluate(perder)
  await contexto.newCDPSession(pagina).then(async c => {
    await c.send('ServiceWorker.enable')
    await c.send('ServiceWorker.stopAllWorkers')
  })
  await pagina.goto(`${sitio.url}visor/index.html`)
  await esperarJuego(pagina)
  expect((await pedir(pagina, 'cual.txt'))[3]).toBe('entero')
})

describe('in an older browser', () => {
  test('a pack is stored without knowing how much room there is, by a file that answers late', async () => {
    // The four methods now return promises that settle in a later task. Code that uses their
    // result without waiting would get a promise for a size, or go on before the file is ready.
    await sitioCon(
      'importador',
      `delete StorageManager.prototype.estimate
      for (const f of ['getSize', 'truncate', 'flush', 'close']) {
        const de = FileSystemSyncAccessHandle.prototype[f]
        FileSystemSyncAccessHandle.prototype[f] = async function (...a) {
          await new Promise(si => setTimeout(si))
          return de.apply(this, a)
        }
      }`,
    )
    const pagina = await contexto.newPage()
    await importar(pagina, await empaquetar({ 'cual.txt': 'entero' }))
    expect((await pedir(pagina, 'cual.txt'))[3]).toBe('entero')
  })

  test('that can write no files the first page says so, before anybody looks for his pack', async () => {
    // Here another worker is changed, the one behind the check on the first page, so the button
    // must be disabled before any file is chosen.
    await sitioCon('puede_hilo', 'delete FileSystemFileHandle.prototype.createSyncAccessHandle')
    const pagina = await contexto.newPage()
    await pagina.goto(`${sitio.url}app/index.html`)
    await pagina.getByText('This browser can not store the pack').waitFor()
    expect(await pagina.locator('.copia-elegir').isDisabled()).toBe(true)
  })
})

test('a pack that the site offers may lie elsewhere; nothing else is asked for there', async () => {
  const zip = await empaquetar({ 'cual.txt': 'de lejos' })
  await writeFile(join(carpeta, 'lejos.zip'), zip)
  // A page from another origin can read `Content-Range` and `ETag` only if the server exposes
  // them.
  const cors = { 'Access-Control-Allow-Origin': '*', 'Access-Control-Expose-Headers': 'Content-Range, ETag' }
  const pedidos: (string | undefined)[] = []
  const lejos = createServer((req, res) => {
    pedidos.push(req.url)
    void enviarArchivo(carpeta, 'lejos.zip', req, res, cors)
  })
  // Port 0 lets the system choose a free one, which is known only once the server listens.
  await new Promise<void>(si => lejos.listen(0, '127.0.0.1', si))
  const direccion = lejos.address()
  const url = `http://127.0.0.1:${typeof direccion === 'object' && direccion?.port}/`
  try {
    const pagina = await contexto.newPage()
    // The site's own answer is replaced by one that offers the zip on the other server, with its
    // exact length.
    await pagina.route('**/sin_senal.json', r =>
      r.fulfill({ json: { paquete: { url: `${url}lejos.zip`, bytes: zip.length } } }),
    )
    await importar(pagina, await empaquetar({ 'cual.txt': 'de aquí' }))
    await pagina.waitForFunction('window.qvrOffline')
    // That server sends the zip for every path, so the fetch would succeed if it were let out. The
    // image would fail to decode in any case; for it the proof is that `pedidos` stays empty.
    const llega = await pagina.evaluate(
      u =>
        Promise.all([
          fetch(`${u}datos`).then(
            () => true,
            () => false,
          ),
          new Promise(si => {
            const i = new Image()
            i.onload = i.onerror = () => si(i.naturalWidth > 0)
            i.src = `${u}foto.png`
          }),
        ]),
      url,
    )
    expect([llega, pedidos]).toEqual([[false, false], []])
    await pagina.evaluate('qvrOffline.abrir()')
    await pagina.getByText(/^Download/).click()
    const elegido = `caches.match(location.origin + '/hw-estado/paquete').then(r => r.json()).then(d => d.url)`
    // Polled, because the record changes some time after the click.
    await expect.poll(() => pagina.evaluate(elegido)).toBe(`${url}lejos.zip`)
  } finally {
    // `close` waits for open connections, so a download still under way is cut off first.
    lejos.closeAllConnections()
    lejos.close()
  }
})
