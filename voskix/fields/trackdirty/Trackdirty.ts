import $ from 'jquery';
import { Control, control, controlOf } from '../../core/Control';
import { isRTL } from '../../core/direction';
import { labelsOf } from '../../core/hiddenByPage';
import { equals } from '../../core/objects';
import { translate } from '../../locale/translate';
import { radioGroupOf } from '../../validation/fields';
import './Trackdirty.css';
import { trimEditorText } from './trimEditorText';

export type TrackdirtySettings = Record<never, never>;
export const TRACKDIRTY_DEFAULTS: TrackdirtySettings = {};

/** Marks a field whose value differs from the one that it had at the start, or at the last "resetdirty". */
@control('trackdirty', TRACKDIRTY_DEFAULTS, {
  // A dropdown's field has copies of its select's attributes.
  selector: '[data-trackdirty="true"]:not(div.dropdown)',
  refreshes: false,
  restarts: true,
})
export class Trackdirty extends Control<TrackdirtySettings> {
  /** The marker and the messages that this field has drawn. */
  private marks = $();

  override handleEvents(): void {
    this.keepOriginal(true);
    this.on('resetdirty.dirty', () => {
      this.keepOriginal(false);
      this.ask('doresetdirty');
    });
    // A radio button is not told when another of its group takes its place.
    const sources = this.element.is(':radio') ? this.element.add(radioGroupOf(this.element)) : this.element;
    this.listen(sources, 'change.dirty', () => this.check(false));
    this.on('doresetdirty.dirty', () => this.check(true));
    const checkMarked = (): void => void (this.element.hasClass('dirty') && this.check(false));
    this.restoreAtReset(undefined, () => void this.after(0, checkMarked));
    this.undo(() => {
      this.unmark();
      this.element.add(this.editorSource).removeData('original');
    });
  }
  /** A field that is watched already keeps its original value, and its mark. */
  override startAgain(): void {}
  unbind(): this {
    return this.teardown();
  }

  /** The value by which a field is compared. */
  valMethod(field: JQuery, isAtStart = false): unknown {
    if (field.is('[type="checkbox"], [type="radio"]')) return field.prop('checked');
    if (field.is('[type="file"]'))
      return isAtStart
        ? (field.attr('original') ?? '')
        : (controlOf(field, 'fileupload')?.textInput ?? field.parent().find('input[type="text"]')).val();
    if (field.is('textarea') && field.closest('.editor-source').length)
      return trimEditorText(field.is(':visible') ? String(field.val()) : field.text());
    return field.val();
  }
  trimEditorText = trimEditorText;
  /** The position of an element in its offset parent, with what its ancestors have scrolled. */
  getAbsolutePosition(element: JQuery): { left: number; top: number } {
    const position = { ...element.position() };
    for (const parent of element.parents()) {
      if (getComputedStyle(parent).position === 'relative') break;
      position.left += parent.scrollLeft;
      position.top += parent.scrollTop;
    }
    return position;
  }

  private get container(): JQuery {
    return this.element.closest('.field, .radio-group');
  }
  /** The textarea that holds the markup of the rich-text editor, if the field is that editor. */
  private get editorSource(): JQuery {
    return this.element.hasClass('editor') ? this.element.parent().find('textarea').first() : $();
  }
  private keepOriginal(isAtStart: boolean): void {
    for (const source of this.editorSource) $.data(source, 'original', this.valMethod($(source)) as string);
    for (const field of this.element)
      $.data(field, 'original', (this.valMethod($(field), isAtStart) ?? null) as string);
  }

  private check(isReset: boolean): void {
    if (this.element.attr('data-trackdirty') !== 'true') return;
    if (this.isOriginal(this.container)) {
      this.unmark();
      this.raise(isReset ? 'afterresetdirty' : 'pristine');
    } else {
      this.element.addClass('dirty');
      this.drawMarks();
      this.raise('dirty');
    }
  }
  private isOriginal(container: JQuery): boolean {
    if (container.hasClass('editor-container')) {
      const source = container.find('textarea').first();
      const markup = container.find('.editor-source').is(':visible') ? String(source.val()) : source.text();
      return trimEditorText(String(source.data('original') ?? '')) === trimEditorText(markup);
    }
    const [original, value] = [this.element.data('original'), this.valMethod(this.element) ?? null];
    return original === value || (this.element.is('[multiple]') && equals(original, value));
  }

  /**
   * Draws the marker and the messages. Fields side by side share them, but each tick box has its own, and each radio
   * button its own message.
   */
  private drawMarks(): void {
    const { element: field, container } = this;
    const target = this.targetOf(container);
    const isBox = field.is(':checkbox, :radio');
    this.marks.remove();
    const isMarked = (field.is(':checkbox') ? target.prev() : target.siblings()).is('.icon-dirty');
    if (isMarked && !isBox) return;
    this.marks = isMarked ? $() : this.newMarker().insertBefore(target);

    const own = isBox ? labelsOf(field) : $();
    const shown = own.length ? own : container.find('label').filter(':visible');
    const labels = shown.length ? shown : field.next('label');
    const message = $('<span class="audible msg-dirty">').text(translate('MsgDirty'));
    this.marks = this.marks.add(message.appendTo(labels));
  }
  private newMarker(): JQuery {
    const field = this.element;
    const marker = $('<span class="icon-dirty">').toggleClass('is-select', field.is('select'));
    if (field.is(':checkbox, :radio'))
      marker.addClass(`dirty-${field.prop('type')}`).toggleClass('is-checked', field.is(':checked'));
    if (field.hasClass('colorpicker') && !isRTL()) marker.css(this.getAbsolutePosition(field));
    return marker;
  }
  /** The element before which the marker stands: the one that the user sees as the field. */
  private targetOf(container: JQuery): JQuery {
    const field = this.element;
    let target = field;
    if (container.hasClass('field-fileupload'))
      target = container.find('input.fileupload-background-transparent');
    else if (container.hasClass('editor-container')) target = container.find('.editor-source');
    else if (field.is('select')) target = field.nextAll('.dropdown-wrapper').first().find('.dropdown');
    else if (field.is('[type="radio"]')) target = field.parent().find('input');
    return target.length ? target.first() : field;
  }
  private unmark(): void {
    this.element.removeClass('dirty');
    if (!this.marks.length) return;
    this.marks.remove();
    this.marks = $();
    // The marker may have stood for others, too.
    for (const other of this.container.find('.dirty')) controlOf(other, 'trackdirty')?.drawMarks();
  }
}
