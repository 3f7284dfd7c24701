import { storedIdList, storedJson } from './LocalStore';

const mode = storedJson<readonly number[]>('KEY_DOWNLOAD_MODE', []);
const state = storedJson<readonly number[]>('KEY_DOWNLOAD_STATE', []);

/** Accounts of the batch download. */
export const SelectedAccountsLocalStorage = {
  retrieveDLMode: (): number => mode.get()[0] ?? 0,
  /** Gives the state of the batch download, which is not 0 while one runs. */
  retrieveDLState: (): number => state.get()[0] ?? 0,
  existingAccounts: storedIdList('KEY_EXISTING_ACCOUNTS_STORAGE'),
};
