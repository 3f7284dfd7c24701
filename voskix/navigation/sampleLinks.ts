import { createIcon } from '../core/icons';

const header = (text: string, icon = '', classes = ''): string =>
  `<div class="accordion-header ${classes}">${icon && createIcon(icon)}<a href="#"><span>${text}</span></a></div>`;

/** The headers of a technician's navigation, for the examples of the side menus. */
export const sampleLinks = (): string => `
  ${header('Agenda', 'calendar', 'is-selected')}
  ${header('Material', 'inventory')}
  <div class="accordion-pane">${header('Van stock')}${header('Returns')}</div>
  ${header('Equipment', 'equipment')}
  ${header('Time reports', 'clock')}`;
