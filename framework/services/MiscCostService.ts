import type { EntityRecord } from '../common/records/uploads';
import type { ReadMode } from '../core/types';
import { WebAPIExecutor } from './WebAPIExecutor';

/** What the server knows of miscellaneous costs, beyond their records. */
export const MiscCostService = {
  /** Lists the assignment's `ServiceMiscCostLine` records that are not approved yet. */
  getPendingCostLines: (assignmentId: string, mode?: ReadMode): Promise<readonly EntityRecord[]> =>
    WebAPIExecutor.getList({
      urlResource: '/ServiceMiscCostLine/GetPending',
      data: { ServiceAssignmentID: assignmentId },
      zelk: { mode },
    }),
  /** Gives how many decimals a quantity of the product may have. */
  getNumberOfDecimals: (productNo: string): Promise<number> =>
    WebAPIExecutor.getRequest({
      urlResource: '/Product/GetNumberOfDecimals',
      data: { ProductNo: productNo },
    }),
};
