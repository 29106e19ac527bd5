// Records that must outlive a browser that dies: saved games, and what was won. They are read and written at once in
// local storage, which reaches the disk up to a minute later. So each write also goes to a database that has it there
// within milliseconds. A number that rises with every write stands in both places: at the next start the newer counts.
import { listaDe, registro } from './leer'
import { guardar, leerNumero } from './preferencias'
import { mensajeDe, registrar, registrarError } from './registro'

const BASE = 'hw-duradero'
const TABLA = 'registros'
/** Nobody waits longer for the database: some browsers have none, in others it may hang. */
const PACIENCIA = 3000 // ms

interface Copia {
  clave: string
  n: number
  texto: string
}

/** Where local storage keeps the number of its last write. */
const claveNumero = (clave: string) => `${clave}#`
const numeroDe = (clave: string) => leerNumero(claveNumero(clave), 0, 0, Number.MAX_SAFE_INTEGER)

function poner({ clave, n, texto }: Copia): boolean {
  const hecho = guardar(clave, texto)
  if (hecho) guardar(claveNumero(clave), String(n))
  return hecho
}

const abrir = () =>
  new Promise<IDBDatabase>((si, no) => {
    const p = indexedDB.open(BASE, 1)
    p.onupgradeneeded = () => p.result.createObjectStore(TABLA, { keyPath: 'clave' })
    p.onsuccess = () => si(p.result)
    p.onerror = () => no(p.error)
  })

/** Opened for each use: so it neither keeps a page from being put away, nor breaks when the browser closes it. */
async function usar(modo: IDBTransactionMode, hacer: (tabla: IDBObjectStore) => void): Promise<void> {
  const base = await abrir()
  try {
    await new Promise<void>((si, no) => {
      const t = base.transaction(TABLA, modo, { durability: 'strict' })
      t.oncomplete = () => si()
      t.onabort = () => no(t.error)
      hacer(t.objectStore(TABLA))
    })
  } finally {
    base.close()
  }
}

function leerCopia(v: unknown): Copia | null {
  const { clave, n, texto } = registro(v)
  return typeof clave === 'string' && typeof n === 'number' && typeof texto === 'string'
    ? { clave, n, texto }
    : null
}

const copiar = (c: Copia): Promise<void> =>
  usar('readwrite', tabla => {
    const antes = tabla.get(c.clave)
    antes.onsuccess = () => {
      // Another tab may have been quicker with something newer.
      if ((leerCopia(antes.result)?.n ?? 0) < c.n) tabla.put(c)
    }
  })

/** The last write of each record, on its way to the disk. */
const enCamino = new Map<string, Promise<void>>()
let quejado = false

const conPaciencia = (p: Promise<void> | undefined): Promise<void> =>
  p ? Promise.race([p, new Promise<void>(si => setTimeout(si, PACIENCIA))]) : Promise.resolve()

/** Writes a record; `leer` and `leerJson` read it from then on. False when the browser refused: the old one stays. */
export function guardarDuradero(clave: string, texto: string): boolean {
  const c = { clave, n: Math.max(Date.now(), numeroDe(clave) + 1), texto }
  if (!poner(c)) return false
  const copia = copiar(c).catch((e: unknown) => {
    if (!quejado) registrar('duradero', `only local storage keeps saved games here: ${mensajeDe(e)}`)
    quejado = true
  })
  enCamino.set(clave, copia)
  return true
}

/** Completes once the record's last write is safe from a browser that dies, or can't be made so. Never fails. */
export const enDisco = (clave: string): Promise<void> => conPaciencia(enCamino.get(clave))

/** Puts back what local storage has lost. Once, before anybody reads a record. */
export const recuperar = (): Promise<void> =>
  conPaciencia(
    traer().catch((e: unknown) => registrar('duradero', `no copies of saved games: ${mensajeDe(e)}`)),
  )

async function traer(): Promise<void> {
  let copias: Copia[] = []
  await usar('readonly', tabla => {
    const todas = tabla.getAll()
    todas.onsuccess = () => {
      copias = listaDe(todas.result, leerCopia)
    }
  })
  // Should this come late, what the page has written meanwhile is newer.
  for (const c of copias)
    if (c.n > numeroDe(c.clave) && !poner(c))
      registrarError('duradero', `no room in local storage for ${c.clave}`)
}
