import { DetailStore } from '../../stores/DetailStore';

const formHasClosed = (): Promise<void> =>
  new Promise((resolve) => {
    const look = (): void => {
      if (DetailStore.isEditMode()) return;
      DetailStore.removeListener('IS_EDIT_MODE_CHANGED', look);
      resolve();
    };
    DetailStore.addListener('IS_EDIT_MODE_CHANGED', look);
    look();
  });

/** The photos, recordings and signatures that are being made. */
const entries = new Set<Promise<unknown>>();

/** Makes this work count as an edit: until it has ended, nothing keeps what is entered there. */
export async function asEdit<T>(work: Promise<T>): Promise<T> {
  entries.add(work);
  try {
    return await work;
  } finally {
    entries.delete(work);
  }
}

/** Resolves when nothing is being edited: whoever is typing or signing saves or gives up before his screen goes. */
export async function editHasEnded(): Promise<void> {
  while (DetailStore.isEditMode() || entries.size) await Promise.allSettled([formHasClosed(), ...entries]);
}
