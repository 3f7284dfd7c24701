import $ from 'jquery';
import { isSafeUrl } from '../../core/addresses';
import { Control, control } from '../../core/Control';
import '../../core/hidefocus/HideFocus';
import { createIcon } from '../../core/icons';
import { sanitizeHTML, stripHTML } from '../../core/sanitize';
import { type Given, mergeSettings } from '../../core/settings';
import { translate } from '../../locale/translate';
import type { TagList } from '../taglist/TagList';
import './Tag.css';
import { audibleText } from '../../core/audibleText';
import { settingsInMarkup, type TagStyle, tagElementOf, tagStyles } from './tagElement';

export interface TagSettings {
  /** A text for screen readers only, at the start of the tag. */
  audibleContent?: string;
  /** Whether the tag has a link button. */
  clickable: boolean;
  /** Hears a click on the link or the link button; false keeps the browser on the page. */
  clickHandler?: (tag: Tag) => unknown;
  /** The tag's markup, which is cleaned: a label from data must be escaped. Empty keeps the present text. */
  content: string;
  disabled: boolean;
  /** Whether the tag has a close button. */
  dismissible: boolean;
  dismissHandler?: (tag: Tag) => unknown;
  href?: string;
  /** The id and the parent of an element that the tag makes for itself. */
  id?: string;
  parent?: HTMLElement;
  style: TagStyle;
  /** What the tag carries for its owner. */
  value?: unknown;
  /** The list that the tag belongs to. */
  parentAPI?: TagList;
}
export const TAG_DEFAULTS: TagSettings = {
  audibleContent: undefined,
  clickable: false,
  clickHandler: undefined,
  content: ' ',
  disabled: false,
  dismissible: false,
  dismissHandler: undefined,
  href: undefined,
  id: undefined,
  parent: undefined,
  style: 'default',
  value: undefined,
};

const button = (name: string, icon: string, label: string): JQuery =>
  $(`<button type="button" class="${name}" focusable="false">`).append(createIcon(icon), audibleText(label));

/** A small labelled chip: a text or a link, which may be clicked or dismissed. */
@control('tag', TAG_DEFAULTS, { selector: '.tag', bare: 'A tag needs an element', restarts: true })
export class Tag extends Control<TagSettings, HTMLElement> {
  /** Whether the tag has left the page by `remove`. */
  isRemoved = false;
  /** Whether the markup had a link, so that the content stays one. */
  private wasLink = false;
  /** The element that the tag was made on; the content, if the tag was put around it. */
  private readonly source: HTMLElement;

  constructor(element?: unknown, given?: Given<TagSettings>) {
    const source = element instanceof HTMLElement ? element : undefined;
    const settings = mergeSettings(source, given, TAG_DEFAULTS);
    super(tagElementOf(source, settings), settings);
    this.source = source ?? this.element;
    if (settings.id === undefined) delete this.settings.id;
    this.getSettingsFromElement();
  }

  /** Keeps a tag in its list when its other settings return to their defaults. */
  override settle(settings: TagSettings): TagSettings {
    return { parentAPI: this.settings?.parentAPI, ...settings };
  }
  /** Settings without a content keep the text. */
  override updated(given?: Given<TagSettings>): this {
    return super.updated(given && { ...given, content: given.content ?? this.settings.content });
  }
  getSettingsFromElement(): void {
    const found = settingsInMarkup(this.element);
    this.wasLink = Boolean(found.clickable || this.element.querySelector('a'));
    Object.assign(this.settings, found);
  }

  get contentElement(): HTMLElement | null {
    return this.element.querySelector('.tag-content');
  }
  get dismissibleBtn(): HTMLElement | null {
    return this.element.querySelector('.btn-dismissible');
  }
  get disabled(): boolean {
    return this.element.className.includes('is-disabled');
  }

