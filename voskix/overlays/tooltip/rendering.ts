import $ from 'jquery';
import { attributeValues } from '../../core/attributes';
import { audibleText } from '../../core/audibleText';
import { DOM } from '../../core/elements';
import { createIcon } from '../../core/icons';
import { Locale } from '../../locale/Locale';
import { lend } from '../lending';
import { startContent } from '../startContent';
import { namePopover } from './description';
import { attach } from './popup';
import type { Tooltip } from './Tooltip';

const TOOLTIP_TAGS = '<div><p><span><ul><li><a><abbr><b><i><kbd><small><strong><sub><svg><use><br>';

/** Draws the content into the popup, unless another tooltip shows it. A popup that is shown stays shown. */
export function render(this: Tooltip): void {
  if (!attach(this)) return;
  if (this.isPopover) this.renderPopover();
  else this.renderTooltip();
  if (this.showing) this.position();
}

export function renderTooltip(this: Tooltip): void {
  const { content } = this;
  const area = prepare(this);
  for (const popup of this.tooltip) this.drawn.setAttribute(popup, 'role', 'tooltip');
  DOM.html(area, typeof content === 'string' ? content : content.html(), TOOLTIP_TAGS);
}

export function renderPopover(this: Tooltip): void {
  const { content, settings } = this;
  // Elements that stand in the popup already are not moved again: they would lose their focus.
  const isDrawn =
    typeof content !== 'string' && content.parent().is(this.tooltip.children('.tooltip-content'));
  const area = prepare(this, isDrawn);
  if (typeof content === 'string') {
    DOM.html(area, content, '*');
    area.find('.hidden').removeClass('hidden');
    // A caller's elements go back with their handlers when the popup is given up.
  } else if (!isDrawn) for (const place of area) this.drawn.push(lend(content, place));
  drawTitle(this);
  namePopover(this);
  if (settings.initializeContent) startContent(this, area.children());
}

/** Clears the popup of what its last content left, and gives its content area. */
function prepare(tip: Tooltip, keepsContent = false): JQuery {
  const { tooltip, settings } = tip;
  if (!keepsContent) tip.drawn.unwind();
  if (!tip.showing) tooltip.attr('class', `${tip.componentName} is-hidden`);
  tooltip.addClass(settings.extraClass ?? '');
  tooltip.children('.tooltip-title').remove();
  // The id stays: by it the popup is found.
  const { id: _, ...marks } = attributeValues(tip, settings.attributes);
  for (const popup of tooltip)
    for (const [name, value] of Object.entries(marks)) tip.drawn.setAttribute(popup, name, value);

  if (!tooltip.children('.arrow').length) tooltip.prepend('<div class="arrow"></div>');
  if (!tooltip.children('.tooltip-content').length) tooltip.append('<div class="tooltip-content"></div>');
  const area = tooltip.children('.tooltip-content');
  if (!keepsContent) tip.drawn.push(() => void area.empty());
  return keepsContent ? area : area.empty();
}

function drawTitle(tip: Tooltip): void {
  const { title, headerClass, closebutton } = tip.settings;
  if (title === null) return;
  const bar = $('<div class="tooltip-title">').prependTo(tip.tooltip);
  DOM.html(bar, title, '*');
  if (headerClass) bar.addClass(`${headerClass} filled`);
  tip.mark(bar, 'title');
  tip.drawn.push(() => void bar.remove());
  if (!closebutton) return;
  const button = $('<button type="button" class="btn-icon l-pull-right btn-close">')
    .append(createIcon({ icon: 'close', classes: 'icon-close' }))
    .append(audibleText(Locale.translate('Close')))
    .on('click', () => tip.hide(true))
    .appendTo(bar);
  tip.mark(button, 'btn-close');
}
