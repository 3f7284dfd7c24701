import type { PickerFieldSettings } from '../pickerfield/PickerField';

const TIMEPICKER_MODES = ['standard', 'range'] as const;

export interface TimePickerSettings extends PickerFieldSettings {
  /** A pattern of H or h, mm, ss and a. Without it, that of the culture. */
  timeFormat: string | undefined;
  minuteInterval: number;
  secondInterval: number;
  /** Rounds typed minutes to the step. */
  roundToInterval: boolean;
  /** The mode "range" has no popup. */
  mode: (typeof TIMEPICKER_MODES)[number];
  /** The second value is the last hour that is offered. */
  hourRange: readonly [first: number, last: number];
  /** Builds the lists into this container, without button, popover, mask or rule. */
  parentElement: JQuery | HTMLElement | null;
  /** Gives the field the focus when the popover hides. */
  returnFocus: boolean;
}

export const TIMEPICKER_DEFAULTS = (): TimePickerSettings => ({
  timeFormat: undefined,
  minuteInterval: 5,
  secondInterval: 5,
  roundToInterval: false,
  mode: 'standard',
  hourRange: [0, 24],
  parentElement: null,
  returnFocus: true,
  tabbable: true,
  locale: null,
  language: null,
  calendarName: null,
  attributes: null,
});

function stepOr(given: unknown, fallback: number): number {
  const step = Number.parseInt(String(given), 10);
  return step >= 1 && step <= 59 ? step : fallback;
}

/** The settings with what the field's markup says, and with the defaults in place of what is out of range. */
export function normalised(settings: TimePickerSettings, markup: DOMStringMap): TimePickerSettings {
  const defaults = TIMEPICKER_DEFAULTS();
  const format = markup.forceHourMode === '24' ? 'HH:mm' : settings.timeFormat;
  return {
    ...settings,
    timeFormat: format && /h/i.test(format) && format.includes('mm') ? format : undefined,
    minuteInterval: stepOr(markup.minuteInterval ?? settings.minuteInterval, defaults.minuteInterval),
    secondInterval: stepOr(settings.secondInterval, defaults.secondInterval),
    roundToInterval: markup.roundToInterval
      ? markup.roundToInterval === 'true'
      : settings.roundToInterval === true,
    mode: TIMEPICKER_MODES.includes(settings.mode) ? settings.mode : defaults.mode,
  };
}
