import { storedIdList } from './LocalStore';

/** Primary keys of the assignments that were downloaded for work without a network. */
export const DownloadedSALocalStorage = storedIdList('KEY_DOWNLOADED_SA_STORAGE');
