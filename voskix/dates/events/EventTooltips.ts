import { escapeHTML } from '../../core/escape';
import { Tooltip } from '../../overlays/tooltip/Tooltip';
import { type CultureView, textIn } from '../culture';
import type { CalendarEvent } from './CalendarEvent';

/** "overflow" for a title that is cut off, the name of the event's field to show, or a function that makes one. */
export type TooltipSource<A> = 'overflow' | (string & {}) | ((args: A) => unknown);
export interface TooltipSources<A> {
  eventTooltip: TooltipSource<A>;
  iconTooltip: TooltipSource<A>;
}

// Within an element, a text is taken neither for the key of a translation nor for a selector.
const asMarkup = (text: unknown): string => `<span>${escapeHTML(String(text))}</span>`;

/** The tooltips of the events that a view has drawn. */
export class EventTooltips<A extends { event: CalendarEvent }> {
  readonly #view: CultureView & { settings: TooltipSources<A> };
  readonly #tooltips: Tooltip[] = [];

  constructor(view: CultureView & { settings: TooltipSources<A> }) {
    this.#view = view;
  }

  /** Gives an event's element and icon their tooltips. A function among the settings gets the arguments. */
  attach(element: JQuery, args: A): void {
    const { eventTooltip, iconTooltip } = this.#view.settings;
    const icon = element.find('.calendar-event-icon');
    if (icon.length) this.#attachFrom(iconTooltip, icon, args);
    this.#attachFrom(eventTooltip, element, args);
    if (eventTooltip !== 'overflow' || args.event.shortSubject) return;
    this.#tooltips.push(
      new Tooltip(element, {
        title: asMarkup(args.event.subject ?? ''),
        beforeShow: (respond) => respond(this.#cutOffTitle(element)),
      }),
    );
  }
  /** Ends all tooltips, before their events are removed. */
  clear(): void {
    for (const tooltip of this.#tooltips.splice(0)) tooltip.destroy();
  }

  #attachFrom(source: TooltipSource<A>, target: JQuery, args: A): void {
    if (typeof source === 'function') source(args);
    else if (source !== 'overflow' && args.event[source])
      this.#tooltips.push(new Tooltip(target, { title: asMarkup(args.event[source]) }));
  }
  #cutOffTitle(element: JQuery): string | false {
    const title = element.find('.calendar-event-title');
    const overflows = (box: HTMLElement): boolean =>
      box.scrollWidth > box.clientWidth || box.scrollHeight > box.clientHeight + 1;
    if (![...title, ...element].some(overflows)) return false;
    const status = element.find('.icon').attr('data-status');
    return asMarkup(status ? `${title.text()} (${textIn(this.#view, status)})` : title.text());
  }
}
