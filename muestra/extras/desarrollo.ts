// The developer room's menus, written from what the pack holds: they are never out of date.
import { strcode } from '../../visor/comun/hash'
import { lista, registro, texto } from '../../visor/comun/leer'
import { ESCENARIOS, escenario, type IdEscenario } from '../escenarios'
import type { Texto } from '../escenarios/aporte'
import { lugarDeBandera } from '../guion/banderas'
import type { Paquete } from '../paquete'
import { AREAS } from '../textos/areas'
import { nombreEscena } from './indices'

interface Nodo {
  tipo: string
  texto: string
  en: string
  [mas: string]: unknown
}

/**
 * What mas holds is spread last, so a tipo, texto or en in it would replace the one given here.
 */
const nodo = (tipo: string, t: Texto, mas: Record<string, unknown> = {}): Nodo => ({
  tipo,
  texto: t.es,
  en: t.en,
  ...mas,
})

const VOLVER = nodo('volver', { en: 'BACK', es: 'VOLVER' })
const menu = (t: Texto, hijos: Nodo[]) => nodo('menu', t, { hijos: [...hijos, VOLVER] })

/** Stages in which something has happened already: flags by their names. */
const YA: readonly { st: IdEscenario; t: Texto; banderas: readonly string[] }[] = [
  {
    st: 'bombas',
    t: { en: 'THE PUMP HOUSE, PUMPS STOPPED', es: 'LA CASA DE BOMBAS, BOMBAS PARADAS' },
    banderas: ['corriente.paradas'],
  },
]

/** Script memory with these flags set: pairs of place and byte. */
function memoria(st: string, banderas: readonly string[]): [number, number][] {
  const bytes = new Map<number, number>()
  for (const b of banderas) {
    const bit = lugarDeBandera(b, [st, 'desarrollo'])
    // The flag's bit number splits into the place of a byte and a bit within it: 19 gives place 2
    // and value 8. The OR keeps what the byte already holds, so flags that share one don't erase
    // each other.
    bytes.set(bit >> 3, (bytes.get(bit >> 3) ?? 0) | (1 << (bit & 7)))
  }
  return [...bytes]
}

function empezar(st: IdEscenario, t: Texto, banderas: readonly string[] = []): Nodo {
  // The start is where the stage's level puts its first ORVEK actor, or the origin if it has none.
  const donde = escenario(st).nivel.actores.find(a => a.tipo === 'ORVEK')?.p ?? [0, 0, 0]
  return nodo('carga', t, { st, g: memoria(st, banderas), l: [], m: [strcode(st)], p: donde })
}

const CALLADA: Texto = { en: 'nobody speaks', es: 'nadie habla' }

const mayusculas = ({ en, es }: Texto): Texto => ({ en: en.toUpperCase(), es: es.toUpperCase() })

/** The first words of a scene in Spanish; empty where nobody speaks. */
function enCastellano(p: Paquete, escena: string): string {
  const ruta = `idiomas/es/demos/${escena}.json`
  // The file is written just for scenes with lines, so its absence means silence and is settled
  // before anything is read.
  if (!p.rutas.includes(ruta)) return ''
  const suya: unknown = JSON.parse(new TextDecoder().decode(p.leer(ruta)))
  return texto(registro(lista(registro(suya).subtitulos)[0]).texto)
}

/**
 * Must run after indices, whose scene list it reads, and after the scenes' Spanish subtitles and
 * the voices are in the pack: a voice written later would be missing from the menu.
 */
export function desarrollo(p: Paquete): void {
  const jugables = Object.keys(AREAS).filter(
    (st): st is keyof typeof AREAS => ESCENARIOS[st as IdEscenario]?.jugable ?? false,
  )
  const indice: unknown = JSON.parse(new TextDecoder().decode(p.leer('demos/indice.json')))
  const { demos } = registro(indice)
  const escenas = (Array.isArray(demos) ? demos : []).map(d => {
    const { id, primer_subtitulo, contexto } = registro(d)
    const dice = texto(primer_subtitulo)
    const titulo = (t: string) => `${texto(contexto)} ${id}: ${t.slice(0, 40)}`.toUpperCase()
    // Empty strings have to fall through here, which ?? wouldn't let them do: the Spanish title
    // takes the Spanish line, else the English one, else the words for silence.
    const t = {
      en: titulo(dice || CALLADA.en),
      es: titulo(enCastellano(p, String(id)) || dice || CALLADA.es),
    }
    return nodo('demo', t, { dmo: nombreEscena(String(id)) })
  })
  // Filters and extracts in one step, since flatMap drops empty arrays and keeps a string whole:
  // vocast/vox/12.json gives '12', and a path of another form gives nothing.
  const voces = p.rutas.flatMap(r => /^vocast\/vox\/(\d+)\.json$/.exec(r)?.[1] ?? [])
  p.json('extras/desarrollo.json', {
    raiz: [
      menu({ en: 'STAGES', es: 'ESCENARIOS' }, [
        ...jugables.map(st => empezar(st, mayusculas(AREAS[st]))),
        ...YA.map(({ st, t, banderas }) => empezar(st, t, banderas)),
      ]),
      menu({ en: 'SCENES', es: 'CINEMATICAS' }, escenas),
      nodo('sonido', { en: 'VOICES', es: 'VOCES' }),
      nodo('vib', { en: 'VIBRATION', es: 'VIBRACION' }),
      nodo('titulo', { en: 'TITLE', es: 'TITULO' }),
    ],
    sonido: voces.map(v => [`VOX ${v}`, Number(v)]),
  })
}
