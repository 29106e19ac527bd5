// The folders that the workshop fills. What lay in them before goes: each holds a mark by which it is known again, so
// that a folder of somebody's own, named by mistake, keeps its files.
import { createHash } from 'node:crypto'
import { mkdir, readdir, readFile, writeFile } from 'node:fs/promises'
import { join, relative, resolve, sep } from 'node:path'
import { DE_FABRICA } from './rutas.mjs'

export const MARCA = '.hecho-aqui'

/** It names the place, too: a copy that somebody has made, to change it, is his. */
const firma = carpeta => createHash('sha256').update(resolve(carpeta)).digest('hex')

export async function marcarPropia(carpeta) {
  await mkdir(carpeta, { recursive: true })
  await writeFile(join(carpeta, MARCA), firma(carpeta))
}

/** Paths of all files below the folder, with plain slashes. */
export async function archivosDe(carpeta) {
  const hay = await readdir(carpeta, { recursive: true, withFileTypes: true })
  return hay
    .filter(e => !e.isDirectory() && e.name !== MARCA)
    .map(e => relative(carpeta, join(e.parentPath, e.name)).replaceAll(sep, '/'))
}

/** Throws unless the folder may be emptied. */
export async function exigirPropia(carpeta) {
  if (Object.values(DE_FABRICA).includes(carpeta)) return
  const archivos = await archivosDe(carpeta).catch(e => {
    if (e.code === 'ENOENT') return []
    throw e
  })
  if (!archivos.length) return
  const marca = await readFile(join(carpeta, MARCA), 'utf8').catch(() => null)
  if (marca === firma(carpeta)) return
  const e = new Error(
    `${carpeta} holds files that this program has not made, and they would be lost. Name another folder, or empty this one yourself.`,
  )
  // It is about the folder: no line of the program would help.
  e.stack = e.message
  throw e
}
