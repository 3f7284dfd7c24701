/*
 * Checks the guarding of formulas, the telling of codes from numbers, and the text of whole files,
 * by tables of inputs and results.
 */
import { expect, test } from 'vitest';
import { type CsvSeparator, csvOf, csvOptionsOf, guardFormula, isCode } from './csv';

// '-1-1' begins like a number, but a second minus can't be part of one.
test.each(['=SUM(A1)', '+cmd|x', '-2+3', '@A1', '-1-1', '=5'])('%s is guarded', (text) => {
  expect(guardFormula(text)).toBe(`'${text}'`);
});
test.each(['=', '-', '-5', '+5', '-1,234.50', '-$5.00', '-1.234,5 €', '-12 %', 'a=b'])('%s stays', (text) => {
  expect(guardFormula(text)).toBe(text);
});

test.each(['00123', '01067', '+491711234567', '1234567890123456', '12E4', '10-12'])(
  '%s is a name',
  (text) => {
    expect(isCode(text)).toBe(true);
  },
);
test.each(['0', '0.5', '-1,234.50', '+5', '3/4/2026', 'Pump 1', ''])('"%s" is none', (text) => {
  expect(isCode(text)).toBe(false);
});

// A cell beyond ASCII makes the file UTF-16: the tab then replaces ';' and no first line is
// written. With flexUtf8 off, a byte-order mark leads instead.
test.each<[CsvSeparator | undefined, string, string, boolean]>([
  [undefined, 'a "b"\r\nc ', '"sep=,"\n"a ""b"" c","2"', false],
  ['sep=;', 'a', '"sep=;"\n"a";"2"', false],
  ['"', 'a', '"sep=,"\n"a","2"', false],
  ['0', 'a', '"sep=,"\n"a","2"', false],
  [{ firstLine: 'FALSE', char: '|' }, 'a', '"a"|"2"', false],
  [';', 'é', '"é"\t"2"', true],
  [{ flexChar: 0 }, 'é', '"é","2"', true],
  [{ flexUtf8: false, char: ';' }, 'é', '\ufeff"sep=;"\n"é";"2"', false],
  [{ flexUtf8: null }, 'é', '\ufeff"é","2"', false],
])('the separator %j', (separator, cell, text, isUtf16) => {
  expect(csvOf([[cell, '2']], csvOptionsOf(separator))).toEqual({ text, isUtf16 });
});
