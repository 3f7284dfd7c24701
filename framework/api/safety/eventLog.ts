// The log of an assignment's safety checks.
import { DateUtils } from '../../common/dates/DateUtils';
import { LoggerUtils } from '../../common/device/LoggerUtils';
import { getString } from '../../common/facts/texts';
import { base64 } from '../../core/codec/base64';
import { type SafetyCheckEventLogEntry, SafetyCheckService } from '../../services/SafetyCheckService';
import type { SafetyTask, TasksByElement } from '../../stores/SafetyCheckStore';
import { hasRemarks, VALUE } from './tasks';

function lineOf({ [VALUE]: value, ServiceCheckListTask }: SafetyTask): string {
  const reported = value.ReportedValue ?? '';
  if (hasRemarks()) return `${reported}|${value.Remark ?? ''}`;
  return `${value.SequenceNumber}: ${ServiceCheckListTask?.Description ?? ''} = ${reported}`;
}

/** The entry for one check: the verdict, then for each element its inspection's name and a line for each task. */
export function eventLogEntry(
  assignmentId: string,
  tasks: TasksByElement,
  hasPassed: boolean,
): SafetyCheckEventLogEntry {
  const groups = Object.values(tasks).filter((group) => group.length);
  const lines = groups.flatMap((group) => [
    group[0]?.ServiceAssignmentElement?.InspectionIdentity,
    ...group.map(lineOf),
  ]);
  const sequence = groups.flatMap((group) => [
    'INSPECTIONIDENTITY',
    ...group.map((task) => task[VALUE].SequenceNumber),
  ]);
  return {
    ServiceAssignmentID: assignmentId,
    TextLine1: hasPassed
      ? getString('Label_SafetyCheckPassed', 'All inspection tasks PASSED.')
      : getString('Label_SafetyCheckFailed', 'One or more inspection tasks FAILED.'),
    TextData: base64.encode(lines.join('\r\n')),
    ReportingDATE: DateUtils.nowToEpochTime(),
    ...(hasRemarks() && { SequenceNumbers: sequence.join(',') }),
  };
}

export async function addEventLog(entry: SafetyCheckEventLogEntry, entryId: string): Promise<void> {
  try {
    await SafetyCheckService.addEventLog(entry, entryId);
  } catch (error) {
    LoggerUtils.logZelkError(
      '[SafetyCheckAPI - addEventLog - SafetyCheckService.addEventLog] Error encountered when executing AddEventLog. error:',
      error,
    );
    throw error;
  }
}

/** Reads the entry of the check that was made at that status time. */
export async function fetchSafetyNotebookLog(
  assignmentId: string,
  assignmentTimeId: string,
): ReturnType<typeof SafetyCheckService.fetchSafetyNotebookLog> {
  try {
    return await SafetyCheckService.fetchSafetyNotebookLog(assignmentId, assignmentTimeId);
  } catch (cause) {
    LoggerUtils.logZelkError(
      '[SafetyCheckAPI - fetchSafetyNotebookLog - SafetyCheckService.fetchSafetyNotebookLog]',
      `Error encountered when retreiving SafetyNotebook logs by serviceAssignmentID: ${assignmentId}`,
      `serviceAssignmentTimeID: ${assignmentTimeId} error:`,
      cause,
    );
    throw new Error('error', { cause });
  }
}
