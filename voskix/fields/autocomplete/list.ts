// The list of results under the field: filling, showing and closing it.
import $ from 'jquery';
import { addAttributes } from '../../core/attributes';
import { isRTL } from '../../core/direction';
import { DOM } from '../../core/elements';
import { Tmpl } from '../../core/Tmpl';
import { toLowerCase } from '../../locale/state';
import type { PlacementObject } from '../../motion/place/PlacementObject';
import { PopupMenu } from '../../overlays/popupmenu/PopupMenu';
import type { Autocomplete } from './Autocomplete';
import { focusField, markItem, moveTo, selectableItems, showTyped } from './choosing';
import { lineRecords, resultsOf, templateOf } from './results';
import type { Candidate, ResultRecord } from './settings';

const LIST_ID = 'autocomplete-list';
/** The padding of an item around its text, in pixels. The style sheet agrees. */
const ITEM_PADDING = 20;

/** The autocomplete whose list is in the page. There is one at most, since the lists share their id. */
let shownOne: Autocomplete | undefined;

/**
 * Filters the candidates by the typed term and shows the records that are left. Nothing happens in
 * a field that is disabled, read-only or blocked by the page, or when a handler of "beforeopen"
 * answers false. A `displayResultsCallback` draws the list itself and calls the function it is
 * given when it is done, which raises "listopen".
 */
export function openList(this: Autocomplete, typed: string, items: readonly Candidate[]): void {
  const { element, settings } = this;
  if (element.is(':disabled, [readonly]') || this.isLoading()) return;
  const isRefused = (): boolean =>
    this.ask('beforeopen.autocomplete', { elem: element, value: element.val() }) === false;
  if (!element.hasClass('searchfield') && isRefused()) return;

  // A blank before it comes along when a word is copied.
  const sought = typed.trimStart();
  const term = settings.caseSensitive ? sought : toLowerCase(sought);
  // The template must be known first: `resultsOf` looks in it for the fields that go in as markup,
  // in order to escape them.
  this.tmpl = templateOf(this);
  const results = resultsOf(this, term, items);
  // From here on the data set holds the results and not the candidates, so the index on an item
  // counts within what is shown.
  this.currentDataSet = results;
  this.list ??= $('<ul class="autocomplete">').attr('id', LIST_ID);
  if (typeof settings.displayResultsCallback === 'function')
    settings.displayResultsCallback(results, () => void this.raise('listopen', results), term);
  else this.handleListResults(term, items, results);
}

export function handleListResults(
  this: Autocomplete,
  _term: string,
  _items: unknown,
  results: ResultRecord[],
): void {
  const { list, element, settings } = this;
  if (!list) return;
  // The list of another field has to go before this one enters the page. With a
  // `clearResultsCallback`, `closeList` leaves that list standing and `shownOne` set, hence the
  // second step.
  if (shownOne !== this) {
    shownOne?.closeList();
    if (shownOne) removeList(shownOne);
    list.appendTo(document.body);
  }
  shownOne = this;
  element.removeAttr('aria-activedescendant');
  list.empty();
  for (const record of results) {
    // A template may draw several elements for one record, or none. The count taken before tells
    // which children are new and belong to this record.
    const drawn = list.children().length;
    DOM.append(list, Tmpl.compile(this.tmpl, record), '*');
    for (const item of list.children().slice(drawn)) lineRecords.set(item, record);
  }
  addAttributes(list, this, settings.attributes, 'list');
  for (const [index, anchor] of list.find('li > a').get().entries())
    addAttributes(anchor, this, settings.attributes, `list-option${index}`);
  this.raise('beforepopulated', results);

  const { width } = settings;
  // A width of 300 becomes 300px, while 50% stays as it is. Without a width, or with 0, the list
  // is as wide as the field.
  const given = width && (/px|%/.test(String(width)) ? width : `${width}px`);
  list.css({ height: '', width: given || (element.outerWidth() ?? '') });
  if (this.popupmenu) this.popupmenu.markupItems();
  else openPopup(this, list);
  // Comes before the positioning, which has to work with the final width.
  if (!given) widenItems(this, list);
  this.popupmenu?.position();
  if (settings.autoSelectFirstItem) markItem(this, selectableItems(this).first());
  this.raise('populated', results);
  focusField(this);

  // The attribute selector finds every element with this id, where a lookup by `#` stops at the
  // first. The new status reads out the first line, since the focus does not move there.
  $('[id="ac-is-arialive"]').remove();
  const status = $('<span id="ac-is-arialive" aria-live="polite" class="audible">');
  status.appendTo(list.parent()).text(list.children('li').first().text().trim());
  this.previouslyOpened = true;
  this.raise('listopen', results);
}

/**
 * Puts the list into a popup menu and binds mouse and focus to its lines. The menu is told to
 * leave focus and selection alone, because the field keeps the one and `select` does the other.
 */
