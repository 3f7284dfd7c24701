import $ from 'jquery';
import type { AutomationAttributes } from '../../core/attributes';
import { Control, control } from '../../core/Control';
import type { Target } from '../../core/elementOf';
import { createIconElement } from '../../core/icons';
import { type Given, parseSettings } from '../../core/settings';
import { translate } from '../../locale/translate';
import './StepChart.css';

export interface StepChartSettings {
  steps: number | null;
  completed: number | null;
  /** The number of the step that is under way, from 1. */
  inProgress: number | null;
  /** The class of a further icon in the label. */
  iconType: string | null;
  /** The label. "{0}" stands for the completed steps, "{1}" for all. */
  completedText: string | null;
  /** A second, smaller label. "{0}" stands for the steps that are left, "{1}" for the completed ones. */
  extraText: string;
  completedColor: string | null;
  inProgressColor: string | null;
  allCompletedColor: string | null;
  attributes: AutomationAttributes;
}
export const STEPCHART_DEFAULTS: StepChartSettings = {
  steps: null,
  completed: null,
  inProgress: null,
  iconType: null,
  completedText: null,
  extraText: '',
  completedColor: null,
  inProgressColor: null,
  allCompletedColor: null,
  attributes: null,
};

/** The extra texts that have a translation. */
const TEXT_KEYS = new Map([
  ['{0} Days Remaining', 'DaysRemaining'],
  ['{1} Days Overdue', 'DaysOverdue'],
]);
const filled = (text: string, first: number, second: number): string =>
  text.replace('{0}', String(first)).replace('{1}', String(second));

/** Progress as a row of blocks, one for each step, under a label that counts them. */
@control('stepchart', STEPCHART_DEFAULTS, { selector: '.step-chart' })
export class StepChart extends Control<StepChartSettings> {
  /** The options in the markup hold over those of a call. */
  override settle(settings: StepChartSettings): StepChartSettings {
    return { ...settings, ...parseSettings(this.element) };
  }
  /** Takes settings over and draws. The host stays the one that the constructor got. */
  override init(_host?: Target, given?: Given<StepChartSettings>): this {
    if ($.isPlainObject(given)) this.merge(given);
    return super.init();
  }
  override build(): this {
    return this.render();
  }
  override updated(given?: Given<StepChartSettings>): this {
    super.teardown().element.empty();
    return this.init(this.element, given);
  }
  /** Empties the host, forgets the settings and gives up the host's key. */
  override teardown(): this {
    super.teardown().element.empty();
    this.settings = { ...STEPCHART_DEFAULTS };
    if (this.element.data(this.key) === this) this.element.removeData(this.key);
    return this;
  }
  override destroy(): void {
    super.destroy();
    this.element.removeData('options');
  }

  /** Draws the chart, unless the host holds something already. */
  render(): this {
    if (this.element.children().length) return this;
    const { settings } = this;
    const hasData = settings.steps != null || settings.completed != null;
    const [steps, completed] = [Number(settings.steps ?? 1), Number(settings.completed ?? 0)];
    const isDone = steps === completed;
    const doneColor = isDone ? settings.allCompletedColor : null;

    const row = $('<div class="step-chart-steps">').toggleClass('is-complete', isDone);
    for (let index = 0; index < steps; index++) {
      const [isComplete, isInProgress] = [index < completed, index + 1 === Number(settings.inProgress)];
      const color =
        doneColor || (isInProgress && settings.inProgressColor) || (isComplete && settings.completedColor);
      const step = $('<div class="step-chart-step">')
        .toggleClass('is-complete', isComplete)
        .toggleClass('is-inprogress', isInProgress)
        .css('background-color', color || '')
        .appendTo(row);
      this.mark(step, `step${index}`);
    }

    const text = hasData
      ? filled(settings.completedText || translate('StepsCompleted'), completed, steps)
      : (translate('NoData', true) ?? 'No Data Available');
    const label = $('<span class="step-chart-label">').text(text);
    for (const className of [isDone && 'icon-success', settings.iconType])
      if (className) label.append(createIconElement({ icon: 'success', classes: className }));
    // The icons are drawn with lines, which take the text's colour.
    for (const { style } of doneColor ? label.children('.icon') : [])
      for (const name of ['fill', 'color']) style.setProperty(name, doneColor, 'important');
    if (settings.extraText) {
      const key = TEXT_KEYS.get(settings.extraText);
      const extra = filled(key ? translate(key) : settings.extraText, steps - completed, completed);
      label.append($('<span class="step-chart-label-small">').text(extra));
    }

    this.element.append(this.own(label), this.own(row));
    this.mark(label, 'label');
    this.mark(label.children('.icon'), 'icon');
    this.mark(label.children('span'), 'label-small');
    return this;
  }
}
