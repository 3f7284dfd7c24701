/*
 * Registers tab containers under fixed slot names and passes calls on to the Tabs control behind
 * each. On build a container gets the first free slot, its existing Tabs control or a new one, and
 * an overlay in its panel container if sorting is on. Later calls name a slot or a container,
 * which is looked up in the map of registered containers before the Tabs control is asked. That
 * map is the shared state: an entry means that the slot is taken, so whatever destroys a set has
 * to delete its entry as well.
 */
import $ from 'jquery';
import { Control, control, controlOf } from '../../core/Control';
import type { Given } from '../../core/settings';
import { moveTab } from '../tabs/editing';
import { type TabOptions, Tabs } from '../tabs/Tabs';
import './MultiTabs.css';

export interface MultiTabsSettings {
  /** The tab containers, in the order of the slots. Without any, those inside the element. */
  tabContainers: readonly (JQuery | HTMLElement | string)[];
  /** Lets the user drag tabs from one section into another. */
  sortable: boolean;
}
export const MULTITABS_DEFAULTS: MultiTabsSettings = { tabContainers: [], sortable: false };

/**
 * The order counts twice: free slots are filled in it, and the loops over the registered
 * containers follow it.
 */
export const TAB_CONTAINER_NAMES = ['primary', 'secondary', 'tertiary'] as const;

/** A slot's name, or its container. */
type ContainerRef = string | JQuery | HTMLElement | null | undefined;

const OVERLAY =
  '<div class="tab-overlay"><div class="overlay-left"></div><div class="overlay-right"></div></div>';

const isCollection = (value: unknown): value is JQuery => value instanceof $;
/**
 * Relies on the markup: the panel container must be a sibling of the tab container, or no overlay
 * is put in or taken out.
 */
const panelsOf = (container: JQuery): JQuery => container.siblings('.tab-panel-container');

/** Up to three tab sets that share a part of the page, each in a section of its own. */
@control('multitabs', MULTITABS_DEFAULTS, { selector: '.multitabs-container' })
export class MultiTabs extends Control<MultiTabsSettings> {
  /** The registered containers, by the names of their slots. */
  tabContainers: Record<string, JQuery> = {};

  override build(): void {
    const given = this.settings.tabContainers;
    // Leaves out tab sets that stand inside a panel of another set. They belong to that panel's
    // content and would otherwise use up slots.
    const found = this.element
      .find('.tab-container')
      .filter((_index, each) => !$(each).parentsUntil(this.element, '.tab-panel-container').length);
    for (const each of Array.isArray(given) && given.length ? given : found) this.setupTabsInstance($(each));
  }

  setupTabsInstance(container: JQuery): void {
    // Anything but a filled jQuery collection is passed over without an error.
    if (!isCollection(container) || !container.length) return;
    // A slot freed in the middle is used again first: with "primary" and "tertiary" taken, the
    // next container becomes "secondary".
    const name = TAB_CONTAINER_NAMES.find((each) => !this.tabContainers[each]);
    if (!name)
      throw new Error(
        'all tab-container slots in MultiTabs component are taken, so a new tabs container was not invoked and stored',
      );
    // A set that the page has already started is taken over, and its own sortable setting gives
    // way to the one of this control. From then on destroying the slot destroys that set too.
    const tabs = controlOf(container, 'tabs') ?? new Tabs(container);
    tabs.settings.sortable = this.settings.sortable;
    tabs.multitabsID = name;
    tabs.createSortable();
    this.tabContainers[name] = container.attr('data-multitabs', name);
    if (this.settings.sortable) panelsOf(container).prepend(OVERLAY);
  }

  destroyTabsInstance(container: JQuery): void {
    const tabs = isCollection(container) ? controlOf(container, 'tabs') : undefined;
    if (!tabs) return;
    // Compares the elements, not the collections, so a newly made jQuery object around the same
    // container finds its slot.
    const name = TAB_CONTAINER_NAMES.find((each) => this.tabContainers[each]?.is(container));
    if (!name)
      throw new Error(
        'could not destroy a tabContainer because it was not associated with this Multitabs instance',
      );
    tabs.multitabsID = undefined;
    panelsOf(container.removeAttr('data-multitabs')).children('.tab-overlay').remove();
    tabs.destroy();
    // Frees the slot for the next setupTabsInstance().
    delete this.tabContainers[name];
  }

