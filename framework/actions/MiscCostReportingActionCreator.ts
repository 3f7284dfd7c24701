import { MiscCostReportingAPI } from '../api/MiscCostReportingAPI';
import { dispatch } from '../common/dispatch/CommonDispatcher';
import { announce } from './announce';

/** Miscellaneous costs that are kept as service lines. */
export const MiscCostReportingActionCreator = {
  /** Loads into the store how many decimals a quantity of the product may have. A failure leaves that unknown. */
  getNumberOfDecimals: (productNo: string) =>
    announce(
      `MiscCostReportingActionCreator - Error on fetching Number of Decimals for product ${productNo}`,
      () => MiscCostReportingAPI.getNumberOfDecimals(productNo),
      (result) => dispatch('FETCH_NUMBER_OF_DECIMALS_DONE', { productNo, result }),
      () => dispatch('FETCH_NUMBER_OF_DECIMALS_DONE', {}),
    ),

  // The operations below announce no outcome of their own: a failure goes to the caller.
  fetchPendingServiceLineEntries: MiscCostReportingAPI.fetchPendingServiceLineEntries,
  submitServiceLineMiscCostForApproval: MiscCostReportingAPI.submitServiceLineMiscCostForApproval,
  hasFailedMiscCostTransaction: MiscCostReportingAPI.hasFailedMiscCostTransaction,
};
