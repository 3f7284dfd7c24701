// The detail rows, which open under their rows. Whether one is open stands only in the page.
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
      emphasize(other, false);
      // It makes room at once, so that the row that was pressed moves only once.
      detailRowsOf(other).removeClass('is-expanded');
      close(this, other);
    }
    emphasize(row, opens);
  }
  if (opens) open(this, row);
  else close(this, row);
}

/** Makes the buttons of the row whose detail is open the primary ones. */
function emphasize({ nodes }: DrawnRow, isOpen: boolean): void {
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
  if (grid.settings.allowOneExpandedRow && !row.line.item._rowactivated) nodes.removeClass('is-rowactivated');
  grid.ask('collapserow', eventOf(grid, row));
}

function open(grid: Datagrid, row: DrawnRow): void {
  const { allowOneExpandedRow, selectable, onExpandRow } = grid.settings;
  const [nodes, told] = [$(row.nodes), eventOf(grid, row)];
  const details = detailsOf(row).css('height', 0);
  detailRowsOf(row).addClass('is-expanded').removeClass('is-collapsing');
  showButton(nodes, true);
  details.find('.constrained-width').css('max-width', grid.element.outerWidth() ?? '');
  grid.ask('expandrow', told);
  if (allowOneExpandedRow && selectable !== 'multiple') nodes.addClass('is-rowactivated');

  const isCurrent = grid.ticket(`detail ${told.row}`);
  const show = (content?: DetailContent): void => {
    if (!isCurrent() || !isDetailOpen(row)) return;
    const padding = details.eq(Number(grid.hasLeftPane)).children('.datagrid-row-detail-padding');
    if (content) {
      destroyControlsIn(...padding);
      padding.empty().append(typeof content === 'string' ? clean(content) : content);
    }
    grid.adjustExpandRowHeight(details);
    details.animateOpen();
    fitFrozenDetails(grid);
  };
  if (onExpandRow) onExpandRow(told, show);
  else show();
}
