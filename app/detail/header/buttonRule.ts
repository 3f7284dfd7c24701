// What the rules of the header's buttons share.
import { StatusType } from 'tavrin-common/common/constants';
import { ParseUtils } from 'tavrin-common/common/utils/ParseUtils';
import type { OpenRecord } from '../OpenRecord';

/** One step of a button's rule. True shows the button, false hides it, undefined leaves the answer so far. */
export type RuleStep = (record: OpenRecord) => boolean | undefined;

/** Gives the answer of the last step that has one. Without any, the button is hidden. */
export const lastAnswer = (steps: readonly RuleStep[], record: OpenRecord): boolean =>
  steps.reduce((answer, step) => step(record) ?? answer, false);
export const showIf = (condition: boolean): true | undefined => condition || undefined;
export const hideIf = (condition: boolean): false | undefined => (condition ? false : undefined);

/** The status of the open assignment, also while one of its child records shows; 0 without an assignment. */
export const assignmentStatus = ({ summary }: Pick<OpenRecord, 'summary'>): number =>
  ParseUtils.parseInt(summary?.statusInNumeric);
export const isApproved = (record: Pick<OpenRecord, 'summary'>): boolean =>
  assignmentStatus(record) === StatusType.WorkApprovedByCustomer;
export const isReset = (record: OpenRecord): boolean => assignmentStatus(record) === StatusType.Reset;

/** Whether the open tab has a field to fill in, or the inspection list. */
export const takesEntries = ({ view }: OpenRecord): boolean =>
  !view.areFieldsReadOnly || view.list === 'inspection';
