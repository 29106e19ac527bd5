/*
 * Checks the script interpreter by building small scripts as plain objects, running them and
 * reading variables back. The helpers below make the statement and expression forms that
 * leerDocumento takes, and correr turns them into a stage whose main has already run. Order of
 * execution is recorded as decimal digits in one global word, so a single number tells what ran
 * and when. Time passes only where a test calls update. The tables before the script tests cover
 * memory and operators by themselves, and the later ones cover radio, contacts and argument
 * values.
 */
import { afterEach, describe, expect, test, vi } from 'vitest'
import { almacenFalso } from '../comun/almacen_falso'
import {
  type Argumento,
  exprZSL,
  Guion,
  HASH,
  type Item,
  leerDocumento,
  MemoriaRadio,
  TablaRadio,
  VarsZSL,
} from '.'

const v = (n: string) => ({ var: `$${n}` })
const op = (n: number) => ({ op: n })
const opt = (letra: string, ...valores: unknown[]) => ({ opt: letra, v: valores })
const bloque = (...s: unknown[]) => ({ bloque: s })
const cmd = (nombre: string, ...args: unknown[]) => ({ cmd: nombre, args })
/** `$w:G0100 = $w:G0100 * 10 + n`: the order of what ran, read as digits. */
const nota = (n: number) => ({ eval: [v('w:G0100'), v('w:G0100'), 10, op(6), n, op(4), op(20)] })

/** A stage whose `main` has run. */
function correr(main: unknown[], procs: Record<string, unknown> = {}, opciones = {}): Guion {
  // The script has to be assigned before correrMain, which takes main and its procedures from it.
  const g = new Guion(opciones)
  g.script = leerDocumento({ main, procs })
  g.correrMain()
  return g
}
/**
 * Reads a signed 16-bit word, so four digits fit, while five can pass 32767 and wrap.
 */
const orden = (g: Guion) => g.vars.get('$w:G0100')

afterEach(() => vi.restoreAllMocks())

// 40000 is 0x9C40: 's' reads it unsigned, 'w' extends its sign to 40000 - 65536 = -25536. For
// flags a nonzero value sets one bit, so bit 3 gives 8, and a bit above 7 writes nothing. At Gffff
// only the low byte 0x34 of 0x1234 has room; the others fall past the buffer.
test.each<[nombre: string, valor: number, lee: string, espera: number]>([
  ['$w:L000a', 40000, '$w:L000a', -25536],
  ['$w:L000a', 40000, '$s:L000a', 40000],
  ['$i:G0010', -1, '$b:G0010', 255],
  ['$i:G0010', -2, '$i:G0010', -2],
  ['$p:G0010', -1, '$c:G0011', 255],
  ['$f:G0001.3', 5, '$b:G0001', 8],
  ['$f:G0001.3', 5, '$f:G0001', 0],
  ['$f:G0001.9', 1, '$i:G0000', 0],
  ['$x:G0001', 5, '$b:G0001', 0],
  ['$b:g0001', 5, '$b:G0001', 0],
  ['$w:LFFFF', 5, '$w:LFFFF', 0],
  ['$i:Gffff', 0x1234, '$b:Gffff', 0x34],
])('%s = %i makes %s read %i', (nombre, valor, lee, espera) => {
  const vars = new VarsZSL()
  vars.set(nombre, valor)
  expect(vars.get(lee)).toBe(espera)
})

test('an image lists the bytes that are not zero, and ignores what lies past the buffers', () => {
  const vars = new VarsZSL()
  // Leaves four bytes at 255, so the export below also proves that loading clears what was there
  // before.
  vars.set('$i:G0000', -1)
  // The pair with value 0 is stored but not exported. Offsets 70000 and 600 lie past 65536 and 512
  // bytes, and -1 and 0.5 are no valid index of a typed array, so those writes vanish.
  vars.cargar({
    g: [
      [3, 0],
      [5, 7],
      [70000, 1],
      [-1, 1],
      [0.5, 1],
    ],
    l: [[600, 9]],
  })
  expect(vars.exportar()).toEqual({ g: [[5, 7]], l: [] })
})

