// The rows: drawn from the template, then given their roles, positions and boxes.
import $ from 'jquery';
import { isSafeUrl } from '../../core/addresses';
import { attributeValues } from '../../core/attributes';
import { DOM } from '../../core/elements';
import '../../core/highlight';
import { CONTROLS } from '../../core/controlAt';
import { Environment } from '../../core/Environment';
import { callPlugin } from '../../core/plugin';
import { Tmpl } from '../../core/Tmpl';
import { translate } from '../../locale/translate';
import { findComponentsOnElements } from '../../page/findComponents';
import { Initialize } from '../../page/Initialize';
import { focusQuietly, soleAnchor } from './keys';
import type { ListView } from './ListView';
import { showMarks } from './marks';
import { BOX, collectSelection, showSelected } from './selection';
import type { ListRecord, ListViewSettings } from './settings';
import { refreshMoreButton, syncToolbar } from './toolbar';

const EMPTY_MESSAGE_TAGS = '<div><svg><use><span><b>';
/**
 * BOX is a selector, so slice(1) drops its dot to get the class name, which keeps this markup and
 * the lookups by BOX in step. The audible text starts empty and is written by showSelected.
 */
const BOX_MARKUP = `<label class="${BOX.slice(1)} l-vertical-center inline inline-checkbox"><span class="checkbox" aria-hidden="true"></span><span class="label-text" role="presentation"><span class="audible"></span></span></label>`;

/**
 * A string with "<" or "{{" in it is the template itself; any other string is an element's id, so
 * "row-template" is looked up in the page. No template, or an unknown id, gives undefined, and
 * drawRows then keeps the rows that the page wrote.
 */
