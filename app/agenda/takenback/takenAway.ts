import { storedIdList } from 'tavrin-common/common/storage/LocalStore';

/**
 * Assignments that are somebody else's by now. Their unsent changes stay, but bring no card back, and nothing of them is
 * sent unasked.
 */
export const takenAway = storedIdList('KEY_DEALLOCATED_ASSIGNMENT_IDS_STORAGE');