const MAX = 0x7fffffff
// Codes 1 to 3 use only the second operand; the first is a placeholder. Results wrap to 32 bits:
// 0x10001 squared is 0x100020001, which keeps 0x20001. Division cuts toward zero, and dividing by
// zero gives 0. Code 19 is logical: 4 and 2 share no bit, yet the answer is 1.
test.each<[codigo: number, a: number, b: number, espera: number]>([
  [1, 0, 5, -5],
  [2, 0, 5, 0],
  [2, 0, 0, 1],
  [3, 0, 5, -6],
  [4, MAX, 1, -MAX - 1],
  [5, -MAX - 1, 1, MAX],
  [6, 0x10001, 0x10001, 0x20001],
  [7, -7, 2, -3],
  [7, 3, 0, 0],
  [8, -7, 2, -1],
  [8, 7, 0, 0],
  [9, 4, 4, 1],
  [10, 4, 4, 0],
  [11, -1, 0, 1],
  [12, 1, 0, 0],
  [13, 1, 0, 1],
  [14, -1, 0, 0],
  [15, 5, 2, 7],
  [16, 6, 3, 2],
  [17, 6, 3, 5],
  [18, 0, 3, 1],
  [19, 4, 0, 0],
  [19, 4, 2, 1],
  [99, 4, 2, 0],
])('operator %i of %i and %i is %i', (codigo, a, b, espera) => {
  expect(exprZSL(new VarsZSL(), [a, b, op(codigo)])).toBe(espera)
})

// The nested sum gives 7, and 2 * 7 = 14 shows that the outer 2 survived it. The text '12' adds
// nothing, so 0 + 1 = 1.
test.each<[que: string, items: Item[], espera: number]>([
  ['an assignment answers its value', [v('w:G0200'), 7, op(20), op(0), 1], 7],
  ['a unary operator without a placeholder', [5, op(2)], 0],
  ['a nested expression works above the outer one', [2, { expr: [3, 4, op(4)] }, op(6)], 14],
  ['an assignment to what is no variable', [3, 9, op(20)], 9],
  ['a text counts as 0', ['12', 1, op(4)], 1],
  ['nothing', [], 0],
])('%s', (_, items, espera) => {
  expect(exprZSL(new VarsZSL(), items)).toBe(espera)
})

// The call to 0x1053d finds '053d', its low 16 bits in hex. There {arg: 0} is the number of
// arguments and counting starts at 1 for the values, so 2 * 10 + 5 = 25. In foreach a return ends
// just the current round: 1, 2 and 3 are noted, 9 is not.
test.each<[que: string, main: unknown[], espera: number, procs?: Record<string, unknown>]>([
  [
    'if takes the first true branch',
    [cmd('if', 0, bloque(nota(1)), opt('i', 1, bloque(nota(2))), opt('e', bloque(nota(3))))],
    2,
  ],
  [
    'else before an else-if ends the statement',
    [cmd('if', 0, bloque(nota(1)), opt('e', bloque(nota(3))), opt('i', 1, bloque(nota(2))))],
    3,
  ],
  [
    'a call passes its arguments',
    [{ call: 0x1053d, args: [4, 5] }],
    25,
    { '053d': [nota(0), { eval: [v('w:G0100'), { arg: 0 }, 10, op(6), { arg: 2 }, op(4), op(20)] }] },
  ],
  ['a missing procedure does nothing', [{ call: 7, args: [] }, nota(1)], 1],
  [
    'return ends the procedure, not its caller',
    [{ call: 1, args: [] }, nota(3)],
    13,
    { '0001': [nota(1), cmd('if', 1, bloque(cmd('return'))), nota(2)] },
  ],
  [
    'foreach runs its body once for each value',
    [
      cmd(
        'foreach',
        1,
        2,
        3,
        opt(
          'd',
          bloque(
            { eval: [v('w:G0100'), v('w:G0100'), 10, op(6), { arg: 1 }, op(4), op(20)] },
            cmd('if', 1, bloque(cmd('return'))),
            nota(9),
          ),
        ),
      ),
    ],
    123,
  ],
  ['a command that nobody knows is skipped', [cmd('constructor', 1), cmd('chara', { id: 5 }), nota(1)], 1],
  ['what is no statement is skipped', [null, 5, {}, [], nota(1)], 1],
])('%s', (_, main, espera, procs) => {
  expect(orden(correr(main, procs))).toBe(espera)
})

