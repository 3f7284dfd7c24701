import $ from 'jquery';
import { Control, control, controlOf } from '../../core/Control';
import { deprecateMethod } from '../../core/deprecation';
import { isRTL } from '../../core/direction';
import type { Target } from '../../core/elementOf';
import { isForField, labelsOf } from '../../core/labelsOf';
import { lockReadonly } from '../../core/lockReadonly';
import type { Given } from '../../core/settings';
import * as drawing from './drawing';
import * as markup from './markup';
import * as pointer from './pointer';
import { firstValue, numberOf, type PlacedTick, type SliderValue } from './scale';
import { buildSettings, SLIDER_DEFAULTS, type SliderSettings } from './settings';
import * as stepping from './stepping';
import './Slider.css';

export type { SliderValue, Tick } from './scale';
export { SLIDER_DEFAULTS, type SliderSettings } from './settings';

type Entry = number | string | undefined;

function requireInput(target: Target): Target {
  const element = $(target ?? []);
  if (element.is('input')) return target;
  throw new Error(
    `Element with ID "${element.attr('id')}" cannot invoke a slider;  it's not an Input element.`,
  );
}

/** Picks a value, or with two handles an interval, on a track. The input stays as a hidden field that carries it. */
@control('slider', SLIDER_DEFAULTS, { selector: 'input.slider' })
export class Slider extends Control<SliderSettings> {
  wrapper = $();
  hitarea = $();
  range = $();
  sliderBox = $();
  /** The only handle, or the lower and the higher one. */
  handles: JQuery[] = [];
  ticks: (PlacedTick & { element: JQuery; label: JQuery })[] = [];
  /** Set from the first move of a drag until the click that ends it has passed. */
  isDragging = false;
  /** Which handles showed their tooltip when the slider was last taken down, so that a new start shows them again. */
  shownTooltips: boolean[] = [];
  private pair: SliderValue = [0];
  /** The value that a reset gives back. */
  first: SliderValue | undefined;
  /**
   * Hears what the page writes into the input, since the value of a hidden one is its attribute. It may be the value that the
   * user has set in the last record.
   */
  private readonly writes = new MutationObserver(() => {
    this.isWritten = true;
    if (this.element.attr('type') !== 'hidden') this.takeWritten();
  });
  private isWritten = false;

  buildSettings = buildSettings;
  addMarkup = markup.addMarkup;
  bindInputSliderEvent = markup.bindInputSliderEvent;
  handleRangeClick = pointer.handleRangeClick;
  enableHandleDrag = pointer.enableHandleDrag;
  disableHandleDrag = pointer.disableHandleDrag;
  getIncrement = stepping.getIncrement;
  handleKeys = stepping.handleKeys;
  increaseValue = stepping.increaseValue;
  decreaseValue = stepping.decreaseValue;
  updateRange = drawing.updateRange;
  checkHandleDifference = drawing.checkHandleDifference;
  updateTooltip = drawing.updateTooltip;
  getColorClosestToValue = drawing.getColorClosestToValue;
  refresh = deprecateMethod(this.setValue, 'refresh()');

  constructor(element: Target, given?: Given<SliderSettings>) {
    super(requireInput(element), given);
  }

  get isRtlHorizontal(): boolean {
    return isRTL() && !this.isVertical();
  }

  override build(): void {
    const present = this.isStartedAgain ? this.pair : undefined;
    this.pair = [0];
    this.isDragging = false;
    this.buildSettings();
    this.addMarkup(present);
    this.own(this.writes).observe(this.element[0] as HTMLElement, { attributeFilter: ['type', 'value'] });
  }
  override get isInUse(): boolean {
    const parts = [...this.wrapper, ...this.sliderBox];
    return this.isDragging || parts.some((part) => part.contains(document.activeElement));
  }
  override handleEvents(): void {
    this.bindEvents();
  }
  bindEvents(): void {
    for (const [index, handle] of this.handles.entries()) {
      this.listen(handle, 'mousedown', () => void (this.isDisabled() || handle[0]?.focus()));
      this.listen(handle, 'click', (event) => event.preventDefault());
      this.listen(handle, 'keydown', (event) => {
        this.activateHandle(handle);
        this.handleKeys(event);
      });
      this.listen(handle, 'keyup blur', () => this.deactivateHandle(handle));
      this.enableHandleDrag(handle);
      this.bindInputSliderEvent(handle, index);
    }
    this.listen(this.wrapper, 'click touchend touchcancel', (event) => this.handleRangeClick(event));
    this.listen(labelsOf(this.element).add(this.element.closest('label')), 'click', (event) => {
      if (!this.isDisabled() && isForField(event) && !this.wrapper[0]?.contains(event.target))
        this.handles[0]?.trigger('focus');
    });
    this.on('input change', () => this.takeWritten());
    this.whenLocked(this.element, () => this.drawState());
    // The input of a read-only slider is disabled, and browsers leave such out of what they send.
    this.listen(this.element.closest('form'), 'formdata', ({ originalEvent }) => {
      const { disabled, name, readOnly, value } = this.element[0] as HTMLInputElement;
      if (disabled && readOnly && name) (originalEvent as FormDataEvent).formData.append(name, value);
    });
  }
  /** Builds the slider anew, from the value of its settings, or the last one that the page has written. */
  override updated(given?: Given<SliderSettings>): this {
    this.takeWritten();
    this.merge(given);
    this.shownTooltips = this.handles.map((each) => Boolean(controlOf(each, 'tooltip')?.visible));
    this.teardown().element.removeAttr('value');
    return this.init();
  }