  override get isInUse(): boolean {
    return this.element.contains(document.activeElement);
  }
  override build(): void {
    this.isRemoved = false;
    // A list starts a removed tag again, and a page may call the plugin on the content again.
    for (const each of [this.element, this.source]) $.data(each, this.key, this);
    this.render();
    this.childControl(this.element, 'hideFocus');
    this.undo(() => {
      this.dismissibleBtn?.remove();
      this.element.classList.remove('is-focused');
    });
  }
  override handleEvents(): void {
    this.on(
      'focusin focusout',
      ({ type }) => void $(this.element).toggleClass('is-focused', type === 'focusin'),
    );
    this.on('click', 'a, .btn-linkable', (event) => {
      if (this.disabled || this.settings.clickHandler?.(this) === false || this.settings.href === '#')
        return false;
      // The link button stands beside the link, so the browser would not follow that by itself.
      const link = this.contentElement;
      if (event.currentTarget.matches('button') && link?.matches('[href]')) follow(link);
      return undefined;
    });
    if (!this.settings.dismissible) return;
    this.on('click', '.btn-dismissible', (event) => this.dismiss(event));
    this.on('keydown', 'a', (event) => {
      if (event.key === 'Backspace' || event.which === 8) this.dismiss(event);
    });
  }

  render(): void {
    const { style, disabled, clickable, clickHandler, dismissible, audibleContent } = this.settings;
    const tag = $(this.element).removeClass([...tagStyles]);
    if (style !== 'default' && !this.element.className.includes(style)) tag.addClass(style);
    const isLinkable = Boolean(clickable || clickHandler);
    tag.toggleClass('is-linkable', isLinkable).toggleClass('is-dismissible', Boolean(dismissible));

    const content = this.drawContent();
    tag.contents().not(content).remove();
    if (!content.parent().is(tag)) tag.append(content);
    if (audibleContent) tag.prepend(audibleText(stripHTML(audibleContent)));
    if (isLinkable) tag.append(button('btn-linkable', 'caret-right', translate('Link')));
    if (dismissible) tag.append(button('btn-dismissible', 'close', translate('Close')));
    this.drawState(Boolean(disabled));
  }
  /** Fills the content element. The present one stays if it is of the right kind, and so keeps the focus. */
  private drawContent(): JQuery {
    const { content, href } = this.settings;
    const kind = href || this.wasLink ? 'a' : 'span';
    const present = $(this.contentElement ?? []);
    const element =
      present.is(kind) && present.parent().is(this.element) ? present : $(`<${kind} class="tag-content">`);
    if (kind === 'a') element.attr('href', href && isSafeUrl(href) ? href : null);
    return content === '' ? element.text(present.text()) : element.html(sanitizeHTML(String(content)));
  }
  private drawState(isDisabled: boolean): void {
    const tag = $(this.element).toggleClass('is-disabled', isDisabled);
    const link = tag
      .children('a')
      .attr({ tabindex: isDisabled ? -1 : null, 'aria-disabled': isDisabled ? 'true' : null });
    // A link takes the keys for the whole tag. Without one, only the buttons can be reached.
    const tabindex = isDisabled || link.is('[href]') ? -1 : 0;
    tag.children('button').attr({ tabindex }).prop('disabled', isDisabled);
  }

  disable(): void {
    this.settings.disabled = true;
    this.drawState(true);
  }
  enable(): void {
    if (!this.disabled) return;
    this.settings.disabled = false;
    this.drawState(false);
    $(this.element).children('a[href]').attr('tabindex', 0);
  }

  /** Takes the tag out of the page. A list keeps it among its `tags` until it removes the tag itself. */
  remove(): void {
    if (this.isRemoved) return;
    this.isRemoved = true;
    const list = this.settings.parentAPI;
    const target = $(list?.element ?? this.element.parentElement ?? []);
    const report = (type: string): unknown => list?.isStartedAgain || target.triggerHandler(type, [this]);
    report('beforetagremove');
    this.destroy();
    this.element.remove();
    report('aftertagremove');
  }
  /** Removes the tag at the user's wish, and hands the focus to its neighbour. After the pointer, Enter would remove that too. */
  dismiss(event?: { readonly detail?: number }): void {
    if (this.disabled) return;
    const list = this.settings.parentAPI;
    const index = list?.tags.indexOf(this) ?? 0;
    this.remove();
    this.settings.dismissHandler?.(this);
    if (event?.detail) {
      list?.holdPlace();
      return;
    }
    // The handler may have renewed the list.
    if (list?.tags.includes(this)) list.focusPreviousElement(this.element);
    else list?.focusByIndex(index - 1);
  }
  override destroy(): void {
    super.destroy();
    $.removeData(this.source, this.key);
  }
}

/** Follows a link without telling the tag's handlers of a second click. */
function follow(link: HTMLElement): void {
  link.addEventListener('click', (event) => event.stopPropagation(), { once: true });
  link.click();
}
