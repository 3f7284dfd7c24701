// The editor as a field: its name, its height, its marks and its states.
import $ from 'jquery';
import { controlOf } from '../core/Control';
import { isForField } from '../core/labelsOf';
import { uniqueId } from '../core/uniqueId';
import { Locale } from '../locale/Locale';
import { theme } from '../themes/theme';
import type { Editor } from './Editor';
import { watchInsertions } from './looks';
import { focusAt } from './selection';
import { showVisual } from './source/views';
import { drawEnabled } from './toolbar/toolbar';

const ERROR_MARK_MS = 100;
const [ROW_PX, CLASSIC_ROW_PX, SOURCE_EXTRA_PX] = [26, 22.2, 15];
const AREAS = '.editor, .editor-source';

/** Makes the element a text box, named by its label, by what the page gave it, or else by what it is. */
export function describe(editor: Editor): void {
  const { element, container, label, settings } = editor;
  const named = container?.find('.label').first();
  const namer = (named?.length ? named : label) ?? $();
  if (namer.length && !namer.attr('id')) editor.setAttr(namer, { id: uniqueId(namer, 'editor', 'label') });
  element.attr('contenteditable', 'true');
  editor.setAttr(element, {
    role: 'textbox',
    'aria-multiline': true,
    'data-editor': true,
    'aria-labelledby': namer.attr('id'),
    'aria-label': label?.text().trim() || element.attr('aria-label') || Locale.translate('RichTextEditor'),
    'aria-placeholder': settings.placeholder || undefined,
  });
}

export function setRowsHeight(this: Editor): void {
  const { editor: rows, source } = this.settings.rows ?? {};
  const rowPx = /tramor|new/.test(theme.currentTheme.id) ? ROW_PX : CLASSIC_ROW_PX;
  if (rows) this.setStyle(this.element, { height: `${rows * rowPx}px`, 'min-height': '0' });
  if (source) this.sourceView?.css('height', source * ROW_PX + SOURCE_EXTRA_PX);
}

export function bindWindowActions(this: Editor): Editor {
  const { element, container = $(), label = $(), settings } = this;
  watchInsertions(this);
  let cancelMark = (): void => {};
  const showError = (isOn: boolean): void => {
    for (const part of [this.toolbar, this.sourceView]) part?.toggleClass('error', isOn);
  };
  this.listen(container, 'focusin', AREAS, (event) => {
    this.setClass(container, 'is-active');
    cancelMark = this.after(ERROR_MARK_MS, () => showError(element.add(event.target).hasClass('error')));
  });
  this.listen(container, 'focusout', AREAS, () => {
    cancelMark();
    this.setClass(container, 'is-active', false);
    showError(false);
  });
  this.listen(container, 'mouseenter mouseleave', ({ type }) =>
    this.setClass(container, 'is-hover', type === 'mouseenter' && !element.hasClass('error')),
  );
  const { onLinkClick } = settings;
  // Only the content's links count: the toolbar's menus are made of links too.
  if (onLinkClick)
    this.listen(container, 'click.editorlinks.editing', '.editor a', (event) => {
      onLinkClick(event, { elem: this, url: event.currentTarget.dataset.url });
      event.preventDefault();
      event.stopImmediatePropagation();
    });
  this.listen(label, 'click', (event) => void (isForField(event) && focusAt(this)));
  return this;
}

/** Puts the editor into a state, or with none makes it editable. The element's class keeps it over an update. */
export function setState(editor: Editor, state?: 'is-readonly' | 'is-disabled'): void {
  const { element, container } = editor;
  element.removeClass('is-readonly is-disabled').addClass(state ?? '');
  for (const name of ['is-readonly', 'is-disabled']) editor.setClass(container, name, name === state);
  if (editor.isPreview) return;
  element.attr('contenteditable', String(!state));
  editor.setAttr(element, {
    'aria-readonly': state === 'is-readonly' || null,
    'aria-disabled': state === 'is-disabled' || null,
    tabindex: state === 'is-readonly' ? 0 : null,
  });
  editor.textarea?.prop({ readOnly: state === 'is-readonly', disabled: state === 'is-disabled' });
  drawEnabled(editor);
}

/** Shows the content as plain text of the page. */
export function markAsPreview(editor: Editor): void {
  const { element, container } = editor;
  editor.isPreview = true;
  editor.setClass(container, 'is-disabled is-readonly', false);
  editor.setClass(container, 'is-preview');
  editor.setClass(element, 'is-disabled is-readonly is-preview', false);
  element.attr('contenteditable', 'false');
  // What has no role may have no name either.
  for (const name of ['multiline', 'label', 'labelledby', 'placeholder', 'readonly', 'disabled'])
    editor.setAttr(element, { [`aria-${name}`]: null });
  editor.setAttr(element, { role: null });
}

export function setPreviewMode(this: Editor): void {
  if (this.isPreview || this.container?.hasClass('is-preview')) return;
  if (this.sourceViewActive()) this.toggleSource();
  // A handler may have refused or delayed the switch, but a preview has no source view.
  if (this.sourceViewActive()) showVisual(this, String(this.textarea?.val()));
  markAsPreview(this);
  drawEnabled(this);
  for (const link of this.element.find('a')) controlOf(link, 'tooltip')?.destroy();
}
