// The detail rows, which open under their rows. Whether one is open stands only in the page.
import $ from 'jquery';
import '../../core/animation';
import { isEnteredIn } from '../../core/entered';
import { keepingFocus } from '../../core/focus';
import { clean } from '../columns/cells';
import type { Row } from '../columns/column';
import type { Datagrid } from '../Datagrid';
import { OPENED_BY_SEARCH, unmark } from '../filtering/keywordSearch';
import { destroyControlsIn } from '../panes';
import type { DrawnRow } from '../rows/drawing';
import { heirOf } from '../rows/heirs';
import { drawnRowOf } from '../rows/nodes';
import { showButton } from './branches';
import { detailRowsOf, detailsOf, fitFrozenDetails, isDetailOpen, unfreeze } from './frozenDetails';

export interface DetailEvent {
  grid: Datagrid;
  row: number;
  /** The detail's element in each pane. */
  detail: JQuery;
  item: Row;
}
export type DetailContent = string | JQuery | HTMLElement;

const eventOf = (grid: Datagrid, row: DrawnRow): DetailEvent => ({
  grid,
  row: grid.pagingRowIndex(row.line.position),
  detail: detailsOf(row),
  item: row.line.item,
});

export function handleDetailEvents(grid: Datagrid): void {
  grid.on(
    'animateopencomplete animateclosedcomplete',
    '.datagrid-row-detail',
    ({ target, currentTarget }) => {
      const row = $(currentTarget).closest('tr');
      if (target !== currentTarget || !grid.lineOf(row.prev())) return;
      if (row.hasClass('is-collapsing')) row.removeClass('is-expanded is-collapsing');
      fitFrozenDetails(grid);
    },
  );
  grid.listen(window, 'resize', () => fitFrozenDetails(grid));
}

/** Opens or closes the detail of a row, which is named by its actual index or by its place on the page. */
export function toggleRowDetail(this: Datagrid, index: number): void {
  const { allowOneExpandedRow, groupable, pagesize } = this.settings;
  const onPage = index + ((this.pagerAPI?.activePage ?? 1) - 1) * pagesize;
  const row = drawnRowOf(this, this.rowNodes(index)) ?? drawnRowOf(this, this.rowNodes(onPage));
  if (!row || row.line.tree?.isParent || !detailRowsOf(row).length) return;
  const opens = !isDetailOpen(row);
  if (allowOneExpandedRow && !groupable) {
    for (const other of this.drawn.filter((each) => each !== row && isDetailOpen(each))) {
      // It makes room at once, so that the row that was pressed moves only once.
      detailRowsOf(other).removeClass('is-expanded');
      close(this, other);
    }
    for (const detail of this.awayDetails.values()) detail.isOpen = false;
  }
  if (opens) open(this, row);
  else close(this, row);
}

/** Where one detail is open at a time, makes the buttons of its row the primary ones. */
function emphasize({ settings }: Datagrid, { nodes }: DrawnRow, isOpen: boolean): void {
  if (!settings.allowOneExpandedRow || settings.groupable) return;
  $(nodes)
    .find(isOpen ? '.btn-secondary' : '.btn-primary')
    .toggleClass('btn-primary btn-secondary');
}

function close(grid: Datagrid, row: DrawnRow): void {
  const nodes = $(row.nodes);
  unfreeze(row);
  detailRowsOf(row).addClass('is-collapsing');
  detailsOf(row).animateClosed();
  showButton(nodes, false);
  emphasize(grid, row, false);
  if (grid.settings.allowOneExpandedRow && !row.line.item._rowactivated) nodes.removeClass('is-rowactivated');
  grid.ask('collapserow', eventOf(grid, row));
}

/** Shows on a row that its detail is open. */
function showOpen(grid: Datagrid, row: DrawnRow): void {
  const { allowOneExpandedRow, selectable } = grid.settings;
  detailRowsOf(row).addClass('is-expanded').removeClass('is-collapsing');
  showButton($(row.nodes), true);
  emphasize(grid, row, true);
  if (allowOneExpandedRow && selectable !== 'multiple') $(row.nodes).addClass('is-rowactivated');
}

/** The detail with the content. Those of the other panes only take its height. */
const contentOf = (grid: Datagrid, row: DrawnRow): JQuery => detailsOf(row).eq(Number(grid.hasLeftPane));

