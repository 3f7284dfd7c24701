// Time and costs that the back office has refused are mended in the transaction manager before the work is left.
import { MiscCostReportingActionCreator } from 'tavrin-common/actions/MiscCostReportingActionCreator';
import { ServiceAssignmentReportedTimeActionCreator as TimeReports } from 'tavrin-common/actions/ServiceAssignmentReportedTimeActionCreator';
import { IsFeatureEnabled } from 'tavrin-common/common/facts/features';
import { operationOf } from './assignmentRecord';
import { type Check, logFailure, tolerant } from './CheckRun';

/**
 * Sets its flag when the operation has a failed time report transaction. The operation is looked
 * up outside the catch, so a rejection there reaches the caller, while one from the transaction
 * query goes to the log handler.
 */
export const failedTimeReports: Check = async ({ flags, ...asked }) => {
  if (!IsFeatureEnabled('EnhancedTimeReporting')) return;
  const operation = await operationOf(asked);
  const hasFailed = await TimeReports.hasFailedTimeReportTransaction(operation).catch(
    logFailure('checkFailedTimeReportRequest', 'Checking of Failed Time Report Request fails:'),
  );
  if (hasFailed) flags.add('HAS_FAILED_TIME_REQUEST');
};

/**
 * Unlike in failedTimeReports, the operation lookup and the query both run inside the function
 * given to tolerant, so a rejection from either ends up with that wrapper.
 */
export const failedCosts = tolerant(
  'checkFailedMiscCostRequest',
  'Checking of Failed MiscCost Request fails:',
  async ({ flags, ...asked }) => {
    if (!IsFeatureEnabled('MiscCostReporting')) return;
    if (await MiscCostReportingActionCreator.hasFailedMiscCostTransaction(await operationOf(asked)))
      flags.add('HAS_FAILED_MISC_COST_REQUEST');
  },
);
