// The parts of a slider: track, handles, ticks, tooltips and the text box.
import $ from 'jquery';
import { controlOf } from '../../core/Control';
import { Environment } from '../../core/Environment';
import { DOM } from '../../core/elements';
import { escapeHTML } from '../../core/escape';
import '../../core/hidefocus/HideFocus';
import { numberUtils } from '../../core/numbers';
import { Locale } from '../../locale/Locale';
import '../../masks/maskinput/MaskInput';
import '../../overlays/tooltip/Tooltip';
import type { Slider } from './Slider';
import { firstValue, numberOf, type PlacedTick, type SliderValue, ticksOf } from './scale';

const SIZES = ['min-height', 'height', 'min-width', 'width'];
const ONE_HANDLE = [['', 'SliderHandle']] as const;
const TWO_HANDLES = [
  ['lower', 'SliderMinimumHandle'],
  ['higher', 'SliderMaximumHandle'],
] as const;

/**
 * The order matters. The wrapper has to exist before handles and ticks are appended to it, and
 * these and the text box before `updateRange` draws them. Tooltips come after the value is set,
 * because their text is read from the handle's value.
 */
export function addMarkup(this: Slider, present?: SliderValue): void {
  const { element, settings } = this;
  const name = element.prev('label').text().trim();
  this.setAttr(element, { type: 'hidden' });
  const wrapper = $('<div class="slider-wrapper">')
    .attr('id', element.attr('id') ? `${element.attr('id')}-slider` : null)
    .toggleClass('vertical', element.hasClass('vertical'))
    .toggleClass('has-slider-box', settings.sliderBox);
  for (const size of SIZES) wrapper.css(size, element[0]?.style.getPropertyValue(size) ?? '');
  this.wrapper = this.own(wrapper.insertAfter(element));
  this.hitarea = $('<div class="slider-hit-area">').appendTo(wrapper);
  this.range = $('<div class="slider-range">').appendTo(wrapper);
  this.handles = [...(settings.range ? TWO_HANDLES : ONE_HANDLE)].map(([kind, key]) =>
    addHandle(this, kind, `${Locale.translate(key)} ${name}`.trim()),
  );
  // Without given ticks there are still two, since `ticksOf` adds one at min and one at max.
  this.ticks = ticksOf(settings.ticks ?? [], settings).map((tick) => addTick(this, tick));
  this.sliderBox = settings.sliderBox ? addBox(this, name) : $();

  // A value handed in by the caller wins, and the one in the settings is read only without it.
  this.value(present ?? firstValue(settings.value, settings, settings.range));
  this.updateRange();
  if (settings.tooltip) for (const [index, handle] of this.handles.entries()) addTooltip(this, handle, index);
  if (this.isDisabled() || element.prop('readOnly')) this.drawState();

  this.mark(element);
  this.mark(wrapper, 'wrapper');
  this.mark(this.hitarea, 'hitarea');
  this.mark(this.range, 'range');
  for (const handle of this.handles) this.mark(handle, 'handle');
  // The marks count from 1, in the order of `ticksOf`: `tick-1` stands at min and the last one at
  // max.
  for (const [index, tick] of this.ticks.entries()) this.mark(tick.element, `tick-${index + 1}`);
}

function addHandle(slider: Slider, kind: string, name: string): JQuery {
  const handle = $('<div class="slider-handle" role="slider" tabindex="0">')
    .addClass(kind)
    .attr({
      'aria-orientation': slider.isVertical() ? 'vertical' : 'horizontal',
      'aria-valuemin': slider.settings.min,
      'aria-valuemax': slider.settings.max,
      'aria-label': name,
    })
    .appendTo(slider.wrapper);
  slider.childControl(handle, 'hideFocus');
  // Dragging is switched on elsewhere, in `enableHandleDrag`, but its end is registered here, once
  // for each handle, however often it is switched on and off in between.
  slider.undo(() => slider.disableHandleDrag(handle));
  return handle;
}

function addTick(slider: Slider, tick: PlacedTick): Slider['ticks'][number] {
  const label = $('<span class="label">');
  // An end that `ticksOf` has added comes without a description and shows its value. A tick
  // between the ends gets an empty description there, so it stays without text unless it was given
  // one.
  if (tick.description === undefined) label.text(slider.getModifiedTextValue(tick.value));
  else DOM.html(label, tick.description, '*');
  const percentage = slider.convertValueToPercentage(tick.value);
  // In CSS, `left` does not turn with the reading direction, so the place is mirrored by hand: 20
  // percent becomes 80% from the left.
  const place = `calc(${slider.isRtlHorizontal ? 100 - percentage : percentage}% - 4px)`;
  const element = $('<div class="tick">')
    .attr('data-value', tick.value)
    .css(slider.isVertical() ? 'bottom' : 'left', place)
    .append(label)
    .appendTo(slider.wrapper);
  return { ...tick, element, label };
}