function templateText(template: ListViewSettings['template']): string | undefined {
  if (typeof template !== 'string') return template ? $(template).html() : undefined;
  return /<|\{\{/.test(template) ? template : document.getElementById(template)?.innerHTML;
}

/** The markup of some records, with the totals of these or of others. */
export function markupOf(list: ListView, records: readonly ListRecord[], summed = records): string {
  const template = templateText(list.settings.template) ?? '';
  // Totals are worked out only when the template has this exact section tag. They come from
  // `summed`, for which fill passes list.list.data, not the records of the page it draws.
  const totals = template.includes('{{#totals}}') ? list.getTotals(summed) : undefined;
  return Tmpl.compile(template, { dataset: records, totals }).trim();
}

export function markPart(list: ListView, part: JQuery, suffix: string): void {
  const { attributes, attributesOverride } = list.settings;
  // Only an explicit false spares what is there; the default null overwrites. An attribute with an
  // empty value counts as missing and is filled in.
  for (const [name, value] of Object.entries(attributeValues(list, attributes, suffix)))
    if (attributesOverride !== false || !part.attr(name)) list.setAttr(part, { [name]: value });
}

/** Removes the rows with the controls in them, and the message that stood in their place. */
export function clearRows(list: ListView): void {
  const { element } = list;
  // The controls must go first, as they can no longer be found from the element once it is
  // emptied.
  if (list.settings.initializeContents) findComponentsOnElements(element.find('*'), 'destroy', [], true);
  // The message may stand beside the list in its scrolling frame, where empty() does not reach.
  element.empty().parent('.scrollable-flex-content').children('.empty-message').remove();
}

function fill(list: ListView, records: readonly ListRecord[]): void {
  const { element, settings, emptyMessageContainer } = list;
  clearRows(list);
  const [message] = emptyMessageContainer;
  if (!records.length && !settings.forceToRenderOnEmptyDs && message) {
    // While an answer is still due the list stays blank, without a message that the records might
    // contradict.
    if (list.isAwaitingRecords) return;
    const frame = element.parent('.scrollable-flex-content');
    DOM.append(frame.length ? frame : element, message.outerHTML, EMPTY_MESSAGE_TAGS);
    return;
  }
  // When the template yields nothing, an empty ul still gives nameLists something to name, unless
  // the element is a list itself.
  DOM.html(element, markupOf(list, records, list.list.data) || (element.is('ul, ol') ? '' : '<ul></ul>'));
  element.find('a[href]').attr('href', (_index, address) => (isSafeUrl(address) ? address : '#'));
}

/** Draws one page. `first` is the position of its first record among `total` ones. */
export function drawRows(list: ListView, records: readonly ListRecord[], first: number, total: number): void {
  const { element, settings } = list;
  const template = templateText(settings.template);
  // Read before fill empties the list, since the focused element goes with the old rows.
  const hadFocus = element.has(':focus').length > 0;
  // The result is -1 when no record is in use or it is not on this page; the fresh object equals
  // no record.
  const place = records.indexOf(list.entries.recordInUse ?? {});
  const pair = (shown: readonly ListRecord[]): void => {
    list.drawn = new Map(list.rows.get().map((row, index) => [row, shown[index]]));
  };
  if (template)
    list.entries.around(() => {
      // The order matters: pair matches rows to records by position, so the new rows must stand
      // first.
      fill(list, records);
      pair(records);
    });
  // Rows that the page wrote stand for the whole dataset; a search only hides some.
  else pair(list.records);

  const { rows } = list;
  // An option may hold nothing that is operated, so rows that do form a plain list.
  // Asked row by row: jQuery would search the whole list for each.
  const isPlain = rows.get().some((row) => row.querySelector(`a[href], ${CONTROLS}`));
  const lists = nameLists(list, isPlain);
  list.setClass(element, 'is-multiselect', list.isMultiple);
  if (list.isMultiple) refreshMoreButton(element.prevAll('.toolbar, .contextual-toolbar'));

  // Positions count through the whole list: with `first` 20, the third row gets aria-posinset 23.
  // Clearing each tabindex leaves room for the single tab stop that is set below.
  rows.each((index, each) => {
    const row = $(each)
      .toggleClass('is-touch', Environment.features.touch)
      .attr({
        role: isPlain ? 'listitem' : 'option',
        tabindex: null,
        'aria-posinset': first + index + 1,
        'aria-setsize': Math.max(total, template ? 0 : rows.length),
        'aria-disabled': each.matches('.is-disabled') ? 'true' : null,
      });
    markPart(list, row, `listview-item-${index}`);
    // A box from the template is kept and not doubled. In a table row it goes into the first cell,
    // because a tr can hold only cells.
    if (!list.isMultiple || !settings.showCheckboxes) row.find(BOX).remove();
    else if (!row.find(BOX).length) (row.is('tr') ? row.children().first() : row).prepend(BOX_MARKUP);
    // This reads the row's role and fills its box, so both must be in place by now.
    showSelected(list, row, row.hasClass('is-selected'));
    const record: { _isFilteredOut?: boolean } | undefined = list.drawn.get(each);
    if (!template)
      row.toggleClass('hidden', !!list.searchTerm && record?._isFilteredOut === false).unhighlight();
    if (settings.highlight && list.searchTerm) row.contents().not(BOX).highlight(list.searchTerm);
  });

  // The marks come before the tab stop is chosen and the selection collected, as both go by the
  // class is-selected.
  if (template) showMarks(list);
  // Whoever passes the list by the Tab key leaves its choice as it is.
  const shown = rows.not('.hidden');
  const stop = $(shown.filter('.is-selected')[0] ?? shown[0] ?? []);
  list.focusItem = soleAnchor(list, stop) ? stop : stop.attr('tabindex', 0);
  collectSelection(list);
  // An open toolbar is synced even with nothing selected, so that it can close.
  if (list.showsToolbar || list.selectedRecords.length) syncToolbar(list);
  if (element.hasClass('card-list')) callPlugin(rows.find('.card'), 'selectable');
  if (settings.initializeContents)
    list.entries.start(() => {
      // When the list's own element is among `lists`, the rows are started one by one and
      // Initialize does not run on that element.
      for (const each of lists.is(element) ? rows : lists) new Initialize(each);
    });
  if (!hadFocus || element.has(':focus').length) return;
  // Without a row for the record in use, the list's element takes the focus, so that keyboard
  // users do not lose their place.
  if (place < 0) element[0]?.focus({ preventScroll: true });
  else focusQuietly(list, rows.eq(place));
}

/** Gives the elements that hold the rows their role and name. */
function nameLists(list: ListView, isPlain: boolean): JQuery {
  const { element, settings, rows } = list;
  // Lists inside a row belong to its content and are left out. The rows' parent is added for rows
  // that stand in no ul or ol, as in a tbody.
  const lists = element.find('ul, ol').addBack('ul, ol').not(rows.find('*')).add(rows.parent());
  const title = element.closest('.card, .widget').find('.card-title, .widget-title').first().text().trim();
  const isListbox = !isPlain && rows.length > 0;
  // The tbody takes the list role below, so its table must not be announced as a table.
  list.setAttr(lists.filter('tbody').parent(), { role: 'presentation' });
  list.setAttr(lists, {
    role: lists.children('.empty-message').length ? 'group' : isListbox ? 'listbox' : 'list',
    'aria-label': settings.description || title || translate('List'),
    'aria-multiselectable': isListbox && list.isMultiple ? true : null,
  });
  return lists;
}
