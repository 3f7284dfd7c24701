import $ from 'jquery';
import { safeUrl } from '../../core/addresses';
import { takeStep } from '../../core/answers';
import { Control, control } from '../../core/Control';
import type { Given } from '../../core/settings';
import { Tmpl } from '../../core/Tmpl';
import './Wizard.css';

export interface WizardTick {
  /** The tick's classes: "current", "is-disabled". */
  state?: string;
  href?: string;
  /** Stands for the label on a phone. */
  shortLabel?: string;
  label?: string;
}
export interface WizardSettings {
  /** The steps. Without them, the ticks in the markup serve. */
  ticks: readonly WizardTick[] | null;
  ticksTemplate: string;
}
export const WIZARD_DEFAULTS: WizardSettings = {
  ticks: null,
  ticksTemplate:
    '<a class="tick {{state}}" href="{{href}}"><span class="label" data-shortlabel="{{shortLabel}}">{{label}}</span></a>',
};

/** The steps of a task as a bar of ticks, filled up to the current one. */
@control('wizard', WIZARD_DEFAULTS, { selector: '.wizard' })
export class Wizard extends Control<WizardSettings> {
  bar = $();
  ticks = $();
  completedRange = $();
  /** The position of the tick that was activated last; it outlasts `updated`. */
  private activeIndex: number | undefined;

  override build(): void {
    const part = (name: string, parent: JQuery): JQuery => {
      const found = parent.find(`.${name}`).first();
      return found.length ? found : this.own($('<div>').addClass(name).prependTo(parent));
    };
    this.setClass(this.element, 'wizard');
    this.bar = part('bar', part('wizard-header', this.element));
    this.completedRange = part('completed-range', this.bar);
    if (this.settings.ticks) this.drawTicks(this.settings.ticks);
    this.ticks = this.bar.find('.tick');
    this.setAttr(this.ticks.filter('.is-disabled'), { 'aria-disabled': true, tabindex: -1 });
    this.setStyle(this.bar, { '--wizard-ticks': String(this.ticks.length || 1) });
    this.show(Math.min(this.activeIndex ?? Math.max(0, this.currentIndex), this.ticks.length - 1));
  }
  override handleEvents(): void {
    this.on('click', '.tick', (event) => {
      const tick = $<HTMLElement>(event.currentTarget);
      const isLink = tick.attr('href') !== '#';
      // A link is followed once its tick is the current one, and so a later yes clicks it again.
      const isCurrent = this.activate(tick, () => void (isLink && tick[0]?.click()));
      if (!isCurrent || !isLink) event.preventDefault();
    });
  }

  get currentIndex(): number {
    return this.ticks.index(this.ticks.filter('.current'));
  }
  /**
   * Makes a tick the current one. The result is false when it is disabled, and when "beforeactivate" refuses it or has
   * yet to answer.
   */
  activate(target: number | JQuery | HTMLElement, whenLater?: () => void): boolean {
    const index = typeof target === 'number' ? target : this.ticks.index(target);
    const tick = $(this.ticks[index] ?? []);
    if (!tick.length || tick.hasClass('is-disabled')) return false;
    if (index === this.currentIndex) return true;
    return takeStep(this, { step: index, ask: () => this.ask('beforeactivate', tick, index) }, (isLate) => {
      this.activeIndex = index;
      this.show(index);
      this.ask('activated', tick, index);
      if (isLate) whenLater?.();
    });
  }

  override updated(given?: Given<WizardSettings>): this {
    if (given?.ticks) this.activeIndex = undefined;
    return super.updated(given);
  }

  private drawTicks(ticks: readonly WizardTick[]): void {
    const written = this.bar.find('.tick').detach();
    this.undo(() => this.bar.append(written));
    const records = ticks.map((tick) => ({ ...tick, href: safeUrl(tick.href) || '#' }));
    const markup = Tmpl.compile(this.settings.ticksTemplate, records);
    this.own($($.parseHTML(markup) as HTMLElement[]).appendTo(this.bar));
  }
  private show(current: number): void {
    this.ticks.each((index, tick) => {
      this.setClass(tick, 'complete', index < current);
      this.setClass(tick, 'current', index === current);
      this.setAttr(tick, { 'aria-current': index === current ? 'step' : null });
    });
    const share = current > 0 ? current / this.ticks.length : 0;
    this.setStyle(this.completedRange, { width: `${share * 100}%` });
  }
}