function openPopup(autocomplete: Autocomplete, list: JQuery): void {
  const { element, settings } = autocomplete;
  const adjust = (placement: PlacementObject): PlacementObject => {
    const { wasFlipped, x = 0, y = 0 } = placement;
    element.add(list).toggleClass('is-ontop', wasFlipped);
    placement.setCoordinate('x', x + (settings.offset?.left ?? 0));
    // A flipped list is moved by one more: a y of 100 with an offset of 4 becomes 105 instead of
    // 104.
    placement.setCoordinate('y', y + (settings.offset?.top ?? 0) + Number(wasFlipped));
    return placement;
  };
  new PopupMenu(element.addClass('is-open'), {
    menuId: LIST_ID,
    ariaListbox: true,
    mouseFocus: false,
    trigger: 'immediate',
    attachToBody: true,
    removeOnDestroy: true,
    autoFocus: false,
    returnFocus: false,
    triggerSelect: false,
    showArrow: false,
    placementOpts: { parentXAlignment: isRTL() ? 'right' : 'left', containerOffsetX: 0, callback: adjust },
  });
  // The menu is closing already, and the flag keeps `removeList` from closing it a second time.
  autocomplete.on('close.list', (event) => event.target === element[0] && void autocomplete.closeList(true));
  list
    .off('.autocomplete')
    // The focus stays in the field, and with it the keyboard of a phone.
    .on('mousedown.autocomplete', (event) => event.preventDefault())
    .on('click.autocomplete', 'li:not(.is-disabled) > a:not([disabled])', (event) => {
      event.stopPropagation();
      autocomplete.select(event);
    })
    .on('focusin.autocomplete', 'a', (event) => moveTo(autocomplete, $(event.currentTarget)))
    .on('focusout.autocomplete', () => autocomplete.checkActiveElement());
}

/** Makes the items as wide as the text of the first, where that is wider than the field. */
function widenItems(autocomplete: Autocomplete, list: JQuery): void {
  const text = list.find('li:first-child span').first().css({ whiteSpace: 'nowrap', flex: 'none' });
  // In a field 200 wide, a text of 230.4 needs 231 + 20 = 251 and widens the items; a text of 170
  // needs 190 and changes nothing.
  const needed = Math.ceil(text.outerWidth() ?? 0) + ITEM_PADDING;
  text.css({ whiteSpace: '', flex: '' });
  autocomplete.maxWidth =
    text.length && needed > (autocomplete.element.outerWidth() ?? 0) ? needed : undefined;
  // The list gives up its own width, so that the items decide it.
  if (autocomplete.maxWidth) list.css('width', '').children('li').css('width', needed);
}

/** Closes the list. The flag says that its popup menu is closing already. */
export function closeList(this: Autocomplete, isMenuClosing = false): void {
  // A line that is no result has emptied the field.
  if (this.shown === '') showTyped(this);
  // Raised while the list is still in the page, so that a handler can read it.
  if (this.list) this.raise('listclose');
  const { clearResultsCallback } = this.settings;
  if (typeof clearResultsCallback === 'function') clearResultsCallback();
  // A menu that closes takes its wrapper along, and the list cannot stay without it.
  if (typeof clearResultsCallback !== 'function' || isMenuClosing) removeList(this, isMenuClosing);
}

/**
 * Takes the list away and puts the field back into its closed state. Without a list it only resets
 * the state.
 */
export function removeList(autocomplete: Autocomplete, isMenuClosing = false): void {
  const { list, element } = autocomplete;
  if (shownOne === autocomplete) shownOne = undefined;
  // Must come before the menu is closed below, whose "close" would otherwise lead back into
  // `closeList`.
  autocomplete.off('.list');
  autocomplete.list = undefined;
  autocomplete.previouslyOpened = false;
  if (!list) return;
  if (!isMenuClosing) autocomplete.popupmenu?.close();
  list.remove();
  element.removeClass('is-open is-ontop').removeAttr('aria-activedescendant');
}

/**
 * Runs at every "listopen", also after a caller has drawn the list, and does nothing unless the
 * list is open. A list that starts more than half a pixel to the left of its field is made one
 * pixel wider.
 */
export function handleAfterListOpen(this: Autocomplete): Autocomplete {
  const { list, element } = this;
  if (!list || !this.listIsOpen()) return this;
  if ((element.offset()?.left ?? 0) > (list.offset()?.left ?? 0) + 0.5)
    list.outerWidth((list.outerWidth() ?? 0) + 1);
  // Enter on a focused line takes the same path as Enter in the field. The old handler goes first,
  // or a list opened repeatedly would handle one key several times.
  list.off('keydown.autocomplete').on('keydown.autocomplete', (event) => {
    if (event.key === 'Enter') this.handleAutocompleteKeydown(event);
  });
  return this;
}
