// The bar above a grid: the page's own, or one built from the `toolbar` setting.
import $ from 'jquery';
import { createIcon } from '../core/icons';
import '../fields/searchfield/SearchField';
import { translate } from '../locale/translate';
import '../navigation/toolbar/Toolbar';
import { findComponentsOnElements } from '../page/findComponents';
import type { Datagrid } from './Datagrid';
import { leaveEdit } from './editing/opening';
import { TYPING_PAUSE_MS } from './filtering/filterRow';
import { destroyControlsIn } from './panes';
import { isRowHeight } from './rows/rowHeight';
import type { GridToolbar } from './settings';

const BARS = '.toolbar, .flex-toolbar';
/**
 * Keys are the heights as they appear in `data-option`, values the keys for `translate`. The menu
 * offers just these four, so "short" and "normal" can be set in code but not chosen here.
 */
const ROW_HEIGHTS = { 'extra-small': 'ExtraSmall', small: 'Small', medium: 'Medium', large: 'Large' };

function actionsHtml({ rowHeight }: GridToolbar): string {
  const heights = Object.keys(ROW_HEIGHTS).map(
    (height) => `<li class="is-selectable"><a href="#" data-option="row-${height}"></a></li>`,
  );
  // Leaves the heights out only for an explicit false: `{ actions: true }` alone still lists them.
  // The entries stay without text until `writeToolbarTexts` fills them.
  const items = rowHeight === false ? '' : `<li class="heading"></li>${heights.join('')}`;
  return (
    `<div class="more"><button type="button" class="btn-actions">${createIcon('more')}` +
    `<span class="audible"></span></button><ul class="popupmenu">${items}</ul></div>`
  );
}

function buildToolbar(grid: Datagrid, given: GridToolbar): JQuery {
  const title = $('<div class="title">').text(given.title ?? '');
  if (given.results)
    title.append(' <span class="datagrid-result-count"></span> <span class="datagrid-group-count"></span>');
  const buttons = $('<div class="buttonset">');
  if (given.keywordFilter) {
    // A second grid on the page finds "gridfilter" taken and adds its uid, so that each label
    // still points to its own field.
    const id = document.getElementById('gridfilter') ? `gridfilter-${grid.uid}` : 'gridfilter';
    buttons.append(
      $('<label class="audible">').attr('for', id),
      $('<input class="searchfield" name="searchfield" placeholder="">').attr({ id }),
    );
  }
  return $('<div class="toolbar datagrid-toolbar" role="toolbar">').append(
    title,
    buttons,
    given.actions || given.rowHeight ? actionsHtml(given) : '',
  );
}

/** Writes the texts of the bar that the grid has built, in the language that the page speaks now. */
export function writeToolbarTexts({ removeToolbarOnDestroy: isOwn, toolbar }: Datagrid): void {
  if (!isOwn) return;
  const search = toolbar.find('input.searchfield');
  const label = toolbar.find(`label[for="${search.attr('id')}"]`);
  // The page may have given the field a placeholder of its own.
  if (search.attr('placeholder') === label.text()) search.attr('placeholder', translate('Keyword'));
  // Has to come after the comparison above, which takes the old label text as the sign that the
  // placeholder was written here. On a new bar both are empty, so they match and the placeholder
  // is filled.
  label.text(translate('Keyword'));
  toolbar.find('.more > .btn-actions > .audible').text(translate('More'));
  // The heading stands directly before the first entry alone, so `prev` finds it once and nothing
  // for the other heights.
  for (const [height, key] of Object.entries(ROW_HEIGHTS))
    toolbar
      .find(`[data-option="row-${height}"]`)
      .text(translate(key))
      .parent()
      .prev('.heading')
      .text(translate('RowHeight'));
}

export function appendToolbar(this: Datagrid): void {
  const { element, settings } = this;
  // Collects the unbroken run of bars directly above the grid, nearest first. Any other element
  // ends it, so a bar further up is not taken.
  const before = element.prevUntil(`:not(${BARS}, .contextual-toolbar)`);
  this.contextualToolbar = before.filter('.contextual-toolbar').first();
  this.toolbar = before.not('.contextual-toolbar').first();
  if (!this.toolbar.length && settings.toolbar) {
    // `add` puts the set in document order, so the new bar lands above any contextual toolbars.
    this.toolbar = buildToolbar(this, settings.toolbar).insertBefore(before.add(element).first());
    // Marks the bar as the grid's own. It must be set before the texts are written, since
    // `writeToolbarTexts` returns at once without it.
    this.removeToolbarOnDestroy = true;
    writeToolbarTexts(this);
  }
  const { toolbar } = this;
  this.setClass(element, 'has-toolbar', toolbar.length > 0);
  const search = toolbar.find('input.searchfield');
  this.mark(toolbar.find('.title'), 'title');
  this.mark(toolbar.find('.btn-actions'), 'actions');
  this.mark(search, 'search');
  this.setAttr(search.prev('label'), { for: search.attr('id') });
  if (settings.toolbar && settings.initializeToolbar)
    this.childControl(toolbar, toolbar.is('.flex-toolbar') ? 'toolbarflex' : 'toolbar');
  this.refreshSelectedRowHeight();
  bindToolbar(this, search);
}

function bindToolbar(grid: Datagrid, search: JQuery): void {
  // Drops the listeners of an earlier call, so that binding again does not answer an event twice.
  grid.off('.bar');
  grid.listen(grid.toolbar.find('.btn-actions'), 'selected.bar', (_event, link?: JQuery) => {
    // "row-extra-small" becomes "extra-small". Another menu entry keeps its option, fails the
    // check and changes nothing here.
    const height = link?.jquery && link.attr('data-option')?.replace(/^row-/, '');
    if (isRowHeight(height)) leaveEdit(grid, () => grid.rowHeight(height));
  });
  const { keywordFilter } = grid.settings.toolbar || {};
  if (!keywordFilter) return;
  const searchFor = (text: string): void => {
    // Without this, Enter during the pause would search now and once more when the pause ends.
    whenTyped.cancel();
    leaveEdit(grid, () => grid.keywordSearch(text));
  };
  // This leaves an open edit alone: after the pause the user may be in a cell.
  const whenTyped = grid.debounced(TYPING_PAUSE_MS, () => grid.keywordSearch(String(search.val())));
  // The setting is read at each input, so a change to it works without binding again.
  grid.listen(search, 'input.bar', () => void (grid.settings.filterWhenTyping && whenTyped()));
  grid.listen(search, 'keydown.bar', (event) => {
    if (event.key !== 'Enter') return;
    event.preventDefault();
    searchFor(String(search.val()));
  });
  grid.listen(search, 'cleared.bar', () => searchFor(''));
}

/** Ends the controls in the bars, and takes away the bar that the grid has built. */
export function removeToolbar(grid: Datagrid): void {
  const { toolbar } = grid;
  grid.off('.bar');
  if (grid.removeToolbarOnDestroy) findComponentsOnElements(toolbar, 'destroy', [], true);
  destroyControlsIn(...toolbar);
  if (grid.removeToolbarOnDestroy) toolbar.remove();
  // With the flag and the reference reset, a repeated call finds no bar, and `appendToolbar` can
  // start afresh.
  grid.removeToolbarOnDestroy = false;
  grid.toolbar = $();
}
