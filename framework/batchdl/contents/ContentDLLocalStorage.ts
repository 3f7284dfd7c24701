import { storedJson } from '../../common/storage/LocalStore';

const record = storedJson<{ currentTreeLevel?: number }>('KEY_CONTENT_DL_STORAGE', {});

/** The level of the filter tree that the download has reached. */
export const ContentDLLocalStorage = {
  clearStorage: record.clear,
  setCurrentDLTreeLevel: (currentTreeLevel: number): void =>
    record.set({ ...record.get(), currentTreeLevel }),

  // This app uses nothing of what follows.
  getCurrentDLTreeLevel: (): number => record.get().currentTreeLevel ?? 0,
};
