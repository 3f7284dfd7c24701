// Adds, renames, removes and moves tabs.
import $ from 'jquery';
import { takeStep } from '../../core/answers';
import { addAttributes } from '../../core/attributes';
import { controlOf } from '../../core/Control';
import { isSomebodyAtWork } from '../../core/focus';
import { clamp } from '../../core/numbers';
import { nodesExcept } from '../../overlays/nodesExcept';
import { firstAnchorOf } from './activation';
import {
  anchorOf,
  hashOf,
  hrefOf,
  isURL,
  itemsOf,
  labelOf,
  linked,
  listItemOf,
  menuAnchorsOf,
  selectableItems,
  selectedItem,
  type TabRef,
} from './items';
import { adoptItem, closeIcon, dropAnchor } from './markup';
import type { TabOptions } from './settings';
import type { Tabs } from './Tabs';

const BLANK = '\u00a0';

/** The element that a content such as "#notes" selects, or else the content itself. */
function resolved(content: TabOptions['content']): TabOptions['content'] {
  if (typeof content !== 'string' || !content.startsWith('#')) return content;
  try {
    return document.querySelector<HTMLElement>(content) ?? content;
  } catch {
    return content; // a text such as "#4 is worn", which is no selector
  }
}

/** Puts an item at an index, but after the application-menu trigger and before an add item at the end. */
function insert(tabs: Tabs, item: JQuery, index: unknown): void {
  const items = itemsOf(tabs);
  const least = items.filter('.application-menu-trigger').length;
  const most = items.length - items.last().filter('.add-tab-button').length;
  const wanted = typeof index === 'number' && !Number.isNaN(index) ? index : most;
  const next = items.eq(clamp(wanted, least, most));
  if (next.length) next.before(item);
  else tabs.tablist.append(item);
}

export function add(this: Tabs, givenId?: string, options: TabOptions = {}, index?: number): Tabs {
  if (!givenId) return this;
  const id = givenId.replaceAll('#', '');
  const href = `#${id}`;
  const anchor = $('<a>', { id: href, href, text: options.name || BLANK });
  const item = $('<li class="tab">').append(anchor);
  if (options.isDismissible === true)
    addAttributes(closeIcon().appendTo(item.addClass('dismissible')), this, options.attributes, 'close-btn');
  const panel = this.createTabPanel(id, resolved(options.content));
  const attributes = [this.settings.attributes ?? [], options.attributes ?? []].flat();
  addAttributes(anchor, this, attributes, `${id}-a`);
  // The panel's id is what its tab names.
  addAttributes(
    panel,
    this,
    attributes.filter(({ name }) => name !== 'id'),
    `${id}-panel`,
  );
  takeIn(this, item, panel, options.doActivate, index);
  this.triggerEventAfterTabAdded(id);
  return this;
}

/** Makes an item and its panel a tab of the set, and activates the first or one that asks. */
function takeIn(tabs: Tabs, item: JQuery, panel: JQuery, doActivate = false, index?: number): void {
  const isFirst = !itemsOf(tabs).not('.application-menu-trigger, .add-tab-button').length;
  const anchor = anchorOf(item);
  tabs.container.append(panel);
  insert(tabs, item, index);
  adoptItem(tabs, item);
  tabs.setOverflow();

  if (isFirst) tabs.positionFocusState(anchor);
  const isActivated = (isFirst || doActivate) && tabs.activate(hrefOf(anchor)) !== false;
  if (isActivated && isFirst && !isSomebodyAtWork()) anchor[0]?.focus();
}

/** What a listener of "before-tab-added" may change. */
interface NewTab {
  newId?: unknown;
  settings?: TabOptions;
  newIndex?: unknown;
}

export function handleAddButton(this: Tabs): JQuery {
  const id = this.settings.addTabButtonCallback ? this.settings.addTabButtonCallback() : addNewTab(this);
  this.triggerEventAfterTabAdded(id);
  return this.getAnchor(id);
}

function addNewTab(tabs: Tabs): string {
  const items = itemsOf(tabs);
  const addItem = items.filter('.add-tab-button');
  const index = addItem.length ? items.index(addItem) : items.length;
  const nextId = (): string => {
    tabs.idCounter = (tabs.idCounter ?? -1) + 1;
    return `new-tab-${tabs.idCounter}`;
  };
  let id = nextId();
  // A tab that was moved here from another set may have the name already.
  while (tabs.getAnchor(id).length) id = nextId();
  const options = { name: `New Tab ${tabs.idCounter}`, content: BLANK, isDismissible: true };

  const { newId, settings, newIndex } = (tabs.ask('before-tab-added', id, options, index) ?? {}) as NewTab;
  const chosenId = typeof newId === 'string' && newId ? newId : id;
  tabs.add(
    chosenId,
    $.isPlainObject(settings) ? settings : options,
    typeof newIndex === 'number' ? newIndex : index,
  );
  return chosenId;
}

/** Adds a tab for an add item of the list or of the more menu, and returns its anchor. */
export function addByItem(tabs: Tabs): JQuery {
  const anchor = tabs.handleAddButton();
  tabs.raise('tab-added', anchor);
  return anchor;
}

/** Takes a tab out of its set in one way or another, once "beforeclose" allows it. True says that it was allowed at once. */
function whenClosable(tabs: Tabs, anchor: JQuery, step: unknown, takeOut: () => unknown): boolean {
  return takeStep(tabs, { about: anchor[0], step, ask: () => tabs.ask('beforeclose', anchor) }, () => {
    if (tabs.anchors.is(anchor)) takeOut();
  });
}

