// Shows a slider's value: on the track, in the tooltips and to screen readers.
import { controlOf } from '../../core/Control';
import { raise } from '../../core/raise';
import { theme } from '../../themes/theme';
import type { Slider } from './Slider';
import { colorAt } from './scale';

const ANIMATION_MS = 201;
/** A move of more percentage points than this is a jump, and glides. */
const LONGEST_STEP = 3;

/**
 * The lower value alone picks the colour, also with two handles. The palette is the third part of
 * the theme's id, split at "-". An id with fewer parts gives undefined, and `colorAt` then takes
 * the light palette.
 */
export function getColorClosestToValue(this: Slider): string | undefined {
  return colorAt(this.ticks, this.value()[0], theme.currentTheme.id.split('-')[2]);
}

export function announceValue(slider: Slider, handle: JQuery): void {
  const value = slider.valueAt(handle);
  // A tick between the ends that has no description carries an empty label. With `||` the text of
  // the value steps in, where `??` would leave screen readers an empty one.
  const description = slider.ticks.findLast((tick) => tick.value === value)?.label.text();
  handle.attr({
    'aria-valuenow': value,
    'aria-valuetext': description || slider.getModifiedTextValue(value),
  });
}

/**
 * Has to run before the handle moves, since `updateRange` and `updateTooltip` look for the class
 * that is set here. With bounds of 0 and 100, a move from 40 to 43 does not glide, one from 40 to
 * 44 does.
 */
export function checkHandleDifference(this: Slider, handle: JQuery, from: number, to: number): void {
  const points = Math.abs(this.convertValueToPercentage(from) - this.convertValueToPercentage(to));
  if (points > LONGEST_STEP) handle.add(this.range).addClass('is-animated');
}

export function updateRange(this: Slider): void {
  const [lower, upper = lower] = this.value();
  const [first, second] = this.handles;
  const color = this.getColorClosestToValue();
  for (const { value, element, label } of this.ticks) {
    // With 20 and 60 picked, a tick at 20 is not complete, but one at 60 is. A single handle
    // completes the ticks up to and including its value.
    const isComplete = second ? lower < value && value <= upper : value <= lower;
    element.toggleClass('complete', isComplete);
    if (color) element.toggleClass('inherit', isComplete).css('background-color', isComplete ? color : '');
    label.css('color', '');
  }
  if (color) this.range.css('background-color', color);

  const horizontal = this.isRtlHorizontal ? (['right', 'left'] as const) : (['left', 'right'] as const);
  const [start, end] = this.isVertical() ? (['bottom', 'top'] as const) : horizontal;
  const [low, high] = [this.convertValueToPercentage(lower), this.convertValueToPercentage(upper)];
  // Both sides are distances from the track's ends: handles at 20 and 60 percent give 20% and 40%,
  // a single handle at 60 percent gives 0% and 40%.
  this.range.css({ [start]: `${second ? low : 0}%`, [end]: `${100 - (second ? high : low)}%` });
  for (const handle of this.handles) {
    if (color) handle.css({ 'background-color': color, 'border-color': color });
    const percentage = handle === second ? high : low;
    const [side, place] = this.isVertical() ? ['top', 100 - percentage] : [start, percentage];
    handle.css(side, `calc(${place}% - ${(handle.outerWidth() ?? 0) / 2}px)`);
    if (handle.hasClass('is-animated')) endAnimationSoon(this, handle);
  }

  if (second) {
    first?.attr('aria-valuemax', upper);
    second.attr('aria-valuemin', lower);
  }
  // The box holds the lower value in whole percent: 100 on a span of 0 to 300 shows as 33. The
  // shown text is kept beside it so that `bindInputSliderEvent` can tell typing from mere leaving.
  // Read back, 33 would move the handle to 99.
  const shown = String(Math.trunc(low));
  this.sliderBox.val(shown).data('shown', shown);
}

function endAnimationSoon(slider: Slider, handle: JQuery): void {
  const cancel: (() => void) | undefined = handle.data('animationTimeout');
  // A new glide may begin before the last one has ended, and the old timer would take the class
  // away in the middle of it.
  cancel?.();
  const end = (): void => {
    handle.add(slider.range).removeClass('is-animated');
    raise(handle, 'slide-animation-end');
  };
  handle.data('animationTimeout', slider.after(ANIMATION_MS, end));
}

/** Focuses a handle and brings its tooltip along. Without a handle, it hides the tooltips. */
export function updateTooltip(this: Slider, handle?: JQuery): void {
  for (const each of handle ? [handle] : this.handles) {
    const tooltip = controlOf(each, 'tooltip');
    if (!tooltip) continue;
    handle?.[0]?.focus();
    // The focus may have moved on while the handle was gliding.
    const follow = (): void => {
      if ((handle && each.is(':focus')) || (tooltip.visible && this.settings.persistTooltip)) tooltip.show();
    };
    const isGliding = each.hasClass('is-animated');
    if (isGliding || !handle) tooltip.hide();
    // A second move during a glide would otherwise leave two followers waiting for the same end.
    each.off('slide-animation-end.follow');
    if (isGliding) each.one('slide-animation-end.follow', follow);
    else follow();
  }
}
