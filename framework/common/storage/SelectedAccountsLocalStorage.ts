import { storedIdList, storedJson } from './LocalStore';

const mode = storedJson<readonly number[]>('KEY_DOWNLOAD_MODE', []);
const state = storedJson<readonly number[]>('KEY_DOWNLOAD_STATE', []);

/** Accounts of the batch download. */
export const SelectedAccountsLocalStorage = {
  retrieveDLMode: (): number => mode.get()[0] ?? 0,
  /** Not 0 while a batch download runs. */
  retrieveDLState: (): number => state.get()[0] ?? 0,
  existingAccounts: storedIdList('KEY_EXISTING_ACCOUNTS_STORAGE'),
};
