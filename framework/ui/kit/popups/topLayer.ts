/*
 * What a modal dialog covers can be neither tapped nor heard. So whatever must stay usable stands inside the
 * dialog that was opened last, and moves when that changes.
 */

const dialogs: HTMLElement[] = [];
const followers = new Set<() => void>();

/** The dialog opened last, else the page. */
export const topLayer = (): HTMLElement => dialogs.at(-1) ?? document.body;

/** Gives the function to call just before the dialog goes. */
export function enterTopLayer(dialog: HTMLElement): () => void {
  dialogs.push(dialog);
  for (const follow of followers) follow();
  return () => {
    dialogs.splice(dialogs.lastIndexOf(dialog), 1);
    for (const follow of followers) follow();
  };
}
export function followTopLayer(follow: () => void): void {
  followers.add(follow);
}
