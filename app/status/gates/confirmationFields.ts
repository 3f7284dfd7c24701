// What the confirmation of each status says and asks for.
import { convertLineTypeToStringDescription } from 'tavrin-common/api/time/timeValues';
import { DateUtils } from 'tavrin-common/common/dates/DateUtils';
import { IsFeatureEnabled } from 'tavrin-common/common/facts/features';
import { personName } from 'tavrin-common/common/facts/names';
import type { ServiceAssignmentReportedTime } from 'tavrin-common/common/records/transactions';
import type { EntityRecord } from 'tavrin-common/common/records/uploads';
import { CRMUserLocalStorage } from 'tavrin-common/common/storage/CRMUserLocalStorage';
import { UserLocalStorage } from 'tavrin-common/common/storage/UserLocalStorage';
import { ParseUtils } from 'tavrin-common/common/utils/ParseUtils';
import { StringUtils } from 'tavrin-common/common/utils/StringUtils';
import { codeEntries } from 'tavrin-common/ui/controls/choice/codeEntries';
import { text } from 'tavrin-common/ui/kit/text';
import { technicianName } from '../technicianName';

/**
 * A flag that is left out counts as no, so a message alone gives a dialog with just Cancel and OK.
 */
export interface Confirmation {
  readonly message: string;
  /**
   * Confirming stays blocked until a technician is chosen.
   */
  readonly asksTechnician?: boolean;
  /**
   * Needs both a code and a text. The code proposes the text, which may be changed.
   */
  readonly asksReason?: boolean;
  /**
   * The dates start out as the planned ones and, unlike technician and reason, may be left alone.
   */
  readonly asksDates?: boolean;
  /** Yes goes back and drops time reports; No makes a plain change, which keeps them. */
  readonly offersPlainChange?: boolean;
}

/**
 * Each entry is a function, so texts and the feature switch are read when the question comes up
 * and not when the module loads. The keys matter too: a status added here also skips the time
 * picker in `changeTime`.
 */
const CONFIRMATIONS: Readonly<Record<string, () => Confirmation>> = {
  Deferred: () => ({
    message: text('MessageBox_DeferServiceAssignmentConfirmation'),
    asksReason: true,
    asksDates: true,
  }),
  Rejected: () => ({ message: text('MessageBox_RejectServiceAssignmentConfirmation'), asksReason: true }),
  ToBeReassigned: () => ({
    message: text('MessageBox_ReassignServiceAssignmentConfirmation'),
    asksTechnician: true,
    asksReason: true,
  }),
  // Resetting counts as a step back in both cases. The feature only adds the No, which turns that
  // off.
  Reset: () =>
    IsFeatureEnabled('EnhancedTimeReporting')
      ? { message: text('MessageBox_ResetServiceAssignmentTriConfirmation'), offersPlainChange: true }
      : { message: text('MessageBox_ResetServiceAssignmentConfirmation') },
};

/**
 * Only looks for the key and builds no message. The arrival with running labour time is not in the
 * table, so its time is asked for although it may be confirmed as well.
 */
export const isAlwaysConfirmed = (status: string): boolean => Object.hasOwn(CONFIRMATIONS, status);
/**
 * Undefined means that the status needs no question.
 */
export const confirmationOf = (status: string): Confirmation | undefined => CONFIRMATIONS[status]?.();

const SHORT_DATE_AND_TIME = 6;

/** The confirmation of going back to the arrival while labour time is running. */
export function confirmationOfRunning(report: ServiceAssignmentReportedTime): Confirmation {
  if (!IsFeatureEnabled('EnhancedTimeReporting')) return { message: '' };
  // The fallback text is left out. The values for the message follow in a fixed order: kind of
  // line, local start time, technician, with '' for a name that is not known.
  const message = text(
    'MessageBox_ArrivedServiceAssignmentConfirmation',
    undefined,
    convertLineTypeToStringDescription(report.TimeReportLineType),
    DateUtils.utcDateTimeToLocalDateTime(report.ActualStartDATE, SHORT_DATE_AND_TIME, '', true),
    technicianName(report.TechnicianCRMUserID) ?? '',
  );
  return { message, offersPlainChange: true };
}

/**
 * A line in the dialog's dropdowns for technicians and reason codes.
 */
export interface Entry {
  /**
   * Null belongs to the blank line. The dialog turns it into undefined, so a required field counts
   * as not filled in.
   */
  readonly value: string | null;
  readonly description: string;
  /** The reason text that a reason code brings along. */
  readonly text?: string;
}
/**
 * Stands first in both lists, so that a choice can be taken back.
 */
const BLANK: Entry = { value: null, description: '' };

/** The other technicians of the user's part of the organisation. */
export const technicianEntries = (): readonly Entry[] => [
  BLANK,
  ...(CRMUserLocalStorage.techniciansInOwnOrgAndChildUnits.get() ?? [])
    .filter(({ CRMUserID }) => !StringUtils.equalsIgnoreCase(CRMUserID, UserLocalStorage.getCrmUserId()))
    .map((technician) => ({ value: technician.CRMUserID, description: personName(technician) })),
];

/** The active reason codes, sorted by their texts. */
export function reasonEntries(codes: readonly EntityRecord[]): readonly Entry[] {
  // A code is kept only if its `Inactive` reads as 0; with "1" it is dropped.
  const active = codes.filter(({ Inactive }) => ParseUtils.parseInt(Inactive) === 0);
  // The reason's text is looked up again in the code's record by its key. Without a description it
  // is '', and the dialog then proposes nothing.
  const entries = codeEntries('ServiceAssignment.TransactionReasonCODE', active).map((entry) => ({
    ...entry,
    text: String(active.find(({ PrimaryKey }) => PrimaryKey === entry.value)?.Description ?? ''),
  }));
  return [BLANK, ...entries];
}
