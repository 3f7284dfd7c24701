// What has become of the goods that were received last on an order's line, beside which the next ones are entered.
import { sumOfQuantities } from 'tavrin-common/common/entities/lineQuantities';
import type { EntityMap, LastReceipt } from 'tavrin-common/common/records/uploads';
import { expectedQuantity } from 'tavrin-common/common/validation/submitRules';
import { DetailStore } from 'tavrin-common/stores/DetailStore';
import { text } from 'tavrin-common/ui/kit/text';

/**
 * Reads the last receipt of the open form. A quantity that is typed already means what it meant then, though the last receipt may
 * have left since, or its refusal have come.
 */
export function readLastReceipt(table: string, loaded: EntityMap): LastReceipt | undefined {
  const column = `${table}.ReportQuantity`;
  const [before, now] = [DetailStore.getValueBefore(column), loaded[table]?.ReportQuantity].map(Number);
  const isTyped = column in DetailStore.getDeltaEntityData();
  if (isTyped && before && !now) return { quantity: before, state: 'HERE' };
  if (isTyped && now && !before) return { quantity: now, state: 'LEFT' };
  return DetailStore.getReading().lastReceipt;
}

/** The open form, as far as it has a receipt. */
interface ReceiptForm {
  readonly table: string;
  readonly loaded: EntityMap;
  readonly isEditMode: boolean;
  readonly lastReceipt?: LastReceipt;
}

/** Says what has become of the last receipt, and what the next quantity means beside it; '' where it stands there to be read. */
export function lastReceiptText({ lastReceipt, table, loaded, isEditMode }: ReceiptForm): string {
  const { quantity = 0, state } = lastReceipt ?? {};
  if (state === 'LEFT')
    return text(
      'Label_ReceiptUncounted',
      'Your last receipt of {0} is entered, and not counted here yet. Enter only what has come since.',
      quantity,
    );
  if (state === 'COUNTED' && quantity)
    return text('Label_ReceiptCounted', 'Your last receipt of {0} is counted already.', quantity);
  if (!isEditMode) return '';
  if (state === 'UNREAD')
    return text(
      'Label_ReceiptUnread',
      'An earlier receipt was refused. You can correct it once you are online. Enter only what has come since.',
    );
  if (state === 'REFUSED' && table !== 'PackageLine')
    return text(
      'Label_ReceiptRefused',
      'This corrects your refused receipt of {0}. If more has come since, enter that afterwards.',
      quantity,
    );
  if (state !== 'HERE') return '';
  if (table === 'PackageLine')
    return text('Label_PackageReceived', '{0} is entered already, which is the whole package.', quantity);
  const oneMore = sumOfQuantities(quantity, 1);
  return oneMore > expectedQuantity(loaded[table])
    ? text('Label_AllReceivedBefore', '{0} is entered already. Another number takes its place.', quantity)
    : text('Label_ReceivedBefore', '{0} is entered already. Received 1 more? Enter {1}.', quantity, oneMore);
}
