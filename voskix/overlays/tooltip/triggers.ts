// What shows the popup, for each value of the setting `trigger`.
import $ from 'jquery';
import type { Given } from '../../core/settings';
import { keyboard } from '../../page/keyboard';
import '../../page/LongPress';
import type { TooltipSettings } from './settings';
import type { Tooltip } from './Tooltip';

/**
 * Nothing is bound here for a value of `trigger` other than those below. With 'hover' and
 * `isError` set, the function returns early, so the popup then gets no 'updated' listener either.
 */
export function bindTrigger(tip: Tooltip): void {
  const { element, settings, isTouch } = tip;
  // A delay of 300 gives a duration of 30. The lower bound makes a delay of 0 a duration of 1.
  const frames = Math.max(1, Math.round(settings.delay / 10));
  /** Binds a step, which ends a wait that is under way. */
  const on = (target: JQuery, event: string, step: () => void): void =>
    tip.listen(target, event, () => {
      // Ending the wait first keeps a popup from showing after the pointer has already left.
      tip.timer?.destroy(true);
      step();
    });
  const show = (): void => tip.show();
  const hide = (): void => tip.hide();
  const toggle = (): void => (tip.visible ? hide() : show());
  const showSoon = (): void => {
    tip.timer = tip.inLoop({ duration: frames, timeoutCallback: show });
  };

  if (settings.trigger === 'immediate') tip.after(1, toggle);
  if (settings.trigger === 'click') on(element, 'click', toggle);
  if (settings.trigger === 'focus') {
    on(element, 'focus', show);
    on(element, 'blur', hide);
  }
  if (settings.trigger !== 'hover' || settings.isError) return;

  const target = element.is('.dropdown, .multiselect, span.longpress-target') ? tip.activeElement : element;
  // On touch this still ends a wait that is under way, because `on` does so before the step.
  on(target, 'mouseenter', () => isTouch || showSoon());
  on(target, 'mouseleave', hide);
  on(target, 'click', () => isTouch || hide());
  on(target, 'longpress', show);
  tip.listen(target, 'updated', (event, given?: Given<TooltipSettings>) => {
    // An 'updated' that bubbles up from an element inside the target is not meant for this popup.
    if (event.target === event.currentTarget) tip.updated($.isPlainObject(given) ? given : undefined);
  });
  if (!settings.showOnKeyboardFocus) return;
  on(target, 'focus', () => (isTouch && !keyboard.isPressed('Tab')) || showSoon());
  on(target, 'blur', hide);
}
