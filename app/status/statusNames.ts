// A status has a name in the server's flow and a number in the records. Only the downloaded list pairs the two.
import { StatusType } from 'tavrin-common/common/constants';
import { ParseUtils } from 'tavrin-common/common/utils/ParseUtils';
import { SettingsStore } from 'tavrin-common/stores/SettingsStore';
import { text } from 'tavrin-common/ui/kit/text';
import { StatusFlowLocalStorage } from '../base/state/StatusFlowLocalStorage';
import type { StatusChangeRequest } from './StatusChange';

export const NO_STATUS = 'NO_STATUS';

const statusList = () => StatusFlowLocalStorage.retrieveStatusListStorage() ?? {};

/** The name of an element's status; `NO_STATUS` for a number that the list lacks. */
export const statusNameOf = (status: unknown): string =>
  Object.entries(statusList()).find(([, number]) => number === ParseUtils.parseInt(status))?.[0] ?? NO_STATUS;

/** The number of a status, as the text in which it travels. */
export const statusNumberOf = (name: string): string | undefined => statusList()[name]?.toString();

/** The statuses that may follow, in the server's order. */
export const statusesAfter = (name: string): readonly string[] =>
  StatusFlowLocalStorage.retrieveStatusFlowStorage()?.[name === 'Reset' ? 'Assigned' : name] ?? [];

export const statusText = (name: string): string => text(`ServiceAssignStatus_${name}`);
/** The words for going to that status: "Start work". */
export const statusActionText = (name: string): string => text(`ServiceAssignStatusAction_${name}`);

/** The status that a request asks for; 0 when it has no number. */
export const targetOf = ({ status }: StatusChangeRequest): number => ParseUtils.parseInt(status);

/** The statuses with which the technician gives an assignment back to the office. */
export const HANDED_BACK: readonly number[] = [StatusType.Rejected, StatusType.ToBeReasigned];
/**
 * The statuses at which all that waits of an assignment is uploaded: those of the settings, and those that end the
 * technician's work, after which none would come.
 */
export const syncPoints = (): readonly number[] => [
  ...HANDED_BACK,
  StatusType.WorkApprovedByCustomer,
  ...SettingsStore.getSyncPointsStatus().statusInNumeral,
];

/** The next status on an assignment's way at which its waiting changes are sent. */
export function nextSyncPoint(status: string): string | undefined {
  const passed = new Set([status]);
  for (const name of passed)
    for (const next of statusesAfter(name)) {
      const number = ParseUtils.parseInt(statusNumberOf(next));
      if (HANDED_BACK.includes(number)) continue;
      if (syncPoints().includes(number)) return next;
      passed.add(next);
    }
  return undefined;
}

/** Whether the request gives the assignment back to the office. Its checks come before its confirmation. */
export const isHandBack = (request: StatusChangeRequest): boolean => HANDED_BACK.includes(targetOf(request));
