import { StatusType } from 'tavrin-common/common/constants';
import { StringUtils } from 'tavrin-common/common/utils/StringUtils';
import type { BatchRefusal, ServiceAssignmentDetail } from '../../selection/Batch';
import { labelOf } from '../../selection/MultipleSelectionAPI';
import { isSignable } from '../isSignable';
import type { SignatureKind } from '../signatureRecords';

export interface SignOffSwitches {
  /** The feature HandlingMultipleSignatures. */
  handlesSeveral: boolean;
  /** The server's setting that lets this kind of signer sign more than once. */
  maySignAgain: boolean;
}

const RULES = {
  customer: { existing: 'CustomerGUVIdentifier', hasOneAccount: true },
  technician: { existing: 'TechnicianGUVIdentifier', hasOneAccount: false },
} as const;

/** The field of a selected assignment that names its signature of this kind. */
export const signatureFieldOf = (kind: SignatureKind) => RULES[kind].existing;

const { WorkStarted, WorkCompleted } = StatusType;

/** A status that is no number breaks neither bound of the range. */
function allowsStatus(status: number, { handlesSeveral, maySignAgain }: SignOffSwitches): boolean {
  if (!handlesSeveral) return isSignable(status);
  return !maySignAgain || !(status < WorkStarted || status > WorkCompleted);
}

/** Says why one signature may not be given for all these assignments, if it may not. */
export function refuseSignOff(
  kind: SignatureKind,
  assignments: readonly ServiceAssignmentDetail[],
  switches: SignOffSwitches,
): BatchRefusal | undefined {
  const { existing, hasOneAccount } = RULES[kind];
  const isAllowed =
    assignments.length > 0 &&
    (!hasOneAccount || new Set(assignments.map(({ AccountID }) => AccountID)).size === 1) &&
    assignments.every(({ Status }) => allowsStatus(Number.parseInt(String(Status), 10), switches));
  if (!isAllowed) return { reason: 'not allowed' };
  if (switches.handlesSeveral || switches.maySignAgain) return undefined;
  const signed = assignments.filter((assignment) => StringUtils.isGUID(assignment[existing])).map(labelOf);
  return signed.length ? { reason: 'exists', assignments: signed } : undefined;
}
