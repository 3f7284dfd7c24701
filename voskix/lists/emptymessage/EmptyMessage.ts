/*
 * Fills an element with an icon, a title, an info line and a button, leaving out those that have
 * no setting. A build reads the settings from the start, appends the parts in reading order and
 * lets drawButton make the button and bind its click. The small height leaves only the title,
 * whatever else is set.
 */
import $ from 'jquery';
import type { AutomationAttributes } from '../../core/attributes';
import { Control, control } from '../../core/Control';
import { createIconElement } from '../../core/icons';
import { translate } from '../../locale/translate';
import './EmptyMessage.css';

export interface EmptyMessageButton {
  text?: string;
  cssClass?: string;
  id?: string;
  isPrimary?: boolean;
  click?: (event: JQuery.TriggeredEvent) => unknown;
}
export interface EmptyMessageSettings {
  /** "[NoData]" stands for the translated words. */
  title: string | null;
  info: string | null;
  /** The id of a symbol, such as "icon-empty-no-data". */
  icon: string | null;
  color: string;
  /** "small" shows the title only. */
  height: 'small' | null;
  button: EmptyMessageButton | null;
  attributes: AutomationAttributes;
}
export const EMPTYMESSAGE_DEFAULTS: EmptyMessageSettings = {
  title: null,
  info: null,
  icon: null,
  color: 'graphite',
  height: null,
  button: null,
  attributes: null,
};

/** What a list or chart shows in place of its content when it has no data. */
@control('emptymessage', EMPTYMESSAGE_DEFAULTS, { selector: '.empty-message[data-options]' })
export class EmptyMessage extends Control<EmptyMessageSettings> {
  override build(): this {
    const { settings } = this;
    // Has to come before the settings are read out below. It overrides a given colour, and writes
    // to the settings object itself.
    if (settings.button?.isPrimary) settings.color = 'azure';
    const { title, info, icon, color, button } = settings;
    const isFull = settings.height !== 'small';
    // Appends at once, so the order of the calls below is the order on the page.
    const add = (name: string): JQuery => this.own($('<div>').addClass(name).appendTo(this.element));

    this.setClass(this.element, 'empty-message');
    if (isFull && icon)
      add('empty-icon').append(createIconElement({ icon, classes: ['icon-empty-state', `is-${color}`] }));
    // Only a title that is exactly "[NoData]" is translated; other titles appear as plain text,
    // markup included.
    if (title) add('empty-title').text(title === '[NoData]' ? noData() : title);
    if (isFull && info) add('empty-info').text(info);
    if (isFull && button) add('empty-actions').append(this.drawButton(button));
    this.mark(this.element);
    return this;
  }

  private drawButton({ text = '', cssClass = '', id, isPrimary, click }: EmptyMessageButton): JQuery {
    const button = $('<button type="button">')
      .addClass([isPrimary ? 'btn-primary' : 'btn-secondary', cssClass, 'hide-focus'])
      .attr('id', id ?? null)
      .append($('<span>').text(text));
    // Bound by selector, because the button is not yet in the element at this point.
    if (click) this.on('click', 'button', click);
    this.mark(button, 'btn');
    return button;
  }
}

/**
 * A function, so that the words are looked up at each drawing and not when the module loads.
 */
const noData = (): string => translate('NoData', true) ?? 'No Data Available';
