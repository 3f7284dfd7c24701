// Goods that were received on a line of an order or a package.

import { ViewTransactionService } from '../../../services/ViewTransactionService';
import { EntityAPI, packageLine } from '../../EntityAPI';
import { anyRecord } from './anyRecord';
import { correctRecord, type Kind, type Kinds } from './Kind';

/**
 * Stands after the spread of `anyRecord` in both order lines, so it replaces an `update` that the
 * spread may bring; put before it, it could be overridden.
 */
const updateLine: Kind['update'] = (change) => EntityAPI.updateEntityMainOnly(change, true);

export const receipts: Kinds = {
  PurchaseOrderLine: {
    ...anyRecord,
    update: updateLine,
    corrections: { ChangePOLine: correctRecord('ChangePOLine', 'PurchaseOrderLine') },
  },
  DistributionOrderLine: {
    ...anyRecord,
    update: updateLine,
    corrections: { AddDOLine: correctRecord('ChangeDOLine', 'DistributionOrderLine') },
  },
  PackageLine: {
    send: (change) => EntityAPI.updatePackageLineOnly(change),
    // `sendChange` takes `send` and `sendingAtOnce` takes `update`; the extra `true` is what sets
    // the two calls apart.
    update: (change) => EntityAPI.updatePackageLineOnly(change, true),
    corrections: {
      AddPackageLine: {
        tables: ['DistributionOrderLine'],
        // The record comes from DistributionOrderLine, so it passes through `packageLine` before
        // it is handed on under the name AddPackageLine.
        correct: (requestId) => (record, queue) =>
          ViewTransactionService.editFailedTransactions(
            requestId,
            'AddPackageLine',
            packageLine(record),
            queue,
          ),
      },
    },
  },
};
