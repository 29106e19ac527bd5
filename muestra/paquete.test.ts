/*
 * Checks two promises of `Paquete`: `incluir` replays what a part wrote instead of running it
 * again, unless that part read from the pack, and `guardar` clears out only a folder that it has
 * marked itself. The second test works on real folders under a temporary root.
 */
import { cp, mkdtemp, readdir, rm, writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, test } from 'vitest'
import { MARCA } from '../taller/carpeta.mjs'
import { Paquete, type Parte } from './paquete'

test('who builds again takes over what a part wrote, but for parts that look at others', () => {
  let hechas = 0
  const propia: Parte = p => {
    hechas++
    p.json('propia.json', hechas)
    p.anotar('lista', 'propia', hechas)
  }
  // It brings another part with it, as stages bring their contributions.
  const indice: Parte = p => {
    p.incluir(propia)
    // Reading `rutas` and `tabla` marks only this part as a reader, since `propia` is no longer at
    // work by then.
    p.json('indice.json', [p.rutas, p.tabla('lista')])
  }
  const armar = (...antes: string[]) => {
    const p = new Paquete()
    for (const ruta of antes) p.escribir(ruta, '')
    p.incluir(indice)
    return new TextDecoder().decode(p.leer('indice.json'))
  }
  expect(armar()).toBe('[["propia.json"],{"propia":1}]')
  // `indice` runs anew and so sees `otro`; `propia` is replayed, so its count stays 1 where a
  // second run would give 2.
  expect(armar('otro')).toBe('[["otro","propia.json"],{"propia":1}]')
})

test('what lies in its folder goes only if the program has made it', async () => {
  const raiz = await mkdtemp(join(tmpdir(), 'hw-paquete-'))
  const en = (nombre: string) => join(raiz, nombre)
  const guardar = (carpeta: string, ...rutas: string[]) => {
    const p = new Paquete()
    for (const ruta of rutas) p.escribir(ruta, ruta)
    return p.guardar(en(carpeta))
  }
  const hay = async (carpeta: string) => (await readdir(en(carpeta))).filter(a => a !== MARCA)
  await guardar('suya', 'paquete.json', 'viejo')
  // Somebody's own begins as a copy.
  await cp(en('suya'), en('copia'), { recursive: true })
  // The copy keeps the mark file and is refused all the same; this one loses it.
  await cp(en('suya'), en('sin_marca'), { recursive: true })
  await rm(join(en('sin_marca'), MARCA))
  await writeFile(join(en('suya'), 'suelto'), '')

  await guardar('suya', 'nuevo')
  expect(await hay('suya')).toEqual(['nuevo'])
  for (const carpeta of ['copia', 'sin_marca']) {
    // Taken beforehand to show that a refusal comes before anything is removed.
    const antes = await hay(carpeta)
    await expect(guardar(carpeta, 'nuevo')).rejects.toThrow(en(carpeta))
    expect(await hay(carpeta)).toEqual(antes)
  }
  await rm(raiz, { recursive: true })
})
