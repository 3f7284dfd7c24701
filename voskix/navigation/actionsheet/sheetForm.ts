// The actions as a sheet on the lower edge of the window.
import $ from 'jquery';
import { waitForTransitionEnd } from '../../core/animation';
import type { ActionSheet, CloseReason } from './ActionSheet';
import { claimPage, showRootState } from './markup';

export function openSheet(self: ActionSheet): void {
  claimPage(self);
  self.rootElem?.classList.add('engaged');
  self.overlayElem?.removeAttribute('hidden');
  showRootState(self);
  self.overlayElem?.getBoundingClientRect(); // lays the page out, so that the fade has a start
  // By the next frame the click that opened the sheet has passed the document.
  self.openingFrame = requestAnimationFrame(() => {
    self.setOverlayVisibility();
    self.addActionSheetOpenEvents();
    self.focus();
  });
}

export async function closeSheet(self: ActionSheet, reason: CloseReason, doFocus: boolean): Promise<void> {
  const { rootElem, overlayElem, actionSheetElem } = self;
  cancelAnimationFrame(self.openingFrame);
  self.removeActionSheetOpenEvents();
  rootElem?.classList.remove('engaged');
  $(self.trayContainer ?? []).css('transform', '');
  self.setOverlayVisibility();
  // A focus that stayed in the sheet would be lost with it.
  if (actionSheetElem?.contains(document.activeElement)) self.focus();
  showRootState(self);

  await waitForTransitionEnd(overlayElem, 'opacity');
  if (!rootElem?.classList.contains('engaged')) overlayElem?.setAttribute('hidden', '');
  self.triggerCloseEvent(reason);
  // A dialog that the action has opened meanwhile keeps the focus.
  if (doFocus && document.activeElement === document.body) self.focus();
}

export function addActionSheetOpenEvents(this: ActionSheet): void {
  const sheet = $(this.actionSheetElem ?? []);
  this.listen(document, 'click.disengage', ({ target }) => {
    if (!$(target).closest('.jov-actionsheet').length) this.doCancel();
  });
  this.listen(sheet, 'click.action', 'button', ({ currentTarget }) => {
    if (currentTarget.matches('.btn-cancel')) this.doCancel(currentTarget, false, true);
    else this.doSelect(currentTarget, true);
    if (document.activeElement === document.body) this.focus();
  });
  this.listen(sheet, 'keyup.action', ({ key }) => {
    if (key === 'Escape') this.doCancel();
  });
  this.listen(sheet, 'focusin.action focusout.action', '.jov-action', ({ currentTarget }) =>
    this.resetFocusState(currentTarget),
  );
}

export function removeActionSheetOpenEvents(this: ActionSheet): void {
  this.off('.disengage .action');
}
