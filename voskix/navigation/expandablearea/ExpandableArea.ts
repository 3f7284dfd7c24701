import $ from 'jquery';
import '../../core/animation';
import { takeStep } from '../../core/answers';
import type { AutomationAttributes } from '../../core/attributes';
import { Control, control } from '../../core/Control';
import { uniqueId } from '../../core/uniqueId';
import './ExpandableArea.css';

export interface ExpandableAreaSettings {
  /** What opens and closes the area, beside its own header: an element, its id or its class. */
  trigger: JQuery | HTMLElement | string | null;
  bottomBorder: boolean;
  /** How long opening and closing take, in milliseconds. */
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
@control('expandablearea', EXPANDABLEAREA_DEFAULTS, { selector: '.expandable-area' })
export class ExpandableArea extends Control<ExpandableAreaSettings> {
  private isOpen = false;
  private isSliding = false;
  private pane = $();
  private triggers = $();

  override build(): void {
    const { trigger, bottomBorder } = this.settings;
    const header = this.element.children('.expandable-header');
    this.pane = this.element.children('.expandable-pane').first();
    // A click on a trigger in the header would reach both, and so open and close the area.
    const given = triggerOf(trigger);
    this.triggers = given.add(header.not(given.parents()));
    // A pane that slides shut still has the class.
    if (!this.isSliding) this.isOpen = this.element.hasClass('is-expanded');

    this.setClass(this.element, 'has-bottom-border', bottomBorder);
    if (!this.pane.attr('id')) this.setAttr(this.pane, { id: uniqueId(this.pane, 'expandable-pane') });
    this.setAttr(this.triggers, { 'aria-controls': this.pane.attr('id') });
    this.setAttr(this.triggers.not('button, a'), { role: 'button', tabindex: 0 });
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
    if (this.isOpen) return;
    takeStep(this, { step: 'open', ask: () => this.ask('beforeexpand') }, () => {
      this.isOpen = this.isSliding = true;
      // A pane that still slides shut opens from where it is.
      if (!this.element.hasClass('is-expanded')) this.pane.height(0);
      this.element.addClass('is-expanded');
      this.tellState();
      this.ask('expand');
      this.pane.animateOpen({ timing: this.settings.animationSpeed });
    });
  }
  close(): void {
    if (!this.isOpen) return;
    this.isOpen = false;
    this.isSliding = true;
    this.tellState();
    this.ask('collapse');
    this.pane.animateClosed({ timing: this.settings.animationSpeed });
  }

  override destroy(): void {
    // A slide that is under way ends at once, so that the pane is not left half open.
    if (this.isSliding)
      this.pane.data('ignore-animation-once', true)[this.isOpen ? 'animateOpen' : 'animateClosed']();
    super.destroy();
  }

  private finish(): void {
    this.isSliding = false;
    this.element.toggleClass('is-expanded', this.isOpen);
    this.pane.css('height', '');
    this.ask(this.isOpen ? 'afterexpand' : 'aftercollapse');
  }
  private tellState(): void {
    this.setAttr(this.triggers, { 'aria-expanded': this.isOpen });
  }
}

function triggerOf(trigger: ExpandableAreaSettings['trigger']): JQuery {
  if (typeof trigger !== 'string') return $(trigger as JQuery);
  const name = $.escapeSelector(trigger);
  return $(`#${name}, .${name}`);
}
