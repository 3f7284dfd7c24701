// The working datasets: one record for each item, kept in step with the items.
import $ from 'jquery';
import type { ListView } from '../../lists/listview/ListView';
import {
  copyOf,
  drawnEntries,
  entriesOf,
  type ItemRecord,
  nameRecords,
  readItem,
} from '../listbuilder/entries';
import { newId } from './newId';
import type { Container, SwapList } from './SwapList';
import { CONTENT_CLASS, LIST_NAMES, type ListName, type SwapEntry } from './settings';

type Datasets = Partial<Record<ListName, SwapEntry[] | null>>;

export const recordOf = (
  records: readonly ItemRecord[],
  item: JQuery | HTMLElement,
): ItemRecord | undefined => records.find(({ node }) => node.is(item));

export function holds(records: readonly ItemRecord[], item: JQuery): boolean {
  const id = item.attr('data-id');
  return !!id && records.some((record) => String(record.id) === id);
}

/** Gives the records the items that their list view has just drawn for them. */
export function pairNodes(list: ListView, records: ItemRecord[]): void {
  if (!list.settings.template || list.settings.dataset !== records) return;
  const { rows } = list;
  const shown = (list.filteredDataset as ItemRecord[] | undefined) ?? records;
  for (const [index, record] of drawnEntries(shown, rows).entries()) record.node = rows.eq(index);
}

/** Reads an item that the page wrote. Where a list keeps its items, only an id tells a copy that comes back. */
function readWritten(swap: SwapList, node: JQuery): ItemRecord {
  if (!node.attr('data-id') && swap.hasCopies) node.attr('data-id', newId());
  const id = node.attr('data-id');
  const record = readItem(node, `.${CONTENT_CLASS}`);
  return { ...record, text: record.text || node.text().trim(), ...(id ? { id } : {}) };
}

export function initDataset(this: SwapList): void {
  this.dataset = { available: [], selected: [] };
  for (const name of LIST_NAMES) {
    const list = this.listOf(this.containerOf(name));
    if (!list) continue;
    const given = this.settings[name];
    const entries = given && drawnEntries(given, list.rows);
    const records = list.rows.get().map((item, index) => {
      if (!entries) return readWritten(this, $(item));
      const { selected: _selected, ...entry } = copyOf(entries[index]);
      return { ...entry, node: $(item) };
    });
    // From here on the list view searches and draws the working dataset, and leaves the page's entries alone.
    this.dataset[name] = list.settings.dataset = records;
    nameRecords(list, records);
  }
}

/** The entries of the lists that are drawn from a template, as they stand now. A second start keeps the selection. */
export function currentEntries(swap: SwapList): Datasets {
  const drawn = LIST_NAMES.filter((name) => swap.listOf(swap.containerOf(name))?.settings.template);
  const entryOf = (record: ItemRecord): SwapEntry[] => {
    const selected = swap.isStartedAgain && record.node.hasClass('is-selected');
    return entriesOf([record]).map((entry) => (selected ? { ...entry, selected } : entry));
  };
  return Object.fromEntries(drawn.map((name) => [name, (swap.dataset[name] ?? []).flatMap(entryOf)]));
}

/** Puts the records into the order of their items. Those that a search hides keep their places. */
function reorder(records: ItemRecord[], list: ListView): void {
  const shown = list.rows.get().flatMap((item) => recordOf(records, item) ?? []);
  const isShown = new Set(shown);
  const ordered = records.flatMap((record) =>
    isShown.has(record) ? shown.splice(0, 1) : list.searchTerm ? record : [],
  );
  records.splice(0, records.length, ...ordered);
}

function transfer(swap: SwapList, source: Container, target: Container): void {
  const [from, to] = [swap.getDataList(source), swap.getDataList(target)];
  const [formerList, list] = [swap.listOf(source), swap.listOf(target)];
  const sourceKeeps = swap.isKeepInList(source);
  for (const item of swap.selections.items) {
    const record = recordOf(from, item);
    if (!record) continue;
    delete record._isFilteredOut;
    if (!sourceKeeps) from.splice(from.indexOf(record), 1);
    if (swap.hasCopies && holds(to, item)) continue;
    const node = swap.selections.copies.get(item) ?? item;
    const follower = node
      .nextAll()
      .get()
      .find((each) => recordOf(to, each));
    const index = follower ? to.findIndex((each) => each.node.is(follower)) : to.length;
    to.splice(index, 0, sourceKeeps ? { ...copyOf(record), node } : record);
    if (sourceKeeps || !formerList) continue;
    nameRecords(list, [record]);
    for (const element of node) list?.entries.adopt(element, formerList.entries);
  }
}

export function syncDataset(this: SwapList, source: Container, target: Container): void {
  const list = this.listOf(target);
  const isReorder = list === this.listOf(source);
  if (!isReorder) transfer(this, source, target);
  else if (list) reorder(this.getDataList(target), list);
  for (const each of isReorder ? [target] : [source, target])
    this.listOf(each)?.updated({ dataset: this.getDataList(each) });
}

export function updateDataset(this: SwapList, datasets: Datasets): void {
  for (const name of LIST_NAMES) {
    const list = this.listOf(this.containerOf(name));
    if (!list) continue;
    const entries = datasets[name] ?? [];
    this.unselectElements(list);
    // The new entries are paired with their items by position, so all of them must be drawn.
    list.searchfield.val('');
    list.resetSearch();
    this.settings[name] = entries;
    list.settings.template ??= this.settings.template;
    list.loadData(entries);
  }
  this.initDataset();
  this.startItems();
}