test('nesting ends at 64 blocks, and the interpreter stays usable', () => {
  // The procedure counts itself and then calls itself without end, so only the depth limit stops
  // it.
  const g = correr([{ call: 1, args: [] }], {
    '0001': [{ eval: [v('w:G0102'), v('w:G0102'), 1, op(4), op(20)] }, { call: 1, args: [] }],
  })
  expect(g.vars.get('$w:G0102')).toBe(63)
  // Depth must come back to 0 even after a refused call, or later runs would have fewer levels
  // left.
  expect(g.prof).toBe(0)
})

test('the last option of a letter counts', () => {
  const g = correr([cmd('delay', opt('t', 1), opt('p', { proc: 1 }), opt('p', { proc: 2 }))], {
    '0001': [nota(1)],
    '0002': [nota(2)],
  })
  g.update(0.1)
  expect(orden(g)).toBe(2)
})

test('delays run by due tick, then as queued, those queued meanwhile included', () => {
  const espera = (t: number, ...s: unknown[]) => cmd('delay', opt('t', t), opt('e', bloque(...s)))
  // The inner delay is queued at tick 2 and due at 2 + 1 = 3, behind the one already waiting for
  // tick 3, hence 4 after 3. The delay of 0 leaves no 9 among the digits.
  const g = correr([
    espera(3, nota(3)),
    espera(2, nota(1), espera(1, nota(4))),
    espera(2, nota(2)),
    espera(0, nota(9)),
  ])
  g.update(2)
  expect(g.t).toBe(7)
  expect(orden(g)).toBe(1234)
  // Two seconds took the clock only to 7, yet this 1/60 s moves it on to 8: a long update does not
  // count in full.
  g.update(1 / 60)
  expect(g.t).toBe(8)
})

test('a restart begins main anew with nothing left of the run before', () => {
  const reinicio = vi.fn()
  // The counter outlives the restart: it is 1 in the first round, which restarts, and 2 in the
  // second, which goes on to note 2.
  const g = correr(
    [
      { eval: [v('w:G0102'), v('w:G0102'), 1, op(4), op(20)] },
      cmd('trap', { id: 5 }, { id: HASH.TODO }, { id: HASH.TODO }, bloque(nota(1))),
      cmd('if', { expr: [v('w:G0102'), 1, op(9)] }, bloque(cmd('restart'))),
      nota(2),
    ],
    {},
    { reinicio },
  )
  expect(reinicio).toHaveBeenCalledOnce()
  expect(orden(g)).toBe(2)
  // The trap was set in both rounds, but one answer means that the first round's was dropped. It
  // notes 1 after the 2, giving 21.
  expect(g.trampa(5)).toBe(1)
  expect(orden(g)).toBe(21)
  expect(g.trampa(6)).toBe(0)
})

test('a main that always restarts ends after eight rounds', () => {
  const reinicio = vi.fn()
  correr([cmd('restart')], {}, { reinicio })
  expect(reinicio).toHaveBeenCalledTimes(8)
})

test('a failure outside the script leaves the script running', () => {
  // Keeps the expected warning out of the test output.
  vi.spyOn(console, 'warn').mockImplementation(() => null)
  const sonido = () => {
    throw new Error('no sound')
  }
  expect(orden(correr([cmd('sound', opt('s', 5)), nota(1)], {}, { sonido }))).toBe(1)
})

