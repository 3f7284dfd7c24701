// The automation attributes of the list and its items.
import $ from 'jquery';
import { type AutomationAttributes, addAttributes } from '../../core/attributes';
import { withEnding } from './entries';
import type { ListBuilder } from './ListBuilder';

/**
 * Bounds the search for a free number, so it ends even if all the candidates are taken.
 */
const MOST_CANDIDATES = 1000;

export function getLvAutomationAttributes(
  this: ListBuilder,
  suffix?: string,
): AutomationAttributes | undefined {
  return suffix ? withEnding(this, this.settings.attributes, suffix) : undefined;
}

/** Gives an added item the first number that no other one carries. */
export function updateLvAutomationAttributes(this: ListBuilder, item: JQuery | HTMLElement): void {
  // The item is already in the list. If the items numbered 0, 1 and 2 lose the first and gain a
  // new one, the length is 3 again and the search starts at 2, which is taken, so the new item
  // gets 3.
  const first = this.items.length - 1;
  const candidate = (count: number) => this.getLvAutomationAttributes(`-listbuilder-listview-item-${count}`);
  let count = first;
  while (count < first + MOST_CANDIDATES - 1 && this.findAutomationAttributesItem(candidate(count))) count++;
  addAttributes($(item), this, candidate(count));
}

/**
 * One shared attribute is enough for a clash, on the items or on anything within them. Without
 * attributes nothing can clash, and the search ends at once.
 */
export function findAutomationAttributesItem(this: ListBuilder, attributes?: AutomationAttributes): boolean {
  if (!Array.isArray(attributes)) return false;
  const inside = this.listApi?.element.find('*').get() ?? [];
  return attributes.some(({ name, value }) => inside.some((each) => each.getAttribute(name) === value));
}
