import $ from 'jquery';
import '../../core/animation';
import type { AutomationAttributes } from '../../core/attributes';
import { Control, control } from '../../core/Control';
import { uniqueId } from '../../core/uniqueId';
import './ExpandableArea.css';

export interface ExpandableAreaSettings {
  /** What opens and closes the area, beside its own header: an element, its id or its class. */
  trigger: JQuery | HTMLElement | string | null;
  bottomBorder: boolean;
  /** In milliseconds. */
  animationSpeed: number;
  attributes: AutomationAttributes;
}
export const EXPANDABLEAREA_DEFAULTS: ExpandableAreaSettings = {
  trigger: null,
  bottomBorder: false,
  animationSpeed: 300,
  attributes: null,
};

/** A part of the page that slides open under its trigger. */
@control('expandablearea', EXPANDABLEAREA_DEFAULTS)
export class ExpandableArea extends Control<ExpandableAreaSettings> {
  private isOpen = false;
  private pane = $();
  private triggers = $();

  override build(): void {
    const { trigger, bottomBorder } = this.settings;
    const header = this.element.children('.expandable-header');
    this.pane = this.element.children('.expandable-pane').first();
    this.triggers = triggerOf(trigger).add(header);
    this.isOpen = this.element.hasClass('is-expanded');

    this.element.toggleClass('has-bottom-border', bottomBorder);
    if (!this.pane.attr('id')) this.pane.attr('id', uniqueId(this.pane, 'expandable-pane'));
    this.triggers.attr('aria-controls', this.pane.attr('id') ?? '');
    this.triggers.not('button, a').attr({ role: 'button', tabindex: 0 });
    this.tellState();
    this.mark(this.element);
    this.mark(this.triggers, 'trigger');
    this.mark(this.pane, 'pane');
  }
  override handleEvents(): void {
    this.listen(this.triggers, 'click', () => this.toggle());
    this.listen(this.triggers.not('button, a'), 'keydown', (event) => {
      if (event.target !== event.currentTarget || ![' ', 'Enter'].includes(event.key ?? '')) return;
      event.preventDefault();
      this.toggle();
    });
    this.listen(this.pane, 'animateopencomplete animateclosedcomplete', (event) => {
      if (event.target === event.currentTarget) this.finish();
    });
  }

  isExpanded(): boolean {
    return this.isOpen;
  }
  toggle(): void {
    if (this.isOpen) this.close();
    else this.open();
  }
  open(): void {
    if (this.isOpen || this.ask('beforeexpand') === false) return;
    this.isOpen = true;
    // Still sliding shut: from where it is. Else from nothing.
    if (!this.element.hasClass('is-expanded')) this.pane.height(0);
    this.element.addClass('is-expanded');
    this.tellState();
    this.ask('expand');
    this.pane.animateOpen({ timing: this.settings.animationSpeed });
  }
  close(): void {
    if (!this.isOpen) return;
    this.isOpen = false;
    this.tellState();
    this.ask('collapse');
    this.pane.animateClosed({ timing: this.settings.animationSpeed });
  }

  private finish(): void {
    this.element.toggleClass('is-expanded', this.isOpen);
    this.pane.css('height', '');
    this.ask(this.isOpen ? 'afterexpand' : 'aftercollapse');
  }
  private tellState(): void {
    this.triggers.attr('aria-expanded', String(this.isOpen));
  }
}

function triggerOf(trigger: ExpandableAreaSettings['trigger']): JQuery {
  if (typeof trigger !== 'string') return $(trigger as JQuery);
  const name = $.escapeSelector(trigger);
  return $(`#${name}, .${name}`);
}
