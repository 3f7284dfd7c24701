// The buttons and the key that open and close the menu.
import $ from 'jquery';
import { translate } from '../../locale/translate';
import type { ApplicationMenu } from './ApplicationMenu';
import type { Trigger } from './settings';

const F10 = 121;

export function modifyTriggers(
  this: ApplicationMenu,
  list?: ArrayLike<Trigger> | null,
  remove = false,
  noUpdate = false,
): void {
  if (!list?.length) return;
  const wasHidden = this.menu.is(':hidden');
  // A trigger tab's item is only presentation: its anchor is the trigger, and the two must not both toggle the menu.
  const given = Array.from(list)
    .flatMap((each) => $(each as HTMLElement).get())
    .map((each) => $(each).filter('li').children('a')[0] ?? each);
  if (remove) this.setAttr(this.triggers.filter(given), { 'aria-controls': null, 'aria-expanded': null });
  this.triggers = remove ? this.triggers.not(given) : this.triggers.add(given);
  this.handleTriggerEvents();
  markTriggers(this);
  if (noUpdate) return;
  this.updated();
  if (wasHidden && !this.isOpen()) this.menu.css('display', 'none');
}

/** Tells screen readers what the triggers control, and names those that show only an icon. */
export function markTriggers(self: ApplicationMenu): void {
  const id = self.menu.attr('id') || 'application-menu';
  self.setAttr(self.triggers, { 'aria-controls': id, 'aria-expanded': self.isOpen() });
  for (const trigger of self.triggers) {
    if (trigger.textContent.trim()) continue;
    const present = $(trigger).children('.audible');
    const label = present.length ? present : self.own($('<span class="audible">').appendTo(trigger));
    label.text(translate('AppMenuTriggerTextAlt'));
  }
}

export function handleTriggerEvents(this: ApplicationMenu): void {
  this.off('.trigger');
  this.listen(this.triggers, 'click.trigger', ({ currentTarget }) => {
    const goesBack = $(currentTarget).find('.icon.app-header.go-back').length > 0;
    if (goesBack || this.isAnimating) return false;
    if (this.isOpen()) this.closeMenu(true);
    else this.openMenu(false, true);
    return true;
  });
  this.listen(this.menu.find('.searchfield'), 'keydown.trigger', (event) => this.handleKeyDown(event));
}

export function handleKeyDown(this: ApplicationMenu, event: JQuery.TriggeredEvent): void {
  if ((event.key !== 'F10' && event.which !== F10) || event.shiftKey) return;
  event.preventDefault();
  if (this.isOpen()) {
    this.closeMenu(true);
    this.triggers[0]?.focus();
  } else this.openMenu(false, true);
}
