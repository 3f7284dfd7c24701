// The entries that do not fit: they leave the start of the trail, and a menu before it offers them.
import $ from 'jquery';
import { controlOf } from '../../core/Control';
import { createIcon } from '../../core/icons';
import { unescapeHTML } from '../../core/sanitize';
import { translate } from '../../locale/translate';
import '../../overlays/button/Button.css';
import '../../overlays/popupmenu/PopupMenu';
import { audibleText } from '../../core/audibleText';
import type { BreadcrumbItem } from '../breadcrumbitem/BreadcrumbItem';
import type { Breadcrumb } from './Breadcrumb';

/** The most pixels that a trail of one line is high. */
const LINE_HEIGHT = 55;

function menuItem({ disabled, settings }: BreadcrumbItem, position: number): HTMLElement[] {
  const link = $('<a href="#">')
    .attr({ 'data-breadcrumb-index': position, disabled: disabled ? 'disabled' : null })
    .text(unescapeHTML(settings.content));
  return $('<li>').toggleClass('is-disabled', disabled).append(link).get();
}

export function renderOverflow(trail: Breadcrumb, list: HTMLElement): void {
  if (!trail.overflowContainerElem) {
    const button = $('<button type="button" class="btn-actions overflow-btn">').append(
      createIcon('more'),
      audibleText(translate('MoreBreadcrumbs')),
    );
    const menu = $('<ul class="popupmenu">');
    const container = $('<div class="breadcrumb-overflow-container">').append(button, menu);
    [trail.overflowContainerElem, trail.overflowBtn, trail.overflowMenu] = [container[0], button[0], menu[0]];
  }
  $(trail.overflowContainerElem ?? []).insertBefore(list);
  if (controlOf(trail.overflowBtn, 'popupmenu')) return;
  $(trail.overflowBtn ?? []).popupmenu({
    menu: trail.overflowMenu,
    beforeOpen: (respond) => respond($(trail.overflowed.flatMap(menuItem))),
  });
}

export function removeOverflow({ overflowBtn, overflowContainerElem }: Breadcrumb): void {
  controlOf(overflowBtn, 'popupmenu')?.destroy();
  overflowContainerElem?.remove();
}

/** Measures the trail without its button, and then, if it is too long, with it. */
export function fitTrail(trail: Breadcrumb): void {
  const { element, breadcrumbs, canDetectResize } = trail;
  for (const entry of breadcrumbs) entry.element?.classList.remove('is-overflowed');
  trail.setClass(element, 'no-truncate', !canDetectResize);
  trail.setClass(element, 'truncated', false);
  if (!canDetectResize) return;
  trail.setClass(element, 'truncated', trail.overflowed.length > 0 || element.scrollHeight > LINE_HEIGHT);
  for (const entry of trail.overflowed) entry.element?.classList.add('is-overflowed');
}

export function bindOverflow(trail: Breadcrumb, list: HTMLElement): void {
  const refit = (): void => {
    // An open menu would offer entries that are in the trail again.
    const menu = controlOf(trail.overflowBtn, 'popupmenu');
    if (menu?.isOpen) menu.close();
    trail.refresh();
    trail.previousSize = list.getBoundingClientRect();
  };
  trail.previousSize = list.getBoundingClientRect();
  trail.ro = new ResizeObserver(() => {
    trail.detectCheck?.destroy(true);
    trail.detectCheck = trail.inLoop({
      duration: 1,
      timeoutCallback: () => list.getBoundingClientRect().width !== trail.previousSize?.width && refit(),
    });
  });
  trail.ro.observe(list);
  const isCurrent = trail.ticket('fonts');
  if (document.fonts?.status === 'loading') void document.fonts.ready.then(() => isCurrent() && refit());

  trail.listen($(trail.overflowBtn ?? []), 'selected.trail', (_event, link: JQuery) => {
    const entry = trail.overflowed[Number(link.attr('data-breadcrumb-index'))];
    // The browser's own click, since that of jQuery never follows a link.
    (entry?.a ?? entry?.element)?.click();
  });
}
