// Opening and closing. The results are deferreds: a refusal that nobody waits for must not be reported as an error.
import $ from 'jquery';
import '../../core/animation';
import { askOnce } from '../../core/answers';
import { watchFocus } from '../../core/focus';
import '../../page/findComponents';
import type { Accordion } from './Accordion';
import { showState } from './headers';
import { CONTENT, getElements, HEADER, type HeaderTarget, headersAbove, PANE } from './outline';

export type PaneResult = JQuery.Promise<void> | undefined;
/** A pane on its way. `end` stops waiting for the animation. */
export interface Slide {
  readonly opens: boolean;
  end(): void;
}

const headerOf = (accordion: Accordion, target: HeaderTarget | string | undefined): JQuery =>
  typeof target === 'string'
    ? accordion.element.find(`[id="${$.escapeSelector(target)}"]`).first()
    : $(target ?? []);

/** Whether a header is open and not on its way to closing. */
const staysOpen = (accordion: Accordion, header: HTMLElement): boolean =>
  accordion.slides.get(header)?.opens ?? accordion.isExpanded(header);

export function expand(this: Accordion, target?: HeaderTarget | string, keepsOthersOpen = false): PaneResult {
  const header = headerOf(this, target);
  if (!header.length) return undefined;
  const anchor = header.children('a');
  const result = $.Deferred<void>();
  const isAwaited = watchFocus();
  const open = (): void => {
    const above = headersAbove(header, this.element).not(header);
    const others = this.settings.allowOnePane && !keepsOthersOpen ? this.headers.not(above).not(header) : $();
    const closing = others.filter((_index, each) => staysOpen(this, each));
    // A user who has gone on to another section meanwhile keeps it open.
    const isLeft =
      !isAwaited() && closing.add(closing.next(PANE)).has(document.activeElement ?? '').length > 0;
    if (isLeft || !header.next(PANE).length) return void result.reject();
    const steps = [
      ...[...closing].map((each) => this.collapse(each)),
      ...[...above].map((each) => (staysOpen(this, each) ? undefined : this.expand(each, true))),
    ];
    showState(this, header, true);
    header.not('.is-expanded').next(PANE).css('height', 0);
    header.add(header.next(PANE)).addClass('is-expanded');
    this.raise('expand', anchor);
    $.when(slide(this, header, true), ...steps).done(() => {
      // A long pane that has closed above has taken the header off the screen.
      const [focused] = header.add(header.next(PANE)).find($(document.activeElement ?? []));
      if (closing.length) focused?.scrollIntoView?.({ block: 'nearest' });
      result.resolve();
    });
  };
  const ask = (): unknown => this.ask('beforeexpand', anchor);
  askOnce(this, { about: header[0], step: 'expand', ask }, (answer) => {
    if (answer === false) result.reject();
    else if (!this.callSource(anchor, open)) open();
  });
  return result.promise();
}

export function collapse(this: Accordion, target?: HeaderTarget | string, closesChildren = true): PaneResult {
  const header = headerOf(this, target);
  if (!header.length) return undefined;
  const anchor = header.children('a');
  const result = $.Deferred<void>();
  const ask = (): unknown => this.ask('beforecollapse', anchor);
  askOnce(this, { about: header[0], step: 'collapse', ask }, (answer) => {
    if (answer === false) return void result.reject();
    showState(this, header, false);
    if (closesChildren) header.next(PANE).closeChildren();
    this.raise('collapse', anchor);
    slide(this, header, false).done(() => result.resolve());
  });
  return result.promise();
}

export function toggle(this: Accordion, target: HeaderTarget | string): PaneResult {
  const [header] = headerOf(this, target);
  return header && (staysOpen(this, header) ? this.collapse(header) : this.expand(header));
}

/** Moves the panes of these headers, and announces it once all of them have arrived. */
function slide(accordion: Accordion, headers: JQuery, opens: boolean): JQuery.Promise<void> {
  const result = $.Deferred<void>();
  const arrivals = [...headers].map((header) => slideOne(accordion, header, opens));
  $.when(...arrivals).done(() => {
    // A header that was sent back on its way has not arrived.
    const arrived = headers.filter((_index, header) => staysOpen(accordion, header) === opens);
    const [event, anchor] = [opens ? 'afterexpand' : 'aftercollapse', arrived.children('a')];
    for (const pane of arrived.next(PANE)) $(pane).triggerHandler(event, [anchor]);
    if (arrived.length) accordion.raise(event, anchor);
    result.resolve();
  });
  return result.promise();
}

function slideOne(accordion: Accordion, header: HTMLElement, opens: boolean): JQuery.Promise<void> {
  const { pane } = getElements(header);
  const arrival = $.Deferred<void>();
  const event = `${opens ? 'animateopen' : 'animateclosed'}complete.accordion`;
  const onComplete = ({ target }: JQuery.TriggeredEvent): void => void (pane.is(target) && finish());
  const end = (): void => {
    pane.off(event, onComplete);
    arrival.resolve();
  };
  const finish = (): void => {
    accordion.slides.delete(header);
    pane.add(header).toggleClass('is-expanded', opens);
    end();
  };

  const earlier = accordion.slides.get(header);
  accordion.slides.set(header, { opens, end });
  earlier?.end();
  pane.on(event, onComplete);
  if (accordion.element.hasClass('no-transition')) pane.data('ignore-animation-once', true);
  if (pane.length) pane[opens ? 'animateOpen' : 'animateClosed']();
  else finish();
  return arrival.promise();
}

/** Brings the panes that are on their way to their end at once. */
export function finishSlides(accordion: Accordion): void {
  for (const [header, { opens }] of [...accordion.slides])
    getElements(header).pane.data('ignore-animation-once', true)[opens ? 'animateOpen' : 'animateClosed']();
}

/** Asks the source to fill a pane. False when there is none. */
export function callSource(this: Accordion, anchor: JQuery, proceed: () => void): boolean {
  const { source } = this.settings;
  if (typeof source !== 'function') return false;
  const parts = getElements(anchor);
  const isCurrent = this.ticket(parts.header[0]);
  source(parts, () => {
    if (!isCurrent()) return;
    const pane = parts.header.next(PANE);
    const added = pane.find(HEADER).not(this.headers);
    if (added.length) this.build(added).handleEvents(added);
    if (pane.children(`${HEADER}, ${CONTENT}`).length) pane.removeClass('all-children-filtered');
    proceed();
  });
  return true;
}

/** Opens the headers that the markup shows as open or selected. */
export function openInitially(accordion: Accordion): void {
  const marked = accordion.headers.filter('.is-selected, .is-expanded');
  const opened = accordion.settings.allowOnePane ? marked.first() : marked;
  const stilled = accordion.panes.not('.no-transition').addClass('no-transition');
  for (const header of opened) accordion.expand(header);
  stilled.removeClass('no-transition');
  if (opened.length) accordion.select(opened.last());
}

/** Gives each pane its height, and closes those in which nothing is left to see. */
export function settlePanes(accordion: Accordion, panes: JQuery, keepsHeights: boolean): void {
  for (const element of panes) {
    const [pane, header] = [$(element), $(element).prev(HEADER)];
    const isEmpty = !pane.children(`${HEADER}, ${CONTENT}`).not('.filtered').length;
    accordion.setClass(pane, 'all-children-filtered', isEmpty);
    if (isEmpty) {
      pane.data('ignore-animation-once', true);
      accordion.collapse(header, false);
    }
    if (keepsHeights) continue;
    const isExpanded = accordion.isExpanded(header);
    pane.toggleClass('is-expanded', isExpanded).css('height', isExpanded ? 'auto' : '0px');
  }
}
