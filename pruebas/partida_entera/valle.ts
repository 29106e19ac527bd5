// Home. The closing scene has been cut; the credits roll, the rank tells how it went, and the title is back.
import type { Page } from 'playwright-core'

export const valle = (pagina: Page): Promise<string | null> =>
  pagina.evaluate(async () => {
    const { piloto, __qvr: q } = window
    if (!(await piloto.hasta("q.movie.estado === 'reproduciendo' && q.movie.media?.currentTime > 0", 200)))
      return 'no credits'
    // They keep the time of their song, which knows nothing of the game's clock.
    if (q.movie.media) q.movie.media.playbackRate = 16
    if (!(await piloto.hasta('q.rango.activo && !q.rango.cargando', 2000))) return 'no rank'
    // The first key brings all of it, the second one ends it.
    for (let i = 0; i < 2; i++) dispatchEvent(new KeyboardEvent('keydown', { code: 'Enter', key: 'Enter' }))
    return (await piloto.hasta("!q.nivel && q.titulo?.visible && q.titulo.estado === 'menu'", 2000))
      ? null
      : `never back at the title: ${q.movie.estado} ${q.movie.media?.currentTime}`
  })
