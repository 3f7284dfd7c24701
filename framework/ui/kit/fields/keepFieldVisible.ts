export const FIELD = 'input, textarea, select, [contenteditable]';
/** Room for a message under the field. */
const MARGIN_PX = 40;

/**
 * The soft keyboard covers the page instead of shrinking it. What stands on the lower edge moves up by
 * `--vosk-keyboard`, and the focused field comes into the part that is left. Runs as long as the page.
 */
export function keepFieldVisible(): void {
  const page = document.documentElement;
  let keyboardPx = 0;

  function showField(): void {
    const field = document.activeElement;
    if (!keyboardPx || !field?.matches(FIELD)) return;
    const { top, bottom } = field.getBoundingClientRect();
    if (top < 0 || bottom + MARGIN_PX > page.clientHeight - keyboardPx)
      field.scrollIntoView({ block: 'center' });
  }
  function resize(heightPx: number): void {
    keyboardPx = heightPx;
    page.style.setProperty('--vosk-keyboard', `${heightPx}px`);
    showField();
  }
  addEventListener('platformkeyboardshow', ({ detail }) => resize(detail.height));
  addEventListener('platformkeyboardhide', () => resize(0));
  addEventListener('focusin', showField);
}
