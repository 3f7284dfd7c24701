// What a list builder and a swap list share: their entries, and the list view that draws them.
import $ from 'jquery';
import { type AutomationAttribute, type AutomationAttributes, attributeValues } from '../../core/attributes';
import type { Control } from '../../core/Control';
import type { ListView } from '../../lists/listview/ListView';
import './entries.css';

export interface Entry {
  text?: string;
  value?: unknown;
  /** The item starts selected. */
  selected?: boolean;
  disabled?: boolean;
  [field: string]: unknown;
}
/** An entry with the item that shows it. */
export interface ItemRecord extends Entry {
  node: JQuery;
}

export const HANDLE =
  '<span class="handle" focusable="false" aria-hidden="true" role="presentation">&#8286;</span>';
export const ITEM_ATTRIBUTES =
  '{{#value}} data-value="{{value}}"{{/value}}{{#selected}} selected="selected"{{/selected}}' +
  '{{#disabled}} class="is-disabled"{{/disabled}}';

/** The entries that items stand for. The default templates draw none for an entry without a text. */
export const drawnEntries = <E extends Entry>(entries: readonly E[], items: JQuery): readonly E[] =>
  entries.length === items.length ? entries : entries.filter((entry) => entry.text);

export const copyOf = <E extends Entry>(entry: E | undefined): E => $.extend(true, {}, entry);

/** The entries of records, as a caller would give them. */
export const entriesOf = (records: readonly ItemRecord[]): Entry[] =>
  records.map(({ node: _node, _isFilteredOut, ...entry }) => entry);

export function readItem(node: JQuery, content: string): ItemRecord {
  const value = node.attr('data-value');
  return { node, text: node.find(content).text().trim(), ...(value ? { value } : {}) };
}

/** Lets the events of a list view name the records of its owner. */
export function nameRecords(list: ListView | undefined, records: readonly ItemRecord[]): void {
  for (const record of records) for (const item of record.node) list?.drawn.set(item, record);
}

export function renumber(items: JQuery): void {
  items.attr('aria-posinset', (index) => index + 1).attr('aria-setsize', items.length);
}

/** The automation attributes with an ending on each value: one record for one, a list for a list. */
export function withEnding(
  owner: unknown,
  attributes: AutomationAttributes,
  ending: string,
): AutomationAttribute | AutomationAttribute[] | undefined {
  const records = Object.entries(attributeValues(owner, attributes)).map(([name, value]) => ({
    name,
    value: value + ending,
  }));
  return Array.isArray(attributes) ? records : records[0];
}

/** Destroys a list view with its owner. Items that the page wrote stay: a rebuild has nothing else to read. */
export function ownList(owner: Control, list: ListView): void {
  owner.undo(() => {
    const written = list.settings.template ? $() : list.element.children().detach();
    list.destroy();
    list.element.append(written.find('.is-selected').removeClass('is-selected').end());
  });
}
