import $ from 'jquery';
import { nodesOf, reveal } from './frame';
import type { Modal } from './Modal';

/** Asks the setting `beforeShow` for the dialog's content, and opens the dialog with it. */
export function callSource(this: Modal): void {
  const { beforeShow } = this.settings;
  if (typeof beforeShow !== 'function') return;
  this.hasAskedSource = true;
  const isCurrent = this.ticket('source');
  beforeShow((answer) => {
    if (answer === false || !isCurrent()) return false;
    $('#modal-busyindicator').trigger('complete.busyindicator');
    this.busyIndicator.remove();
    if (typeof answer !== 'string') this.ownsFrame = false;
    if (answer === true) return true;
    // The content comes first, so that the opening finds its fields.
    const content = nodesOf(answer).detach();
    reveal(content.appendTo(this.element.find('.modal-body').first().empty()));
    this.open(true);
    return true;
  }, {});
}