export function remove(this: Tabs, ref: TabRef, skipBeforeClose = false): Tabs | false {
  const item = this.doGetTab(null, ref);
  if (!item?.length) return false;
  const anchor = anchorOf(item);
  if (!skipBeforeClose) return whenClosable(this, anchor, 'close', () => this.remove(item, true)) && this;

  const anchors = anchor.add(menuAnchorsOf(item));
  const wasActive = anchors.is(this.activeAnchor);
  const owner = listItemOf(this, anchor).not(item);
  let next = wasActive ? item.prev('li') : selectedItem(this);
  if (wasActive) this.activeAnchor = $();
  for (const each of anchors) dropAnchor(this, $(each));
  const list = controlOf(item, 'popupmenu')?.menu;
  controlOf(item, 'popupmenu')?.destroy();
  item.add(list ?? []).remove();

  const isLastOfOwner = owner.length > 0 && !menuAnchorsOf(owner).length;
  if (wasActive && owner.length && !next.length) next = isLastOfOwner ? this.getPreviousTab(owner) : owner;
  controlOf(owner, 'popupmenu')?.close();
  this.setOverflow();
  this.raise('close', item);

  if (!next.length || next.is('.application-menu-trigger, .separator, .is-disabled, .hidden'))
    next = selectableItems(this).first();
  const isRefused = wasActive && next.length > 0 && this.activate(hrefOf(firstAnchorOf(next))) === false;
  if (!next.length) this.hideFocusState();
  else if (!isRefused) focusAfterRemoval(this, listItemOf(this, anchorOf(next)));
  if (!isRefused) this.raise('afterclose', item);
  if (isLastOfOwner) this.remove(owner);
  return this;
}

/**
 * Moves the focus to a tab, unless somebody is at work in a panel. For a tab that has overflowed the more button takes it, or
 * its menu would open unasked.
 */
function focusAfterRemoval(tabs: Tabs, item: JQuery): void {
  if (isSomebodyAtWork()) return;
  const target = tabs.isTabOverflowed(item) ? tabs.moreButton : anchorOf(item);
  tabs.positionFocusState(target);
  target[0]?.focus();
}

export function closeDismissibleTab(this: Tabs, href: string): Tabs | false {
  return this.remove(href);
}
export function closeDismissibleTabs(this: Tabs, hrefs: readonly string[]): void {
  for (const href of hrefs) this.closeDismissibleTab(href);
}
/** Closes a tab, or all those in the menu of a dropdown tab. */
export function closeItem(tabs: Tabs, item: JQuery): void {
  if (item.is('.has-popupmenu'))
    tabs.closeDismissibleTabs([...menuAnchorsOf(item)].map((each) => hrefOf($(each))));
  else tabs.closeDismissibleTab(hrefOf(anchorOf(item)));
}

export function rename(this: Tabs, event: TabRef, id?: TabRef, givenName?: string): void {
  const isShifted = typeof event === 'string';
  const name = isShifted ? id : givenName;
  const item = isShifted ? this.doGetTab(null, event) : this.doGetTab(event, id);
  if (!name || typeof name !== 'string' || !item) return;
  const anchor = anchorOf(item);
  for (const each of anchor.add(linked(anchor, 'moremenu-link'))) {
    nodesExcept($(each), '.count, svg').remove();
    const count = $(each).children('.count');
    if (count.length) count.after(document.createTextNode(name));
    else each.prepend(name);
  }
  this.setOverflow();
  this.positionFocusState(itemsOf(this).length < 2 ? anchor : undefined);
}

/** The id itself, unless the set has such a tab: the new tabs of all sets are called alike. */
function freeId(tabs: Tabs, id: string): string {
  let free = id;
  for (let number = 2; tabs.getAnchor(hashOf(free)).length; number++) free = `${id}-${number}`;
  return free;
}

/** Moves a tab into another set once "beforeclose" allows it, and then takes the next step. */
export function moveTab(
  from: Tabs,
  to: Tabs,
  id: string,
  doActivate: boolean,
  next: () => void = () => undefined,
): void {
  const anchor = from.getAnchor(id);
  if (!anchor.length) return;
  whenClosable(from, anchor, to, () => {
    carryOver(from, to, anchor, doActivate);
    next();
  });
}

/** Takes the tab's panel along as it stands. One whose panel is still to come gets it in the other set. */
function carryOver(from: Tabs, to: Tabs, anchor: JQuery, doActivate: boolean): void {
  const [name, href, panel] = [labelOf(anchor), hrefOf(anchor), linked(anchor, 'panel-link')];
  const isOwnItem = itemsOf(from).not('.has-popupmenu').is(anchor.parent());
  const item = isOwnItem ? anchor.parent() : $('<li class="tab">').append($('<a>', { href, text: name }));
  anchor.removeData('panel-link');
  from.panels = from.panels.not(panel.detach());
  from.remove(href, true);

  const free = isURL(href) ? href : hashOf(freeId(to, href.replace('#', '')));
  anchorOf(item.removeClass('is-selected is-focused')).removeAttr('id').attr('href', free);
  panel.removeClass('can-show is-visible').attr('id', free.replace('#', ''));
  takeIn(to, item, panel, doActivate);
  to.triggerEventAfterTabAdded(free.replace('#', ''));
}
