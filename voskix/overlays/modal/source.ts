import $ from 'jquery';
import { listenFirst } from '../listenFirst';
import { takeContent } from './frame';
import type { Modal } from './Modal';

/** Gives the page back, which is locked while a source works. */
function endWaiting(modal: Modal): void {
  modal.isAskingSource = false;
  modal.off('.waiting');
  $('#modal-busyindicator').trigger('complete.busyindicator');
  modal.busyIndicator.remove();
}

/** Asks the setting `beforeShow` for the dialog's content, and opens the dialog with it. Escape ends the waiting. */
export function callSource(this: Modal): void {
  const { beforeShow } = this.settings;
  if (typeof beforeShow !== 'function') return;
  this.isAskingSource = true;
  const isCurrent = this.ticket('source');
  listenFirst(this, 'keydown.waiting', (event) => {
    if (event.key !== 'Escape') return;
    event.stopImmediatePropagation();
    endWaiting(this);
    this.ticket('source'); // an answer that comes now is too late
    if (this.settings.trigger === 'immediate') this.destroy();
  });
  beforeShow((answer) => {
    if (!isCurrent()) return false;
    endWaiting(this);
    if (answer === false) return false;
    if (answer === true) return true;
    // The content comes first, so that the opening finds its fields.
    takeContent(this, answer);
    this.open(true);
    return true;
  }, {});
}
