import $ from 'jquery';
import { controlOf } from '../../core/Control';
import { focusableElems } from '../../core/elements';
import { watchFocus } from '../../core/focus';
import type { Given } from '../../core/settings';
import { UndoStack } from '../../core/UndoStack';
import { whenHidden } from '../../core/whenHidden';
import { clearLeftOver } from '../../page/away';
import { modalManager } from '../../page/modalManager';
import { FADE_FRAMES } from '../../page/renderLoop';
import { pageFunction } from '../pageFunction';
import { announceShowing } from './description';
import { bindDismissal, bindEscape } from './dismissal';
import { claim, ownerOf, release } from './popup';
import type { BeforeShow, TooltipSettings } from './settings';
import type { Tooltip } from './Tooltip';

/** Whether the keyboard is led into the popup and back: it stands at the page's end, where Tab would not find it. */
const leadsFocus = (tip: Tooltip): boolean => tip.isPopover && tip.settings.trigger === 'click';

export function show(this: Tooltip, given?: Given<TooltipSettings>, skipsBeforeShow = false): void {
  if (this.popupmenuAPI?.isOpen || !this.canBeShown) return;
  if (given) this.merge(given);
  const beforeShow = skipsBeforeShow ? undefined : pageFunction<BeforeShow>(this.settings.beforeShow);
  if (beforeShow) askFirst(this, beforeShow);
  else if (this.setContent(this.content, true) && this.ask('beforeshow', this.tooltip) !== false) open(this);
}

function askFirst(tip: Tooltip, beforeShow: BeforeShow): void {
  const isCurrent = tip.ticket('beforeShow');
  const isAwaited = watchFocus(tip.element);
  beforeShow((answer) => {
    if (answer === false || !isCurrent()) return;
    if (leadsFocus(tip) && !isAwaited()) return;
    if (answer !== true) tip.content = tip.settings.content = answer;
    tip.show(undefined, true);
  }, tip.element);
}

function open(tip: Tooltip): void {
  endShowing(tip);
  clearLeftOver();
  if (!claim(tip)) return;
  tip.addAria();
  tip.render();
  const { element, tooltip, settings } = tip;
  const showing = new UndoStack();
  tip.showing = showing;
  tip.dialogs = modalManager.currentlyOpen;

  controlOf(tooltip, 'place')?.destroy();
  tooltip
    .removeAttr('style')
    .addClass(`${settings.placement} is-open`)
    .toggleClass('is-error', settings.isError || settings.isErrorColor)
    .toggleClass('is-personalizable', !tip.isPopover && element.closest('.is-personalizable').length > 0);
  for (const trigger of element) showing.setClass(trigger, 'has-open-tooltip', true);
  announceShowing(tip, showing);
  tip.position();
  bindEscape(tip);
  // A popover may hold what was entered.
  if (!tip.isPopover) showing.push(whenHidden(tip, tip.activeElement, () => tip.hide()));
  showing.push(
    tip.after(settings.delay, () => {
      bindDismissal(tip);
      tip.raise('aftershow', tooltip);
    }),
  );
  if (leadsFocus(tip)) {
    const stops = $(focusableElems(tooltip));
    // On the close button, the first blank that is typed would close the popover.
    const first = stops.not('.btn-close').filter(':visible')[0] ?? stops[0];
    first?.focus({ preventScroll: true });
  }
  if (!tip.isStartedAgain) tip.raise('show', tooltip);
}

function endShowing(tip: Tooltip): void {
  tip.showing?.unwind();
  tip.showing = undefined;
  tip.detachOpenEvents();
}

/** Hides the popup; one that is kept open only when forced. */
export function hide(this: Tooltip, force = false): void {
  const { tooltip, settings, visible } = this;
  if (settings.keepOpen && !force) return;
  this.ticket('beforeShow'); // an answer that comes now is too late
  if (!visible && !this.showing) return;
  const hadFocus = !!tooltip[0]?.contains(document.activeElement);
  endShowing(this);
  if (ownerOf(tooltip) === this) {
    controlOf(tooltip, 'place')?.destroy();
    tooltip.removeClass('is-personalizable is-open').addClass('is-hidden').css('max-width', '');
    tooltip.children('.arrow').removeAttr('style');
    // The page must not find the fields of a closed popover in place of those that it shows next.
    if (this.isPopover)
      this.inLoop({
        duration: FADE_FRAMES,
        timeoutCallback: () => void (this.showing || release(this)),
      });
  }
  // A caller that has hidden the popup itself is not told so, nor is anybody while its owner starts again.
  if (!visible || this.isStartedAgain) return;
  if (hadFocus && leadsFocus(this)) this.element[0]?.focus();
  this.ask('hide', tooltip);
  settings.onHidden?.({ api: this, elem: tooltip });
}
