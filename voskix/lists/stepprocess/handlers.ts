// The clicks and the keys.
import $ from 'jquery';
import { classOrSelector } from '../../core/classOrSelector';
import { isRTL } from '../../core/direction';
import { isReachable } from './navigation';
import type { Stepprocess } from './Stepprocess';

type KeyAction = (process: Stepprocess, link: HTMLElement) => unknown;
/**
 * The links within an area that the focus may go to, in page order. Home, End, typing a letter and
 * entering a folder pick from this list.
 */
const reachable = (process: Stepprocess, within: JQuery): HTMLElement[] =>
  within
    .find(process.links)
    .get()
    .filter((link) => isReachable(process, link));

/**
 * Opens a closed folder, and on the next press enters it at the first reachable link. A plain step
 * has nothing to toggle, so the focus stays.
 */
const goInward: KeyAction = (process, link) => {
  const item = process.itemOf(link);
  if (process.isOpen(item)) process.setFocus(reachable(process, process.folderOf(item))[0]);
  else if (!link.matches('.is-disabled')) process.folderToggle(link);
};
/**
 * Closes an open folder; from anywhere else it goes to the link of the nearest folder around. A
 * disabled open folder cannot be closed and is left in the same way. At the top level there is no
 * folder around, and the focus stays.
 */
const goOutward: KeyAction = (process, link) => {
  if (process.isOpen(process.itemOf(link)) && !link.matches('.is-disabled')) process.folderToggle(link);
  else process.setFocus(process.linkOf(process.foldersAround(link).first()));
};
const KEYS: Readonly<Record<string, KeyAction>> = {
  ArrowDown: (process, link) => process.setFocus(process.getNextNode(link)),
  ArrowUp: (process, link) => process.setFocus(process.getPreviousNode(link)),
  // Inward is the direction of reading, so the two arrows change places in right-to-left pages.
  ArrowLeft: (process, link) => (isRTL() ? goInward : goOutward)(process, link),
  ArrowRight: (process, link) => (isRTL() ? goOutward : goInward)(process, link),
  Home: (process) => process.setFocus(reachable(process, process.stepList)[0]),
  End: (process) => process.setFocus(reachable(process, process.stepList).at(-1)),
  ' ': (_process, link) => link.click(),
  // Goes through the click handler, so the rules for disabled steps and linearProgression hold for
  // keys as well.
  Enter: (_process, link) => link.click(),
};

export function handleKeys(this: Stepprocess): void {
  // The first item is a tab stop too, and stands for its link.
  const linkAt = ({ target }: JQuery.TriggeredEvent): HTMLElement | undefined =>
    this.links.filter(target).add(this.linkOf(this.items.filter(target)))[0];

  this.listen(this.stepList, 'keydown', (event) => {
    const link = linkAt(event);
    const action = KEYS[event.key];
    // Keys without an action, and combinations with Alt, Ctrl or Meta, are left to the browser.
    if (!link || !action || event.altKey || event.ctrlKey || event.metaKey) return;
    // Comes before the check for a slide, so a key pressed meanwhile does nothing here but does
    // not scroll the page either.
    event.preventDefault();
    if (event.key === 'ArrowLeft' || event.key === 'ArrowRight') event.stopPropagation();
    if (!this.isAnimating) action(this, link);
  });
  this.listen(this.stepList, 'keypress', (event) => {
    // Returning false makes jQuery cancel the default action and stop the event.
    if (/^[ %&'(]$/.test(event.key)) return false;
    if (this.isAnimating || event.key.length !== 1) return true;
    // Searches the items after the current one on the same level, with the links in their open
    // folders, and does not start over at the top. On the last step a letter therefore finds
    // nothing, and the focus stays.
    const later = reachable(this, this.itemOf(linkAt(event)).nextAll());
    this.setFocus(
      later.find((link) => link.textContent.trim().toLowerCase().startsWith(event.key.toLowerCase())),
    );
    return true;
  });
  this.listen(this.stepList, 'focus', classOrSelector(this.settings.stepLink), ({ currentTarget: link }) => {
    // Passes the focus on when the first step is disabled.
    if (this.links.first().is(link) && link.matches('.is-disabled')) this.setFocus(this.getNextNode(link));
  });
}

export function setupEvents(this: Stepprocess): void {
  const { stepList, settings } = this;
  this.listen(stepList, 'updated', () => this.initSteps());
  // Bound to the list and not to the links, so steps that are filled in later react too.
  this.listen(stepList, 'click', classOrSelector(settings.stepLink), (event) => {
    const link = $<HTMLElement>(event.currentTarget);
    // Comes before preventDefault(), so a cloned link keeps its normal behaviour.
    if (link.hasClass('is-clone')) return;
    event.preventDefault();
    // The default is already cancelled here, so a refused click does not jump to the link's
    // anchor. It still bubbles, while a click that selects a step is stopped.
    if (settings.linearProgression || link.is('.is-disabled, .is-loading')) return;
    event.stopPropagation();
    this.selectStep(link);
  });

  const toggleSteps = (): void => {
    // Each class is turned over by its own state, so the two need not agree beforehand.
    for (const name of ['tablet-hide-steps', 'phone-hide-steps'])
      this.setClass(this.element, name, !this.element.hasClass(name));
  };
  for (const [buttons, press] of [
    [settings.btnPrev, () => this.goToPreviousStep()],
    [settings.btnNext, () => this.goToNextStep()],
    ['.js-toggle-sidebar', toggleSteps],
  ] as const)
    this.listen(this.inPage(buttons), 'click', (event) => {
      // The button's own process may have started after this one.
      if (!this.owns(event.currentTarget)) return;
      event.preventDefault();
      press();
    });
}
