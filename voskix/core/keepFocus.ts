import $ from 'jquery';

/** Notes where the focus is. The result gives it back to that place, if what stood there was built anew. */
export function keepFocus(): () => void {
  const focused = document.activeElement;
  if (!(focused instanceof HTMLElement) || focused === document.body) return () => {};
  const { selectionStart = null, selectionEnd = null } = focused as Partial<HTMLInputElement>;
  // The nearest ancestors come last, and may be new themselves.
  const path = $(focused).parents().addBack().get().reverse();
  const places = path.map((each) => $(each).index());
  return () => {
    if (document.activeElement === focused) return;
    const rootAt = path.findIndex((each) => each.isConnected);
    const [root] = path.slice(rootAt);
    const target = places
      .slice(0, rootAt)
      .reduceRight<Element | undefined>((parent, place) => parent?.children[place], root);
    if (!(target instanceof HTMLElement) || target.tagName !== focused.tagName) return;
    target.focus({ preventScroll: true });
    if (selectionStart !== null) (target as HTMLInputElement).setSelectionRange(selectionStart, selectionEnd);
  };
}
