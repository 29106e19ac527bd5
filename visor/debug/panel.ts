// The hidden panel over the game: state, records, and the switch that stops all sending.
import { decir, type Frase, traducirPagina } from '../idioma'
import type { Bitacora, Registro } from './bitacora'

/**
 * Limits only what pintar() draws; copiar() takes the whole list.
 */
const MUESTRA = 120
/**
 * A record type without an entry gets an empty colour in pintar() and so inherits the box's own.
 */
const COLOR: Record<string, string> = {
  error: '#ff6a5a',
  aviso: '#ffc35a',
  trabon: '#ff7af0',
  congelado: '#ff7af0',
}
const BORDE = '1px solid #2c4a44'
const ESTILO = {
  caja:
    'position:fixed;top:8px;right:8px;z-index:50;box-sizing:border-box;display:flex;flex-direction:column;gap:6px;' +
    'width:min(560px,calc(100vw - 16px));max-height:min(70vh,640px);padding:8px;overflow:hidden;' +
    `font:12px/1.45 ui-monospace,Consolas,monospace;color:#b9d6cd;background:rgba(3,10,12,.93);border:${BORDE}`,
  cabeza: 'display:flex;flex-wrap:wrap;align-items:center;gap:6px',
  titulo: 'flex:1;color:#e8f6f1;letter-spacing:.04em',
  boton: `font:inherit;color:inherit;background:#0b1a1c;border:${BORDE};padding:3px 8px;cursor:pointer`,
  estado: 'white-space:pre-wrap;color:#8fb5aa',
  registros: `flex:1;min-height:60px;overflow:auto;white-space:pre-wrap;overflow-wrap:anywhere;border-top:${BORDE}`,
}

export const lineaDe = (r: Registro) => `[${r.t}] ${r.tipo} ${r.msg}`

/**
 * Appends at once, so the order of the calls is the order on screen. The style string replaces the
 * element's whole inline style.
 */
function crear<K extends keyof HTMLElementTagNameMap>(
  padre: HTMLElement,
  etiqueta: K,
  estilo: string,
  texto = '',
): HTMLElementTagNameMap[K] {
  const e = document.createElement(etiqueta)
  e.style.cssText = estilo
  e.textContent = texto
  padre.append(e)
  return e
}

/** A text that follows the player's language, as the page's own markup does. */
const rotular = (e: HTMLElement, { en, es }: Frase) => {
  e.textContent = es
  e.dataset.en = en
}

/** The five lines of the state box. */
export function textoEstado(b: Bitacora): string {
  // One snapshot feeds both languages' lines, so the numbers within one refresh belong together.
  const f = b.foto()
  // A position of [1.234, 5, -0.5] reads "1.23, 5.00, -0.50"; without one a dash stands in.
  const pos = f.pos ? f.pos.map(v => v.toFixed(2)).join(', ') : '—'
  const [fps, peor, cola] = [Math.round(b.fps), Math.round(b.peor), b.cola.length]
  // These defaults fill in only for undefined: a 0 is shown as 0.
  const { mem = '?', draw = '?', tris = '?', geos = '?', texs = '?', modo = '?', esc = '?', nivelT = 0 } = f
  const { alerta = '-', vida = '-', guardias = '-', audio = '-' } = f
  return decir({
    en: [
      `FPS ${fps} · worst frame ${peor} ms · hitches ${b.tirones} · stalls ${b.trabones}`,
      `memory ${mem} MB · drawn ${draw} calls ${tris} triangles · ${geos} geometries ${texs} textures`,
      `mode ${modo} · stage ${esc} (${nivelT} s) · pos ${pos}`,
      `game: alert ${alerta} · life ${vida} · guards ${guardias} · audio ${audio} · VR ${f.xr ? 'yes' : 'no'}`,
      `sending: ${b.enviando ? b.ultimoEnvio : 'off'} · queue ${cola}`,
    ].join('\n'),
    es: [
      `FPS ${fps} · peor cuadro ${peor} ms · tirones ${b.tirones} · trabones ${b.trabones}`,
      `memoria ${mem} MB · dibujado ${draw} llamadas ${tris} triángulos · ${geos} geometrías ${texs} texturas`,
      `modo ${modo} · escenario ${esc} (${nivelT} s) · pos ${pos}`,
      `juego: alerta ${alerta} · vida ${vida} · guardias ${guardias} · audio ${audio} · VR ${f.xr ? 'sí' : 'no'}`,
      `envío: ${b.enviando ? b.ultimoEnvio : 'apagado'} · cola ${cola}`,
    ].join('\n'),
  })
}