const FORM = 'input, select, textarea, [contenteditable]';

/** A detail whose row is not drawn at present. */
export interface AwayDetail {
  content: JQuery;
  isOpen: boolean;
  /** It holds more than the fields of its record, which are drawn as they are now. */
  isKept: boolean;
}

/** The details of rows that are open, or in which something is entered. */
function detailsInUse(grid: Datagrid, rows: readonly DrawnRow[]): [Row, AwayDetail][] {
  const { expandableRow, rowTemplate, onExpandRow } = grid.settings;
  return (expandableRow || rowTemplate ? rows : []).flatMap((row) => {
    const content = contentOf(grid, row);
    const isOpen = isDetailOpen(row);
    const isByUser = isOpen && !detailRowsOf(row).hasClass(OPENED_BY_SEARCH);
    const hasEntries = content.get().some((each) => isEnteredIn(each));
    const isKept = hasEntries || (isByUser && Boolean(onExpandRow || content.has(FORM).length));
    return isKept || isByUser ? [[row.line.item, { content, isOpen, isKept }]] : [];
  });
}
function take(grid: Datagrid, details: readonly [Row, AwayDetail][]): void {
  for (const [item, detail] of details) {
    detail.content.detach();
    grid.awayDetails.set(item, detail);
  }
}
/** Takes the details out of rows that are about to go. */
export const takeDetails = (grid: Datagrid, rows: readonly DrawnRow[]): void =>
  take(grid, detailsInUse(grid, rows));

/** Puts the details of records whose rows have been drawn back under these. */
export function returnDetails(grid: Datagrid, rows: readonly DrawnRow[]): void {
  if (!grid.awayDetails.size) return;
  for (const row of rows) {
    const { content, isOpen, isKept } = grid.awayDetails.get(row.line.item) ?? {};
    const place = contentOf(grid, row);
    if (!content || !place.length) continue;
    grid.awayDetails.delete(row.line.item);
    if (isKept) place.replaceWith(content);
    else destroyControlsIn(...content);
    for (const each of isKept ? content : []) unmark(each);
    if (!isOpen) continue;
    showOpen(grid, row);
    detailsOf(row).css('height', content[0]?.style.height ?? '');
    grid.adjustExpandRowHeight(detailsOf(row));
  }
  fitFrozenDetails(grid);
}

/**
 * Draws all rows anew. A detail goes under its record's new row, with the form in it and the focus, also when that is drawn
 * much later: on another page, or after a search. A source may send any record again.
 */
export function keepingDetails(grid: Datagrid, draw: () => void): void {
  const details = detailsInUse(grid, grid.drawn);
  if (!details.length && !grid.awayDetails.size) {
    draw();
    return;
  }
  keepingFocus(() => {
    take(grid, details);
    draw();
    const records = new Set(grid.activeRows());
    for (const [item, detail] of [...grid.awayDetails]) {
      const heir = heirOf(grid, item) ?? item;
      grid.awayDetails.delete(item);
      if (grid.settings.source || records.has(heir)) grid.awayDetails.set(heir, detail);
      else destroyControlsIn(...detail.content);
    }
    returnDetails(grid, grid.drawn);
  });
}

function open(grid: Datagrid, row: DrawnRow): void {
  const { onExpandRow } = grid.settings;
  const told = eventOf(grid, row);
  const content = contentOf(grid, row);
  detailsOf(row)
    .css('height', 0)
    .find('.constrained-width')
    .css('max-width', grid.element.outerWidth() ?? '');
  showOpen(grid, row);
  grid.ask('expandrow', told);

  const isCurrent = grid.ticket(content[0]);
  const show = (given?: DetailContent): void => {
    // The rows may have been drawn anew while the content was awaited.
    const now = drawnRowOf(grid, content.closest('tr').prev());
    if (!isCurrent() || !now || !isDetailOpen(now)) return;
    const [details, padding] = [detailsOf(now), content.children('.datagrid-row-detail-padding')];
    if (given) {
      destroyControlsIn(...padding);
      padding.empty().append(typeof given === 'string' ? clean(given) : given);
    }
    grid.adjustExpandRowHeight(details);
    details.animateOpen();
    fitFrozenDetails(grid);
  };
  if (onExpandRow) onExpandRow(told, show);
  else show();
}
