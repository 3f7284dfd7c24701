import { storedIdList } from './LocalStore';

/** Primary keys of list rows that were deleted on this device. */
export const DeletedItemsLocalStorage = storedIdList('deletedItems');
