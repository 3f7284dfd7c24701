// Makes and changes links, from what the link dialog says.
import $ from 'jquery';
import { isSafeUrl } from '../../core/addresses';
import { Environment } from '../../core/Environment';
import { escapeHTML } from '../../core/escape';
import { stripTags } from '../../core/sanitize';
import { Tooltip } from '../../overlays/tooltip/Tooltip';
import type { Editor } from '../Editor';
import { restoreSelection } from '../selection';
import { copyToSource } from '../sync';
import { undoable } from '../undo';
import { command } from './command';
import { linkField } from './dialogs';
import { type LinkValues, linkAttributes } from './linkValues';

function dialogValues(editor: Editor): LinkValues {
  const read = (name: 'url' | 'class' | 'target'): string =>
    stripTags(String(linkField(editor, name).val() ?? '')).trim();
  const { showIsClickable, isClickable } = editor.settings.anchor;
  return {
    url: read('url'),
    class: read('class'),
    target: read('target'),
    isClickable: showIsClickable ? linkField(editor, 'isclickable').is(':checked') : isClickable,
  };
}

/** Takes the values for the dialog from the link at the selection, or else from the defaults. */
export function restoreLinkSelection(this: Editor): void {
  const { anchor } = this.settings;
  const link = this.findElementInSelection('a', this.element[0]);
  const read = (name: string, fallback = ''): string => (link ? (link.getAttribute(name) ?? '') : fallback);
  anchor.url = read('href', anchor.defaultUrl);
  anchor.class = read('class', anchor.defaultClass);
  anchor.target = read('target', anchor.defaultTarget);
  anchor.isClickable = read('contenteditable') === 'false' || !!anchor.defaultIsClickable;
}

export function updateCurrentLink(this: Editor, link: HTMLElement | JQuery): void {
  const { defaultUrl = '', defaultClass = '' } = this.settings.anchor;
  const values = dialogValues(this);
  const url = values.url || defaultUrl;
  const href = this.fixLinkFormat(url);
  if (!href) return;
  const attributes = linkAttributes({ ...values, class: values.class || defaultClass });
  const at = this.element.find('a').index($(link));
  if (at < 0) return;
  undoable(this, () => {
    const inCopy = this.element.find('a').eq(at);
    inCopy.attr({ href, 'data-url': url.replace('http://', ''), ...attributes });
    leaveLocked(inCopy[0]);
  });
  this.scheduleSync();
}

/** Puts the caret behind a link that takes no typing. */
function leaveLocked(link: HTMLElement | undefined): void {
  if (link?.contentEditable !== 'false') return;
  const behind = document.createRange();
  behind.setStartAfter(link);
  restoreSelection([behind]);
}

/** Puts what is selected into a link, or where that runs over several blocks into one in each. Without any, its address. */
function insertLink(editor: Editor, attributes: Record<string, string | null>): void {
  const before = new Set(editor.element.find('a'));
  const { href = '' } = attributes;
  const isBare = editor.getrange()?.collapsed;
  if (isBare) command('insertHtml', $('<a>', { href, text: href }).prop('outerHTML'));
  else command('createLink', href ?? '');
  // The browser would put a link that takes no typing outside its paragraph.
  const links = editor.element.find('a').filter((_at, link) => !before.has(link));
  links.removeAttr('href').attr(attributes);
  if (!isBare) getSelection()?.collapseToEnd();
  leaveLocked(links.get(-1));
}

export function createLink(this: Editor, input: JQuery | HTMLElement): void {
  if (!this.sourceViewActive()) this.restoreSelection(this.savedSelection);
  const url = this.fixLinkFormat(stripTags(String($(input).val() ?? '')));
  if (!url) return;
  $(input).val(url);
  const anchor = Object.assign(this.settings.anchor, dialogValues(this), { url });
  if (this.sourceViewActive()) {
    this.insertTextAreaContent(url, 'anchor');
    return;
  }
  const attributes = { 'data-url': url, href: url, ...linkAttributes(anchor) };
  if (!this.getrange()) return;
  insertLink(this, attributes);
  this.after(1, () => this.getCurrentElement()[0]?.focus());
  copyToSource(this);
  this.raise('change');
  this.bindAnchorPreview();
}

/**
 * Shows the address of the link under the pointer. The tooltip belongs to the toolbar, since on the link
 * it would write its attributes into the content.
 */
export function bindAnchorPreview(this: Editor): Editor {
  const hide = (): void => {
    this.linkPreview?.hide(true);
    this.linkPreview?.destroy();
    this.linkPreview = undefined;
  };
  this.off('.preview');
  this.on('mouseleave.editing.preview', 'a', hide);
  this.on('keydown.editing.preview mousedown.editing.preview', hide);
  this.on('mouseenter.editing.preview', 'a[href]', ({ currentTarget: link }) => {
    hide();
    if (this.isPreview || !this.toolbar) return;
    const content = `<span dir="ltr">${escapeHTML(link.getAttribute('href'))}</span>`;
    this.linkPreview = new Tooltip(this.toolbar, {
      content,
      trigger: 'manual',
      placementOpts: { parent: $(link) },
    });
    this.linkPreview.show();
  });
  return this;
}

/** Opens a link that is pressed with Command or Ctrl on a Mac, where only Firefox does so by itself. */
export function openPressedLink(event: JQuery.MouseDownEvent): void {
  const href = event.currentTarget.getAttribute('href');
  const isLeftToUs = Environment.os.name === 'mac' && !Environment.browser.isFirefox();
  if (!isLeftToUs || !(event.metaKey || event.ctrlKey) || !href || !isSafeUrl(href)) return;
  window.open(href, '_blank', 'noopener');
  event.preventDefault();
}
