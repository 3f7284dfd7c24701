// Opening and closing the list, and what it listens to in between.
import $ from 'jquery';
import { controlOf } from '../../core/Control';
import { whenHidden } from '../../core/whenHidden';
import { MESSAGE_CLOSERS } from '../../overlays/messageClosers';
import type { Dropdown } from './Dropdown';
import { highlightStart } from './highlight';
import { drawRowsBehind } from './items';
import { buildList } from './list';
import { hasFieldMoved, resetSize } from './position';
import { DROPDOWN_DEFAULTS } from './settings';
import { asksAtOpening } from './source';

export type CloseReason = 'cancel' | 'select' | 'tab' | 'click';

/** The dropdown whose list is open. There is one at most, since the lists share their ids. */
let openOne: Dropdown | undefined;

/** Opens the list at once; the options of a source fill it when they come. */
export function open(this: Dropdown, whenOpen?: () => void): void {
  if (this.isDisabled() || this.isReadonly() || this.isLoading()) return;
  if (!this.isOpen()) {
    openOne?.closeList('click');
    closeMenus(this);
    discardList(this);
    if (asksAtOpening(this)) this.callSource();
    buildList(this);
    show(this);
    this.raise('listopened');
  }
  if (this.isOpen()) whenOpen?.();
}

/**
 * Closes the open menus and suggestions that the field doesn't stand in, without the focus, which is on its way to the list.
 * They are not told that they were cancelled: a menu's own entry may be what opens the list.
 */
function closeMenus({ element }: Dropdown): void {
  for (const menu of $('.popupmenu.is-open').not('.popupmenu .popupmenu'))
    if (!element.closest(menu).length) controlOf($(menu).data('trigger'), 'popupmenu')?.close(false, true);
}

function show(dropdown: Dropdown): void {
  const { list, listUl, searchInput, pseudoElem } = dropdown;
  if (!list || !listUl || !searchInput) return;
  openOne = dropdown;
  pseudoElem.addClass('is-open').attr({ 'aria-expanded': 'true', 'aria-controls': listUl.attr('id') });
  dropdown.toggleTooltip();
  resetSize(dropdown);
  list.appendTo(containerOf(dropdown));
  dropdown.position();
  drawRowsBehind(dropdown);
  highlightStart(dropdown);
  if (!dropdown.settings.noSearch) searchInput.val(dropdown.filterTerm);
  dropdown.handleSearchEvents();
  searchInput[0]?.focus({ preventScroll: true });
  handleListEvents(dropdown, list);
  handlePageEvents(dropdown, list);
}

/** The element that gets the list. The main part of the page does not get the list of a dialog above it. */
function containerOf({ element, settings: { appendTo } }: Dropdown): JQuery {
  const named =
    appendTo === DROPDOWN_DEFAULTS.appendTo ? element.closest(`dialog, ${appendTo}`) : $(appendTo);
  return named.length ? named.first() : $(document.body);
}

function handleListEvents(dropdown: Dropdown, list: JQuery): void {
  list
    // The focus stays in the search field.
    .on('mousedown.dropdown', ({ target }) => (target === dropdown.searchInput?.[0] ? undefined : false))
    .on('click.dropdown', (event) => {
      const item = $(event.target).closest('li');
      if (item.length) {
        dropdown.highlightOption(item, true);
        dropdown.selectListItem(item);
      } else if ($(event.target).is(dropdown.settings.noSearch ? '.trigger, input' : '.trigger'))
        dropdown.close();
      // The item may have left the page, and a popup around the field would take the click for one outside it.
      return false;
    });
}

function handlePageEvents(dropdown: Dropdown, list: JQuery): void {
  const closeIfOutside = ({ target }: JQuery.TriggeredEvent): void => {
    // Whoever closes a message that has come meanwhile goes on searching.
    if ($(target).closest(MESSAGE_CLOSERS).length) return;
    if (!$(target).closest(list.add(dropdown.wrapper)).length) dropdown.closeList('click');
  };
  dropdown.listen(document, 'pointerdown.open focusin.open', closeIfOutside);
  // The click that has opened the list may still be on its way up.
  dropdown.after(0, () => dropdown.list === list && dropdown.listen(document, 'click.open', closeIfOutside));
  dropdown.parentScrollableArea = dropdown.pseudoElem.parents();
  for (const area of [dropdown.parentScrollableArea, document])
    dropdown.listen(area, 'scroll.open', () => {
      if (hasFieldMoved(dropdown)) dropdown.closeList('cancel');
    });
  dropdown.listen(window, 'resize.open orientationchange.open', () => dropdown.position());
  dropdown.endWatch = whenHidden(dropdown, dropdown.pseudoElem, () => dropdown.closeList('click'));
}

/** Closes the list. In a closed field it drops the word that is being typed. */
export function closeList(this: Dropdown, reason?: CloseReason): void {
  this.inputTimer();
  if (!this.isListClosable()) {
    this.filterTerm = '';
    return;
  }
  removeList(this);
  // A busy indicator would keep the list from opening again.
  if (this.isSourcePending && this.isLoading()) this.ask('complete');
  this.setDisplayedValues();
  this.scrollTagList();
  // Before the event, so that its handlers can move the focus on, or destroy the dropdown.
  if (reason !== 'click') this.activate();
  this.toggleTooltip();
  this.raise('listclosed', reason);
}

/** Takes the list out of the page and forgets what was typed into it. */
export function removeList(dropdown: Dropdown): void {
  if (openOne === dropdown) openOne = undefined;
  dropdown.off('.open');
  dropdown.endWatch?.();
  dropdown.pseudoElem.removeClass('is-open').attr({ 'aria-expanded': 'false', 'aria-controls': null });
  dropdown.filterTerm = '';
  dropdown.searchKeyMode = dropdown.keydownFlag = dropdown.isFiltering = false;
  dropdown.parentScrollableArea = undefined;
  discardList(dropdown);
}

function discardList(dropdown: Dropdown): void {
  dropdown.virtualScroller?.destroy();
  dropdown.listUl?.[0]?.replaceChildren(); // the items hold nothing of jQuery's, which would search each of them
  dropdown.list?.remove();
  dropdown.list = dropdown.listUl = dropdown.searchInput = dropdown.virtualScrollElem = undefined;
  dropdown.virtualScroller =
    dropdown.undrawn =
    dropdown.highlighted =
    dropdown.filteredItems =
    dropdown.currentlyScrolledPos =
      undefined;
  dropdown.rows = [];
}

/** Focuses the field or the search field, unless the user is in another input. */
export function activate(this: Dropdown, usesSearchField = false): void {
  const search = usesSearchField || this.isMobile() ? this.searchInput?.[0] : undefined;
  this.scrollRelease();
  if (usesSearchField && this.isReadonly()) return;
  if (search instanceof HTMLInputElement && !this.isMobile() && !this.filterTerm) search.select();
  const isInInput = document.activeElement instanceof HTMLInputElement;
  if (!isInInput) (search ?? this.pseudoElem[0])?.focus({ preventScroll: true });
}
