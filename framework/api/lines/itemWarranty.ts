// Whether the product of a material line is sent back under warranty. Lists hear of it as FETCH_ITEM_WARRANTY_DONE.
import type { WarrantyFlag } from '../../common/cache/itemWarranty';
import { LocalCache } from '../../common/cache/LocalCache';
import { LoggerUtils } from '../../common/device/LoggerUtils';
import { dispatch } from '../../common/dispatch/CommonDispatcher';
import { StringUtils } from '../../common/utils/StringUtils';
import { TransactionService } from '../../services/TransactionService';

export interface WarrantyLine {
  readonly serviceLineID: string;
  readonly productID: string;
}

/** The name by which a flag is known: it counts for the line with this part, and no longer once the line has another one. */
export const flagNameOf = ({ serviceLineID, productID }: WarrantyLine): string =>
  `${serviceLineID} ${productID}`.toUpperCase();

const [NOT_RETURNED, RETURNED, ASKED, FAILED] = [0, 1, 2, 3] as const;

/**
 * Announces the lines' flags and keeps those that are answers: a question that was open when the app was closed is asked
 * again, and so are flags that cannot be kept.
 */
async function setFlags(
  ServiceAssignmentID: string,
  lines: readonly WarrantyLine[],
  flagOf: (line: WarrantyLine) => WarrantyFlag,
): Promise<void> {
  const rows = lines.map((line) => ({
    ServiceLineID: flagNameOf(line),
    ServiceAssignmentID,
    WarrantyFlag: flagOf(line),
  }));
  dispatch(
    'FETCH_ITEM_WARRANTY_DONE',
    Object.fromEntries(rows.map((row) => [row.ServiceLineID, row.WarrantyFlag])),
  );
  const answers = rows.filter(({ WarrantyFlag }) => WarrantyFlag !== ASKED);
  if (!answers.length) return;
  await LocalCache.insertReplaceItemWarrantyContent(answers).catch((error: unknown) =>
    LoggerUtils.logZelkError(
      '[ServiceLineAPI - fetchItemWarrantyFromNetwork] The flags are not kept:',
      error,
    ),
  );
}

/** Marks the lines as asked for, asks the server, and sets their flags by its answer. Never rejects. */
export async function fetchItemWarrantyFromNetwork(
  assignmentId: string,
  lines: readonly WarrantyLine[],
): Promise<void> {
  if (!lines.length) return;
  await setFlags(assignmentId, lines, () => ASKED);
  try {
    const productIds = [...new Set(lines.map(({ productID }) => productID))];
    const products = await TransactionService.getItemWarrantyByAssignment(assignmentId, productIds);
    await setFlags(assignmentId, lines, ({ productID }) => {
      const product = products.find(({ ProductID }) => StringUtils.equalsIgnoreCase(ProductID, productID));
      if (!product) throw new Error(`The server says nothing of the product ${productID}`);
      return product.ReturnProcessing ? RETURNED : NOT_RETURNED;
    });
  } catch (error) {
    await setFlags(assignmentId, lines, () => FAILED);
    dispatch('FETCH_ITEM_WARRANTY_FAILED', { error });
  }
}

/** Announces the flags that the device has kept; nothing when they cannot be read. */
export async function fetchItemWarrantyFromCache(assignmentId: string): Promise<void> {
  const flags = await LocalCache.retrieveItemWarrantyByServiceAssignment(assignmentId).catch(() => null);
  if (flags) dispatch('FETCH_ITEM_WARRANTY_DONE', flags);
}
