import type { AutomationAttributes } from '../../core/attributes';
import { Control, control } from '../../core/Control';
import { clamp } from '../../core/numbers';
import type { Given } from '../../core/settings';
import './Progress.css';

export interface ProgressSettings {
  /** The milliseconds in which the bar grows to a new value. */
  animationLength: number;
  attributes: AutomationAttributes;
}
export const PROGRESS_DEFAULTS: ProgressSettings = { animationLength: 300, attributes: null };

/** A bar that shows the percentage in its "data-value". The event "updated" makes it read that again. */
@control('progress', PROGRESS_DEFAULTS, { selector: '.progress-bar' })
export class Progress extends Control<ProgressSettings> {
  override build(): void {
    const { element, settings } = this;
    const value = clamp(Number.parseFloat(element.attr('data-value') ?? '') || 0, 0, 100);
    this.setAttr(element, {
      role: 'progressbar',
      'aria-valuemin': 0,
      'aria-valuemax': 100,
      'aria-valuenow': value,
    });
    this.setStyle(element, { width: `${value}%`, '--growth': `${settings.animationLength}ms` });
    this.mark(element);
  }
  /** Keeps the width until the new one is set, so that the bar grows from it. */
  override updated(given?: Given<ProgressSettings>): this {
    this.merge(given);
    this.build();
    return this;
  }
}
