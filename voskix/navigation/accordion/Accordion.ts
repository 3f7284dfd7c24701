import $ from 'jquery';
import { Control, control } from '../../core/Control';
import { warnAboutDeprecation } from '../../core/deprecation';
import type { Given } from '../../core/settings';
import { UndoStack } from '../../core/UndoStack';
import type { Tooltip } from '../../overlays/tooltip/Tooltip';
import { filter, unfilter } from './filter';
import { createNotificationBadge, drawHeader, writeClass } from './headers';
import * as keys from './keys';
import { CONTENT, getElements, HEADER, type HeaderTarget, headersAbove, PANE } from './outline';
import * as panes from './panes';
import * as pointer from './pointer';
import { ACCORDION_DEFAULTS, type AccordionSettings } from './settings';
import { toData } from './toData';
import './Accordion.css';

export { ACCORDION_DEFAULTS, type AccordionSettings, expanderDisplayModes } from './settings';
export type { AccordionRecord } from './toData';

/** An outline of headers, each of which opens and closes the pane that follows it. */
@control('accordion', ACCORDION_DEFAULTS, { selector: '.accordion', refreshes: false })
export class Accordion extends Control<AccordionSettings> {
  headers = $();
  anchors = $();
  panes = $();
  contentAreas = $();
  /** The headers and contents that the last filter kept. */
  currentlyFiltered = $();
  /** Whether a filter is on, also one that kept nothing. */
  hasFilter = false;
  /** The anchor or expander through which the user acted last. The focus moves to elements of the same kind. */
  originalSelection: JQuery | undefined;
  /** Set by a list and detail layout while the accordion is its list. */
  isControllingDetails?: boolean;
  tooltip: Tooltip | undefined;
  readonly slides = new Map<HTMLElement, panes.Slide>();
  private readonly drawn = new Map<HTMLElement | undefined, UndoStack>();

  createNotificationBadge = createNotificationBadge;
  getElements = getElements;
  toData = toData;
  filter = filter;
  unfilter = unfilter;

  expand = panes.expand;
  collapse = panes.collapse;
  toggle = panes.toggle;
  callSource = panes.callSource;

  handleHeaderClick = pointer.handleHeaderClick;
  handleAnchorClick = pointer.handleAnchorClick;
  handleExpanderClick = pointer.handleExpanderClick;
  closePopups = pointer.closePopups;
  setupTooltips = pointer.setupTooltips;

  handleKeys = keys.handleKeys;
  prevHeader = keys.prevHeader;
  nextHeader = keys.nextHeader;
  ascend = keys.ascend;
  descend = keys.descend;
  focusOriginalType = keys.focusOriginalType;

  override settle({ displayChevron, ...settings }: AccordionSettings): AccordionSettings {
    if (displayChevron === undefined) return settings;
    warnAboutDeprecation('expanderDisplay setting', 'displayChevron setting');
    return { ...settings, expanderDisplay: displayChevron === false ? 'plus-minus' : 'classic' };
  }
  handleDeprecatedSettings(): void {
    this.settings = this.settle(this.settings);
  }

  override init(headers?: JQuery): this {
    this.build(headers).handleEvents(headers);
    this.ask('rendered', this);
    return this;
  }
  /** Writes the markup of all headers, or of some that were added later. */
  override build(headers?: JQuery, isFilterRebuild = false): this {
    // An accordion inside a content keeps its headers to itself.
    const inner = this.element.find(CONTENT).find('.accordion');
    const built = headers ?? this.element.find(HEADER).not(inner.find(HEADER));
    this.collect(headers ? this.headers.add(headers) : built);
    for (const header of built) drawHeader(this, $(header));
    if (!headers && !isFilterRebuild && !this.element.data('updating')) panes.openInitially(this);
    panes.settlePanes(this, built.next(PANE), isFilterRebuild);
    if (!headers && !isFilterRebuild && !this.element.data('updating')) this.currentlyFiltered = $();
    this.createNotificationBadge();
    return this;
  }
  /** The handlers are the root's, so headers that are added later need only their class. */
  override handleEvents(headers?: JQuery): this {
    for (const header of headers ?? this.headers)
      writeClass(this.drawnOn($(header)), $(header), 'hide-focus');
    if (headers) return this;
    pointer.bindPointer(this);
    this.setupTooltips();
    this.on('selected', (event) => event.stopPropagation());
    this.on('updated', (event, given?: JQuery) => {
      event.stopPropagation();
      if (this.element.is(event.target) || $(event.target).is(`${HEADER}, ${PANE}`)) this.updated(given);
    });
    return this;
  }
  /** The stack that takes back what was written on one header. */
  drawnOn([header]: JQuery): UndoStack {
    const stack = this.drawn.get(header) ?? new UndoStack();
    this.drawn.set(header, stack);
    return stack;
  }

  isExpanded(header: HeaderTarget): boolean {
    return $(header).hasClass('is-expanded');
  }
  /** Whether the header is disabled; without one, the whole accordion. */
  isDisabled(header?: HeaderTarget): boolean {
    return this.element.add(header ?? []).hasClass('is-disabled');
  }
  isFiltered(header: HeaderTarget): boolean {
    return $(header).hasClass('filtered');
  }

  select(target: HeaderTarget): void {
    const { header } = getElements(target);
    if (this.isDisabled(header) || this.isFiltered(header)) return;
    this.deselectAll();
    header.addClass('is-selected');
    headersAbove(header, this.element).addClass('child-selected');
  }
  deselect(target: HeaderTarget): void {
    const { header } = getElements(target);
    header.removeClass('is-selected');
    headersAbove(header, this.element)
      .not(headersAbove(this.getSelected(), this.element))
      .removeClass('child-selected');
  }
  deselectAll(): void {
    this.headers.removeClass('is-selected child-selected');
  }
  getSelected(): JQuery {
    return this.headers.filter('.is-selected');
  }

  disable(): void {
    this.element.addClass('is-disabled');
    this.updated();
  }
  enable(): void {
    this.element.removeClass('is-disabled');
    this.updated();
  }
  hideTooltip(): void {
    this.tooltip?.destroy();
    this.tooltip = undefined;
  }

  /** Rebuilds all headers or the given ones. The plugin hands over settings alone. */
  override updated(first?: JQuery | Given<AccordionSettings>, given?: Given<AccordionSettings>): this {
    const [headers, settings] = first && 'jquery' in first ? [first, given] : [undefined, first ?? given];
    const focused = this.element.find(':focus');
    const header = focused.closest(HEADER);
    const marked = this.headers.filter('.is-focused');
    this.element.data('updating', true);
    this.merge(settings);
    this.teardown(headers).init(headers);
    this.setClass(marked, 'is-focused');
    // An expander that had the focus has been replaced.
    (focused[0]?.isConnected ? focused : getElements(header).expander)[0]?.focus();
    this.element.removeData('updating');
    return this;
  }
  override teardown(headers?: JQuery): this {
    // A filter lasts through `updated`, as its text in the search field does.
    if (!this.element.data('updating')) this.unfilter();
    panes.finishSlides(this);
    this.hideTooltip();
    for (const header of headers ?? [...this.drawn.keys()]) {
      this.drawn.get(header)?.unwind();
      this.drawn.delete(header);
    }
    if (headers) return this;
    for (const pane of this.panes.css('height', '')) if (!pane.style.length) pane.removeAttribute('style');
    this.collect($());
    return super.teardown();
  }

  private collect(headers: JQuery): void {
    this.headers = headers;
    this.anchors = headers.children('a');
    this.panes = headers.next(PANE);
    this.contentAreas = this.panes.children(CONTENT);
  }
}
