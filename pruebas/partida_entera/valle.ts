// Home. The closing scene has been cut; the credits roll, and then the title is back.
import type { Page } from 'playwright-core'

export const valle = (pagina: Page): Promise<string | null> =>
  pagina.evaluate(async () => {
    const { piloto, __qvr: q } = window
    if (!(await piloto.hasta("q.movie.estado === 'reproduciendo' && q.movie.media?.currentTime > 0", 200)))
      return 'no credits'
    // They keep the time of their song, which knows nothing of the game's clock.
    if (q.movie.media) q.movie.media.playbackRate = 16
    return (await piloto.hasta("!q.nivel && q.titulo?.visible && q.titulo.estado === 'menu'", 2000))
      ? null
      : `never back at the title: ${q.movie.estado} ${q.movie.media?.currentTime}`
  })
