/*
 * Gathers the cost lines of a job that are still to be submitted. A feature switch picks the
 * source, and the check stores the rows with their display text in pending.costs. It sets no flag,
 * so refusalOf mentions these costs only when nothing else blocks the change.
 */
import { MiscCostReportingActionCreator } from 'tavrin-common/actions/MiscCostReportingActionCreator';
import { ServiceMiscCostLineActionCreator } from 'tavrin-common/actions/ServiceMiscCostLineActionCreator';
import { IsFeatureEnabled } from 'tavrin-common/common/facts/features';
import type { EntityRecord } from 'tavrin-common/common/records/uploads';
import { AppCodeGroupIDs } from '../../base/AppCodeGroupIDs';
import { tolerant } from './CheckRun';
import { costLine, readCodes } from './lineTexts';

/** Reads the costs of a job that nobody has submitted for approval yet. */
export async function readPendingCosts(assignmentID: string): Promise<readonly EntityRecord[]> {
  if (!IsFeatureEnabled('MiscCostReporting')) return [];
  // Both sources resolve to a list whose second entry holds the rows; the first is skipped.
  const [, records] = await (IsFeatureEnabled('UseTkw402MiForMiscCost')
    ? ServiceMiscCostLineActionCreator.fetchPendingServiceMiscCostLinesByServiceAssignmentID(assignmentID)
    : MiscCostReportingActionCreator.fetchPendingServiceLineEntries(assignmentID));
  return records;
}

/** Finds the cost lines that are still to be submitted for approval. */
export const pendingCosts = tolerant(
  'checkPendingMiscCost',
  'Checking of Pending Misc Cost fails:',
  async ({ request: { assignmentID }, pending }) => {
    const records = await readPendingCosts(assignmentID);
    // pending.costs has to stay unset here, because refusalOf refuses as soon as the object
    // exists, even with no records in it.
    if (!records.length) return;
    const units = await readCodes(AppCodeGroupIDs.kUnitCODE);
    pending.costs = { records, text: records.map((line) => costLine(line, units)).join('\n') };
  },
);
