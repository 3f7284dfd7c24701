import $ from 'jquery';
import { escapeHTML } from './escape';

export interface AutomationAttribute {
  name: string;
  /** The value: a text, or a function of the control that gives one. */
  value: unknown;
}
export type AutomationAttributes = AutomationAttribute | readonly AutomationAttribute[] | null;

const listOf = (attributes: AutomationAttributes | undefined) =>
  [attributes ?? []].flat() as AutomationAttribute[];

function textOf({ value }: AutomationAttribute, owner: unknown, suffix?: string): string {
  const text = String(typeof value === 'function' ? value(owner) : value);
  return suffix ? `${text}-${suffix}` : text;
}

/** The automation attributes of one part of a control, as a record of texts. */
export function attributeValues(
  owner: unknown,
  attributes: AutomationAttributes | undefined,
  suffix?: string,
): Record<string, string> {
  return Object.fromEntries(listOf(attributes).map((each) => [each.name, textOf(each, owner, suffix)]));
}

/** Writes the automation attributes of a control onto one of its parts, which the suffix names. */
export function addAttributes(
  part: JQuery | Element | null | undefined,
  owner: unknown,
  attributes: AutomationAttributes | undefined,
  suffix?: string,
): void {
  $(part ?? []).attr(attributeValues(owner, attributes, suffix));
}

/** The automation attributes as text, for markup that is written in one piece. */
export function stringAttributes(
  owner: unknown,
  attributes: AutomationAttributes | undefined,
  suffix?: string,
): string {
  const ending = Array.isArray(attributes) ? suffix : suffix?.toLowerCase();
  return listOf(attributes)
    .map((each) => ` ${each.name}="${escapeHTML(textOf(each, owner, ending))}"`)
    .join('');
}

/** The value that `addAttributes` writes for a name, if the settings have one. */
export function getAttribute(
  owner: unknown,
  name: string,
  attributes: AutomationAttributes | undefined,
): string | undefined {
  const found = listOf(attributes).find((each) => each.name === name);
  return found && textOf(found, owner);
}
