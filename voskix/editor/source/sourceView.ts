// The text area that shows the markup, with its line numbers.
import $ from 'jquery';
import { safeUrl } from '../../core/addresses';
import { controlOf } from '../../core/Control';
import { escapeHTML } from '../../core/escape';
import { Locale } from '../../locale/Locale';
import { cleanContent } from '../cleaning/tree';
import { linkAttributes } from '../commands/linkValues';
import type { Editor } from '../Editor';

/** The pixels by which the list of numbers is higher than the text area, and that stay free between the two. */
const [LIST_EXTRA_PX, GAP_PX] = [13, 2];
/** Numbering makes the list wider, which may wrap the text anew; that settles after a few rounds. */
const MAX_ROUNDS = 5;
const TAGS = new Map(
  Object.entries({
    bold: 'b',
    italic: 'i',
    underline: 'u',
    strikethrough: 'strike',
    'append-blockquote': 'blockquote',
  }),
);

/** Draws the hidden source view before the element, and gives its text area. */
export function drawSourceView(editor: Editor): JQuery {
  let number = $('[id^="source-textarea-"]').length + 1;
  while (document.getElementById(`source-textarea-${number}`)) number++;
  const id = `source-textarea-${number}`;
  const name = `${editor.element.attr('aria-label')} - ${Locale.translate('HtmlSourceView')}`;
  editor.sourceView = $(
    `<div class="editor-source editable hidden" id="editor-source-${editor.id}" data-init="false">` +
      '<ul class="line-numbers" aria-hidden="true"></ul><div class="text-container">' +
      `<label class="audible" for="${id}">${escapeHTML(name)}</label>` +
      `<textarea id="${id}" class="editable" autocapitalize="off" spellcheck="false"></textarea></div></div>`,
  ).insertBefore(editor.element);
  editor.textarea = editor.sourceView.find('textarea');
  return editor.textarea;
}

/** Makes what was typed in the source view the element's content, and then tells of it. */
export function takeSource(editor: Editor): void {
  const text = String(editor.textarea?.val() ?? '');
  if (text === editor.takenSource) return;
  editor.takenSource = text;
  for (const root of editor.element) root.innerHTML = cleanContent(text);
  editor.raise('change');
}

export function setupTextareaEvents(this: Editor): Editor {
  const { textarea = $(), sourceView, element } = this;
  const renumber = (): void => void (this.sourceViewActive() && this.adjustSourceLineNumbers());
  this.off('.textarea');
  this.listen(textarea, 'input.editing.textarea keyup.editing.textarea', renumber);
  this.listen(window, 'resize.editing.textarea', renumber);
  this.listen(textarea, 'focus.editing.textarea', () => void sourceView?.addClass('is-focused'));
  this.listen(textarea, 'blur.editing.textarea', () => {
    sourceView?.removeClass('is-focused');
    if (!this.sourceViewActive()) return;
    takeSource(this);
    controlOf(element, 'validate')?.validate(element, true);
  });
  return this;
}

export function adjustSourceLineNumbers(this: Editor): void {
  const { textarea, sourceView } = this;
  const [field, list] = [textarea?.[0], sourceView?.children('.line-numbers')[0]];
  if (!textarea || !sourceView || !field || !list) return;
  const linePx = Number.parseInt(textarea.css('line-height'), 10);
  const paddingPx = (textarea.innerHeight() ?? 0) - (textarea.height() ?? 0);
  const scrolled = sourceView.scrollTop() ?? 0;
  for (let round = 0; round < MAX_ROUNDS; round++) {
    field.style.height = '';
    const { scrollHeight } = field;
    const lines = Math.max(0, Math.floor((scrollHeight - paddingPx) / linePx) || 0);
    $(list).children().slice(lines).remove();
    for (let number = list.childElementCount + 1; number <= lines; number++)
      list.insertAdjacentHTML('beforeend', `<li role="presentation"><span>${number}</span></li>`);
    this.lineNumbers = lines;
    textarea.parent().css('width', `calc(100% - ${list.offsetWidth + GAP_PX}px)`);
    if (field.scrollHeight === scrollHeight) break;
  }
  field.style.height = `${list.scrollHeight - LIST_EXTRA_PX}px`;
  sourceView.scrollTop(scrolled);
}

/** The markup that an action makes of the text selected in the source view. */
export function wrapTextInTags(this: Editor, text: string, selected: string, action: string): string {
  if (action === 'anchor') {
    const attributes = Object.entries({ href: safeUrl(text), ...linkAttributes(this.settings.anchor) });
    const written = attributes.map(([name, value]) =>
      value === null ? '' : ` ${name}="${escapeHTML(value)}"`,
    );
    return `<a${written.join('')}>${selected}</a>`;
  }
  const tag = TAGS.get(action);
  return tag ? `<${tag}>${text}${selected}</${tag}>` : text + selected;
}

export function insertTextAreaContent(this: Editor, text: string | null | undefined, action: string): void {
  const field = this.textarea?.[0];
  if (!(field instanceof HTMLTextAreaElement)) return;
  const { selectionStart: start, selectionEnd: end, scrollTop, value } = field;
  field.setRangeText(this.wrapTextInTags(text ?? '', value.slice(start, end), action), start, end, 'end');
  field.focus();
  field.scrollTop = scrollTop;
  $(field).trigger('input');
}
