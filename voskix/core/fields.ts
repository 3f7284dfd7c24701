// The fields of a part of the page, and what they hold.
import $ from 'jquery';
import { plainNumeral, type Signs } from '../locale/parseNumber';
import { FIELDS } from './focus';
import { equals } from './objects';

/** A field, also where the control that makes it one has not started yet. */
const DRAWN_FIELDS = `${FIELDS}, .editor`;
export const fieldsIn = (part: ParentNode): Element[] => [...part.querySelectorAll(DRAWN_FIELDS)];

/** The field that stands for another one in a second drawing of its place. */
export function counterpart(field: Element, own: ParentNode, other: ParentNode): Element | undefined {
  for (const attributes of [['name', 'class'], ['name']]) {
    const nameOf = (each: Element): string =>
      [each.localName, ...attributes.map((name) => each.getAttribute(name))].join();
    const [mine, theirs] = [own, other].map((part) =>
      fieldsIn(part).filter((each) => nameOf(each) === nameOf(field)),
    );
    // A class may tell of a value, and a field may be drawn for some values only.
    if (mine?.length === theirs?.length) return theirs?.[mine?.indexOf(field) ?? -1];
  }
  return undefined;
}

const isTicked = (field: Element): field is HTMLInputElement =>
  field instanceof HTMLInputElement && /^(?:checkbox|radio)$/.test(field.type);
const isTyped = (field: Element): field is HTMLInputElement | HTMLTextAreaElement =>
  field instanceof HTMLInputElement || field instanceof HTMLTextAreaElement;
const chosenIn = (field: HTMLSelectElement): string[] => [...field.selectedOptions].map(({ value }) => value);

/** What a field holds: its text, whether it is ticked, or all that is chosen where several can be. */
export function contentOf(field: Element): string | boolean | string[] {
  if (field instanceof HTMLSelectElement) return field.multiple ? chosenIn(field) : field.value;
  if (isTicked(field)) return field.checked;
  return isTyped(field) ? field.value : field.innerHTML;
}

/** The signs in numbers that programs write. */
const OF_PROGRAMS: Signs = { decimal: '.', group: '' };

/** Whether two fields hold the same. A record writes a number as programs do, and whoever types it as the culture does. */
export function holdsSame(one: Element, other: Element): boolean {
  const [mine, theirs] = [contentOf(one), contentOf(other)];
  if (equals(mine, theirs)) return true;
  if (!isTyped(one) || typeof mine !== 'string' || typeof theirs !== 'string') return false;
  const isNumber = one.matches('[type="number"], .is-number-mask');
  const read = (text: string, signs: Signs): string | undefined => {
    const numeral = plainNumeral(text, { ...signs, allowUnit: false });
    // In a text, such as a version, "1.10" is not "1.1".
    return isNumber ? numeral?.replace(/(\.\d*?)0+$/, '$1').replace(/\.$/, '') : numeral;
  };
  const typed = read(mine, one.type === 'number' ? OF_PROGRAMS : {});
  // No program writes a comma: the page has written the number as the culture does.
  return typed !== undefined && typed === read(theirs, theirs.includes(',') ? {} : OF_PROGRAMS);
}

/** Gives a field what another one holds. */
export function fill(field: Element, from: Element): void {
  if (field instanceof HTMLSelectElement && from instanceof HTMLSelectElement) {
    const [chosen, offered] = [
      new Set(chosenIn(from)),
      new Set([...field.options].map(({ value }) => value)),
    ];
    for (const option of from.selectedOptions)
      if (!offered.has(option.value)) field.append(option.cloneNode(true));
    for (const option of field.options) option.selected = chosen.has(option.value);
    // Its control may have started already.
    $(field).triggerHandler('updated');
  } else if (isTicked(field) && isTicked(from)) field.checked = from.checked;
  else if (!isTyped(field)) field.replaceChildren(...from.childNodes);
  else if (field.type === 'file') (field as HTMLInputElement).files = (from as HTMLInputElement).files;
  else if (isTyped(from)) field.value = from.value;
  // A slider begins with what its markup says.
  if (field.matches('.slider')) field.setAttribute('value', String(contentOf(from)));
}
