// The grid in the dialog of a lookup.
import $ from 'jquery';
import { controlOf } from '../../core/Control';
import { Datagrid, type Row } from '../Datagrid';
import type { PagingRequest, SelectedRow } from '../settings';
import type { Lookup } from './Lookup';
import { addSuffixToAttributes, type LookupField, type LookupSettings } from './settings';
import { selectChosen } from './values';

/** Builds the dialog's grid, or takes the one that `beforeShow` hands over, and selects the input's value in it. */
export function createGrid(this: Lookup, given?: JQuery): void {
  const { settings } = this;
  if (given) {
    this.gridId = given.attr('id') ?? this.gridId;
    settings.options = controlOf(given, 'datagrid')?.settings ?? settings.options;
  }
  const dialog = this.modal?.element ?? $();
  const container = this.applyMinWidth(given ?? dialog.find(`#${$.escapeSelector(this.gridId)}`));
  const { options, dblClickApply, autoApply, attributes, title } = settings;
  const appliesAtOnce = options?.selectable === 'single' && autoApply;
  if (options) {
    options.isList = true;
    if (dblClickApply) options.dblClickApply = true;
    if (appliesAtOnce) options.cellNavigation = false;
    if (options.selectable === 'multiple') keepChoices(options, settings.field);
    if (attributes) options.attributes = addSuffixToAttributes(attributes, [], 'datagrid');
  }
  const grid =
    controlOf(container, 'datagrid') ??
    (options && container.length ? new Datagrid(container, options) : undefined);
  this.grid = grid;
  if (!grid) return;

  const { toolbar, source } = grid.settings;
  if (!title) dialog.find('.title').not('.selection-count').remove();
  const hasSearch = toolbar !== false && toolbar?.keywordFilter;
  if (!hasSearch) dialog.find('.toolbar').appendTo(dialog.find('.modal-header'));
  else if (grid.filterExpr[0]?.value) grid.keywordSearch('');

  this.off('.grid');
  const markRows = (): void =>
    void container.find('.datagrid-row').toggleClass('is-clickable', appliesAtOnce);
  markRows();
  this.listen(container, 'afterrender.grid', markRows);
  const noteChoice = (rows: readonly SelectedRow[]): void => {
    this.isChanged = true;
    this.chosen &&= [...rows];
  };
  this.listen(container, 'ischanged.grid', () => noteChoice(grid._selectedRows));
  let isLoading = Boolean(source) && !grid.isAnswered;
  this.listen(container, 'selected.grid', (event, rows: SelectedRow[], operation: string, item?: Row) => {
    if (event.target !== event.currentTarget) return;
    // A page that arrives deselects all too, but that is not the user's word.
    if (operation !== 'deselectall' || !isLoading) noteChoice(rows);
    followSelection(this, grid, rows, operation, item);
  });
  if (!source || grid.isAnswered) selectChosen(this);
  if (!source) return;
  this.listen(container, 'paging.grid', () => {
    isLoading = true;
  });
  this.listen(container, 'afterpaging.grid', (_event, info: PagingRequest) => {
    isLoading = false;
    selectChosen(this);
    this.raise('afterpaging', info, this);
  });
}

/** Several rows can be chosen one search after another, and stay when they come anew, unless the page wants it otherwise. */
function keepChoices(options: NonNullable<LookupSettings['options']>, field: LookupField): void {
  if (options.source) options.allowSelectAcrossPages ??= true;
  if (!options.columnIds?.length && typeof field === 'string') options.columnIds = [field];
}

function followSelection(
  lookup: Lookup,
  grid: Datagrid,
  rows: SelectedRow[],
  operation: string,
  item?: Row,
): void {
  const { source, selectable, dblClickApply } = grid.settings;
  const { validator, autoApply, editable, clearable } = lookup.settings;
  const onlyTells = source && selectable === 'multiple';
  const appliesAtOnce = selectable === 'single' && autoApply;
  // A click on the row that the field has chooses it again, unless the field could not be emptied otherwise.
  if (operation === 'deselect' && appliesAtOnce && !dblClickApply && (editable || clearable)) {
    lookup.isChanged = false;
    lookup.modal?.close();
    return;
  }
  if (rows.length && !onlyTells) {
    validator?.(lookup.element, lookup.modal, grid);
    if (appliesAtOnce && operation !== 'deselectall') {
      lookup.modal?.close();
      lookup.insertRows();
    }
  }
  if (onlyTells || rows.length || operation === 'deselect')
    lookup.raise('selected', rows, operation, item, lookup);
}

export function applyMinWidth(this: Lookup, container: JQuery): JQuery {
  const { minWidth } = this.settings;
  if (!minWidth || innerWidth <= minWidth) return container;
  this.modal?.element.addClass('has-minwidth');
  return container.css('min-width', `${minWidth}px`);
}

export function updateDataset(this: Lookup, dataset: Row[], info?: PagingRequest): void {
  const { activePage, pagesize } = info ?? {};
  this.settings.options = {
    ...this.settings.options,
    dataset,
    ...(activePage && { activePage }),
    ...(pagesize && { pagesize }),
  };
  if (!this.grid) return;
  this.grid.updateDataset(dataset, { preserveSelected: true, ...info });
  selectChosen(this);
}

/** Ends the grid. The rows are the caller's, and are left without the marks of this opening. */
export function closeTearDown(this: Lookup): void {
  const { grid } = this;
  this.off('.grid');
  this.grid = undefined;
  controlOf(this.modal?.element.find('input.searchfield'), 'searchfield')?.destroy();
  if (!grid) return;
  grid.unSelectAllRows(true, true);
  // A source would be asked for rows that nobody sees.
  if (!grid.settings.source && grid.filterExpr.length) grid.clearFilter();
  grid.destroy();
}
