/** The box that keeps the focus while another app or window has it. */
let left: Element | null = null;
addEventListener('blur', () => {
  left = document.activeElement;
});

/**
 * Selects a number as its box gets the focus: what is typed takes its place, since a digit more would make another number of
 * it. Whoever has looked up the rest in another app goes on where he was.
 */
export function selectAll({ currentTarget: box }: { currentTarget: HTMLInputElement | HTMLTextAreaElement }) {
  if (box !== left) box.select();
  left = null;
}