function addTooltip(slider: Slider, handle: JQuery, index: number): void {
  const { persistTooltip, showTooltipOnLoad, tooltipPosition } = slider.settings;
  // Tooltips that show together cannot share the page's one popup.
  const ownId = persistTooltip || showTooltipOnLoad ? `slider-tooltip-${slider.uid}-${index}` : undefined;
  slider.wrapper.toggleClass(
    'has-tooltips-above',
    !!ownId && !slider.isVertical() && tooltipPosition === 'top',
  );
  if (ownId) slider.undo(() => void $(`#${ownId}`).remove());
  const tooltip = slider.childControl(handle, 'tooltip', {
    content: () => escapeHTML(String(slider.getModifiedTextValue(Math.floor(slider.valueAt(handle))))),
    placement: slider.isVertical() ? 'right' : tooltipPosition,
    trigger: 'focus',
    extraClass: 'slider-tooltip',
    keepOpen: persistTooltip,
    tooltipElement: ownId && `#${ownId}`,
    attachToBody: !ownId, // one that stays goes with its part of the page
  });
  // A slider that is started again shows just the tooltips noted in `shownTooltips`.
  // `showTooltipOnLoad` counts at the first start alone, or it would bring back a tooltip that has
  // been closed since.
  if (slider.isStartedAgain && slider.shownTooltips[index]) tooltip?.show();
  else if (showTooltipOnLoad && !slider.isStartedAgain) slider.after(0, () => tooltip?.show());
  const [track] = slider.wrapper;
  if (!ownId || !track || !Environment.features.resizeObserver) return;
  // Handles are placed in percent, so they move when the track changes its size, without a call of
  // `updateRange`. A tooltip with an element of its own then has to be placed anew.
  const follow = slider.debounced(0, () => {
    if (tooltip?.visible) tooltip.position();
  });
  slider.own(new ResizeObserver(follow)).observe(track);
}

function addBox(slider: Slider, name: string): JQuery {
  const box = $('<input type="text" class="slider-box" inputmode="numeric" aria-required="true" data-mask>')
    .attr({ 'data-options': '{ "pattern": "###" }', 'aria-label': name || Locale.translate('SliderHandle') })
    .insertAfter(slider.wrapper);
  // The box stands after the wrapper and not inside it, so it is handed to `own` by itself.
  slider.childControl(slider.own(box), 'mask');
  return box;
}

/** The value at a percentage of the span, as exact as the slider's steps. */
function valueAtPercentage({ settings: { min, max, step } }: Slider, percentage: number): number {
  // 33 percent of a span from 20 to 90 is 43.1, which stays so with a step of 0.5 and becomes 43
  // without a step. A step of null or 0 counts as 1.
  const value = min + (percentage * (max - min)) / 100;
  return Number(value.toFixed(numberUtils.decimalPlaces(step || 1)));
}

/** Lets Enter, and leaving the box, set the lower value to what was typed. */
export function bindInputSliderEvent(this: Slider, handle: JQuery, index: number): void {
  // The box belongs to the first handle. Bound for the second one too, each entry would move both
  // handles.
  if (index > 0) return;
  const box = this.sliderBox;
  // A blank text, or one that is no number, leads to `updateRange`, which writes the present
  // percentage back into the box. The same happens to a text that nobody has changed.
  const apply = (): void => {
    const typed = numberOf(box.val());
    if (typed !== undefined && box.val() !== box.data('shown'))
      this.moveHandle(handle, valueAtPercentage(this, typed));
    else this.updateRange();
    const tooltip = controlOf(handle, 'tooltip');
    if (tooltip?.visible) tooltip.show();
  };
  // At Enter a form is sent right after "change".
  this.listen(box, 'blur change', apply);
  // Other keys do nothing here, so a number that is typed halfway moves no handle. The value is
  // applied first, so that the tooltip is brought along with the new one.
  this.listen(box, 'keyup', ({ key }) => {
    if (key !== 'Enter') return;
    apply();
    this.updateTooltip(handle);
  });
}
