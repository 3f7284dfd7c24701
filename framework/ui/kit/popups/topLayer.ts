/*
 * What a modal dialog covers can be neither tapped nor heard. So whatever must be usable at once stands inside the
 * dialog that was opened last.
 */

const dialogs: HTMLElement[] = [];
const followers = new Set<(closed?: HTMLElement) => void>();

/** The dialog opened last, else the page. */
export const topLayer = (): HTMLElement => dialogs.at(-1) ?? document.body;

/** Gives the function to call just before the dialog goes. */
export function enterTopLayer(dialog: HTMLElement): () => void {
  dialogs.push(dialog);
  for (const follow of followers) follow();
  return () => {
    dialogs.splice(dialogs.lastIndexOf(dialog), 1);
    for (const follow of followers) follow(dialog);
  };
}
/** Hears of each dialog that opens, and gets the one that closes. */
export function followTopLayer(follow: (closed?: HTMLElement) => void): void {
  followers.add(follow);
}
