import type { EntityRecord } from '../common/records/uploads';
import { WebAPIExecutor } from './WebAPIExecutor';

/** What the server knows of miscellaneous costs, beyond their records. */
export const MiscCostService = {
  /** Lists the assignment's `ServiceMiscCostLine` records that are not approved yet. */
  getPendingCostLines: (assignmentId: string): Promise<readonly EntityRecord[]> =>
    WebAPIExecutor.getRequest({
      urlResource: '/ServiceMiscCostLine/GetPending',
      data: { ServiceAssignmentID: assignmentId },
    }),
  /** Gives how many decimals a quantity of the product may have. */
  getNumberOfDecimals: (productNo: string): Promise<number> =>
    WebAPIExecutor.getRequest({
      urlResource: '/Product/GetNumberOfDecimals',
      data: { ProductNo: productNo },
    }),
};
