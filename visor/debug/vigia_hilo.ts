// The watchdog's thread: clock, messages and the post.
import { type MensajeVigia, Vigia } from './vigia'

const vigia = new Vigia(
  Date.now(),
  m => postMessage(m),
  (receptor, body) => {
    const headers = { 'Content-Type': 'application/json' }
    // A report that can't be delivered is given up: the next freeze makes its own.
    fetch(receptor, { method: 'POST', headers, body }).catch(() => {})
  },
)
addEventListener('message', (e: MessageEvent<MensajeVigia>) => vigia.mensaje(e.data, Date.now()))
setInterval(() => vigia.tic(Date.now()), 1000)
