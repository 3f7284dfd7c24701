import { LocalCache } from '../common/cache/LocalCache';
import type { EntityListItem, EntityRecord } from '../common/records/uploads';
import { BaseDataDbService } from '../services/basedata/BaseDataDbService';
import { PRODUCT_DESCRIPTION, userLanguage } from '../stores/basedata/listQueries';
import { SettingsStore } from '../stores/SettingsStore';
import { withValues } from './entityLists';
import { proposedRange } from './time/statusHistory';
import { defaultLaborTime, defaultTravelTime } from './time/timeRanges';

/** The assignment on which, and the technician by whom, time is reported. */
export interface Reporter {
  readonly assignmentId?: string | null;
  readonly elementId?: string | null;
  readonly crmUserId?: string | null;
}
type List = readonly EntityListItem[];

const ITEM = `
  SELECT Product.PrimaryKey AS ProductID, Product.BasicUnitCODE AS QtyBasicUnitCODE,
      ProductDescription.ProductName AS ProductName
    FROM Product ${PRODUCT_DESCRIPTION}
    WHERE Product.ProductNo = ? LIMIT 1`;

/** What a line takes from the item as which time is reported. The products may not be on the device yet. */
async function itemValues(ProductNo: string): Promise<EntityRecord> {
  if (!ProductNo) return {};
  const [item] = await BaseDataDbService.query(ITEM, [userLanguage(), ProductNo]).catch(() => []);
  return { ProductNo, ...item };
}

/**
 * The span that the status changes suggest, without the time that other lines have taken from its beginning. It is only a
 * proposal, so what cannot be read is left out; the save checks for overlaps.
 */
async function timeValues(reporter: Reporter, rangeOf: typeof defaultLaborTime): Promise<EntityRecord> {
  const [{ start, finish }, reported] = await Promise.all([
    proposedRange(rangeOf, reporter.assignmentId, reporter.elementId, reporter.crmUserId),
    LocalCache.getTimeReport(reporter.assignmentId ?? '').catch(() => []),
  ]);
  if (start === undefined || finish === undefined) return {};
  const earlier = reported.filter(({ StartDate }) => StartDate < finish);
  const from = Math.max(start, ...earlier.map(({ FinishDate }) => FinishDate));
  return from < finish ? { ActualStartDATE: from, ActualFinishDATE: finish } : {};
}

async function setUp(
  list: List,
  reporter: Reporter,
  itemNumber: string,
  rangeOf: typeof defaultLaborTime,
): Promise<List> {
  const [item, times] = await Promise.all([itemValues(itemNumber), timeValues(reporter, rangeOf)]);
  return withValues(list, 'ServiceLine', () => ({
    TechnicianCRMUserID: reporter.crmUserId ?? null,
    ...item,
    ...times,
  }));
}

/** Fills the template of a labour or travel line with its item, its technician and its likely times. */
export const ServiceLineDefaultValues = {
  setupDefaultLaborValue: (list: List, reporter: Reporter): Promise<List> =>
    setUp(list, reporter, SettingsStore.getWorkTimeItemNumber(), defaultLaborTime),
  setupDefaultTravelValue: (list: List, reporter: Reporter): Promise<List> =>
    setUp(list, reporter, SettingsStore.getTravelTimeItemNumber(), defaultTravelTime),
};
