import type { Header } from './Header';

/** Runs a change that may take away what has the focus, and then gives that to the title button or the title. */
export function keepingFocus(header: Header, change: () => void): void {
  const hadFocus = header.element[0]?.contains(document.activeElement);
  change();
  if (!hadFocus || document.activeElement !== document.body) return;
  if (!header.hasTitleButton) header.setAttr(header.titleText, { tabindex: -1 });
  (header.titleButton[0] ?? header.titleText[0])?.focus();
}
