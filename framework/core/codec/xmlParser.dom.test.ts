/*
 * Runs XML text through both parser steps, as callers would, and checks the resulting records and
 * the refusals.
 */
import { expect, test } from 'vitest';
import { xmlParser } from './xmlParser';

const json = (text: string) => xmlParser.xmlToJson(xmlParser.textToXml(text));

test('elements, attributes and texts become members, repeated ones a list', () => {
  expect(json('<d a="1"><!-- x --><f>one</f><f/><g><![CDATA[<2>]]></g></d>')).toEqual({
    d: { '@attributes': { a: '1' }, f: [{ '#text': 'one' }, {}], g: { '#text': '<2>' } },
  });
});

// Assigning to a key `__proto__` would set the prototype instead; `Object.fromEntries` defines an
// own member.
test('a member named like the prototype is only data', () => {
  expect(Object.hasOwn(json('<__proto__><x/></__proto__>'), '__proto__')).toBe(true);
});

test.each(['', 'text', '<a><b></a>'])('%j is refused', (text) => {
  expect(() => json(text)).toThrow('Error parsing XML string');
});
