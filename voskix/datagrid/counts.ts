// The numbers above a grid, and the message that stands in it when it has no rows.
import $ from 'jquery';
import { controlOf } from '../core/Control';
import { stripTags } from '../core/sanitize';
import { EmptyMessage, type EmptyMessageSettings } from '../lists/emptymessage/EmptyMessage';
import { formatNumber } from '../locale/formatNumber';
import { translate } from '../locale/translate';
import type { Datagrid } from './Datagrid';
import { DATAGRID_DEFAULTS } from './settings';

const integer = (count: number): string => formatNumber(count, { style: 'integer' }) ?? '';
/**
 * The result goes into the page as HTML, so tags other than spans are taken out; a text without
 * `<` skips that work.
 */
const withSpansOnly = (text: string): string => (text.includes('<') ? stripTags(text, '<span>') : text);

export function countFilteredOut(this: Datagrid): number {
  return this.flatRows.reduce((count, row) => (row._isFilteredOut ? count + 1 : count), 0);
}

/**
 * A fixed text wins over everything. A function gets the larger number first: with a grand total
 * of 500 and a count of 40 it is called with 500 and 40, and without one, 40 rows of which 10 are
 * filtered out give 40 and 30. Its last number is 0 where nothing narrows the rows.
 */
function resultText(grid: Datagrid, count: number): string {
  const { filteredCount, grandTotal } = grid;
  const { resultsText, showFilterTotal } = grid.settings;
  if (typeof resultsText === 'string') return resultsText;
  if (resultsText && grandTotal) return resultsText(grid, grandTotal, count === grandTotal ? 0 : count);
  if (resultsText) return resultsText(grid, count, filteredCount ? count - filteredCount : 0);
  if (showFilterTotal && filteredCount > 0)
    return `(${translate(count === 1 ? 'ResultOf' : 'ResultsOf')})`
      .replace('{0}', integer(count - filteredCount))
      .replace('{1}', integer(count));
  const text = translate(count === 1 ? 'Result' : 'Results');
  // A translation with its own `{0}` is taken as it stands; any other is put behind the number, in
  // brackets.
  return (text.includes('{0}') ? text : `({0} ${text})`).replace('{0}', integer(count));
}

/**
 * While `originalDataset` is held, the entries of `dataset` are the groups, so its length is their
 * number. The empty text clears the count when the grid isn't grouped.
 */
function groupText({ originalDataset, settings: { dataset, groupable } }: Datagrid): string {
  if (!groupable || !originalDataset) return '';
  return `(${integer(dataset.length)} ${translate(dataset.length === 1 ? 'Group' : 'Groups')})`;
}

export function displayCounts(this: Datagrid, given?: number): void {
  const { settings, toolbar, _selectedRows: selected } = this;
  // Must come before `resultText`, which reads it.
  this.filteredCount = this.countFilteredOut();
  // A caller that passes a number has seen to `recordCount` itself, as `afterPaging` does.
  if (given === undefined) this.recordCount = this.flatRows.length - this.filteredCount;
  const reported = settings.source ? this.pagerAPI?.serverDatasetTotal : undefined;
  // Both 0 and -1 count as not given. Then the source's total is used, or else the number of all
  // flat rows, those filtered out included.
  const count = given && given !== -1 ? given : reported || this.flatRows.length;

  if (selected.length) {
    // Within one page, entries with the same `idx` count once.
    const number = settings.allowSelectAcrossPages
      ? selected.length
      : new Set(selected.map(({ idx }) => idx)).size;
    this.contextualToolbar.find('.selection-count').text(`${number} ${translate('Selected')}`);
  }
  const text = withSpansOnly(String(resultText(this, count) ?? ''));
  toolbar.add(this.element.closest('.modal')).find('.datagrid-result-count').html(text);
  toolbar.find('.datagrid-group-count').text(groupText(this));
  toolbar.find('.datagrid-row-count').text(count);
  this.setAttr(toolbar, { 'aria-label': toolbar.find('.title').text().trim() || undefined });
  this.lastCount = count;
  this.checkEmptyMessage();
}

/**
 * A message that is already there is destroyed and its container used again; only without one is a
 * new container appended.
 */
export function setEmptyMessage(this: Datagrid, message: Partial<EmptyMessageSettings>): void {
  this.setClass(this.element, 'empty-message-height-small', message.height === 'small');
  const existing = controlOf(this.emptyMessageContainer.children(), 'emptymessage');
  existing?.destroy();
  if (!existing)
    this.emptyMessageContainer = $('<div class="empty-message-container"><div></div></div>').appendTo(
      this.element,
    );
  // The library's own words are named by their key, so that they go with the page's language.
  const isOwn = message.title === DATAGRID_DEFAULTS.emptyMessage?.title;
  new EmptyMessage(this.emptyMessageContainer.children(), {
    ...message,
    ...(isOwn && { title: '[NoData]' }),
  });
  this.setClass(this.element, 'has-empty-message');
  this.checkEmptyMessage();
}

export function checkEmptyMessage(this: Datagrid): void {
  const isKnown = !this.settings.source || this.isAnswered;
  // Before a source has answered, no message shows. No lines at all count as empty too, as do
  // lines that are all hidden.
  const isEmpty = isKnown && this.lines.every(({ isHidden }) => isHidden);
  this.emptyMessageContainer.toggleClass('is-hidden', !isEmpty);
  this.setClass(this.element, 'is-empty', isEmpty);
}
