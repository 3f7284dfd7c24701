import { text } from 'tavrin-common/ui/kit/text';
import { ask } from '../../base/dialogs/ask';
import { stamped } from '../../rules/cacheRecord';
import { REPORT } from '../../rules/time/reportedTime';
import { TimeReportUtils } from '../../rules/time/TimeReportUtils';
import { isFromCachedTransaction, isNewOrCachedNew } from '../OpenRecord';
import { changeOf } from './changeOf';
import { correctedRequest } from './correction';
import { refuse, type SaveStep } from './Save';
import { awaitedBy } from './timeReport';

/**
 * Where several operations are controlled, time by start and stop is reported only on work that is started. A start and
 * its report are written together: what is reported already is not reported by the start as well.
 */
export const admitStartStop: SaveStep = async (save) => {
  const { record, check, entities, isUpload, startWork } = save;
  if (isUpload || isFromCachedTransaction(record)) return undefined;
  const admission = TimeReportUtils.checkReportTimeIsAllowed(check, {
    id: awaitedBy(record)?.assignmentID ?? record.summary?.serviceAssignmentID,
    status: record.summary?.statusInNumeric,
    isCorrection: !isNewOrCachedNew(record) && Boolean(record.loaded[REPORT]?.ActualFinishDATE),
  });
  if (admission.end === 'admitted') return undefined;
  if (admission.end === 'refused') return refuse(admission.text);
  if (!startWork) return undefined;
  if (admission.stopsOthers) {
    const question = {
      message: text('MessageBox_OperationsWillBeStoppedToProceed'),
      yes: text('Button_Yes'),
      no: text('Button_Cancel'),
    };
    if (!(await ask(question))) return 'stopped';
  }
  const isCorrection = Boolean(correctedRequest(record, entities)?.id);
  const report = isCorrection ? undefined : stamped(changeOf(record, entities), REPORT);
  if (!(await startWork(admission.status, admission.stopsOthers, report))) return 'stopped';
  save.isWritten = !isCorrection;
  return undefined;
};
