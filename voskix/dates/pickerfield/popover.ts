// The popover of a picker. Each opening makes a new one.
import $ from 'jquery';
import { controlOf } from '../../core/Control';
import { fieldInUse } from '../../core/focus';
import type { Given } from '../../core/settings';
import { freeId } from '../../core/uniqueId';
import { whenHidden } from '../../core/whenHidden';
import { Popover, type Tooltip, type TooltipSettings } from '../../overlays/tooltip/Tooltip';
import type { PickerField, PickerFieldSettings } from './PickerField';

type Picker = Omit<PickerField<PickerFieldSettings>, 'updated' | 'merge' | 'settle'>;

/** How long after the opening a press outside does not close the popup yet. */
const DISMISS_DELAY_MS = 100;

/** Whether the page has led on to another field, as it may once a date or time is chosen. */
export const hasGoneOn = (picker: Picker): boolean => !picker.isFocused && Boolean(fieldInUse());

/** Closes the popup that another picker shows. */
export function closeOtherPickers(): void {
  for (const popup of $('.popover.monthview-popup, .popover.timepicker-popup'))
    ($.data(popup, 'popover') as Tooltip | undefined)?.hide(true);
}

/** Shows content beside the field. `name` is the id and class of the popup. */
export function showPopover(
  picker: Picker,
  name: string,
  content: JQuery,
  more: Given<TooltipSettings> = {},
): JQuery {
  const { element, trigger } = picker;
  const isInGrid = element.parent().hasClass('datagrid-cell-wrapper');
  const id = freeId(name);
  const popover = new Popover(trigger, {
    content,
    trigger: 'manual',
    placement: 'bottom',
    placementOpts: {
      parent: isInGrid ? element.next('.icon, .trigger') : element,
      parentXAlignment: isInGrid ? 'center' : picker.isRTL ? 'right' : 'left',
      strategies: ['flip', 'nudge', 'shrink'],
      y: 8,
    },
    tooltipElement: `#${id}`,
    extraClass: name,
    initializeContent: false,
    delay: DISMISS_DELAY_MS,
    ...more,
  });
  popover.show();
  popover.showing?.push(whenHidden(popover, element, () => popover.hide()));
  element.attr({ 'aria-expanded': 'true', 'aria-controls': id });
  return popover.tooltip.attr({
    role: 'dialog',
    'aria-label': popover.tooltip.attr('aria-label') ?? trigger.text(),
  });
}

export function removePopover({ element, trigger, popup }: Picker): void {
  controlOf(trigger, 'popover')?.destroy();
  popup.remove();
  element.attr('aria-expanded', 'false').removeAttr('aria-controls');
}

/** Moves the focus to the next stop of the popup, or with Shift to the one before, round its ends. */
export function cycleFocus(popup: JQuery, { target, shiftKey }: JQuery.TriggeredEvent): void {
  const isShown = (each: HTMLElement): boolean =>
    each.checkVisibility?.({ visibilityProperty: true }) ?? true;
  const isStop = (each: HTMLElement): boolean =>
    each.tabIndex >= 0 && !each.matches(':disabled') && isShown(each);
  const stops = [...popup.find('a[href], button, input, [tabindex]')].filter(
    (each) => each === target || isStop(each),
  );
  stops.at((stops.indexOf(target) + (shiftKey ? -1 : 1)) % stops.length)?.focus();
}
