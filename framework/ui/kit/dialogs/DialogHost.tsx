import { Fragment, type ReactNode, useEffect } from 'react';
import { ScreenModel, useStore } from '../follow';
import { toastPlace } from '../notices/ToastActionCreator';

/** Dialogs of those who have no screen of their own. The first one shows, the next waits. */
class WaitingDialogs extends ScreenModel {
  #count = 0;
  #dialogs: readonly { key: number; dialog: ReactNode }[] = [];

  get first(): { key: number; dialog: ReactNode } | undefined {
    return this.#dialogs[0];
  }
  show(dialog: ReactNode): () => void {
    const key = ++this.#count;
    this.#dialogs = [...this.#dialogs, { key, dialog }];
    this.changed();
    return () => {
      this.#dialogs = this.#dialogs.filter((each) => each.key !== key);
      this.changed();
    };
  }
  override start(): () => void {
    return () => undefined;
  }
}
const waiting = new WaitingDialogs();

/** Gives the function that hides it. */
export const showDialog = (dialog: ReactNode): (() => void) => waiting.show(dialog);

/** Stands once in the page. */
export function DialogHost() {
  const first = useStore(waiting, (dialogs) => dialogs.first);
  // Screen readers hear a notice only in a place that was there before.
  useEffect(() => void toastPlace(), []);
  return first && <Fragment key={first.key}>{first.dialog}</Fragment>;
}
