/*
 * Runs a breadcrumb trail as a control over a list of entry objects. Building collects the entries
 * of the markup and then those of the settings, and rendering puts missing list items into the
 * list. Refreshing updates the entries, fits the trail to its width and sets which entries the
 * keyboard reaches; after a render it also binds the events. A click on a list item is traced back
 * to its entry, which decides whether the link is followed. The trail and the settings are
 * separate lists: an added entry outlasts a rebuild from the settings only if it was kept there.
 */
import { Control, control } from '../../core/Control';
import { Environment } from '../../core/Environment';
import type { Given } from '../../core/settings';
import { translate } from '../../locale/translate';
import type { RenderLoopItem } from '../../page/renderLoop';
import { BreadcrumbItem, type BreadcrumbItemSettings } from '../breadcrumbitem/BreadcrumbItem';
import { type EntryPlace, type EntryReference, locate } from './locate';
import { bindOverflow, fitTrail, removeOverflow, renderOverflow } from './overflow';
import './Breadcrumb.css';

export const BREADCRUMB_STYLES = ['default', 'alternate'] as const;
export type BreadcrumbEntry = Partial<BreadcrumbItemSettings>;

export interface BreadcrumbSettings {
  /** The entries that follow those of the markup. */
  breadcrumbs: readonly BreadcrumbEntry[];
  style: (typeof BREADCRUMB_STYLES)[number];
  /** Entries that do not fit go into a menu. Otherwise the trail takes further lines. */
  truncate: boolean;
}
export const BREADCRUMB_DEFAULTS: BreadcrumbSettings = { breadcrumbs: [], style: 'default', truncate: true };

/** The row of links that leads back from the present page. */
@control('breadcrumb', BREADCRUMB_DEFAULTS, {
  selector: '.breadcrumb',
  bare: '`element` argument must be of type `HTMLElement`',
  refreshes: false,
})
export class Breadcrumb extends Control<BreadcrumbSettings, HTMLElement> {
  /**
   * In the order of display, so that an index here is the position by which an entry can be
   * referred to.
   */
  breadcrumbs: BreadcrumbItem[] = [];
  list: HTMLOListElement | undefined;
  overflowContainerElem: HTMLElement | undefined;
  overflowBtn: HTMLElement | undefined;
  overflowMenu: HTMLElement | undefined;
  ro: ResizeObserver | undefined;
  /**
   * The size of the list at the last fit. The resize check refits only when the width differs from
   * it, so a mere change of height does nothing.
   */
  previousSize: DOMRect | undefined;
  /**
   * The pending check after a resize. A further resize replaces it, so a burst ends in one
   * measurement.
   */
  detectCheck: RenderLoopItem | undefined;
  /**
   * Keeps a second call of `handleEvents` from binding the listeners twice.
   */
  hasEvents = false;
  /** The record from which each entry was made. Only some of them stand in the settings. */
  private readonly records = new WeakMap<BreadcrumbItem, BreadcrumbEntry>();

  /** The list item of the current entry. */
  get current(): HTMLElement | undefined {
    return this.breadcrumbs.find((entry) => entry.current)?.element;
  }
  get disabled(): boolean {
    return this.element.classList.contains('is-disabled');
  }
  set disabled(value: boolean) {
    this.setClass(this.element, 'is-disabled', value);
    for (const entry of this.breadcrumbs) entry.disabled = value;
  }
  get overflowed(): BreadcrumbItem[] {
    return this.breadcrumbs.filter((entry) => entry.overflowed);
  }
  /**
   * Decides about the menu as a whole: when false, no button is rendered, nothing is observed and
   * the trail may wrap.
   */
  get canDetectResize(): boolean {
    return this.settings.truncate && Environment.features.resizeObserver;
  }

  /**
   * Replaces unusable values instead of throwing: breadcrumbs that are no array become an empty
   * one, and an unknown style becomes the default.
   */
  override settle(settings: BreadcrumbSettings): BreadcrumbSettings {
    if (!Array.isArray(settings.breadcrumbs)) settings.breadcrumbs = [];
    if (!BREADCRUMB_STYLES.includes(settings.style)) settings.style = 'default';
    return settings;
  }
  override build(): void {
    this.breadcrumbs = [];
    this.list = this.element.querySelector('ol') ?? undefined;
    for (const element of this.element.querySelectorAll('li')) this.add({ element });
    for (const entry of this.settings.breadcrumbs) this.add(entry);
    // The class in the markup outranks the style setting, and must be read before `refresh` sets
    // the class from that setting.
    if (this.element.classList.contains('alternate')) this.settings.style = 'alternate';
    this.render();
  }
  render(): void {
    this.teardownEvents();
    // Removes the items that the entries made themselves and clears their `element`, so that they
    // are made afresh below. Items of the page stay where they are.
    this.teardownBreadcrumbs();
    this.list ??= this.own(this.element.appendChild(document.createElement('ol')));
    if (this.canDetectResize) renderOverflow(this, this.list);
    // Entries that still have an element are skipped. With two items from the markup and one from
    // the settings, just the third is appended.
    this.list.append(...this.breadcrumbs.flatMap((entry) => (!entry.element && entry.render()) || []));
    this.setAttr(this.list, { 'aria-label': translate('Breadcrumb') });
    this.setClass(this.list, 'breadcrumb-list');
    this.setClass(this.element, 'breadcrumb');
    this.refresh(true);
  }
  /**
   * The order matters: texts must be final before the trail is measured, and the tabindex depends
   * on which entries overflow, so focus is checked after the fit.
   */
  refresh(rebind = false): void {
    if (rebind) this.teardownEvents();
    for (const entry of this.breadcrumbs) entry.refresh();
    this.setClass(this.element, 'alternate', this.settings.style === 'alternate');
    fitTrail(this);
    for (const entry of this.breadcrumbs) entry.checkFocus();
    if (rebind) this.handleEvents();
  }
  override handleEvents(): void {
    const { list } = this;
    if (!list || this.hasEvents) return;
    // One listener on the list serves its items. The `.trail` namespace lets `teardownEvents` take
    // off these listeners together.
    this.listen(list, 'click.trail', 'li', (event, ...extra: unknown[]) => {
      this.getBreadcrumbItemAPI(event.currentTarget).api.callback(event, extra);
    });
    // A span with the role of a link gets no click from the browser on Enter, so one is made here.
    // It bubbles to the click listener above.
    this.listen(list, 'keydown.trail', '[role="link"]', (event) => {
      if (event.key !== 'Enter') return;
      event.preventDefault();
      event.currentTarget.click();
    });
    if (this.canDetectResize) bindOverflow(this, list);
    this.hasEvents = true;
  }

