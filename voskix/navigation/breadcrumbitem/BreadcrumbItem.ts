import $ from 'jquery';
import { safeUrl } from '../../core/addresses';
import { type AutomationAttributes, addAttributes } from '../../core/attributes';
import { controlOf } from '../../core/Control';
import { isRTL } from '../../core/direction';
import { stripHTML, unescapeHTML } from '../../core/sanitize';
import { mergeSettings } from '../../core/settings';
import '../hyperlink/Hyperlink';

export interface BreadcrumbItemSettings {
  attributes: AutomationAttributes;
  /** Hears a click. A link is followed only when it returns true. */
  callback?: ((this: BreadcrumbItem, event: JQuery.TriggeredEvent, ...extra: unknown[]) => unknown) | null;
  /** The text. Tags are dropped, and entities are read. */
  content: string;
  current: boolean;
  disabled: boolean;
  /** Makes the entry a link. */
  href?: string;
  id?: string;
  /** A list item of the page, from which the settings are read. */
  element?: HTMLElement;
}
export const BREADCRUMB_ITEM_DEFAULTS: BreadcrumbItemSettings = {
  attributes: null,
  callback: undefined,
  content: '',
  current: false,
  disabled: false,
  href: undefined,
  id: undefined,
};

const CURRENT_MARKER = '<span class="audible">Current</span>';
/** The pixels by which the layout's rounding may move an entry that fits. */
const ROUNDING = 0.5;

const plain = (value: unknown): string | undefined =>
  typeof value === 'string' ? stripHTML(value) : undefined;

/** One entry of a breadcrumb trail: a link or a plain text. */
export class BreadcrumbItem {
  settings: BreadcrumbItemSettings;
  element: HTMLElement | undefined;
  /** The list item is the page's own, and stays when the trail ends. */
  fromElement = false;

  constructor(given?: Partial<BreadcrumbItemSettings>) {
    this.settings = mergeSettings(null, given, BREADCRUMB_ITEM_DEFAULTS);
    this.init();
  }

  get a(): HTMLAnchorElement | undefined {
    return this.element?.querySelector('a') ?? undefined;
  }
  get current(): boolean {
    return this.settings.current;
  }
  set current(value: boolean) {
    this.settings.current = value === true;
    this.element?.classList.toggle('current', this.current);
    if (!this.current) this.a?.classList.remove('current');
    this.label.attr('aria-current', this.current ? 'page' : null);
  }
  get disabled(): boolean {
    return this.settings.disabled || !!this.a?.hasAttribute('disabled');
  }
  set disabled(value: boolean) {
    const isDisabled = value === true;
    this.settings.disabled = isDisabled;
    this.element?.classList.toggle('is-disabled', isDisabled);
    const mark = isDisabled ? 'true' : null;
    this.label.filter('a, [role="link"]').attr('aria-disabled', mark);
    $(this.a ?? []).prop('disabled', isDisabled);
    if (mark) this.a?.setAttribute('disabled', mark);
    else this.a?.removeAttribute('disabled');
    this.checkFocus();
  }
  /** Whether the entry begins before the start of its list. */
  get overflowed(): boolean {
    const part = this.label[0]?.getBoundingClientRect();
    const list = this.element?.parentElement?.getBoundingClientRect();
    return !!part && !!list && (isRTL() ? part.right - list.right : list.left - part.left) > ROUNDING;
  }
  /** The position among all nodes of the list, texts included. */
  get index(): number {
    return this.element ? [...(this.element.parentNode?.childNodes ?? [])].indexOf(this.element) : -1;
  }
  /** The element that shows the text. */
  private get label(): JQuery {
    return $(this.a ?? this.element?.querySelector<HTMLElement>('span:not(.audible)') ?? this.element ?? []);
  }

  init(): this {
    if (this.settings.element instanceof HTMLElement) this.getSettingsFromElement();
    const { element: _read, callback, content, id, href, current, disabled, attributes } = this.settings;
    this.settings = {
      attributes,
      callback: typeof callback === 'function' ? callback : null,
      content: plain(content) ?? '',
      current: current === true,
      disabled: disabled === true,
      href: safeUrl(plain(href)) || undefined,
      id: plain(id),
    };
    return this;
  }
  getSettingsFromElement(): void {
    const item = this.settings.element ?? this.element;
    if (!item) return;
    const link = item.querySelector('a');
    Object.assign(this.settings, {
      content: (link ?? item).innerHTML.replace(CURRENT_MARKER, ''),
      href: link?.href,
      id: (link ?? item).id || undefined,
      current: [item, link].some((each) => each?.classList.contains('current')),
      disabled: item.classList.contains('is-disabled'),
    });
    this.element = item;
    this.fromElement = true;
  }
  render(): HTMLElement | undefined {
    this.element ??= $('<li>').append(this.settings.href ? '<a class="hyperlink">' : '<span>')[0];
    return this.refresh();
  }
  refresh(): HTMLElement | undefined {
    const { element, a, label } = this;
    if (!element) return undefined;
    const { attributes, callback, content, current, disabled, href, id } = this.settings;
    const text = unescapeHTML(content);
    if (label.text() !== text) label.text(text);
    $(element).addClass('breadcrumb-item').children('span:not(.audible)').addClass('breadcrumb-text');
    $(a ?? element).attr('id', id || null);
    if (a) $(a).attr('href', safeUrl(stripHTML(href)) || null);
    if (a && !controlOf(a, 'hyperlink')) $(a).hyperlink();
    // A text that leads somewhere is a link to the keyboard and to screen readers.
    if (!a && callback) label.attr('role', 'link');
    this.current = current;
    this.disabled = disabled;
    addAttributes(a ?? element, this, attributes);
    return element;
  }
  checkFocus(): void {
    this.label.filter('a, [role="link"]').attr('tabindex', this.disabled || this.overflowed ? -1 : 0);
  }

  disable(): void {
    this.disabled = true;
  }
  enable(): void {
    this.disabled = false;
  }
  callback(event: JQuery.TriggeredEvent, ...extra: unknown[]): unknown {
    const { callback } = this.settings;
    if (!callback || this.disabled) return false;
    const result = callback.call(this, event, ...extra);
    if (!result) event.preventDefault();
    return result;
  }

  destroy(removeFromDom = false): void {
    if (!this.element?.parentNode) return;
    controlOf(this.a, 'hyperlink')?.destroy();
    this.element.classList.remove('is-overflowed');
    if (this.fromElement && !removeFromDom) return;
    $(this.element)[this.fromElement ? 'detach' : 'remove']();
    this.element = undefined;
  }
}
