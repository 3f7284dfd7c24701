// What people type and paste into fields, and what it means to them.
import type { Dice } from 'tavrin-common/actions/testing/road/Dice';

const SIGNS = { 'en-US': ['.', ','], 'de-DE': [',', '.'] } as const;
export type Language = keyof typeof SIGNS;
export const LANGUAGES = Object.keys(SIGNS) as Language[];

const HOURS = [
  'ServiceAssignmentReportedTime.LaborRunTimeHrs',
  'ServiceAssignmentReportedTime.TravelTimeHrs',
];
const WORDS = [
  'abc',
  'Größe 12',
  ' two  words ',
  '12/7',
  'ΩÅ',
  '<b>&amp;',
  "O'Neill",
  '%_',
  '1.5',
  '4 711',
  '+49 170 1234567',
  '555 123 4567',
];
const HOSTILE = [
  '1e5',
  '1:30',
  '12,5',
  '12.5',
  '1.250,5',
  '1,250.5',
  '-5',
  '1.',
  ',5',
  '1..2',
  '1,2,3',
  '12 pcs',
  '99999999999999',
  '0x1f',
  '1.5.',
  '٣',
  '--1',
  '0012',
  '7 ',
];

/** A number as people write it, or a slip of the keys. */
function numberText(dice: Dice, language: Language): string {
  if (dice.chance(0.5)) return dice.pick(HOSTILE);
  if (dice.chance(0.2))
    return Array.from({ length: 1 + dice.below(6) }, () => dice.pick([...'0123456789.,-: e'])).join('');
  const number = dice.below(dice.pick([10, 100, 100_000])) / dice.pick([1, 1, 10, 100]);
  return number.toLocaleString(language, { useGrouping: dice.chance(0.3) });
}
export const textFor = (dice: Dice, language: Language, isNumber: boolean): string =>
  isNumber ? numberText(dice, language) : dice.pick(WORDS);

/** The number that a text says to people of that language; undefined: none, so that its field must refuse it. */
function numberIn(text: string, language: Language): number | undefined {
  const [decimal, group] = SIGNS[language];
  const plain = text.trim();
  if (!/\d/.test(plain)) return undefined;
  const inGroups = (one: string, other: string): RegExp =>
    new RegExp(`^-?[1-9]\\d{0,2}([${one}]\\d{3})+([${other}]\\d*)?$`);
  if (inGroups(group, decimal).test(plain)) return Number(plain.replaceAll(group, '').replace(decimal, '.'));
  if (/^-?\d*[.,]?\d*$/.test(plain)) return Number(plain.replace(',', '.'));
  // Written as the others do, which leaves no doubt.
  if (inGroups(decimal, group).test(plain)) return Number(plain.replaceAll(decimal, '').replace(group, '.'));
  return undefined;
}
function hoursIn(text: string): number | undefined {
  const [, hours = '', minutes = ''] = /^(\d*)[.,:]?(\d{0,2})$/.exec(text.trim()) ?? [];
  return hours + minutes === '' ? undefined : Number(hours) + Number(minutes.padEnd(2, '0')) / 60;
}
/** What the office has to get when a field shows this text. */
export function meaningOf(text: string, column: string, isNumber: boolean, language: Language): unknown {
  if (!text) return '';
  if (!isNumber) return text;
  return HOURS.includes(column) ? hoursIn(text) : numberIn(text, language);
}
/** Whether both texts mean the same number: a field that is left writes "1:50" of "1.50" hours, and "1250" of "1,250". */
export function isSameNumber(one: string, other: string, column: string, language: Language): boolean {
  const meant = meaningOf(one, column, true, language);
  return meant !== undefined && meant === meaningOf(other, column, true, language);
}
