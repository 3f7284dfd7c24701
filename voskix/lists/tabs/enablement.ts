// Disables the set with all that its panels hold, and gives everything back the state that it had.
import $ from 'jquery';
import { anchorOf, itemsOf, linked, listItemOf, menuAnchorsOf, NO_TAB } from './items';
import type { Tabs } from './Tabs';

/** An element that `enable` must not simply switch on. */
export interface DisabledElem {
  readonly elem: JQuery;
  /**
   * Undefined means that there was no such attribute, and `enable` then removes it.
   */
  readonly originalTabindex: string | undefined;
  readonly originalDisabled: boolean;
  readonly originalReadonly: boolean;
}

/**
 * For a dropdown tab this takes in the panels of the tabs in its menu too.
 */
function panelsOf(items: JQuery): JQuery {
  const anchors = [...items.not(NO_TAB)].flatMap((item) => [...anchorOf($(item)), ...menuAnchorsOf($(item))]);
  return $(anchors.flatMap((anchor) => linked($(anchor), 'panel-link').get()));
}
const contentOf = (panels: JQuery): JQuery => panels.find('*').not('input.dropdown, input.multiselect');
const toolbarOf = (tabs: Tabs): JQuery => (tabs.isModuleTabs() ? tabs.element.children('.toolbar') : $());

function setDisabled(items: JQuery, isOn: boolean): void {
  items.toggleClass('is-disabled', isOn);
  items
    .children('a')
    .prop('disabled', isOn)
    .attr('aria-disabled', isOn ? 'true' : null);
}

const recordOf = (element: HTMLElement): DisabledElem => ({
  elem: $(element),
  originalTabindex: $(element).attr('tabindex'),
  originalDisabled: element.matches('[disabled], .is-disabled'),
  originalReadonly: element.matches('[readonly], .is-readonly'),
});

export function disable(this: Tabs, keepActiveTab = false): void {
  // Otherwise a second call would note everything as disabled from the start.
  if (this.disabledItems.length) this.enable();
  let items = itemsOf(this).not('.separator');
  // The trigger stays usable along with the active tab, and the set's own element is not marked as
  // disabled.
  if (keepActiveTab) items = items.not('.application-menu-trigger').not(listItemOf(this, this.activeAnchor));
  else this.element.prop('disabled', true).addClass('is-disabled');

  const panels = panelsOf(items);
  // Only elements in a special state need a record, as `enable` switches the rest on. They must be
  // noted before the disabling below changes these attributes.
  const special = contentOf(panels).filter(
    '[tabindex="-1"], [disabled], [readonly], .is-disabled, .is-readonly',
  );
  this.disabledElems = [...items.filter('.is-disabled'), ...special].map(recordOf);
  this.disabledItems = items;
  setDisabled(items, true);
  contentOf(panels.addClass('is-disabled')).disable();
  this.moreButton.addClass('is-disabled');
  if (!keepActiveTab) toolbarOf(this).disable();
  // An empty set is passed because `updateAria` returns at once on undefined. This way it still
  // sets the links of the items to tabindex -1.
  this.updateAria(keepActiveTab ? this.activeAnchor : $());
}

export function enable(this: Tabs): void {
  // Without an earlier `disable` there is no list, so it takes the items of the set except
  // separators.
  const items = this.disabledItems.length ? this.disabledItems : itemsOf(this).not('.separator');
  this.element.prop('disabled', false).removeClass('is-disabled');
  setDisabled(items, false);
  contentOf(panelsOf(items).removeClass('is-disabled')).enable();
  // Runs after everything was switched on, to put the exceptions back. A tab disabled beforehand
  // is disabled again, and a readonly field with tabindex -1 gets both back.
  for (const { elem, originalTabindex, originalDisabled, originalReadonly } of this.disabledElems) {
    if (items.is(elem)) setDisabled(elem, true);
    else if (originalDisabled) elem.disable();
    else if (originalReadonly) elem.readonly();
    elem.attr('tabindex', originalTabindex ?? null);
  }
  this.moreButton.removeClass('is-disabled');
  toolbarOf(this).enable();
  this.disabledElems = [];
  // The empty set also tells the next `disable` that there is nothing to undo first.
  this.disabledItems = $();
  // Gives the active tab back the selected state and tabindex that a full `disable` took from its
  // link.
  this.updateAria(this.activeAnchor);
}