  /**
   * Throws for a container that is not registered, as the lookup does; gives undefined if it is
   * registered but has no Tabs control any more.
   */
  add(container: ContainerRef, tabId: string, options?: TabOptions, index?: number): Tabs | undefined {
    return this.tabsOf(container)?.add(tabId, options, index);
  }
  remove(container: ContainerRef, tabId: string, skipBeforeClose?: boolean): Tabs | false {
    return this.tabsOf(container)?.remove(tabId, skipBeforeClose) ?? false;
  }
  /** Moves a tab into the set of a slot. It stays where it is when "beforeclose" refuses. */
  move(tabId?: string, targetName?: string, doActivate = false): void {
    if (!tabId || !targetName)
      throw new Error("can't move a tab without both a tabId and a targetTabContainerName");
    // With the same tab id in several sets the last slot wins: found in "primary" and "tertiary",
    // the tab is taken from "tertiary".
    const source = this.sets().findLast((tabs) => tabs.getTab(null, tabId)?.length);
    if (!source) throw new Error(`No tab markup was found in any Multitabs container for href "${tabId}"`);
    const target = this.tabsOf(targetName);
    if (target) moveTab(source, target, tabId, doActivate);
  }

  getTabContainer(name: string): JQuery | undefined {
    // The own-property check keeps inherited names such as "toString" from passing for slots.
    return Object.hasOwn(this.tabContainers, name) ? this.tabContainers[name] : undefined;
  }
  getFilterableTabContainers(): JQuery {
    return $(TAB_CONTAINER_NAMES.flatMap((name) => this.tabContainers[name]?.get() ?? []));
  }
  /**
   * Turns a slot name or a container into the registered container. Callers can rely on a filled
   * result, since an empty reference, an unknown name and a foreign container all throw.
   */
  checkForValidTabContainer(container: ContainerRef): JQuery {
    if (!container) throw new Error('Need to have a tabContainer defined to hide a tabs instance');
    const found =
      typeof container === 'string'
        ? this.getTabContainer(container)
        : this.getFilterableTabContainers().filter(container);
    if (!found?.length) throw new Error('No matching tabContainer could be found and hidden.');
    return found;
  }
  performOnAllContainers(
    run: (name: string, container: JQuery, ...extra: never[]) => unknown,
    extra: unknown = [],
  ): void {
    for (const name of TAB_CONTAINER_NAMES) {
      const container = this.tabContainers[name];
      // A single extra value becomes one argument and an array is spread: ['a', 1] calls run(name,
      // container, 'a', 1). The map is read anew for each slot, so run may delete the entry it was
      // called for, as teardown() does.
      if (container) run(name, container, ...([extra].flat() as never[]));
    }
  }

  adjustModuleTabContainers(): void {
    for (const tabs of this.sets()) if (tabs.isModuleTabs()) tabs.adjustModuleTabs();
  }
  hideTabsInstance(container: ContainerRef): void {
    // The class goes on the parent, the section around links and panels, so both are marked at
    // once. The module tabs of the registered sets are then adjusted to the change.
    this.checkForValidTabContainer(container).parent().addClass('hidden');
    this.adjustModuleTabContainers();
  }
  showTabsInstance(container: ContainerRef): void {
    this.checkForValidTabContainer(container).parent().removeClass('hidden');
    this.adjustModuleTabContainers();
  }
  isHidden(container: ContainerRef): boolean {
    return this.checkForValidTabContainer(container).parent().hasClass('hidden');
  }

  override takeFirst(given: Given<MultiTabsSettings>): void {
    this.replace(given);
  }
  /** Takes new settings over, for the sets that are registered from now on. */
  override updated(given?: Given<MultiTabsSettings>): this {
    this.merge(given);
    return this;
  }
  override teardown(): this {
    // Sets that still have their Tabs control go first, since each deletes its own entry. What
    // remains in the map afterwards is cleaned by hand below, and emptying the map frees those
    // slots for a restart.
    this.performOnAllContainers((_name, container) => this.destroyTabsInstance(container));
    // A set that the page has destroyed itself has left these.
    panelsOf(this.getFilterableTabContainers().removeAttr('data-multitabs'))
      .children('.tab-overlay')
      .remove();
    this.tabContainers = {};
    return super.teardown();
  }

  private sets(): Tabs[] {
    // Leaves out containers whose Tabs control is gone, so the list can be shorter than the number
    // of taken slots.
    return [...this.getFilterableTabContainers()].flatMap((each) => controlOf(each, 'tabs') ?? []);
  }
  private tabsOf(container: ContainerRef): Tabs | undefined {
    return controlOf(this.checkForValidTabContainer(container), 'tabs');
  }
}
