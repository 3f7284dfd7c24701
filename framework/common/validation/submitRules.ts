/*
 * Checks a received line before it is sent. Errors and warnings are separate: an error covers a
 * receipt date in the future, a blank quantity or too many decimals, while a warning only points
 * out that more was reported than is open. Both work on the entity map of the dialog, and the
 * quantity is looked at only for tables that are received in parts.
 */
import { DateUtils } from '../dates/DateUtils';
import { DialogUtils } from '../dialogs/DialogUtils';
import { openQuantity } from '../entities/lineQuantities';
import { arrivalOf, isReceivedInParts } from '../entities/receipt';
import { getString } from '../facts/texts';
import type { DialogDefinition } from '../records/dialogs';
import type { EntityMap, EntityRecord } from '../records/uploads';
import { ParseUtils } from '../utils/ParseUtils';
import { StringUtils } from '../utils/StringUtils';

/** True for more decimals than allowed; without an allowance there is no limit. */
export function validateDecimalPlace(value: unknown, allowed: unknown): boolean {
  if (StringUtils.isNullOrEmpty(value) || StringUtils.isNullOrEmpty(allowed)) return false;
  // With one decimal allowed, 1.25 is too fine and 1.2 passes.
  return StringUtils.decimalPlaces(value) > ParseUtils.parseInt(allowed);
}

/** What is still expected of a line of an order or a package. */
export const expectedQuantity = (line: EntityRecord | undefined): number =>
  Math.max(
    0,
    ParseUtils.parseWithDefault(
      line?.RemainingQty,
      openQuantity(line?.Qty, line?.ReceivedQty),
      ParseUtils.parseFloat,
    ),
  );

/** More goods than were ordered can be right: the technician decides. */
export function checkWarningBeforeSubmit({
  entities,
  mainTableName,
}: {
  entities: EntityMap;
  mainTableName: string;
}): string | null {
  const line = entities[mainTableName];
  if (!line || !isReceivedInParts(mainTableName)) return null;
  // The open quantity never falls below 0, so on a line already received in full, any further
  // positive quantity brings the warning. With 6 open, reporting 6 is silent and 7 warns.
  const open = expectedQuantity(line);
  const received = ParseUtils.parseFloat(line.ReportQuantity);
  if (received <= open) return null;
  return getString(
    'Warning_ReportedQtyTooLarge',
    'The reported quantity is greater than the open quantity.',
    open,
    received,
  );
}

/** What stands against sending a line of an order or a package, or null. */
export function checkForErrorBeforeSubmit({
  dialog,
  entities,
  mainTableName,
}: {
  dialog: DialogDefinition;
  entities: EntityMap;
  mainTableName: string;
}): string | null {
  // The table that holds the receipt date is looked up from the main table; where there is none,
  // the date isn't checked.
  const arrival = arrivalOf(mainTableName);
  const error = arrival ? dateError(dialog, entities, arrival) : null;
  // A date error comes first and hides a quantity error until the date is corrected.
  if (error || !isReceivedInParts(mainTableName)) return error;
  return quantityError(entities[mainTableName], entities.Product);
}

function dateError(dialog: DialogDefinition, entities: EntityMap, table: string): string | null {
  const date = entities[table]?.TransactionDATE;
  // Text is read as UTC. Other values are taken as epoch time already and must be in the same unit
  // as the current time. A missing date becomes 0 and so is never in the future.
  const time = typeof date === 'string' ? DateUtils.utcDateTimeToEpochTime(date) : Number(date ?? 0);
  // Written as a negation so that a time that is not a number also passes, which "time <= now"
  // would not allow.
  if (!(time > DateUtils.nowToEpochTime())) return null;
  const label = DialogUtils.findColumnLabelFromDialog(dialog, table, ['TransactionDATE'])[
    `${table}.TransactionDATE`
  ];
  return `${label ?? ''} - ${getString('MessageBox_FutureDateNotAllowed', 'A future date is not allowed')}`;
}

function quantityError(line: EntityRecord | undefined, product: EntityRecord | undefined): string | null {
  const quantity = line?.ReportQuantity;
  if (StringUtils.isNullOrEmptyOrNULLString(quantity))
    return getString('MessageBox_CantBeBlank', "Can't be blank");
  // The allowance comes from the product; a line without one has no limit on decimals.
  const allowed = product?.NumberOfQuantityDecimals;
  return validateDecimalPlace(quantity, allowed)
    ? getString('MessageBox_QuantityInvalidOnDecimals', 'Invalid input value. Too many decimals.', allowed)
    : null;
}
