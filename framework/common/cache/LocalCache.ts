import { logged } from '../device/logged';
import * as assignmentUploads from './assignmentUploads';
import * as attachments from './attachments';
import { clearLocalCache, open } from './cacheDatabase';
import * as calendar from './calendar';
import * as entityUploads from './entityUploads';
import * as filterCards from './filterCards';
import * as filterLayouts from './filterLayouts';
import * as filterRows from './filterRows';
import * as images from './images';
import * as itemWarranty from './itemWarranty';
import * as meterReadings from './meterReadings';
import * as recentChoices from './recentChoices';
import * as statusTimes from './statusTimes';
import * as timeReports from './timeReports';
import * as uploadPages from './uploadPages';

type Operations = Readonly<Record<string, (...given: never[]) => Promise<unknown>>>;

/** Gives the operations of the pending changes so that a failure is logged under its operation's name. */
function logging<T extends Operations>(operations: T): T {
  const named = Object.entries(operations).map(([name, operation]) => [
    name,
    (...given: never[]) => logged(`entityUploadCache - ${name} - onError`, () => operation(...given)),
  ]);
  return Object.fromEntries(named);
}

/** What this device keeps beside the core's own database. The first operation opens the file. */
export const LocalCache = {
  open,
  clearLocalCache,
  ...logging({ ...entityUploads, ...assignmentUploads, ...uploadPages }),
  ...statusTimes,
  ...timeReports,
  ...meterReadings,
  ...itemWarranty,
  ...filterLayouts,
  ...filterRows,
  ...filterCards,
  ...calendar,
  ...images,
  ...attachments,
  ...recentChoices,
  // Opening makes all tables, so making a single one is the same.
  createItemWarrantyTable: open,
  createCalendarTable: open,

  // This app uses nothing of what follows.
  createCodeGroupTable: open,
  createFilterTable: (_filterGroupId: string): Promise<void> => open(),
};
