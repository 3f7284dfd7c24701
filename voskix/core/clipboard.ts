import $ from 'jquery';

/** Copies a text to the clipboard at once, within the tap that asks for it. False when the browser refuses. */
export function copyToClipboard(text: string): boolean {
  const focused = document.activeElement;
  const area = $<HTMLTextAreaElement>('<textarea>').val(text).css({ position: 'fixed', top: 0, opacity: 0 });
  // An open dialog takes the focus back from whatever lies outside it.
  const dialog = $(focused ?? [])
    .closest('dialog, .modal')
    .add('.modal.is-active')
    .last();
  area.appendTo(dialog[0] ?? document.body).trigger('select');
  try {
    return document.execCommand('copy');
  } catch {
    return false;
  } finally {
    area.remove();
    if (focused instanceof HTMLElement) focused.focus({ preventScroll: true });
  }
}
$.extend({ copyToClipboard });

declare global {
  interface JQueryStatic {
    copyToClipboard: typeof copyToClipboard;
  }
}
