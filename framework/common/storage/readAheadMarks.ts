import { DownloadedSALocalStorage } from './DownloadedSALocalStorage';
import { LocalStore, type Stored, storedIdList, storedJson, storedText } from './LocalStore';
import { ServiceAssignmentLocalStorage } from './ServiceAssignmentLocalStorage';

const JOB = 'entityData_';
const ENTRIES = 'entryLists_';
const MENU = 'menuList_';

interface MenuList {
  readonly readAt: number;
  readonly records: Readonly<Record<string, string>>;
}

/** What lies on the device for work without a network. The notes hold as long as the core's kept answers do. */
export const readAheadMarks = {
  /** Names the list of safety tasks with which the job was read, and all by which its answers are found; absent for a job that has not been read whole. */
  job: (assignmentId: string): Stored<string | null> => storedText(JOB + assignmentId),
  /** Names all by which the lists are found into whose rows the technician types, a refused request that they show, and whether the job's other lists were read for its day. */
  entryLists: (assignmentId: string): Stored<string | null> => storedText(ENTRIES + assignmentId),
  /** When a list of the start menu was read, and what each row said, by its key, when its record was. */
  menuList: (filterGroupId: string): Stored<MenuList> =>
    storedJson(MENU + filterGroupId, { readAt: 0, records: {} }),
  /** Lists from which forms choose, that are still to be read. */
  dueBrowseLists: storedIdList('KEY_DUE_BROWSE_LIST_IDS_STORAGE'),

  clear(): void {
    LocalStore.removeAll(JOB);
    LocalStore.removeAll(ENTRIES);
    LocalStore.removeAll(MENU);
    LocalStore.removeAll('safetyTasks_'); // written by earlier versions
    ServiceAssignmentLocalStorage.assignmentIds.clear();
    DownloadedSALocalStorage.clear();
  },
};
