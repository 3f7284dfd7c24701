// The marks belong to records: which are selected, the one that is activated, and the one from which Shift selects.
// New rows are drawn with the marks of their records, and a record that is sent again finds its marks.
import $ from 'jquery';
import { Heirs } from '../../core/Heirs';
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

/**
 * Hands the marks, and what was entered in the rows, on to new records. They leave with their record, but those of
 * a source's other pages stay.
 */
export function carryMarks(
  list: ListView,
  records: readonly ListRecord[],
  page: SourcePage | undefined,
): void {
  const { selectedRecords, activatedRecord, lastSelectedRecord, sourcePage } = list;
  const left = new Set(list.records);
  const heirs = new Heirs(list.records, records);
  // While a source has no fewer records, one that has left its page has moved to another: the order or the page size
  // has changed, or records have come before it.
  const isOtherPage =
    page?.activePage !== sourcePage?.activePage &&
    // The last page goes with its last records, and the one before it comes.
    Number(sourcePage?.total) - Number(page?.total) !== list.records.length;
  // One that was changed leaves a gap among the others, of which there are as many as before.
  const hasChanged = (): boolean =>
    page?.total === sourcePage?.total && records.length === list.records.length && heirs.haveKeptPlaces();
  const hasOnlyMoved = (): boolean =>
    isOtherPage || (Number(page?.total) >= Number(sourcePage?.total) && !hasChanged());
  const carry = (record: ListRecord | undefined): ListRecord[] => {
    const heir = record && heirs.of(record);
    const isElsewhere = !heir && page && (!left.has(record ?? {}) || hasOnlyMoved());
    return heir ? [heir] : record && isElsewhere ? [record] : [];
  };
  list.selectedRecords = selectedRecords.flatMap(carry);
  [list.activatedRecord] = carry(activatedRecord);
  [list.lastSelectedRecord] = carry(lastSelectedRecord);
  list.entries.carry((record) => carry(record)[0]);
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
