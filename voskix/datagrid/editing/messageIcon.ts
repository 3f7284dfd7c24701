import { createIconElement } from '../../core/icons';
import { Validation } from '../../validation/Validation';
import type { Datagrid } from '../Datagrid';

/** The icon of a type of message, with a tooltip that always shows. */
export function messageIcon(grid: Datagrid, type: string, content: string): JQuery {
  const icon = createIconElement({
    icon: Validation.ValidationTypes[type]?.icon ?? type,
    classes: `icon-${type} datagrid-message-icon`,
  });
  const isError = type === 'error' || type === 'dirtyerror';
  grid.cacheTooltip(icon, { content, wrapper: icon, placement: 'bottom', forced: true, isError });
  grid.setupTooltips(false, true);
  return icon;
}
