/*
 * Looks at a job's unreported material for two purposes. One check blocks the status change and
 * leaves its lines in the shared pending object, from which refusalOf builds the message and the
 * tabs. The other function returns a question of its own, with quantities and line ids, and sets
 * no flag. Both merge cached and server lines through the same helper.
 */
import type { EntityRecord } from 'tavrin-common/common/records/uploads';
import { awaitedText, isStillToCome } from 'tavrin-common/common/validation/awaitedMaterial';
import { TransactionService } from 'tavrin-common/services/TransactionService';
import { type PendingLines, unreportedQuantity } from 'tavrin-common/services/transactions/pendingLines';
import { text } from 'tavrin-common/ui/kit/text';
import { AppCodeGroupIDs } from '../../base/AppCodeGroupIDs';
import { listedJob } from '../../base/state/jobStatus';
import type { StatusChangeRequest, StatusRefusal } from '../StatusChange';
import { type Check, logFailure } from './CheckRun';
import { materialLine, readCodes } from './lineTexts';

const linesIn = ({ cachedServiceLines, serverServiceLines }: PendingLines): EntityRecord[] =>
  [...cachedServiceLines, ...serverServiceLines].filter(Boolean);

/** Finds the material that the technician has not reported. Another visit may still need it, and asks for it then. */
export const pendingMaterial: Check = async ({ request, flags, details, pending }) => {
  if (listedJob(request.assignmentID).row?.hasNextVisit) return;
  const records = linesIn(await TransactionService.fetchPendingMaterialLines(request.assignmentID));
  if (!records.length) return;
  flags.add('HAS_PENDING_LINES');
  const awaited = records.filter(isStillToCome).map(({ ProductNo }) => ProductNo);
  const unreported = records.filter((line) => !isStillToCome(line));
  // When all the parts are still to come there is nothing to report, so the instruction is left
  // empty.
  const wayOn = unreported.length ? text('Label_ReportMaterial', 'Report what was used of each part.') : '';
  details.set('HAS_PENDING_LINES', wayOn);
  // The arrow around materialLine keeps map's index from arriving as its quantity. With nothing
  // awaited the last item is 0, which the filter below drops.
  const lines = [...unreported.map((line) => materialLine(line)), awaited.length && awaitedText(...awaited)];
  // Two unreported parts and one awaited give three text entries but two records, since refusalOf
  // adds the material tab for records only.
  pending.material = { records: unreported, text: lines.filter(Boolean).join('\n') };
};

/** The question about material that can be reported in full. It holds no change back, and never rejects. */
export async function unreportedMaterial(request: StatusChangeRequest): Promise<StatusRefusal | undefined> {
  const lines = await TransactionService.fetchPendingLinesForAutoReporting(request.assignmentID).then(
    linesIn,
    logFailure(
      'checkMaterialLinesForAutoReporting - fetchPendingLinesForAutoReporting',
      'Checking of MaterialLinesForAutoReporting fails:',
    ),
  );
  if (!lines?.length) return undefined;
  // If the units can't be read, the quantities are still shown, only without a unit.
  const units = await readCodes(AppCodeGroupIDs.kUnitCODE).catch(() => []);
  return {
    type: 'HAS_UNREPORTED_LINES',
    text: lines.map((line) => materialLine(line, unreportedQuantity(line), units)).join('\n'),
    lineIds: lines.map(({ PrimaryKey }) => String(PrimaryKey)),
  };
}
