import { DetailStore } from 'tavrin-common/stores/DetailStore';
import { text } from 'tavrin-common/ui/kit/text';
import { ask } from '../../base/dialogs/ask';
import { stamped } from '../../rules/cacheRecord';
import { REPORT } from '../../rules/time/reportedTime';
import { TimeReportUtils } from '../../rules/time/TimeReportUtils';
import { isFromCachedTransaction, isNew, type OpenRecord } from '../OpenRecord';
import { changeOf } from './changeOf';
import { correctedRequest } from './correction';
import { refuse, type SaveStep } from './Save';
import { awaitedBy } from './timeReport';

/** What decides on a report besides itself. */
const workOf = (record: OpenRecord) => ({
  id: awaitedBy(record)?.assignmentID ?? record.summary?.serviceAssignmentID,
  status: record.summary?.statusInNumeric,
  isCorrection: !isNew(record) && Boolean(record.loaded[REPORT]?.ActualFinishDATE),
});

/** Says beside the type of a time report, as soon as it is chosen, why the save is going to refuse it. */
export function refuseChosenType(record: OpenRecord | undefined, column: string, type: unknown): void {
  if (!record || column !== `${REPORT}.TimeReportLineType` || isFromCachedTransaction(record)) return;
  const refusal = TimeReportUtils.refusalOfType(type, workOf(record));
  if (refusal) DetailStore.refuseFields(refusal);
}

/**
 * Where several operations are controlled, time by start and stop is reported only on work that is started. A start and
 * its report are written together: what is reported already is not reported by the start as well.
 */
export const admitStartStop: SaveStep = async (save) => {
  const { record, check, entities, isUpload, startWork } = save;
  if (isUpload || isFromCachedTransaction(record)) return undefined;
  const admission = TimeReportUtils.checkReportTimeIsAllowed(check, workOf(record));
  if (admission.end === 'admitted') return undefined;
  if (admission.end === 'refused') {
    DetailStore.refuseFields(admission);
    return refuse(admission.text);
  }
  if (!startWork) return undefined;
  if (admission.stopsOthers) {
    const question = {
      message: text('MessageBox_OperationsWillBeStoppedToProceed'),
      yes: text('Button_Yes'),
      no: text('Button_Cancel'),
    };
    if (!(await ask(question))) return 'stopped';
  }
  const isCorrection = Boolean(correctedRequest(save)?.id);
  const report = isCorrection ? undefined : stamped(changeOf(record, entities), REPORT);
  if (!(await startWork(admission.status, admission.stopsOthers, report))) return 'stopped';
  save.isWritten = !isCorrection;
  return undefined;
};
