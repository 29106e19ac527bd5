// The kinds of props. A new one is a file with its class and a row here.
import { AlarmaRoja } from './alarma_roja'
import { Brillos } from './brillos'
import { Burbujas } from './burbujas'
import { CañosVapor } from './canos_vapor'
import { CharcoQueCrece, Charcos } from './charcos'
import { ChispasMuerte } from './chispas_muerte'
import { ChispasPared } from './chispas_pared'
import { ChispasPiso } from './chispas_piso'
import { Cuervos } from './cuervos'
import { DesplazaTextura } from './desplaza_textura'
import { Espejo } from './espejo'
import { Gusanos } from './gusanos'
import { HumoNegro } from './humo_negro'
import { Lampara } from './lampara'
import { MarcaCabeza } from './marca_cabeza'
import { Monitor } from './monitor'
import { Papel } from './papel'
import { Pegado } from './pegado'
import { Pisadas } from './pisadas'
import { PisoElectrico } from './piso_electrico'
import { Pollitos } from './pollitos'
import { PuertaPlegadiza } from './puerta_plegadiza'
import { PuntoItem, PuntoRadar } from './punto_radar'
import { PonerHzd } from './puthzd'
import { Raton } from './raton'
import { ReparteItems } from './reparte_items'
import { Rompible } from './rompible'
import { Silla } from './silla'
import { SinDibujo } from './sin_dibujo'
import { SonidoAmbiente } from './sonido_ambiente'
import { SonidoMovimiento } from './sonido_movimiento'
import { Tambor, Tambor2 } from './tambor'
import type { ClaseExtra } from './tipos'
import { VaporesDelScript } from './vapores_guion'
import { Vidrio } from './vidrio'
import { Zambullida } from './zambullida'

/**
 * `satisfies` checks each row against ClaseExtra but keeps the literal keys, from which TipoExtra
 * is read; a plain Record annotation would widen them to string. Several names may share one
 * class, as EMITTER and BLINKTEX do with Brillos.
 */
const FILAS = {
  GLASS: Vidrio,
  CHAIR: Silla,
  MONITOR1: Monitor,
  PAPER: Papel,
  BREAK_OBJECT: Rompible,
  DRUMCAN: Tambor,
  DRUMCAN2: Tambor2,
  TEXTURE: Lampara,
  PUTHZD: PonerHzd,
  BLOOD_POOL: Charcos,
  BLOOD_POOL2: CharcoQueCrece,
  BUBBLE: Burbujas,
  BUB_D_SN: Zambullida,
  ENV_SOUND: SonidoAmbiente,
  HIYOKO: Pollitos,
  UJI: Gusanos,
  DUCTMOUSE: Raton,
  ASIATOKUN: Pisadas,
  REDALERT: AlarmaRoja,
  SMOKE: VaporesDelScript,
  ELECFLOOR: PisoElectrico,
  FLR_SPA: ChispasPiso,
  WALLSPARK: ChispasPared,
  DEATHSPARK: ChispasMuerte,
  EMITTER: Brillos,
  BLINKTEX: Brillos,
  SMKTRGT: CañosVapor,
  BLACKSMOKE: HumoNegro,
  TEXSCROLL: DesplazaTextura,
  MOTIONSE: SonidoMovimiento,
  DOOR2: PuertaPlegadiza,
  MIRROR: Espejo,
  BELONG: Pegado,
  SCN_MARK: MarcaCabeza,
  RADARPOINT: PuntoRadar,
  ITEM_DOT: PuntoItem,
  KEY_ITEM: ReparteItems,
  ELEVCROW: Cuervos,
  MOSAIC: SinDibujo,
  '9FFD_2ND': SinDibujo,
  '2D0A_2ND': SinDibujo,
  TOBCNT: SinDibujo,
} satisfies Record<string, ClaseExtra>
/**
 * Covers the rows above alone: a kind that sumarClases adds at run time is a plain string to the
 * compiler.
 */
export type TipoExtra = keyof typeof FILAS

/**
 * Starts as a copy of the rows and can grow. As a Map it finds nothing under a name such as
 * 'constructor', where a plain object would hand out an inherited member.
 */
export const CLASES = new Map<string, ClaseExtra>(Object.entries(FILAS))

/**
 * The same set object goes out below under a read-only type, so names added later show up for
 * whoever already holds it.
 */
const tipos = new Set(CLASES.keys())
/** The types that the manager takes. */
export const TIPOS_EXTRA: ReadonlySet<string> = tipos

/** Kinds of other components join when those load; they replace a kind of the same name. */
export function sumarClases(filas: Record<string, ClaseExtra>): void {
  for (const [tipo, clase] of Object.entries(filas)) {
    // Map and set change together: a name in CLASES alone would be missing from TIPOS_EXTRA. For a
    // known name the map takes the new class and the set stays as it was.
    CLASES.set(tipo, clase)
    tipos.add(tipo)
  }
}
