// The frame of the list: the search field, its icon, and the listbox in its wrappers.
import $ from 'jquery';
import { getAttribute } from '../../core/attributes';
import { createIcon } from '../../core/icons';
import { translate } from '../../locale/translate';
import type { Dropdown } from './Dropdown';
import { labelTextOf, shownTextOf } from './display';
import { alignmentOf } from './field';

/** A search field that covers the field shows the choice. One below it says what it is for. */
function placeholderOf(dropdown: Dropdown): string {
  const { showSearchUnderSelected, noSearch } = dropdown.settings;
  if (!showSearchUnderSelected) return shownTextOf(dropdown);
  return noSearch ? labelTextOf(dropdown) : translate('TypeToFilter');
}

/**
 * Builds the frame detached and with an empty listbox, and leaves it on the dropdown for the code
 * that places and fills it.
 */
export function buildFrame(dropdown: Dropdown): void {
  const { settings } = dropdown;
  const automationId = getAttribute(dropdown, 'id', settings.attributes);
  // An automation id `parts` gives the listbox the id `parts-listbox`. `aria-controls` on the
  // search field has to carry the same prefix, or it points at nothing.
  const prefix = automationId ? `${automationId}-` : '';
  const alignment = alignmentOf(dropdown.element);

  const listUl = $('<ul role="listbox" tabindex="-1">').attr({
    id: `${prefix}listbox`,
    'aria-label': translate('Dropdown'),
    'aria-multiselectable': settings.multiple ? 'true' : null,
  });
  // Without search the field is read-only and not disabled, so it can still hold the focus and
  // receive the keys.
  const searchInput = $('<input type="text" class="dropdown-search" id="dropdown-search" autocomplete="off">')
    .addClass(alignment)
    .prop('readOnly', Boolean(settings.noSearch))
    .attr({
      role: 'combobox',
      'aria-expanded': 'true',
      'aria-controls': `${prefix}listbox`,
      'aria-autocomplete': settings.noSearch ? 'none' : 'list',
      'aria-readonly': settings.noSearch ? 'true' : null,
      placeholder: placeholderOf(dropdown),
    });
  const hint = translate(settings.noSearch ? 'PressDown' : 'TypeToFilter');
  const list = $('<div class="dropdown-list dropdown-popup">')
    .attr('id', `${prefix}dropdown-list`)
    .addClass([alignment, settings.cssClass ?? ''].join(' '))
    .toggleClass('mobile', dropdown.isMobile())
    .toggleClass('multiple', Boolean(settings.multiple))
    .toggleClass('datagrid-dropdown-list', dropdown.isInGrid)
    .append($('<label for="dropdown-search" class="audible">').text(hint), searchInput)
    .append('<span class="trigger">', listUl);

  // The wrapping has to follow the appending, since appending `listUl` afterwards would pull it
  // out of its wrappers. The second `wrap` goes directly around the list, inside the two elements
  // of the first.
  if (settings.virtualScroll)
    listUl
      .addClass('contents')
      .wrap('<div class="virtual-scroll-container"><div class="jov-virtual-scroll"></div></div>')
      .wrap('<div class="jov-virtual-scroll-viewport">');
  else if (settings.extraListWrapper) listUl.wrap('<div class="dropdown-list-wrapper">');
  // Stored only now because `find` needs the finished wrappers, and before `drawTrigger`, which
  // reads `dropdown.list`. Without virtual scrolling `virtualScrollElem` is an empty collection.
  Object.assign(dropdown, {
    list,
    listUl,
    searchInput,
    virtualScrollElem: list.find('.virtual-scroll-container'),
  });
  drawTrigger(dropdown, false);
}

/** Marks the list as searched or not, with the icon that says so. */
export function drawTrigger(dropdown: Dropdown, isSearched: boolean): void {
  const resting = dropdown.isMobile()
    ? { icon: 'close', classes: 'close' }
    : { icon: dropdown.settings.dropdownIcon || 'dropdown' };
  // Replaces the whole content of the trigger, so repeated calls never pile up icons. Before a
  // list is built, nothing happens.
  dropdown.list
    ?.toggleClass('search-mode', isSearched)
    .children('.trigger')
    .html(createIcon(isSearched ? { icon: 'search', classes: 'search' } : resting));
}

/** Says in the list that the source has not answered yet. */
export function drawPending({ list, listUl, isSourcePending }: Dropdown): void {
  // Null removes the attribute once the answer is there.
  listUl?.attr('aria-busy', isSourcePending ? 'true' : null);
  list?.toggleClass('is-pending', isSourcePending);
}
