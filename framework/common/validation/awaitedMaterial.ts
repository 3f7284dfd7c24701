import { ServiceLineStatus } from '../constants';
import { getString } from '../facts/texts';
import { ParseUtils } from '../utils/ParseUtils';

/** Requirements that the warehouse has not picked yet, whether stock is reserved for them or not. */
const AWAITED: readonly number[] = [ServiceLineStatus.ReqNotAlloc, ServiceLineStatus.ReqAlloc];

/** Whether a line of material still waits for the warehouse. Nothing of it can be reported before. */
export const isAwaited = (lineStatus: unknown): boolean => AWAITED.includes(ParseUtils.parseInt(lineStatus));

/** Says why awaited material cannot be reported, and who knows how it goes on. */
export const awaitedText = (...productNumbers: readonly unknown[]): string =>
  getString(
    'MessageBox_MaterialAwaited',
    'Still to come from the warehouse: {0}. Ask the office when it comes, or whether you can delete it.',
    productNumbers.join(', '),
  );
