// The controls that stand beside the tabs: focus indicator, more button, add button, application-menu trigger.
import $ from 'jquery';
import { controlOf } from '../../core/Control';
import { escapeHTML } from '../../core/escape';
import { createIcon } from '../../core/icons';
import { Locale } from '../../locale/Locale';
import { anchorOf } from './items';
import { adoptItem } from './markup';
import type { Tabs } from './Tabs';

/**
 * A null class makes jQuery leave the attribute out, so a plain span carries no empty `class`.
 */
const span = (text: string, className = ''): JQuery => $('<span>', { text, class: className || null });

/**
 * Safe to call again: a button that exists is kept. Vertical tabs drop theirs and leave an empty
 * set behind, so a later call for a horizontal layout finds no length and builds a new one.
 */
function renderMoreButton(tabs: Tabs): void {
  if (tabs.isVerticalTabs()) {
    tabs.moreButton.remove();
    tabs.moreButton = $();
  } else if (!tabs.moreButton.length) {
    // The button goes beside the scrolling container and not into it, or it would scroll away with
    // the tabs. Module tabs take it straight after the list.
    const isInside = tabs.tablistContainer.length > 0 && !tabs.isModuleTabs();
    tabs.element.children('.tab-more').remove();
    tabs.moreButton = $(
      '<div class="tab-more" role="button" tabindex="-1" aria-haspopup="true" aria-expanded="false">',
    )
      .append($('<span>').append(span(Locale.translate('More'), 'more-text')))
      .append(createIcon({ icon: 'dropdown', classes: 'icon-more' }))
      .insertAfter(isInside ? tabs.tablistContainer : tabs.tablist)
      .toggleClass('is-disabled', tabs.disabledItems.length > 0);
    tabs.mark(tabs.moreButton, 'btn-more');
  }
}

function renderAppMenuTrigger(tabs: Tabs): void {
  const { appMenuTrigger, appMenuTriggerText, appMenuTriggerTextAudible } = tabs.settings;
  let trigger = tabs.tablist.children('.application-menu-trigger');
  if (tabs.isVerticalTabs()) {
    // The anchor leaves the set before its element goes, so `tabs.anchors` holds no detached
    // trigger.
    tabs.anchors = tabs.anchors.not(anchorOf(trigger));
    registerTrigger(trigger, false);
    trigger.remove();
    return;
  }
  // A trigger that already stands in the list is used whatever the settings say. Only a missing
  // one depends on them, and only for module tabs.
  if (!trigger.length && appMenuTrigger && tabs.isModuleTabs()) {
    const text = appMenuTriggerText || Locale.translate('AppMenuTriggerText');
    const anchor = $('<a href="#">').append(
      createIcon('menu'),
      span(text, appMenuTriggerTextAudible ? 'audible' : ''),
    );
    trigger = tabs.own($('<li class="tab application-menu-trigger">').append(anchor));
    // The trigger is made after the list's own items were looked up, so it is adopted by itself.
    // As one of `NO_TAB` it gets a role and a place in `tabs.anchors`, but no panel, count or
    // tooltip.
    adoptItem(tabs, trigger);
    tabs.undo(() => registerTrigger(anchor.parent(), false));
  }
  if (!trigger.length) return;
  // Prepending moves an existing element, so the trigger returns to the front on each render.
  tabs.tablist.prepend(trigger);
  tabs.mark(anchorOf(trigger), 'appmenu-trigger-btn');
  registerTrigger(trigger, true);
}

/** Makes a trigger tab's anchor open the page's application menu, or ends that. */
function registerTrigger(trigger: JQuery, isOn: boolean): void {
  // The second argument asks for removal, hence the negation. A page without an application menu
  // is passed over.
  controlOf($('#application-menu'), 'applicationmenu')?.modifyTriggers(anchorOf(trigger), !isOn, true);
}

function renderAddButton(tabs: Tabs): void {
  const { addTabButton, addTabButtonTooltip } = tabs.settings;
  tabs.setClass(tabs.element, 'has-add-button', addTabButton);
  if (!addTabButton) return;
  if (!tabs.addTabButton.length) {
    const text = Locale.translate('AddNewTab');
    tabs.addTabButton = $('<div class="add-tab-button" tabindex="-1" role="button">');
    tabs.addTabButton.append('<span aria-hidden="true">+</span>', span(text, 'audible'));
    tabs.mark(tabs.addTabButton, 'btn-add');
    if (addTabButtonTooltip)
      tabs.childControl(tabs.addTabButton, 'tooltip', { content: () => escapeHTML(text) });
  }
  // The add button follows the first of these that exists. `after` moves a button that is already
  // placed, so it finds its new neighbour when a change of layout has added or removed the more
  // button.
  const before = [tabs.moreButton, tabs.tablistContainer, tabs.tablist].find((each) => each.length);
  before?.after(tabs.addTabButton);
}

/**
 * The more button has to be rendered before the add button, which takes its place from it. The
 * more-actions button is only looked up, and is an empty set if the page has none.
 */
export function renderHelperMarkup(this: Tabs): void {
  this.focusState = this.element.find('.tab-focus-indicator').first();
  if (!this.focusState.length)
    this.focusState = $('<div class="tab-focus-indicator" role="presentation">').insertBefore(this.tablist);
  renderMoreButton(this);
  renderAppMenuTrigger(this);
  renderAddButton(this);
  this.moreActionsBtn = this.element.find('.more-actions-button .btn-actions').first();
}

/**
 * Emptying the fields matters as much as removing the elements, because the render functions build
 * a button only where the field has no length. The more-actions button and the application-menu
 * trigger are left alone.
 */
export function removeHelperMarkup(tabs: Tabs): void {
  tabs.focusState.add(tabs.moreButton).add(tabs.addTabButton).remove();
  tabs.focusState = tabs.moreButton = tabs.addTabButton = $();
}

/**
 * Binds to the elements that the fields hold now, so it must follow `renderHelperMarkup`, and be
 * repeated after a render that replaces a button. The `.helper` namespace tells these listeners
 * from the others.
 */
export function setupHelperMarkupEvents(this: Tabs): void {
  const { moreButton, addTabButton } = this;
  // The mouse button goes down before the focus arrives, so the mark is set in time for
  // `handleMoreButtonFocus` to read it and keep the indicator hidden.
  this.listen(moreButton, 'mousedown.helper', (event) => this.handleAddFocusData(event, moreButton));
  this.listen(moreButton, 'click.helper', (event) => this.handleMoreButtonClick(event));
  this.listen(moreButton, 'keydown.helper', (event) => this.handleMoreButtonKeydown(event));
  this.listen(moreButton, 'focusin.helper', () => this.handleMoreButtonFocus());
  this.listen(addTabButton, 'click.helper', () => void (this.isDisabled() || this.handleAddButton()));
  this.listen(addTabButton, 'keydown.helper', (event) => this.handleAddButtonKeydown(event));
  this.listen(addTabButton, 'focusin.helper', () => this.handleAddButtonFocus());
  this.listen(this.moreActionsBtn, 'keydown.helper', (event) => this.handleMoreActionsButtonKeydown(event));
}
