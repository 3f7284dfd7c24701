// What somebody enters in the fields of a row belongs to its record. The row is kept as it is, also while a search or another
// page hides it, and stands in for the drawn one wherever its record is shown.
import $ from 'jquery';
import { isEnteredIn } from '../../core/entered';
import { keepingFocus } from '../../core/focus';
import '../../core/highlight';
import type { ListView } from './ListView';
import { BOX } from './selection';
import type { ListRecord } from './settings';

/** The boxes that a template brings for the selection. */
const OWN_BOX = '.listview-checkbox *';
/** The record of each row that a template has drawn. */
const recordOfRow = new WeakMap<Element, ListRecord>();

const rowWithFocus = (list: ListView): HTMLElement | undefined =>
  list.rows.get().find((row) => row.contains(document.activeElement));

function noteEntries({ rows, keptRows }: ListView): void {
  for (const row of rows) {
    const record = recordOfRow.get(row);
    if (record && isEnteredIn(row, OWN_BOX)) keptRows.set(record, row);
    else if (record) keptRows.delete(record);
  }
}

/** Hands the rows on to new records. `carry` gives the record that stands for an old one, or none. */
export function carryRows(list: ListView, carry: (record: ListRecord) => ListRecord[]): void {
  noteEntries(list);
  const rows = new Map([...list.keptRows].map(([record, row]) => [row, record]));
  const focused = rowWithFocus(list);
  const own = focused && recordOfRow.get(focused);
  if (own) rows.set(focused, own);
  for (const [row, record] of rows) {
    const isKept = list.keptRows.delete(record);
    const [heir] = carry(record);
    if (heir) recordOfRow.set(row, heir);
    if (heir && isKept) list.keptRows.set(heir, row);
    else if (!row.isConnected) $(row).remove();
  }
}

/** Brings the texts of a kept row up to date, as far as it is built like the one that was drawn for its record. */
function followTexts(kept: Node, drawn: Node): void {
  if (kept.childNodes.length !== drawn.childNodes.length) return;
  for (const [at, fresh] of drawn.childNodes.entries()) {
    const node = kept.childNodes[at];
    if (node?.nodeName !== fresh.nodeName || /^(?:TEXTAREA|SELECT)$/.test(fresh.nodeName)) continue;
    if (fresh instanceof Text && node.nodeValue !== fresh.data) node.nodeValue = fresh.data;
    followTexts(node, fresh);
  }
}

/** Draws the rows anew around those that are kept. The result is the place of the record whose row had the focus. */
export function drawAroundKept(list: ListView, records: readonly ListRecord[], draw: () => void): number {
  noteEntries(list);
  const focused = rowWithFocus(list);
  const place = records.indexOf((focused && recordOfRow.get(focused)) ?? {});
  const replaceRows = (): void => {
    for (const row of list.keptRows.values()) row.remove();
    draw();
    for (const [index, drawn] of [...list.rows].entries()) {
      const record = records[index];
      if (!record) continue;
      const own = list.keptRows.get(record);
      // A record may stand in a list twice.
      const kept = list.element[0]?.contains(own ?? null) ? undefined : own;
      if (kept) {
        $(kept).removeClass('is-selected is-activated').unhighlight().find(BOX).remove();
        followTexts(kept, drawn);
        drawn.replaceWith(kept);
      }
      recordOfRow.set(kept ?? drawn, record);
    }
  };
  if (list.keptRows.size) keepingFocus(replaceRows);
  else replaceRows();
  return place;
}
