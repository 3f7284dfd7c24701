// The current step, and the hook that is asked before it changes.
import $ from 'jquery';
import { askOnce } from '../../core/answers';
import { watchFocus } from '../../core/focus';
import type { Stepprocess } from './Stepprocess';
import type { Stepping, StepRequest } from './settings';

type Link = JQuery | HTMLElement;

/**
 * Asks the hook. Of several requests that wait for their answer, only the last counts. `isAwaited` says that the user has not
 * gone on meanwhile.
 */
function askHook(
  process: Stepprocess,
  request: StepRequest,
  atOnce: () => void,
  later: (other: Link | undefined, isAwaited: boolean) => void,
): void {
  const isAwaited = watchFocus();
  const ask = (): unknown => process.settings.beforeSelectStep?.(request);
  askOnce(process, { step: request.stepLink?.[0], ask }, (isAllowed, isLate, other) => {
    if (!isAllowed) return;
    if (isLate) later(other as Link | undefined, isAwaited());
    else atOnce();
  });
}

export function selectStep(this: Stepprocess, link: Link, stepping: Stepping = 'none'): void {
  const finish = (other?: Link, isAwaited?: boolean): void =>
    this.selectStepFinish(other ?? link, stepping, isAwaited);
  if (this.settings.beforeSelectStep)
    askHook(this, { stepLink: $(link), isStepping: stepping }, finish, finish);
  else finish();
}

export function selectStepFinish(
  this: Stepprocess,
  target: Link,
  stepping?: Stepping,
  takesFocus = true,
): void {
  const link = $(target);
  const item = this.itemOf(link);
  if (!this.isFolder(item)) {
    this.links.attr({ tabindex: -1, 'aria-current': null });
    this.items.removeClass('is-selected');
    link.attr({ tabindex: 0, 'aria-current': 'step' });
    item.addClass('is-selected');
    for (const folder of this.foldersAround(link)) this.folderOpen(folder);
    this.showStepPanel(link.attr('href'));
  } else if (stepping === 'none') this.folderToggle(link);
  else this.folderOpen(item);
  if (takesFocus) this.setFocus(link);
  this.after(0, () => this.ask('selected', link));
}

export function unSelectedNode(this: Stepprocess, item: JQuery | HTMLElement): void {
  this.links.attr('tabindex', -1);
  this.linkOf($(item).removeClass('is-selected')).attr({ tabindex: 0, 'aria-current': null });
}

export function showStepPanel(this: Stepprocess, selector?: string): void {
  this.setClass(this.inPage('.step-panel-active'), 'step-panel-active', false);
  let panel = $();
  try {
    if (selector) panel = $(document).find(selector);
  } catch {
    // An address that is no selector, such as "#", names no panel.
  }
  this.setClass(panel, 'step-panel-active');
  // A phone has room for either, and without a panel it would show nothing.
  this.setClass(this.element, 'phone-hide-steps', panel.length > 0);
}

export function goToNextStep(this: Stepprocess): void {
  const next = this.getNextStep(this.getSelectedStep());
  if (next.length) this.selectStep(next, 'next');
  else
    askHook(
      this,
      { isStepping: 'next' },
      () => this.selectStepFinish(next),
      (other, isAwaited) => other && this.selectStepFinish(other, undefined, isAwaited),
    );
}
export function goToPreviousStep(this: Stepprocess): void {
  const previous = this.getPreviousStep(this.getSelectedStep());
  if (previous.length) this.selectStep(previous, 'prev');
}
