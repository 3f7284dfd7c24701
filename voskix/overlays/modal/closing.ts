import $ from 'jquery';
import { controlOf } from '../../core/Control';
import { modalManager } from '../../page/modalManager';
import { returnFocus } from './focus';
import type { Modal } from './Modal';

/** Takes the dialog off the screen, and tells nobody. */
function hide(modal: Modal): void {
  modal.off('.open');
  modal.changeObserver?.disconnect();
  if (modal.removeNoScroll) modal.mainContent.removeClass('no-scroll');
  modal.visible = modal.active = modal.removeNoScroll = modal.dontCheckFocus = false;
}

/** Closes the dialog. True says that it was not open; false that it closes, or that "beforeclose" refused. */
export function close(
  this: Modal,
  destroys = false,
  noRefresh = false,
  force = false,
  eventNamespace = '',
): boolean {
  const { element, settings } = this;
  if (!force && !this.visible) return true;
  if (this.ask('beforeclose') === false) {
    this.isCancelled = false; // or the next closing would pass for a cancelled one
    return false;
  }
  // The fields lose the focus now, and must not answer that with messages.
  const fields = element.find('[data-validate]').not('.disable-validation').addClass('disable-validation');
  this.silencedFields = this.silencedFields.add(fields);
  if (this.isCAP) element.addClass('is-animating');
  const focused = this.isFocused && document.activeElement;
  hide(this);
  const [ending, isCancelled] = [eventNamespace && `.${eventNamespace}`, this.isCancelled];
  const closeTip = controlOf(this.closeBtn, 'tooltip');

  let isOver = false;
  const finish = (): void => {
    if (isOver) return;
    isOver = true;
    fading.destroy(true);
    if (this.finishClosing === finish) this.finishClosing = undefined;
    this.raise(`afterclose${ending}`, ...(ending ? [isCancelled] : []));
    if (closeTip) closeTip.reopenDelay = undefined;
    // A dialog that was opened again meanwhile stays, and keeps the focus.
    const ends = (destroys || settings.trigger === 'immediate') && !this.capAPI;
    if (!this.visible && (ends || this.life === 'ending')) this.destroy();
    if (!noRefresh) modalManager.refresh();
    if (!this.visible && !this.settings.noRefocus) returnFocus(this);
  };
  const fading = this.inLoop({ duration: modalManager.modalFadeDuration, timeoutCallback: finish });
  this.finishClosing = finish;

  if (!settings.noRefocus && focused instanceof HTMLElement) focused.blur();
  for (const popup of $('#tooltip, #validation-tooltip')) controlOf(popup, 'tooltip')?.hide(true);
  $('#validation-errors').addClass('is-hidden');
  if (closeTip) closeTip.reopenDelay = true;
  this.raise(`close${ending}`, isCancelled);
  return false;
}

/** Ends a control, and leaves the dialog's markup to the next one. */
export function retire(modal: Modal): void {
  const { element, originalElement: host } = modal;
  modal.life = 'ended';
  modal.finishClosing = modal.knownFocusables = undefined;
  hide(modal);
  modal.silencedFields.removeClass('disable-validation');
  modal.buttonsetAPI?.teardown().destroy();
  modal.buttonsetElem.addClass('modal-buttonset');
  modal.teardown();
  modalManager.unregister(modal);
  if (controlOf(host, 'modal') === modal) host.removeData('modal');
  if (host.data('modalElementLink') === element) host.removeData('modalElementLink');
}

/** Ends a control for good, with its button row and whatever it was made for. */
export function dismantle(modal: Modal): void {
  const { element, capAPI, aboutAPI } = modal;
  retire(modal);
  capAPI?.destroy();
  aboutAPI?.destroy(true);
  modal.buttonsetElem.remove();
  modal.buttonsetAPI = undefined;
  element.removeAttr('data-modal').css('z-index', '').parent('.modal-wrapper').remove();
  if (modal.ownsFrame) element.remove();
}
