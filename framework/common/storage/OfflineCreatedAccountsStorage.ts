import { storedIdList } from './LocalStore';

/** Accounts that were created on this device while it was offline. */
export const OfflineCreatedAccountsStorage = storedIdList('KEY_OFFLINE_ACCOUNTS_STORAGE');
