import $ from 'jquery';
import { takeStep } from '../../core/answers';
import { controlOf } from '../../core/Control';
import { clearLeftOver } from '../../page/away';
import { modalManager } from '../../page/modalManager';
import { layPopovers } from '../tooltip/dismissal';
import { returnFocus } from './focus';
import { endSilence, leavePage } from './frame';
import type { Modal } from './Modal';

/** Takes the dialog off the screen, and tells nobody. */
function hide(modal: Modal): void {
  modal.off('.open');
  modal.changeObserver?.disconnect();
  if (modal.removeNoScroll) modal.mainContent.removeClass('no-scroll');
  modal.visible = modal.active = modal.removeNoScroll = modal.dontCheckFocus = false;
  modal.offerAgain(); // what the page disables from now on is meant for the next opening
}

/**
 * Closes the dialog, maybe not before a later answer allows it. True says that it was not open; false that it closes, or
 * that "beforeclose" has refused or has yet to answer.
 */
export function close(
  this: Modal,
  destroys = false,
  noRefresh = false,
  force = false,
  eventNamespace = '',
): boolean {
  if (!force && !this.visible) return true;
  this.ticket('saving'); // a "Save" that still waits for a rule is off
  const { isCancelled } = this;
  const isClosing = takeStep(this, { step: isCancelled, ask: () => this.ask('beforeclose') }, () => {
    if (force || this.visible) leave(this, isCancelled, destroys, noRefresh, eventNamespace);
  });
  // Or the next closing would pass for a cancelled one.
  if (!isClosing) this.isCancelled = this.isAnswering = false;
  return false;
}

function leave(
  modal: Modal,
  isCancelled: boolean,
  destroys: boolean,
  noRefresh: boolean,
  eventNamespace: string,
): void {
  const { element, settings } = modal;
  // The fields lose the focus now, and must not answer that with messages.
  const fields = element.find('[data-validate]').not('.disable-validation').addClass('disable-validation');
  modal.silencedFields = modal.silencedFields.add(fields);
  if (modal.isCAP) element.addClass('is-animating');
  const focused = modal.isFocused && document.activeElement;
  hide(modal);
  const ending = eventNamespace && `.${eventNamespace}`;
  const closeTip = controlOf(modal.closeBtn, 'tooltip');

  let isOver = false;
  const finish = (): void => {
    if (isOver) return;
    isOver = true;
    fading.destroy(true);
    modal.off('.fading');
    if (modal.finishClosing === finish) modal.finishClosing = undefined;
    modal.raise(`afterclose${ending}`, ...(ending ? [isCancelled] : []));
    if (closeTip) closeTip.reopenDelay = undefined;
    // A dialog that was opened again meanwhile stays, and keeps the focus.
    const ends = (destroys || settings.trigger === 'immediate') && !modal.capAPI;
    if (!modal.visible && (ends || modal.life === 'ending')) modal.destroy();
    else if (!modal.visible && modal.isGuest && modal.life === 'alive') {
      leavePage(modal);
      if (!modal.isNamed) modalManager.unregister(modal);
    }
    clearLeftOver(); // the page may have been drawn anew while the dialog was open
    if (!noRefresh) modalManager.refresh();
    layPopovers();
    if (modal.visible) return;
    if (!modal.settings.noRefocus) returnFocus(modal);
    modal.opener = $();
  };
  const fading = modal.inLoop({ duration: modalManager.modalFadeDuration, timeoutCallback: finish });
  modal.finishClosing = finish;
  // Until then the focus is nowhere, and Tab would lead to the page's first field.
  modal.listen(document.body, 'keydown.fading', ({ key }) => void (key === 'Tab' && finish()));

  if (!settings.noRefocus && focused instanceof HTMLElement) focused.blur();
  for (const popup of $('#tooltip, #validation-tooltip')) controlOf(popup, 'tooltip')?.hide(true);
  $('#validation-errors').addClass('is-hidden');
  if (closeTip) closeTip.reopenDelay = true;
  modal.raise(`close${ending}`, isCancelled);
}

/** Ends a control, and leaves the dialog's markup to the next one. */
export function retire(modal: Modal): void {
  const { element, originalElement: host } = modal;
  modal.life = 'ended';
  modal.finishClosing = modal.knownFocusables = undefined;
  hide(modal);
  endSilence(modal);
  modal.buttonsetAPI?.teardown().destroy();
  modal.buttonsetElem.addClass('modal-buttonset');
  modal.teardown();
  modalManager.unregister(modal);
  leavePage(modal);
  if (controlOf(host, 'modal') === modal) host.removeData('modal');
  if (host.data('modalElementLink') === element) host.removeData('modalElementLink');
}

/** Ends a control for good, with whatever it was made for. The page's own buttons stay. */
export function dismantle(modal: Modal): void {
  const { element, capAPI, aboutAPI } = modal;
  retire(modal);
  capAPI?.destroy();
  aboutAPI?.destroy(true);
  modal.buttonsetAPI = undefined;
  element.removeAttr('data-modal').css('z-index', '').parent('.modal-wrapper').remove();
}
