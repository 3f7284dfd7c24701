// The marks belong to records: which are selected, the one that is activated, and the one from which Shift selects.
// New rows are drawn with the marks of their records, and a record that is sent again finds its marks.
import $ from 'jquery';
import { equals } from '../../core/objects';
import type { PagingInfo } from '../../navigation/pager/Pager';
import type { ListView } from './ListView';
import { recordOf, showSelected } from './selection';
import type { ListRecord } from './settings';

/** A page of a source, with the number of records on all its pages where the source has told that. */
export type SourcePage = Pick<PagingInfo, 'activePage' | 'total'>;

export function forgetMarks(list: ListView): void {
  list.selectedRecords = [];
  list.activatedRecord = list.lastSelectedRecord = undefined;
}

/** What a record holds, without the mark of a search. */
const contentOf = (record: ListRecord): object => ({ ...record, _isFilteredOut: undefined });
export const isSame = (one: ListRecord, other: ListRecord): boolean =>
  equals(contentOf(one), contentOf(other));
/** A text that equal records share. Few others do, so that thousands of records are compared with few each. */
const textOf = (record: ListRecord): string =>
  Object.values(contentOf(record))
    .filter((value) => typeof value !== 'object')
    .join();

function groupAlike(records: readonly ListRecord[]): Map<string, ListRecord[]> {
  const groups = new Map<string, ListRecord[]>();
  for (const record of records) {
    const text = textOf(record);
    const group = groups.get(text);
    if (group) group.push(record);
    else groups.set(text, [record]);
  }
  return groups;
}

/** Gives the function that finds a record among new ones: the same one, or one that holds the same. */
function heirFinder(
  old: readonly ListRecord[],
  records: readonly ListRecord[],
): (record: ListRecord) => ListRecord | undefined {
  const held = new Set(records);
  const places = new Map(old.map((record, index) => [record, index]));
  const heirs = new Map<ListRecord, ListRecord | undefined>();
  const taken = new Set<ListRecord>();
  let alike: Map<string, ListRecord[]> | undefined;
  const find = (record: ListRecord): ListRecord | undefined => {
    const there = records[places.get(record) ?? -1];
    if (there && !taken.has(there) && isSame(there, record)) return there;
    alike ??= groupAlike(records);
    return alike.get(textOf(record))?.find((each) => !taken.has(each) && isSame(each, record));
  };
  return (record) => {
    if (held.has(record)) return record;
    if (!heirs.has(record)) {
      const heir = find(record);
      heirs.set(record, heir);
      if (heir) taken.add(heir);
    }
    return heirs.get(record);
  };
}

/** Whether the records that a page has kept stand where they stood. */
function hasKeptPlaces(
  old: readonly ListRecord[],
  records: readonly ListRecord[],
  heirOf: (record: ListRecord) => ListRecord | undefined,
): boolean {
  const places = new Map(records.map((record, index) => [record, index]));
  const kept = [...old.entries()].flatMap(([index, record]) => {
    const heir = heirOf(record);
    return heir ? places.get(heir) === index : [];
  });
  return kept.length > 0 && kept.every(Boolean);
}

/** Hands the marks on to new records. One leaves with its record, but those on a source's other pages stay. */
export function carryMarks(
  list: ListView,
  records: readonly ListRecord[],
  page: SourcePage | undefined,
): void {
  const { selectedRecords, activatedRecord, lastSelectedRecord, sourcePage } = list;
  if (!selectedRecords.length && !activatedRecord && !lastSelectedRecord) return;
  const left = new Set(list.records);
  const heirOf = heirFinder(list.records, records);
  // While a source has no fewer records, one that has left its page has moved to another: the order or the page size
  // has changed, or records have come before it.
  const isOtherPage = page?.activePage !== sourcePage?.activePage;
  // One that was changed leaves a gap among the others, of which there are as many as before.
  const hasChanged =
    page?.total === sourcePage?.total &&
    records.length === list.records.length &&
    hasKeptPlaces(list.records, records, heirOf);
  const hasOnlyMoved = isOtherPage || (Number(page?.total) >= Number(sourcePage?.total) && !hasChanged);
  const carry = (record: ListRecord | undefined): ListRecord[] => {
    const heir = record && heirOf(record);
    const isElsewhere = page && (hasOnlyMoved || !left.has(record ?? {}));
    return heir ? [heir] : record && isElsewhere ? [record] : [];
  };
  list.selectedRecords = selectedRecords.flatMap(carry);
  [list.activatedRecord] = carry(activatedRecord);
  [list.lastSelectedRecord] = carry(lastSelectedRecord);
}

/** Draws the marks of the records onto new rows. */
export function showMarks(list: ListView): void {
  const { activatedRecord, lastSelectedRecord } = list;
  const selected = new Set(list.selectedRecords);
  list.lastSelectedItem = undefined;
  for (const [index, each] of [...list.rows].entries()) {
    const row = $(each);
    const record = recordOf(list, row);
    if (record && selected.has(record)) showSelected(list, row, true);
    if (record && record === activatedRecord) row.addClass('is-activated');
    if (record && record === lastSelectedRecord) list.lastSelectedItem = index;
  }
}
