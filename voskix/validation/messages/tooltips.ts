// Messages that show as a tooltip on an icon in their field.
import { controlOf } from '../../core/Control';
import { Locale } from '../../locale/Locale';
import type { PlacementObject } from '../../motion/place/PlacementObject';
import { setDescribedBy } from '../../overlays/aria';
import { Tooltip } from '../../overlays/tooltip/Tooltip';
import { containerOf, getField } from '../fields';
import { findIcon, setErrorIconOpacity, showIcon } from './icons';
import { classOf } from './store';

/** The tooltip that shows a field's messages of one type. A button has it itself, any other field on its icon. */
export function tooltipOf(field: JQuery, type: string): Tooltip | undefined {
  const tooltip = controlOf(field.is('button') ? field : findIcon(field, type), 'tooltip');
  return tooltip?.settings.isError ? tooltip : undefined;
}

/** Moves a tooltip sideways, so that it does not pass the end of its field. */
function keepAtField(field: JQuery, placement: PlacementObject): PlacementObject {
  const [frame, popup] = [getField(field), placement.element].map((each) =>
    each?.[0]?.getBoundingClientRect(),
  );
  if (!frame || !popup) return placement;
  const shift = Locale.isRTL()
    ? Math.max(0, frame.left - popup.left)
    : Math.min(0, frame.right - popup.right);
  placement.setCoordinate('x', (placement.x ?? 0) + shift);
  placement.nudges = { y: 0, ...placement.nudges, x: shift };
  return placement;
}

function createTooltip(field: JQuery, anchor: JQuery, content: string): Tooltip {
  const tooltip = new Tooltip(anchor, {
    content,
    placement: 'bottom',
    trigger: 'focus',
    isError: true,
    tooltipElement: '#validation-tooltip',
    placementOpts: { callback: (placement) => keepAtField(field, placement) },
  });
  if (anchor.is(field)) return tooltip;
  // These handlers end with the tooltip.
  const display = getField(field);
  tooltip.listen(display, 'focus.validate', () => tooltip.show());
  tooltip.listen(display, 'blur.validate', () => tooltip.hide());
  const id = tooltip.description.attr('id') ?? '';
  setDescribedBy(display, id, true);
  tooltip.undo(() => setDescribedBy(display, id, false));
  return tooltip;
}

export function showTooltipMessage(field: JQuery, text: string, type = 'error', showsNow = false): void {
  if (field.is(':radio')) return;
  const anchor = field.is('button') ? field : showIcon(field, type);
  containerOf(field).find('.formatter-toolbar').addClass(classOf(type));
  const tooltip = controlOf(anchor, 'tooltip') ?? createTooltip(field, anchor, text);
  tooltip.setContent(text, !tooltip.visible);
  tooltip.addAria();
  field.attr('data-error-type', 'tooltip');
  setErrorIconOpacity(field);
  if (showsNow) tooltip.show();
}

/** Destroys the tooltip that a field has itself. */
export function hideTooltipMessage(field: JQuery): void {
  controlOf(field, 'tooltip')?.destroy();
}

/** Takes away the tooltip and the icon of one type. */
export function removeTooltipMessage(field: JQuery, type: string): void {
  tooltipOf(field, type)?.destroy();
  findIcon(field, type).remove();
  field.parent('.editor-container').removeClass('is-error');
}