  /**
   * Without `doRender` the entry has no list item until the next render. An ID may occur once in
   * the trail, while entries without an ID are not compared.
   */
  add(given: BreadcrumbEntry, doRender = false, keepInSettings = false): void {
    if (!given) throw new Error('Settings for a new breadcrumb item must be provided.');
    if (given.id && this.breadcrumbs.some(({ settings }) => settings.id === given.id))
      throw new Error('New breadcrumbs must have a unique ID attribute.');
    const entry = new BreadcrumbItem(given);
    this.breadcrumbs.push(entry);
    this.records.set(entry, given);
    // A new array, so that the former one, which others may hold, is not changed.
    if (keepInSettings) this.settings.breadcrumbs = [...this.settings.breadcrumbs, given];
    if (!doRender) return;
    this.render();
    // Takes the mark from the entry that was current before; rendering alone would leave both
    // marked.
    if (entry.current) this.makeCurrent(entry);
  }
  remove(reference: EntryReference, doRender = false, removeFromSettings = false): void {
    const { api, i } = this.getBreadcrumbItemAPI(reference);
    // Records are compared by identity, since positions differ: after two markup entries, the
    // first entry of the settings is at 2 in the trail but at 0 here. An entry without a record
    // there gives -1, and the settings stay as they are.
    const position = this.settings.breadcrumbs.indexOf(this.records.get(api) ?? {});
    if (removeFromSettings && position >= 0)
      this.settings.breadcrumbs = this.settings.breadcrumbs.toSpliced(position, 1);
    // With true, even a list item that belongs to the page leaves the document.
    api.destroy(true);
    this.breadcrumbs.splice(i, 1);
    if (doRender) this.render();
  }
  removeAll(doRender = false, clearSettings = false): void {
    // The splice empties the trail and hands over its former entries in one step.
    for (const entry of this.breadcrumbs.splice(0)) entry.destroy(true);
    if (clearSettings) this.settings.breadcrumbs = [];
    if (doRender) this.render();
    else this.refresh();
  }
  makeCurrent(reference: EntryReference): void {
    const { api } = this.getBreadcrumbItemAPI(reference);
    for (const entry of this.breadcrumbs) entry.current = entry === api;
  }
  getBreadcrumbItemAPI(reference: EntryReference): EntryPlace {
    return locate(this.breadcrumbs, reference);
  }
  disable(): void {
    this.disabled = true;
  }
  enable(): void {
    this.disabled = false;
  }

  /** The trail as it stands, for a new start by `initialize`. A call of `updated` takes up that of the settings. */
  override present(): Partial<BreadcrumbSettings> {
    if (!this.isStartedAgain) return {};
    return {
      breadcrumbs: this.breadcrumbs.flatMap((entry) => {
        const given = this.records.get(entry);
        // Entries read from the markup are left out, because `build` reads them there again and
        // they would appear twice. The current mark is that of now, not of the record.
        return given && !given.element ? { ...given, current: entry.current } : [];
      }),
    };
  }
  /** Builds the trail anew. A disabled one stays so. */
  override updated(given?: Given<BreadcrumbSettings>): this {
    const wasDisabled = this.disabled;
    super.updated(given);
    // The rebuilt entries come from markup and records, which need not carry a state set on the
    // whole trail, so it is applied to them again.
    if (wasDisabled) this.disable();
    return this;
  }
  /**
   * The entries must be destroyed before the array is replaced, as they are reached through it.
   */
  override teardown(): this {
    this.teardownEvents();
    this.teardownBreadcrumbs();
    this.breadcrumbs = [];
    removeOverflow(this);
    return super.teardown();
  }
  teardownEvents(): void {
    this.off('.trail');
    this.ro?.disconnect();
    // A check still waiting would otherwise refit the trail after its listeners are gone.
    this.detectCheck?.destroy(true);
    this.ro = this.detectCheck = undefined;
    this.hasEvents = false;
  }
  teardownBreadcrumbs(): void {
    for (const entry of this.breadcrumbs) entry.destroy();
  }
}
