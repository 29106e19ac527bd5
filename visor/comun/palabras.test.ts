/*
 * Guards the word table against two names sharing a number, and against numbers that differ from
 * the hash of their word.
 */
import { expect, test } from 'vitest'
import { strcode } from './hash'
import { PALABRA } from './palabras'

test('each word stands once, and those that we know hash to their number', () => {
  const numeros = Object.values(PALABRA)
  expect(numeros.filter((n, i) => numeros.indexOf(n) !== i)).toEqual([])
  const conocidas =
    `KILL LEAVE ON OFF START STOP OPEN CLOSE MOTION GO_MOTION MOVE RUN_MOVE TURN STANCE VOICE MODE OPERATION END
    POSITION PADOFF PADON SLOW TABAKO TEX LOOP CHANGE PLAY SE_ON SE_OFF BULLET_ON BULLET_OFF DESTROY CRASH
    PLUS GOAL VROVER VOICEOVER CLEAR CONTINUE`.split(/\s+/)
  const tabla: Record<string, number> = PALABRA
  // A word missing from the table gives undefined, so it is listed as well.
  expect(conocidas.filter(p => tabla[p] !== strcode(p.toLowerCase()))).toEqual([])
})
