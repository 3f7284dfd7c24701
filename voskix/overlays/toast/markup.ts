/*
 * Finds or makes the container of a toast and builds the toast's elements. The title is reduced to
 * plain text, and so is the message unless links are allowed, when a short list of tags is kept.
 * Both stand in a live region, so that screen readers announce them.
 */
import $ from 'jquery';
import { audibleText } from '../../core/audibleText';
import { DOM } from '../../core/elements';
import { createIcon } from '../../core/icons';
import { plainText } from '../../core/sanitize';
import { Locale } from '../../locale/Locale';
import type { ToastSettings } from './Toast';

const CORNERS = 'toast-top-left toast-top-right toast-bottom-left toast-bottom-right';

/** The container of that name, in the corner that the settings ask for. */
export function containerOf(uniqueId: string, { position, audibleOnly }: ToastSettings): JQuery {
  const id = `toast-container${uniqueId}`;
  // Several named containers can be in the page at once, so the whole id is compared.
  const found = $('.toast-container').filter((_index, each) => each.id === id);
  // What is only read out does not move the toasts that are seen.
  if (found.length && audibleOnly) return found;
  const container = found.length
    ? found
    : $('<div class="toast-container">').attr({ id }).appendTo(document.body);
  // A later toast can move a standing container, so the old corner goes first; `bottom left` gives
  // `toast-bottom-left`.
  return container.removeClass(CORNERS).addClass(`toast-${position.replace(' ', '-')}`);
}

export function toastElement({ title, message, allowLink, progressBar, audibleOnly }: ToastSettings): JQuery {
  const text = $('<span class="toast-message">');
  if (allowLink) DOM.html(text, message, '<a><br><p>');
  else text.text(plainText(message));
  const close = Locale.translate('Close');
  // The button of an unseen toast is kept from screen readers and from the Tab key.
  const button = $('<button type="button" class="btn-icon btn-close">')
    .attr({ title: close, ...(audibleOnly && { 'aria-hidden': 'true', tabindex: -1 }) })
    .append(createIcon('close'), audibleText(close));

  return $('<div class="toast">')
    .addClass(audibleOnly ? 'audible' : 'effect-scale')
    .append(
      $('<span aria-relevant="additions text" aria-live="polite">').append(
        $('<span class="toast-title">').text(plainText(title)),
        text,
      ),
    )
    .append(progressBar ? '<div class="toast-progress"></div>' : '', button);
}
