/** The box that keeps the focus while another app or window has it. */
let left: Element | null = null;
addEventListener('blur', () => {
  left = document.activeElement;
});

/** A box was selected since the mouse was pressed last. Letting go would put the cursor into the number. */
let isJustSelected = false;
addEventListener('mousedown', () => (isJustSelected = false), true);
addEventListener('mouseup', (event) => isJustSelected && event.preventDefault(), true);

/**
 * Selects a number as its box gets the focus: what is typed takes its place, since a digit more would make another number of
 * it. Whoever has looked up the rest in another app goes on where he was.
 */
export function selectAll({ currentTarget: box }: { currentTarget: HTMLInputElement | HTMLTextAreaElement }) {
  if (box !== left) {
    box.select();
    isJustSelected = true;
  }
  left = null;
}
