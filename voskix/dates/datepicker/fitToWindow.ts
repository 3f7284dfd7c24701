import type { DatePicker } from './DatePicker';

const LOW_WINDOW_PX = 400;
/** The share of the window that must stay free beside the popup, or it counts as filling the window. */
const FREE_SHARE = 0.15;
/** What the classic themes draw around the popup's content, in pixels. */
const CLASSIC_SURROUNDINGS_PX = 521;
const PUSH_DOWN_PX = 50;

/** Moves the popup up by what is below the window, as its buttons are once the pane of months and years has opened. */
export function moveIntoWindow({ popup }: DatePicker): void {
  const { top, bottom } = popup[0]?.getBoundingClientRect() ?? { top: 0, bottom: 0 };
  const missing = Math.min(top, bottom - window.innerHeight);
  if (missing > 0) popup.css('top', popup.position().top - missing);
}

/** Makes room for the popup in a low window, such as that of a phone on its side. */
export function fitToWindow(picker: DatePicker): void {
  const { popup, fitted } = picker;
  const isFilling = window.innerHeight - (popup.height() ?? 0) < window.innerHeight * FREE_SHARE;
  picker.popupClosestScrollable = picker.element.closest('.scrollable');
  const [container] = picker.popupClosestScrollable;
  if (window.innerHeight < LOW_WINDOW_PX && container) {
    const isNewLight = document.documentElement.classList.contains('theme-new-light');
    popup.children('.arrow').hide();
    popup.css({
      'min-height': isNewLight ? '' : container.scrollHeight - CLASSIC_SURROUNDINGS_PX,
      height: '',
    });
    const content = isFilling ? picker.popupClosestScrollable.children().not('.popover') : [];
    for (const child of content) fitted.setStyle(child, 'padding-top', '80px');
    fitted.setStyle(container, 'min-height', '375px');
  }
  if (!isFilling) return;
  const { top } = popup.position();
  // The buttons at its lower end must stay in the window.
  const room = Math.max(0, window.innerHeight - (popup[0]?.getBoundingClientRect().bottom ?? 0));
  popup.css('top', top < 0 ? 0 : top + Math.min(PUSH_DOWN_PX, room));
}
