// A status has a name in the server's flow and a number in the records. Only the downloaded list pairs the two.
import { StatusType } from 'tavrin-common/common/constants';
import { ParseUtils } from 'tavrin-common/common/utils/ParseUtils';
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

const SHOWN_AS: Readonly<Record<string, string>> = {
  Reset: 'Assigned',
  Dispatched: 'Assigned',
  CancelledNotification: 'Cancelled',
};
/** The status as which a technician sees that of a job. */
export const shownAs = (name: string): string => SHOWN_AS[name] ?? name;

export const statusText = (name: string): string => text(`ServiceAssignStatus_${name}`);
/** The words for going to that status: "Start work". */
export const statusActionText = (name: string): string => text(`ServiceAssignStatusAction_${name}`);

/** The status that a request asks for; 0 when it has no number. */
export const targetOf = ({ status }: StatusChangeRequest): number => ParseUtils.parseInt(status);

/** The statuses with which the technician gives an assignment back to the office. */
export const HANDED_BACK: readonly number[] = [StatusType.Rejected, StatusType.ToBeReasigned];

/** Whether the request gives the assignment back to the office. Its checks come before its confirmation. */
export const isHandBack = (request: StatusChangeRequest): boolean => HANDED_BACK.includes(targetOf(request));
