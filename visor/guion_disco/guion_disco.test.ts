/*
 * Loads small scripts through a faked `fetch` and compares what the room's callbacks hear. `guion`
 * builds the interpreter together with `oido`, a list to which each callback adds its name and
 * arguments in order of arrival. The tests then run a procedure directly, tick the script, or fire
 * a trap, and read that list.
 */
import { expect, test, vi } from 'vitest'
import { GuionDisco } from '.'

vi.spyOn(console, 'warn').mockImplementation(() => {})

const opt = (o: string, ...v: unknown[]) => ({ opt: o, v })
const ord = (cmd: string, ...args: unknown[]) => ({ cmd, args })

async function guion(doc: object, vars = {}) {
  // Only this one address answers; any other gets a 404, which the last test relies on.
  vi.stubGlobal('fetch', async (url: string) =>
    url === 'x/g.json' ? Response.json({ main: [], procs: {}, ...doc }) : new Response('', { status: 404 }),
  )
  const oido: unknown[][] = []
  const cuando =
    (que: string) =>
    (...v: unknown[]) =>
      void oido.push([que, ...v])
  const sala = {
    ...{ chara: cuando('chara'), mesg: cuando('mesg'), se: cuando('se'), pad: cuando('pad') },
    ...{
      camara: cuando('camara'),
      camaraCmd: cuando('orden'),
      musica: cuando('musica'),
      menu: cuando('menu'),
    },
  }
  return { g: await GuionDisco.cargar('x/g.json', vars, sala), oido }
}

test('a script speaks to its room in the room’s own terms', async () => {
  const procs = {
    '00ff': [
      {
        ...ord('chara', { id: 1 }, { id: 7 }, opt('c', { id: 0x21ca }), opt('e', { proc: 3 })),
        tipo: 'BELONG',
      },
      ord('mesg', { id: 0xed86 }, { id: 0xa6f9 }, 5),
      ord('pad', opt('r')),
      ord('pad', opt('s')),
      ord('sound', opt('e', 0, 63, 44)),
      ord('sound', opt('b', 1, 2), opt('n')),
      ord('camera', opt('s', 4, 0, 0, 0, 1, 2, 3, 4, 5, 6, 0)),
      ord('menu', opt('m', 0)),
    ],
  }
  const { g, oido } = await guion({ procs })
  // 'ff' finds the procedure written as '00ff', since both are read as the same number.
  g.correr('ff')
  expect(oido.filter(([que]) => que !== 'orden')).toEqual([
    ['chara', 'BELONG', 7, { c: [0x21ca], e: [{ proc: 3 }] }],
    ['mesg', 0xed86, 0xa6f9, [5]],
    ['pad', true],
    ['pad', false],
    ['se', 44],
    ['musica', { b: [1, 2], n: true }],
    ['camara', [1, 2, 3], [4, 5, 6]],
    ['menu', { m: [0] }],
  ])
  // One `camera` statement calls two callbacks, the shot and then the whole order, which makes
  // nine entries from eight statements.
  expect(oido.find(([que]) => que === 'orden')?.[1]).toMatchObject({ s: { id: 4 } })
  g.correr('not a number')
  expect(oido).toHaveLength(9)
})

test('begins with its first tick, waits in ticks, and hears who walks where', async () => {
  const di = (n: number) => [ord('sound', opt('e', 0, 0, n))]
  const { g, oido } = await guion({
    main: [...di(1), ord('delay', opt('t', 3), opt('p', { proc: 2 }))],
    procs: { '0002': di(2), '0003': di(3) },
  })
  const suenan = () => oido.splice(0).map(o => o[1])
  // Loading runs nothing: `main` waits for the first `cuadro`.
  expect(suenan()).toEqual([])
  const ticks = Array.from({ length: 5 }, () => {
    g.cuadro()
    return suenan()
  })
  expect(ticks.flat()).toEqual([1, 2])
  expect(ticks[0]).toEqual([1])

  g.atarTrampas([
    { zona: 10, chara: 0x21ca, ev: 0x0dd2, proc: '3' },
    { zona: 10, proc: 'none' },
  ])
  // The arguments are zone, event, actor, unlike the order in the entries above. Each of these
  // three calls has one of them wrong, and none may start the procedure.
  g.trampa(10, 0xd5cc, 0x21ca)
  g.trampa(11, 0x0dd2, 0x21ca)
  g.trampa(10, 0x0dd2, 0x1111)
  expect(suenan()).toEqual([])
  g.trampa(10, 0x0dd2, 0x21ca)
  expect(suenan()).toEqual([3])
})

test('what isn’t there is told to whoever wanted it', async () => {
  await guion({})
  const sala = {} as Parameters<typeof GuionDisco.cargar>[2]
  await expect(GuionDisco.cargar('x/other.json', {}, sala)).rejects.toThrow('404')
})
