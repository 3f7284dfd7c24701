/*
 * Gathers the functions of the `time/` modules into one object, through which callers read,
 * create, save, approve and remove reported time. Many members are those functions themselves,
 * spread in or assigned under a name, so a change in a module shows here at once. The few wrappers
 * fill in what a caller should not have to know: the record name for a save, the transaction types
 * for a failure check, the current time for a default range. The object keeps no state of its own,
 * and where two spread modules export the same name, the later one wins.
 */
import { TransactionType } from '../common/constants';
import { DateUtils } from '../common/dates/DateUtils';
import { lengthOfTime } from '../common/dates/lengthOfTime';
import type { AssignmentStatusTime } from '../common/records/transactions';
import type { EntityUpload } from '../common/records/uploads';
import type { TransactionsOfOperation } from '../services/ViewTransactionService';
import { sendRecord } from './assignmentRecords';
import * as approval from './time/approval';
import * as autoReporting from './time/autoReporting';
import { keepReport } from './time/keepReport';
import * as listRows from './time/listRows';
import { createEntity, setDefaultValues } from './time/newReport';
import * as reports from './time/readReports';
import { deleteServiceAssignmentReportedTime, removeReport } from './time/removeReport';
import * as statusHistory from './time/statusHistory';
import { defaultLaborTime, defaultTravelTime, type TimeRange } from './time/timeRanges';
import * as timeValues from './time/timeValues';
import { hasFailedTransaction } from './transactions/failedTransactions';

type Times = readonly AssignmentStatusTime[];

const { AddTimeTransaction, UpdateTimeTransaction, DeleteTimeTransaction } = TransactionType;

/** The labour and travel time that technicians report on an assignment. The rules stand in `time/`. */
export const ServiceAssignmentReportedTimeAPI = {
  fetchServiceAssignmentReportedTimeEntries: reports.fetchServiceAssignmentReportedTimeEntries,
  fetchPendingServiceAssignmentReportedTimeEntries: reports.fetchPendingServiceAssignmentReportedTimeEntries,
  ...statusHistory,

  createEntity,

  /** Saves the change and queues its report. */
  saveEntity: (change: EntityUpload): Promise<void> => sendRecord(reports.REPORT, change),
  entityRemove: removeReport,
  ...autoReporting,
  ...approval,

  // Passes the three kinds of time transaction along with the query, so adding, changing and
  // deleting a report all count in the one answer.
  hasFailedTimeReportTransaction: (query: TransactionsOfOperation): Promise<boolean> =>
    hasFailedTransaction([AddTimeTransaction, UpdateTimeTransaction, DeleteTimeTransaction], query),

  ...timeValues,
  ...listRows,

  // This app uses nothing of what follows.
  getTotalTimeDisplay: lengthOfTime,
  getEnhancedTotalTimeDisplay: lengthOfTime,
  getServiceAssignmentReportedTimeFromServer: reports.getServiceAssignmentReportedTimeFromServer,
  getServiceAssignmentReportedTimeFromCache: reports.getServiceAssignmentReportedTimeFromCache,
  getIncompleteTimeReportFromCache: reports.getIncompleteTimeReportFromCache,
  setDefaultValues,
  // Reads the clock at each call, so the same status times can give another range later on.
  setDefaultLaborTime: (times: Times): TimeRange =>
    defaultLaborTime(times, DateUtils.nowToEpochTimeZeroSec()),
  // Takes the current time in the same way, but applies the rule for travel.
  setDefaultTravelTime: (times: Times): TimeRange =>
    defaultTravelTime(times, DateUtils.nowToEpochTimeZeroSec()),
  saveCacheAutoTimeReport: keepReport,
  deleteServiceAssignmentReportedTime,
  compareValues: listRows.compareListValues,
};
