// The detail rows, which open under their rows. Whether one is open stands in the page, and in the grid's `entries` while its
// row is not drawn.
import $ from 'jquery';
import '../../core/animation';
import { clean } from '../columns/cells';
import type { Row } from '../columns/column';
import type { Datagrid } from '../Datagrid';
import { destroyControlsIn } from '../panes';
import type { DrawnRow } from '../rows/drawing';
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
      grid.setScrollClass();
    },
  );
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
    this.entries.closeAll();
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
  for (const detail of contentOf(grid, row)) grid.entries.setOpen(detail, false);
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
export const contentOf = (grid: Datagrid, row: DrawnRow): JQuery =>
  detailsOf(row).eq(Number(grid.hasLeftPane));

/** Opens the detail of a row that was drawn anew. */
export function showAgain(grid: Datagrid, row: DrawnRow, isNew: boolean): void {
  showOpen(grid, row);
  // The page starts the controls in it, and may fill it.
  if (isNew) grid.ask('expandrow', eventOf(grid, row));
  detailsOf(row).css('height', contentOf(grid, row)[0]?.style.height ?? '');
  grid.adjustExpandRowHeight(detailsOf(row));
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
  for (const detail of content) grid.entries.setOpen(detail, true);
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
