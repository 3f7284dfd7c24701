// The markup that the accordion adds to a header. Each header has its own stack, so that one can be rebuilt alone.
import $ from 'jquery';
import { createIconElement } from '../../core/icons';
import { parseSettings } from '../../core/settings';
import type { UndoStack } from '../../core/UndoStack';
import { uniqueId } from '../../core/uniqueId';
import { translate } from '../../locale/translate';
import { NotificationBadge } from '../../overlays/notificationbadge/NotificationBadge';
import { rememberPlace } from '../../overlays/places';
import type { Accordion } from './Accordion';
import { getElements, PANE } from './outline';

const DECORATIVE = { role: 'presentation', 'aria-hidden': 'true' };

function writeAttributes(drawn: UndoStack, target: JQuery, values: Record<string, string>): void {
  for (const element of target)
    for (const [name, value] of Object.entries(values)) drawn.setAttribute(element, name, value);
}
export function writeClass(drawn: UndoStack, target: JQuery, name: string, isOn = true): void {
  for (const element of target) drawn.setClass(element, name, isOn);
}
/** Notes where elements stand, before they are moved. */
function lend(drawn: UndoStack, elements: JQuery): JQuery {
  // The places go onto the stack from last to first, so that undoing, newest entry first, begins
  // with the first element.
  for (const element of [...elements].reverse()) drawn.push(rememberPlace(element));
  return elements;
}

/**
 * The order matters: svgs leave the anchor first, then the expander is built, and the state is
 * shown last because showState writes into parts that drawExpander may only just have added.
 */
export function drawHeader(accordion: Accordion, header: JQuery): void {
  const drawn = accordion.drawnOn(header);
  const { element: root, settings } = accordion;
  const { anchor, pane } = getElements(header);
  const isTopLevel = !header.parentsUntil(root, PANE).length;

  // An svg inside the anchor is moved in front of it, so that the lookup of the header's direct
  // children on the next line finds it as well.
  anchor.before(lend(drawn, anchor.children().filter('svg')));
  const icons = header.children('.icon, svg');
  writeClass(drawn, icons, 'icon');
  writeAttributes(drawn, icons, { ...DECORATIVE, focusable: 'false' });
  const hasPlusMinus = settings.expanderDisplay === 'plus-minus' && pane.length > 0;
  // The root is shared by the headers, so this class goes through the accordion and not onto the
  // stack of one header.
  if (isTopLevel && (icons.length || hasPlusMinus)) accordion.setClass(root, 'has-icons');
  if (!isTopLevel) {
    // A nested header with something to show marks its parent, which its siblings share. A plain
    // one, with no pane, button or svg, gets 'no-icon' itself, even where a sibling has marked the
    // parent.
    if (header.hasClass('list-item') || header.find('button, svg').length || pane.length)
      accordion.setClass(header.parent(), 'has-icons');
    else writeClass(drawn, header, 'no-icon');
  }

  writeAttributes(drawn, anchor.not('[href], [tabindex]'), { tabindex: '0', role: 'button' });
  if (pane.length) {
    drawExpander(accordion, header, isTopLevel);
    // The pane needs an id before the next line can point aria-controls at it. An id from the
    // markup is kept.
    if (!pane.attr('id')) writeAttributes(drawn, pane, { id: uniqueId(pane, 'accordion-pane') });
    writeAttributes(drawn, anchor, { role: 'button', 'aria-controls': pane.attr('id') ?? '' });
    showState(accordion, header, accordion.isExpanded(header));
  }
  if (accordion.isDisabled(header))
    writeAttributes(drawn, header.children('a, button'), { tabindex: '-1', 'aria-disabled': 'true' });
}

function drawExpander(accordion: Accordion, header: JQuery, isTopLevel: boolean): void {
  const drawn = accordion.drawnOn(header);
  const mode = accordion.settings.expanderDisplay;
  const add = (markup: JQuery, parent: JQuery): JQuery => {
    drawn.push(() => void markup.remove());
    return markup.appendTo(parent);
  };

  let expander = lend(drawn, header.children('.btn'));
  if (!expander.length) {
    expander = add($('<button type="button" class="btn">'), header);
    header.data('addedExpander', expander);
    drawn.push(() => void header.removeData('addedExpander'));
  }
  // This also takes svgs that came out of the anchor, since drawHeader has given them the class
  // 'icon' by now. An expander that receives an icon here gets no plus-minus sign below.
  if (mode === 'plus-minus') expander.append(lend(drawn, header.children('.icon')));
  if (!expander.children('.icon, svg, .svg, .plus-minus').length) {
    // In classic mode the level decides: a top-level header gets a chevron, a nested one the
    // plus-minus sign.
    const isChevron = mode === 'chevron' || (mode === 'classic' && isTopLevel);
    const icon = isChevron
      ? createIconElement({ icon: 'caret-down', classes: 'chevron' })
      : $('<span class="icon plus-minus">').attr(DECORATIVE);
    add(icon, expander);
  }
  // The span is added empty, and showState fills in 'Expand' or 'Collapse'. A button that brings
  // its own text gets no span and keeps its wording.
  if (!expander.text().trim() && !expander.children('.audible').length)
    add($('<span class="audible">'), expander);

  // Only a top-level chevron stands behind the anchor. In chevron mode a nested header has one
  // too, but in front of the anchor and without 'has-chevron'.
  const standsLast = isTopLevel && expander.children('.chevron').length > 0;
  writeClass(drawn, header, 'has-chevron', standsLast);
  const anchor = header.children('a').first();
  // Moving a button takes its focus away.
  if (!expander.is(standsLast ? anchor.next() : anchor.prev()))
    anchor[standsLast ? 'after' : 'before'](expander);
}

/** Shows on expander and anchor whether the pane is open. */
export function showState(accordion: Accordion, headers: JQuery, isExpanded: boolean): void {
  // Several headers may come in at once, so the stack is looked up for each one and not once for
  // the call.
  for (const header of headers) {
    const drawn = accordion.drawnOn($(header));
    const { expander, anchor } = getElements(header);
    writeClass(drawn, expander.children('.plus-minus, .chevron'), 'active', isExpanded);
    expander.children('.audible').text(translate(isExpanded ? 'Collapse' : 'Expand'));
    writeAttributes(drawn, anchor, { 'aria-expanded': String(isExpanded) });
  }
}

export function createNotificationBadge(this: Accordion): void {
  if (!this.settings.notificationBadge) return;
  for (const element of this.headers) {
    const header = $(element);
    // Headers that already have a badge are passed over, so calling this again after new headers
    // were added does not double the old ones.
    if (header.children('.notification-badge-container').length) continue;
    const drawn = this.drawnOn(header);
    const { position, color } = parseSettings(header) as Partial<NotificationBadge['settings']>;
    const badge = new NotificationBadge(header, { position, color });
    // Pushed before the icons are lent: undoing runs backwards, so the icons are back in their
    // places by the time the badge they were moved into is destroyed.
    drawn.push(() => badge.destroy());
    const icons = lend(drawn, header.children('.icon'));
    header.children('.notification-badge-container').prepend(icons).prependTo(header);
  }
}
