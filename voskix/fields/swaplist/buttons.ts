// The buttons between the lists, and where each one leads.
import $ from 'jquery';
import { attributeValues } from '../../core/attributes';
import type { SwapList } from './SwapList';
import { CONTENT_CLASS, LIST_NAMES, type ListName } from './settings';

/**
 * Each button moves the selected items of its own list by its step through LIST_NAMES, 1 forwards
 * and -1 back. The ending closes the suffix of its automation attributes, which keeps the two
 * buttons of the selected list apart.
 */
const BUTTONS = [
  { key: 'availableBtn', list: 'available', step: 1, ending: '' },
  { key: 'selectedBtnLeft', list: 'selected', step: -1, ending: '-left' },
  { key: 'selectedBtnRight', list: 'selected', step: 1, ending: '-right' },
  { key: 'additionalBtn', list: 'additional', step: -1, ending: '' },
] as const;
type Button = (typeof BUTTONS)[number];

const COUNTER =
  '<div><p><span class="num-of-selections">###</span><span class="num-of-selections-text">&nbsp;</span></p></div>';

/**
 * The search stays inside the button's own container, because availableBtn and additionalBtn have
 * the same selector by default.
 */
const elementOf = (swap: SwapList, { key, list }: Button): JQuery =>
  swap.containerOf(list).find(swap.settings[key]);

/** The next list in one direction that takes part in moves. */
export function neighbourOf(swap: SwapList, name: ListName, step: number): JQuery | undefined {
  const order = step > 0 ? LIST_NAMES : LIST_NAMES.toReversed();
  // Lists that are not draggable are skipped. From additional with step -1 the order is
  // additional, selected, available, so with selected switched off the answer is available.
  const next = order.slice(order.indexOf(name) + 1).find((each) => swap.settings.draggable[each]);
  return next && swap.listOf(swap.containerOf(next)) && swap.containerOf(next);
}

/**
 * With selected switched off, the available button stays enabled only if isAdditional holds and
 * additional is draggable; its items then go straight there.
 */
function isDisabled({ settings, isAdditional }: SwapList, { key }: Button): boolean {
  const { available, selected, additional } = settings.draggable;
  return {
    availableBtn: !available || (!selected && !(isAdditional && additional)),
    selectedBtnLeft: !selected || !available,
    selectedBtnRight: !selected || !additional,
    additionalBtn: !additional || (!selected && !available),
  }[key];
}

function mark(swap: SwapList, part: JQuery, suffix: string): void {
  const { attributes, attributesOverride } = swap.settings;
  for (const [name, value] of Object.entries(attributeValues(swap, attributes, suffix)))
    if (attributesOverride || !part.attr(name)) swap.setAttr(part, { [name]: value });
}

export function setElements(this: SwapList): void {
  const { settings } = this;
  this.containers = $(LIST_NAMES.flatMap((name) => this.containerOf(name).get()));
  this.actionButtons = $(BUTTONS.flatMap((button) => elementOf(this, button).get()));
  this.selectedButtons = this.containerOf('selected').find(this.actionButtons);
  // Tab leads on from a list's last button, so where the selected list has two, only the right one
  // counts.
  const last = this.selectedButtons.length > 1 ? settings.selectedBtnRight : settings.selectedBtnLeft;
  this.tabButtonsStr = [settings.availableBtn, settings.additionalBtn, last].join(', ');
  this.offset = null;
  this.clearSelections();
  settings.numOfSelectionsClass = 'num-of-selections';
  settings.itemContentClass = CONTENT_CLASS;
  settings.itemContentTempl = $(COUNTER);

  mark(this, this.element, 'swaplist');
  for (const button of BUTTONS) {
    const element = elementOf(this, button);
    // The slice drops the dot of the class selector: '.selected' with the ending '-left' gives
    // swaplist-btn-selected-left.
    mark(this, element, `swaplist-btn-${settings[`${button.list}Class`].slice(1)}${button.ending}`);
    if (isDisabled(this, button)) this.setAttr(element, { disabled: 'disabled' });
    if (button.key === 'additionalBtn' && !settings.draggable.selected) this.setClass(element, 'is-rotate');
  }
}

export function bindButtons(swap: SwapList): void {
  for (const button of BUTTONS)
    swap.listen(elementOf(swap, button), 'click', () => {
      // The settings are read anew at each click, so a change of draggable counts here even if the
      // disabled attribute is still the old one.
      if (isDisabled(swap, button)) return;
      swap.moveElements(swap.containerOf(button.list), neighbourOf(swap, button.list, button.step));
    });
}
