// What a spinbox adds to its field: bounds, wrapper, buttons and mask.
import $ from 'jquery';
import { controlOf } from '../../core/Control';
import { Environment } from '../../core/Environment';
import { numberUtils } from '../../core/numbers';
import { Locale } from '../../locale/Locale';
import '../../masks/maskinput/MaskInput';
import '../../overlays/button/Button';
import type { Spinbox } from './Spinbox';

const SIZES = ['xs', 'sm', 'mm', 'md', 'lg'];
/** The maximum of a field that has no bound at all. */
const FALLBACK_MAX = 9999999;
/** The digits that may be typed whatever the bounds: a value outside them is corrected when the field is left. */
const ROOM_DIGITS = 10;

/** Settles the bounds and the step. The value itself waits for the mask, which can read it. */
export function setInitialValue(this: Spinbox): void {
  const { element, settings } = this;
  for (const name of ['max', 'step', 'min'] as const) {
    const attribute = element.attr(name);
    if (attribute) settings[name] = attribute;
    // A zero for both bounds is none, but a range may end with it.
    else if (settings[name] || (name === 'max' && Number(settings.min)))
      this.setAttr(element, { [name]: settings[name] });
  }
}

export function addMarkup(this: Spinbox): void {
  const { element } = this;
  const wrapper = wrap(this);
  this.wrapper = wrapper;
  this.buttons = { down: buttonOf(this, 'down'), up: buttonOf(this, 'up') };
  for (const size of SIZES)
    if (element.attr('class')?.includes(`input-${size}`)) this.setClass(wrapper, `spinbox-${size}`);

  const min = element.attr('min') || 0;
  const max = element.attr('max') || (element.attr('min') ? undefined : FALLBACK_MAX);
  this.setAttr(element, {
    role: 'spinbutton',
    min,
    max,
    pattern: Environment.os.name === 'ios' ? '\\d*' : undefined,
  });
  addMask(this);
  const value = String(this.checkForNumeric(element.val()));
  // A field that was written into no longer follows its attribute, in which a record may come late.
  if (element.val() !== value) controlOf(element.val(value), 'mask')?.process();
  if (element.attr('data-trackdirty')) element.data('original', String(element.val()));
  this.updateAria(element.val());
  this.drawState();

  this.mark(wrapper, 'wrapper');
  this.mark(element, 'spinbox');
  this.mark(this.buttons.down, 'btn-down');
  this.mark(this.buttons.up, 'btn-up');
}

export function setWidth(this: Spinbox): void {
  const width = this.element[0]?.style.width;
  if (!width) return;
  const buttonsPx = 2 * (this.buttons.down.outerWidth() ?? 0);
  this.setStyle(this.wrapper, { width: `${Number.parseInt(width, 10) + buttonsPx}px` });
}

/** Finds or makes the wrapper. It goes with the control, unless it is the field's label. */
function wrap(spinbox: Spinbox): JQuery {
  const { element, inlineLabel } = spinbox;
  if (spinbox.isInlineLabel && inlineLabel.length) {
    spinbox.setClass(inlineLabel, 'spinbox-wrapper');
    return inlineLabel;
  }
  if (!spinbox.isWrapped) {
    const actions = element.filter('.field-options').closest('.field').find('.btn-actions');
    const options = actions.add(actions.next('.popupmenu, .popupmenu-wrapper'));
    element.wrap('<span class="spinbox-wrapper">').parent().append(options);
  }
  const wrapper = element.parent();
  spinbox.undo(() => void wrapper.before(wrapper.contents() as JQuery).remove());
  return wrapper;
}

function buttonOf(spinbox: Spinbox, name: 'down' | 'up'): JQuery {
  const { element, wrapper } = spinbox;
  const found = wrapper.find(`.${name}`);
  if (found.length) {
    spinbox.undo(() => controlOf(found, 'button')?.destroy());
    return spinbox.own(found);
  }
  // The arrow keys do the same, so screen readers need the buttons only where there are no keys.
  const button = $(`<span class="spinbox-control ${name}">`).attr(
    'aria-hidden',
    spinbox.isTouch ? null : 'true',
  );
  if (name === 'down') button.text('-').insertBefore(element);
  else button.text('+').insertAfter(element);
  spinbox.childControl(spinbox.own(button), 'button');
  return button;
}

function addMask(spinbox: Spinbox): void {
  const { element, settings } = spinbox;
  const { min, max } = spinbox.bounds;
  const integerLimit = Math.max(ROOM_DIGITS, String(max).length, String(Math.abs(min)).length);
  const decimalLimit = numberUtils.decimalPlaces(Number(element.attr('step')) || 1);
  controlOf(element, 'mask')?.destroy();
  spinbox.childControl(
    element,
    'mask',
    settings.maskOptions ?? {
      process: 'number',
      // A fraction keeps its point in every culture: pages read it by `Number`.
      ...(!decimalLimit && { locale: Locale.currentLocale.name }),
      patternOptions: {
        allowDecimal: decimalLimit > 0,
        decimalLimit,
        allowThousandsSeparator: false,
        allowNegative: Math.min(min, max) < 0,
        integerLimit,
      },
    },
  );
}