describe('radio', () => {
  const F = 30005

  test('a frequency has one entry, and a full table refuses the ninth', () => {
    const avisos = vi.spyOn(console, 'warn').mockImplementation(() => null)
    const t = new TablaRadio()
    t.poner(F, 3)
    t.poner(F, 5)
    // Seven more frequencies fill the eight places, since the second value for F replaced the
    // first.
    for (let i = 1; i < 8; i++) t.poner(F + i, i)
    expect(avisos).not.toHaveBeenCalled()
    t.poner(F + 8, 8)
    expect(avisos).toHaveBeenCalledOnce()
    expect([t.code(F), t.code(F + 7), t.code(F + 8)]).toEqual([5, 7, -1])
    // A code of -1 frees the place, so the frequency refused before now fits.
    t.poner(F, -1)
    t.poner(F + 8, 8)
    expect([t.code(F), t.code(F + 8)]).toEqual([-1, 8])
  })

  test('answers of a zone come before those of the stage until it is left', () => {
    const radio = (...x: unknown[]) => cmd('radio', ...x)
    const g = correr([
      radio(opt('b', F, 5)),
      radio(opt('o', { id: HASH.ENTRAR }, F, 9)),
      radio(opt('e'), opt('d')),
    ])
    expect(g.codigoDe(F)).toBe(9)
    expect(g.radioOff).toBe(false)
    // Leaving the zone uncovers the stage's own answer, which entering had hidden but not
    // overwritten.
    g.comando({ cmd: 'radio', args: [{ opt: 'o', v: [{ id: HASH.SALIR }, F] }] }, [], '')
    expect(g.codigoDe(F)).toBe(5)
  })

  test('closing after a call runs the callback, closing without one does not', () => {
    const g = correr([cmd('radio', opt('p', { proc: 1 }))], {
      '0001': [{ eval: [v('w:G0100'), { arg: 1 }, op(20)] }],
    })
    g.alCerrarVocast(0xf, F)
    expect(orden(g)).toBe(0)
    // The callback receives 2 for 0x12, whereas 0xf above did not run it at all.
    g.alCerrarVocast(0x12, F)
    expect(orden(g)).toBe(2)
  })

  test('contacts: sixteen at most, renamed, removed by the name "clear"', () => {
    const m = new MemoriaRadio()
    for (let i = 0; i < 20; i++) m.poner(F + i, `c${i}`)
    // Renaming works in a full list, because F is already in it and needs no new place.
    m.poner(F, 'Mirta')
    m.marcar(F + 2)
    expect([m.lista.length, m.lista[0].nombre, m.actual]).toEqual([16, 'Mirta', 2])
    // Clearing an unknown frequency neither removes a contact nor adds one named "clear".
    m.poner(99, 'clear')
    m.poner(F, 'clear')
    // Removing the first contact moves the others up, and the mark goes back to 0 instead of
    // following its contact.
    expect([m.lista.length, m.lista[0].nombre, m.actual]).toEqual([15, 'c1', 0])
  })

  // Broken JSON or a wrong shape must give an empty list, not an exception; a frequency stored as
  // text drops its contact.
  test.each([
    ['{"lista":[{"freq":5,"nombre":"a"}],"actual":0}', 1],
    ['{"lista":[{"freq":"5"}],"actual":0}', 0],
    ['{"lista":{"length":3}}', 0],
    ['[1]', 0],
    ['{', 0],
  ])('a stored memory %s has %i contacts', (texto, n) => {
    vi.stubGlobal('localStorage', { ...almacenFalso(), getItem: () => texto })
    expect(new MemoriaRadio().lista).toHaveLength(n)
    vi.unstubAllGlobals()
  })
})

test('arguments of every form have their value', () => {
  const vars = new VarsZSL()
  vars.set('$w:G0100', 6)
  const g = new Guion({ vars })
  // With the arguments [8, 9], index 0 gives their count, 2 gives the second value and 3, past the
  // end, gives 0. The number 2 ** 31 wraps to its negative.
  const formas: [Argumento | undefined, unknown][] = [
    [2 ** 31, -(2 ** 31)],
    ['texto', 'texto'],
    [{ var: '$w:G0100' }, 6],
    [{ arg: 0 }, 2],
    [{ arg: 2 }, 9],
    [{ arg: 3 }, 0],
    [{ id: 0xc356 }, 0xc356],
    [{ proc: 7 }, 7],
    [{ str: 'bombas' }, 'bombas'],
    [{ opt: 'a', v: [1] }, 0],
    [null, 0],
    [undefined, 0],
  ]
  expect(formas.map(([x]) => g.v(x, [8, 9]))).toEqual(formas.map(f => f[1]))
})