export class Panel {
  private readonly caja: HTMLDivElement
  private readonly estado: HTMLDivElement
  private readonly registros: HTMLDivElement
  private reloj = 0

  constructor(private readonly b: Bitacora) {
    // Needs document.body to exist already, because the box is attached right here.
    this.caja = crear(document.body, 'div', ESTILO.caja)
    const cabeza = crear(this.caja, 'div', ESTILO.cabeza)
    rotular(crear(cabeza, 'span', ESTILO.titulo), {
      en: `DEBUG · session ${b.sid}`,
      es: `DEBUG · sesión ${b.sid}`,
    })
    const boton = (dice: Frase, fn: () => void) => {
      const e = crear(cabeza, 'button', ESTILO.boton)
      rotular(e, dice)
      e.addEventListener('click', fn)
    }
    boton({ en: 'SEND', es: 'ENVIAR' }, () => {
      // The record with its snapshot goes in before sending is asked for, so the order of these
      // two calls matters.
      b.agregar('manual', 'envío manual', b.foto())
      void b.enviar()
    })
    boton({ en: 'COPY', es: 'COPIAR' }, () => this.copiar())
    boton({ en: 'CLEAR', es: 'LIMPIAR' }, () => {
      // Empties the same array instead of replacing it, so whoever else holds it sees it empty
      // too. The queue, b.cola, isn't touched here.
      b.lista.length = 0
      this.pintar()
    })
    boton({ en: 'X', es: 'X' }, () => this.alternar())
    this.estado = crear(this.caja, 'div', ESTILO.estado)
    const fila = crear(this.caja, 'label', ESTILO.cabeza)
    const marca = crear(fila, 'input', '')
    marca.type = 'checkbox'
    marca.checked = b.enviando
    marca.addEventListener('change', () => {
      b.enviando = marca.checked
      b.log('info', `telemetría ${marca.checked ? 'activada' : 'apagada'}`)
    })
    rotular(crear(fila, 'span', ''), { en: 'Telemetry to the server', es: 'Telemetría al servidor' })
    this.registros = crear(this.caja, 'div', ESTILO.registros)
    // The box's inline display:flex would win over the hidden attribute, so display has to be set
    // as well. alternar() reads hidden to know whether the panel is open.
    this.caja.hidden = true
    this.caja.style.display = 'none'
    // Comes last, when every label with its data-en is in the document.
    traducirPagina()
  }

  alternar(): void {
    const abrir = this.caja.hidden
    this.caja.hidden = !abrir
    this.caja.style.display = abrir ? 'flex' : 'none'
    // Stops the earlier timer before another can start, so two never run together; on the first
    // opening the id is 0 and nothing happens.
    clearInterval(this.reloj)
    // While open, new records repaint the list through this callback; while closed it is null and
    // no DOM work is done for them.
    this.b.alEscribir = abrir ? () => this.pintar() : null
    if (!abrir) return
    this.refrescar()
    this.pintar()
    // The state box has no event of its own to follow, so it is redrawn four times a second.
    this.reloj = window.setInterval(() => this.refrescar(), 250)
  }

  private refrescar(): void {
    this.estado.textContent = textoEstado(this.b)
  }

  private pintar(): void {
    // Newest first: of 300 records it shows the 300th down to the 181st. slice() makes a copy, so
    // reverse() leaves b.lista in order.
    const lineas = this.b.lista
      .slice(-MUESTRA)
      .reverse()
      .map(r => {
        const e = document.createElement('div')
        // textContent keeps any markup inside a message as plain text.
        e.textContent = lineaDe(r)
        e.style.color = COLOR[r.tipo] ?? ''
        return e
      })
    this.registros.replaceChildren(...lineas)
  }

  private copiar(): void {
    // Oldest first and without a limit, unlike the list on screen.
    const texto = this.b.lista.map(r => {
      if (!r.x) return lineaDe(r)
      try {
        // stringify throws on a circular structure or a BigInt; that record then falls back to
        // String() and the rest are still copied.
        return `${lineaDe(r)} ${JSON.stringify(r.x)}`
      } catch {
        return `${lineaDe(r)} ${String(r.x)}`
      }
    })
    // Browsers offer the clipboard only in secure contexts. Where it is undefined the whole chain
    // stops, catch included.
    navigator.clipboard?.writeText(texto.join('\n')).catch(() => {})
  }
}