  /**
   * Gives the value, after setting it if one is given. What is no number leaves that entry as it is. A value that the page
   * has written into the input has been told of.
   */
  value(lower?: Entry | readonly Entry[], upper?: Entry, isTold = false): SliderValue {
    if (lower === undefined && upper === undefined) return [...this.pair];
    const [first, second = upper] = [lower].flat();
    const [low, high] = [numberOf(first) ?? this.pair[0], numberOf(second) ?? this.pair[1]];
    this.pair = high === undefined ? [low] : [low, high];
    this.element.val(this.pair.join());
    this.writes.takeRecords();
    this.isWritten = false;
    for (const handle of this.handles) drawing.announceValue(this, handle);
    const isDragged = this.handles.some((handle) => handle.hasClass('is-dragging'));
    if (!isDragged && !this.isStartedAgain && !isTold) this.raiseChange();
    return [...this.pair];
  }
  /** Sets the value and draws it. */
  setValue(lower?: Entry | readonly Entry[], upper?: Entry, isTold = false): SliderValue {
    const given = [lower, upper].flat();
    for (const [index, handle] of this.handles.entries())
      this.checkHandleDifference(handle, this.valueAt(handle), Number(given[index]));
    const pair = this.value(lower, upper, isTold);
    this.updateRange();
    this.updateTooltip();
    return pair;
  }
  /** Takes over a value that the page has written into the input, as from a record. */
  private takeWritten(): void {
    if (!this.isWritten && !this.writes.takeRecords().length) return;
    const { element, first, pair, settings } = this;
    const text = String(element.val());
    const written = firstValue(text, settings, settings.range);
    // React writes the type and the first value anew at each drawing. Another one counts until a handle has been moved.
    if (element.attr('type') !== 'hidden') {
      element.attr('type', 'hidden');
      if (String(pair) !== String(first) || String(written) === String(first)) {
        this.value(pair, undefined, true);
        return;
      }
      this.first = written;
    }
    settings.value = text;
    this.setValue(text ? text.split(',') : written, undefined, true);
  }
  /** Gives the first value back when the form is reset, and tells of it once the other fields have theirs. */
  restore(first: SliderValue): void {
    this.settings.value = first;
    this.setValue(first, undefined, true);
    const { pair } = this;
    this.after(0, () => {
      this.updateRange(); // the browser has emptied the text box
      if (this.pair === pair) this.raiseChange(); // else the page has written the next record
    });
  }
  valueAt(handle: JQuery): number {
    return (handle.hasClass('higher') ? this.pair[1] : undefined) ?? this.pair[0];
  }
  /** Gives one handle a value, as far as the track's ends and the other handle allow, and draws it. */
  moveHandle(handle: JQuery, wanted: number): void {
    const { min, max } = this.settings;
    const [lower, upper = max] = this.pair;
    if (handle.hasClass('higher')) this.value(undefined, Math.max(lower, Math.min(wanted, max)));
    else this.value(Math.min(upper, Math.max(wanted, min)));
    this.updateRange();
  }
  raiseChange(): void {
    this.raise('change', { element: this.element, value: this.value() });
  }

  getModifiedTextValue(value: number): string | number {
    const { tooltip } = this.settings;
    return tooltip ? `${tooltip[0]}${value}${tooltip[1]}` : value;
  }
  convertValueToPercentage(value: number): number {
    const { min, max } = this.settings;
    return max === min ? 0 : ((value - min) * 100) / (max - min);
  }
  /** The value at a point of the track, given in per cent from its left or lower end. */
  convertPercentageToValue(percentage: number): number {
    const { min, max } = this.settings;
    const part = (percentage * (max - min)) / 100;
    return this.isRtlHorizontal ? max - part : min + part;
  }

  activateHandle(handle: JQuery): void {
    handle.addClass('is-active');
  }
  deactivateHandle(handle: JQuery): void {
    handle.removeClass('is-active');
  }
  enable(): this {
    this.element.prop({ disabled: false, readOnly: false });
    return this.drawState();
  }
  disable(): this {
    this.element.prop({ disabled: true, readOnly: false });
    return this.drawState();
  }
  /** Locks the value. Unlike those of a disabled slider, the handles still take the focus. */
  readonly(): this {
    this.element.prop('readOnly', true);
    return this.drawState();
  }
  isDisabled(): boolean {
    return this.element.is(':disabled');
  }
  isVertical(): boolean {
    return this.wrapper.hasClass('vertical');
  }

  drawState(): this {
    const isReadonly = this.element.prop('readOnly') === true;
    lockReadonly(this.element, isReadonly);
    const isLocked = this.isDisabled();
    const isOff = isLocked && !isReadonly;
    this.sliderBox.prop({ disabled: isLocked, readOnly: isReadonly });
    this.showLocked(this.wrapper, isOff, isReadonly);
    for (const handle of this.handles) {
      handle.attr({ 'aria-disabled': isOff ? 'true' : null, 'aria-readonly': isReadonly ? 'true' : null });
      if (!isReadonly) handle.attr('tabindex', isOff ? -1 : 0);
      if (isLocked) this.disableHandleDrag(handle);
      else this.enableHandleDrag(handle);
    }
    return this;
  }
}
