// A stand-in for the data pack, for tests in Node: `vi.stubGlobal('fetch', servirArchivos({ … }))`.

/** Files by their address. */
export type Archivos = Record<string, unknown>

/** Bytes go as they are, everything else as JSON; `pedidos` notes what was asked for. */
export const servirArchivos =
  (archivos: Archivos = {}, pedidos: string[] = []) =>
  async (url: string): Promise<Response> => {
    pedidos.push(url)
    const a = archivos[url]
    if (a === undefined) return new Response(null, { status: 404 })
    return a instanceof Uint8Array ? new Response(new Uint8Array(a)) : Response.json(a)
  }
