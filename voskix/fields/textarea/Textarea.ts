import $ from 'jquery';
import type { AutomationAttributes } from '../../core/attributes';
import { Control, control } from '../../core/Control';
import { uniqueId } from '../../core/uniqueId';
import { whenShown } from '../../core/whenShown';
import { translate } from '../../locale/translate';
import './Textarea.css';

export interface TextareaSettings {
  /** Whether the field's height follows its content. */
  autoGrow: boolean;
  /** The height in pixels at which growing stops. */
  autoGrowMaxHeight: number | null;
  /** Whether a field with a maximum length shows how many characters are left. */
  characterCounter: boolean;
  /** The most characters; without it, the field's own "maxlength". */
  maxLength: number | null;
  /** Whether the whole text is printed, not only what the field shows. */
  printable: boolean;
  /** The counter's texts; "{0}" stands for the characters left, and for the maximum. */
  charRemainingText: string | null;
  charMaxText: string | null;
  attributes: AutomationAttributes;
}
export const TEXTAREA_DEFAULTS: TextareaSettings = {
  autoGrow: false,
  autoGrowMaxHeight: null,
  characterCounter: true,
  maxLength: null,
  printable: true,
  charRemainingText: null,
  charMaxText: null,
  attributes: null,
};

/** The number of characters left from which the counter warns, and is read out. */
const FEW_LEFT = 10;

/** A field of several lines that can grow with its text, count it and print it whole. */
@control('textarea', TEXTAREA_DEFAULTS, { selector: 'textarea.textarea' })
export class Textarea extends Control<TextareaSettings> {
  private counter = $();
  private printed = $();

  override build(): void {
    const { element } = this;
    const { maxLength, characterCounter, printable } = this.settings;
    this.setAttr(element, { maxlength: maxLength ?? undefined });
    this.setClass(element, 'is-printable', printable);
    this.mark(element);

    this.printed = printable ? this.own($('<span class="textarea-print">').insertAfter(element)) : $();
    this.counter = $();
    if (characterCounter && element.is('[maxlength]')) {
      this.counter = this.own($('<span class="textarea-wordcount">').insertAfter(element));
      const id = uniqueId(this.counter, 'textarea-wordcount');
      this.counter.attr({ id });
      this.setAttr(element, { 'aria-describedby': `${element.attr('aria-describedby') ?? ''} ${id}`.trim() });
    }
    this.refresh();
  }
  override handleEvents(): void {
    // "focus" is for a field that was hidden, and so could not be measured, when it was built.
    this.on('input change focus', () => this.refresh());
    this.listen(this.element.closest('form'), 'reset', () => void this.after(0, () => this.refresh()));
    this.listen(window, 'beforeprint', () => this.refresh());
    if (!this.settings.autoGrow) return;
    this.listen(window, 'resize', () => this.grow());
    whenShown(this, this.element, () => this.grow());
  }

  /** Brings the counter, the text for printing and the height up to date with the field's text. */
  refresh(): void {
    const text = String(this.element.val() ?? '');
    this.printed.text(text);
    if (this.counter.length) this.count(text.length);
    if (this.settings.autoGrow) this.grow();
  }

  private count(length: number): void {
    const { charRemainingText, charMaxText } = this.settings;
    const most = Number(this.element.attr('maxlength'));
    const left = most - length;
    const text =
      left > 0
        ? (charRemainingText ?? translate('CharactersLeft')).replace('{0}', String(left))
        : (charMaxText ?? translate('CharactersMax')).replace('{0}', String(most));
    const isAlmostFull = left <= FEW_LEFT;
    this.counter.toggleClass('almost-full', isAlmostFull).attr('aria-live', isAlmostFull ? 'polite' : 'off');
    if (this.counter.text() !== text) this.counter.text(text);
  }

  private grow(): void {
    const [field] = this.element;
    if (!field?.offsetHeight) return;
    // The field shrinks to be measured. The margin holds its place meanwhile, so that the page does not scroll.
    const { marginBottom } = field.style;
    field.style.marginBottom = `${field.offsetHeight}px`;
    this.setStyle(field, {
      height: 'auto',
      'overflow-y': 'hidden',
      resize: 'none',
      'box-sizing': 'border-box',
    });
    const needed = field.scrollHeight + field.offsetHeight - field.clientHeight;
    const least = Number(this.element.data('autogrow-start-height')) || 0;
    const height = Math.min(
      Math.max(needed, least),
      this.settings.autoGrowMaxHeight || Number.POSITIVE_INFINITY,
    );
    this.setStyle(field, { height: `${height}px`, 'overflow-y': needed > height ? 'auto' : 'hidden' });
    field.style.marginBottom = marginBottom;
  }
}
