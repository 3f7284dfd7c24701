// The popup that tooltips share, and who has it.
import $ from 'jquery';
import { pageElement } from '../../core/pageElement';
import type { Tooltip } from './Tooltip';

const owners = new WeakMap<Element, Tooltip>();

/** The tooltip that attached to a popup last. */
export const ownerOf = ([popup]: JQuery): Tooltip | undefined => popup && owners.get(popup);

/** Finds the popup or makes it. It is looked up at each use, since pickers remove theirs. */
function findPopup(tip: Tooltip): JQuery {
  if (tip.showing) return tip.tooltip;
  return pageElement(
    tip.settings.tooltipElement?.slice(1) || tip.componentName,
    `<div class="${tip.componentName} bottom is-hidden"><div class="arrow"></div><div class="tooltip-content"></div></div>`,
  );
}

/** Makes the popup this tooltip's, unless another one shows it. */
export function attach(tip: Tooltip): boolean {
  const popup = findPopup(tip);
  if (!popup.is(tip.tooltip)) release(tip);
  tip.tooltip = popup;
  const owner = ownerOf(popup);
  if (owner === tip) return true;
  if (owner?.showing || owner?.visible) return false;
  if (owner) release(owner);
  for (const each of popup) owners.set(each, tip);
  popup.data(tip.componentName, tip);
  return true;
}

/** Takes the popup for a showing. The one that shows it hides first, and learns of that. */
export function claim(tip: Tooltip): boolean {
  if (attach(tip)) return true;
  ownerOf(tip.tooltip)?.hide(true);
  return attach(tip);
}

/** Gives the popup up, with all that was drawn into it. */
export function release(tip: Tooltip): void {
  tip.drawn.unwind();
  const [popup] = tip.tooltip;
  if (!popup || owners.get(popup) !== tip) return;
  owners.delete(popup);
  $.removeData(popup, tip.componentName);
}

export function appendTooltip(this: Tooltip): void {
  if (attach(this)) this.setTargetContainer();
}

/** Moves the popup to where this trigger wants it. One that is there stays, so that it keeps its focus. */
export function setTargetContainer(this: Tooltip): void {
  const { element, tooltip, settings } = this;
  this.scrollparent = element.closest('.page-container.scrollable');
  const parent = settings.parentElement?.length ? settings.parentElement.first() : $(document.body);
  if (!settings.attachToBody) {
    if (!element.next().is(tooltip)) element.after(tooltip);
  } else if (!tooltip.parent().is(parent)) parent.append(tooltip);
}
