import $ from 'jquery';
import { colorUtils } from '../../core/colors';
import { createIconElement } from '../../core/icons';
import type { CalendarEvent } from './CalendarEvent';
import './events.css';

/** The colours that are classes, spelt as pages give them. Any other is a colour value. */
const COLOR_CLASSES = ['ruby', 'amber', 'emerald', 'azure', 'turqoise', 'amethyst', 'graphite', 'slate'];

/** Draws an event, or its piece on one day: icon and title, in its colours. */
export function eventElement(event: CalendarEvent, positionClass = ''): JQuery {
  const { color = '', cssClass, borderColor, icon, status } = event;
  const content = $('<div class="calendar-event-content">');
  if (icon) {
    const drawing = createIconElement({ icon, classes: icon }).attr('data-status', status ?? '');
    content.append($('<span class="calendar-event-icon">').append(drawing));
  }
  content.append($('<span class="calendar-event-title">').text(event.shortSubject || event.subject || ''));

  const isClass = COLOR_CLASSES.includes(color);
  const element = $('<a class="calendar-event">').attr('data-id', event.id).append(content);
  element.addClass(`${cssClass || (isClass ? color : '')} ${positionClass}`);
  if (color && !isClass) element.css('background-color', color);
  if (color.startsWith('#')) element.css('color', colorUtils.getContrastColor(color));
  if (borderColor) element.css('border-left-color', borderColor).addClass('has-border');
  return element;
}
