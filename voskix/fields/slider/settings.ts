import $ from 'jquery';
import type { AutomationAttributes } from '../../core/attributes';
import type { Side } from '../../motion/place/PlacementObject';
import type { Slider } from './Slider';
import { affixesOf, firstValue, type GivenValue, numberOf, type Tick } from './scale';

export interface SliderSettings {
  /**
   * The value to start from: a number, two numbers, or a text such as "20,80". A slider that is given other settings
   * starts from it again.
   */
  value: GivenValue;
  min: number;
  max: number;
  /** Gives the slider two handles, which pick an interval. */
  range: boolean;
  step: number | null;
  ticks: readonly Tick[] | null;
  /** The texts before and after each value: "€," or ["", " bar"]. Without them the handles have no tooltips. */
  tooltipContent: string | readonly string[] | null;
  /** The two texts of `tooltipContent`, as the slider has read them. */
  tooltip?: readonly [prefix: string, suffix: string];
  tooltipPosition: Side;
  persistTooltip: boolean;
  showTooltipOnLoad: boolean;
  /** Adds a text box, which shows the value as a percentage of the span. */
  sliderBox: boolean;
  attributes: AutomationAttributes;
}

export const SLIDER_DEFAULTS: SliderSettings = {
  value: 50,
  min: 0,
  max: 100,
  range: false,
  step: null,
  ticks: null,
  tooltipContent: null,
  tooltipPosition: 'top',
  persistTooltip: false,
  showTooltipOnLoad: false,
  sliderBox: false,
  attributes: null,
};

function fromJSON(text: string, unreadable: unknown): unknown {
  try {
    return JSON.parse(text);
  } catch {
    return unreadable;
  }
}
const leadingNumber = (text: string): number | undefined => numberOf(Number.parseFloat(text));

/** The input's attributes, each with the setting that it overrides and how it is read. */
const ATTRIBUTES: readonly [name: string, setting: keyof SliderSettings, read: (text: string) => unknown][] =
  [
    ['value', 'value', String],
    ['min', 'min', leadingNumber],
    ['max', 'max', leadingNumber],
    ['step', 'step', numberOf],
    ['data-range', 'range', (text) => text === 'true'],
    ['data-ticks', 'ticks', (text) => [fromJSON(text, [])].find(Array.isArray)],
    ['data-tooltip-persist', 'persistTooltip', (text) => text === 'true'],
    ['data-tooltip-content', 'tooltipContent', (text) => fromJSON(text, ['', ''])],
  ];

/** The text that a script has written into the input, if any. A range input has one by itself. */
function writtenText({ element }: Slider): string | undefined {
  const text = String(element.val());
  return text === $(element.prop('outerHTML')).val() ? undefined : text;
}

export function buildSettings(this: Slider): void {
  const { settings } = this;
  const written = writtenText(this);
  for (const [name, setting, read] of ATTRIBUTES) {
    const text = this.element.attr(name);
    const value = text === undefined ? undefined : read(text);
    if (value !== undefined) Object.assign(settings, { [setting]: value });
  }
  if (settings.step === 1) settings.step = null;
  // As in any field, what a script has written goes with a reset.
  this.first ??= firstValue(settings.value, settings, settings.range);
  this.restoreAtReset(this.first, (first) => this.restore(this.first ?? first));
  settings.value = written ?? settings.value;
  settings.tooltip = affixesOf(settings.tooltipContent);
}
