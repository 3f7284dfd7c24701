declare global {
  interface WindowEventMap {
    /** The soft keyboard covers the page's lower part; `detail.height` in CSS pixels. */
    platformkeyboardshow: CustomEvent<{ height: number }>;
    platformkeyboardhide: Event;
  }
}

/** The least height of a keyboard. Anything lower is a browser's bar that slides away. */
const LEAST_HEIGHT_PX = 100;
const TEXT_FIELD = 'textarea, [contenteditable], input:not([type=button], [type=checkbox], [type=radio])';

let isWatching = false;

export function watchKeyboard(): void {
  const viewport = globalThis.visualViewport;
  if (!viewport || isWatching) return;
  isWatching = true;
  let isShown = false;
  viewport.addEventListener('resize', () => {
    // The height is multiplied by the scale, or zooming in with two fingers would count as a keyboard.
    const height = Math.round(document.documentElement.clientHeight - viewport.height * viewport.scale);
    const isHigh = height > LEAST_HEIGHT_PX;
    if (isHigh && !isShown && document.activeElement?.matches(TEXT_FIELD)) {
      isShown = true;
      dispatchEvent(new CustomEvent('platformkeyboardshow', { detail: { height } }));
    } else if (!isHigh && isShown) {
      isShown = false;
      dispatchEvent(new Event('platformkeyboardhide'));
    }
  });
}
