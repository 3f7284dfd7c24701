// Messages that stand under their field.
import $ from 'jquery';
import { DOM } from '../../core/elements';
import { createIcon } from '../../core/icons';
import { Locale } from '../../locale/Locale';
import { setDescribedBy } from '../../overlays/aria';
import { containerOf, getField, radioGroupOf } from '../fields';
import { typeOf } from '../Validation';
import { removePositive } from './icons';
import { classOf, keyOf, type ValidationMessage } from './store';

/** The message elements of each field, by type and key. Two fields in one container keep theirs apart. */
const shown = new WeakMap<HTMLElement, Map<string, JQuery>>();
const slotOf = (message: ValidationMessage): string => `${typeOf(message.type).type} ${keyOf(message)}`;

/** The parts around a field that show its state with it. */
export const framesOf = (field: JQuery): JQuery =>
  containerOf(field)
    .find('.formatter-toolbar, .colorpicker-container')
    .add(field.filter('.spinbox').closest('.spinbox-wrapper'));

function elementOf(field: JQuery, message: ValidationMessage): JQuery {
  const { type, titleMessageID, icon = type } = typeOf(message.type);
  const name = `${field.attr('id') || 'id'}-${message.type ?? type}`;
  let id = name;
  for (let number = 2; document.getElementById(id); number++) id = `${name}-${number}`;
  const text = $('<p class="message-text">');
  DOM.html(text, message.message, '*');
  return $('<div>')
    .attr({ id, class: `${classOf(type)}-message`, 'data-rule-id': keyOf(message) })
    .append(
      createIcon(
        type === 'icon'
          ? { icon: message.icon || icon, classes: 'icon-custom' }
          : { icon, classes: `icon-${type}` },
      ),
    )
    .append($('<pre class="audible">').text(Locale.translate(titleMessageID)), text);
}

/** Shows a message after the last button of a radio group, or takes the group's message of that type away. */
export function toggleRadioMessage(
  field: JQuery,
  _text: string,
  type: string,
  element?: JQuery,
  shows = false,
): void {
  const radios = radioGroupOf(field);
  const last = radios.last();
  const label = last.next('label');
  const around = last.parent('.inline, .check, label');
  const anchor = [around, label].find(({ length }) => length) ?? lastPartOf(last);
  radios.add(radios.next('label')).toggleClass(classOf(type), shows);
  if (shows) element?.addClass(`radio-group-${type}`).insertAfter(anchor);
  else anchor.next(`.radio-group-${type}`).remove();
}

/** What a field may stand in, with its signs, its buttons or its label. */
const FRAMES =
  'label, .with-buttons, .dropdown-wrapper, .spinbox-wrapper, .colorpicker-container, .searchfield-wrapper, .lookup-wrapper';

/** The element behind which a message stands where no container has room for it. */
function lastPartOf(field: JQuery): JQuery {
  const line = field.closest('.check');
  if (line.length) return line; // the button after it may be the one that sends the form
  const display = getField(field);
  const [frame = display[0]] = display.parents(FRAMES).last();
  const ownLabel = `label[for="${$.escapeSelector(field.attr('id') ?? '')}"]`;
  // The button that opens a picker must stay beside its field.
  const rest = $(frame as HTMLElement).nextUntil(`:not(button, ${ownLabel}, [class^="slider-"])`);
  const last = rest.addBack().last();
  // What a box or radio button stands for may follow it as plain text.
  const next = last[0]?.nextSibling;
  return field.is(':checkbox, :radio') && next instanceof Text ? $(next as never) : last;
}

export function showInlineMessage(field: JQuery, message: ValidationMessage, isHelp = false): void {
  const { type, errorsForm } = typeOf(message.type);
  const display = getField(field);
  removeInlineMessage(field, message);
  const element = elementOf(field, message);
  for (const each of field) shown.set(each, (shown.get(each) ?? new Map()).set(slotOf(message), element));

  if (field.is(':radio')) toggleRadioMessage(field, message.message, type, element, true);
  else if (containerOf(field).length) containerOf(field).append(element);
  else element.insertAfter(lastPartOf(field));
  framesOf(field).addClass(classOf(type));
  if (!isHelp) display.addClass(classOf(message.type));
  if (type === 'error') removePositive(field);

  if (element.parent().length) setDescribedBy(field.add(display), element.attr('id') ?? '', true);
  if (errorsForm) field.add(display).attr('aria-invalid', 'true');
  if (display.is('div.dropdown.error'))
    display.attr('aria-label', `${display.attr('aria-label') ?? ''}${element.children('p').text()}`);
  for (const target of [field, field.closest('form')])
    target.triggerHandler(type, { field, message: message.message });
}

export function removeInlineMessage(field: JQuery, message: ValidationMessage): void {
  const elements = field[0] && shown.get(field[0]);
  const element = elements?.get(slotOf(message));
  if (!element) return;
  elements?.delete(slotOf(message));
  const display = getField(field);
  setDescribedBy(field.add(display), element.attr('id') ?? '', false);
  display
    .filter('div.dropdown[aria-label]')
    .attr('aria-label', (_index, label) => label.replace(element.children('p').text(), ''));
  element.remove();
}
