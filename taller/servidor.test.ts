/*
 * Runs the real server on temporary folders and asks it over HTTP, to check how it bears a missing
 * pack and when it compresses. No port is named, so the system picks a free one.
 */
import { mkdtemp, rm, writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, test } from 'vitest'
import { servir } from './servidor.mjs'

test('the server outlives a sample pack that is just being built anew', async () => {
  const sitio = await mkdtemp(join(tmpdir(), 'sitio-'))
  await writeFile(join(sitio, 'sin_senal.json'), '{}')
  await writeFile(join(sitio, 'a.txt'), 'a')
  // The pack's folder was never made: the manifest request fails inside the server and ends as
  // 404, and the next file is still served.
  const s = await servir({ sitio, paquete: join(sitio, 'gone') })
  expect((await fetch(`${s.url}sin_senal.json`)).status).toBe(404)
  expect(await (await fetch(`${s.url}a.txt`)).text()).toBe('a')
  await s.cerrar()
  await rm(sitio, { recursive: true })
})

test('text travels packed, a part of it and a picture as they are', async () => {
  const sitio = await mkdtemp(join(tmpdir(), 'sitio-'))
  const texto = 'salt '.repeat(1000)
  await writeFile(join(sitio, 'a.js'), texto)
  await writeFile(join(sitio, 'a.png'), texto)
  const s = await servir({ sitio, paquete: null })
  const pedir = async (ruta: string, headers = {}) => {
    const r = await fetch(s.url + ruta, { headers })
    return [r.status, r.headers.get('content-encoding'), await r.text()]
  }
  expect(await pedir('a.js')).toEqual([200, 'gzip', texto])
  // Both ends count: bytes 5 to 13 are nine characters of the unpacked text.
  expect(await pedir('a.js', { range: 'bytes=5-13' })).toEqual([206, null, 'salt salt'])
  expect(await pedir('a.png')).toEqual([200, null, texto])
  // The size goes from 5000 to 5001 bytes, so the packed copy kept in memory no longer matches.
  await writeFile(join(sitio, 'a.js'), `${texto}!`)
  expect((await pedir('a.js'))[2]).toBe(`${texto}!`)
  await s.cerrar()
  await rm(sitio, { recursive: true })
})
