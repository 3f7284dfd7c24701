import { DetailStore } from '../../stores/DetailStore';

/** Resolves when no record is being edited: whoever is typing saves or gives up before his screen goes. */
export const editHasEnded = (): Promise<void> =>
  new Promise((resolve) => {
    const look = (): void => {
      if (DetailStore.isEditMode()) return;
      DetailStore.removeListener('IS_EDIT_MODE_CHANGED', look);
      resolve();
    };
    DetailStore.addListener('IS_EDIT_MODE_CHANGED', look);
    look();
  });
