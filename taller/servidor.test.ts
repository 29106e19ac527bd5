import { mkdtemp, rm, writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, test } from 'vitest'
import { servir } from './servidor.mjs'

test('the server outlives a sample pack that is just being built anew', async () => {
  const sitio = await mkdtemp(join(tmpdir(), 'sitio-'))
  await writeFile(join(sitio, 'sin_senal.json'), '{}')
  await writeFile(join(sitio, 'a.txt'), 'a')
  const s = await servir({ sitio, paquete: join(sitio, 'gone') })
  expect((await fetch(`${s.url}sin_senal.json`)).status).toBe(404)
  expect(await (await fetch(`${s.url}a.txt`)).text()).toBe('a')
  await s.cerrar()
  await rm(sitio, { recursive: true })
})
