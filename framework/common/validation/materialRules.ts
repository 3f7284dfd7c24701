/*
 * Checks quantities and warehouses of material lines and answers with a message, or null when
 * nothing stands against the input. The form's check runs the warehouse test first, then the test
 * shared with lists, then its own comparison with the picked quantity, and stops at the first
 * message. The list's warning sends pick list lines to that same shared test and compares other
 * stock lines with the ordered quantity.
 */
import { ServiceLineStatus, ServiceLineTypes } from '../constants';
import { isOrderedBack } from '../entities/lineQuantities';
import { getString } from '../facts/texts';
import { getValueFromFilterRow } from '../lists/rowValues';
import type { FilterLayoutResponse, FilterRow } from '../records/lists';
import type { ColumnOf } from '../records/tables';
import { ParseUtils } from '../utils/ParseUtils';
import { StringUtils } from '../utils/StringUtils';
import { writtenNumber } from '../utils/writtenNumber';
import { ISSUED_BY_PICK_LIST } from './awaitedMaterial';
import { readPartUse, usedWith } from './usedQuantity';

type Quantity = number | string | null | undefined;

const STOCK_LINES: readonly number[] = [
  ServiceLineTypes.Material_LineType_0,
  ServiceLineTypes.Material_LineType_1,
  ServiceLineTypes.Material_LineType_2,
  ServiceLineTypes.Material_LineType_3,
];
/**
 * Both conditions must hold: a line with the pick list method but another status isn't held to the
 * picked quantity by this test.
 */
const isPickList = (issueMethod: unknown, lineStatus: unknown): boolean =>
  ParseUtils.parseInt(issueMethod) === ISSUED_BY_PICK_LIST &&
  ParseUtils.parseInt(lineStatus) === ServiceLineStatus.ReqPickList;

/** Goods of a distribution order come from another warehouse than the one that they go to. */
export function checkIfFromWarehouseValid(
  warehouseId: string | null | undefined,
  fromWarehouseId: string | null | undefined,
): boolean {
  // A missing source warehouse is refused as well, and ids that differ only in case count as the
  // same warehouse.
  return (
    !StringUtils.isNullOrEmptyOrNULLString(fromWarehouseId) &&
    !StringUtils.equalsIgnoreCase(warehouseId, fromWarehouseId)
  );
}

/** Tests what was typed into a list; `validateMaterial` has a message of its own for the numbers of a form. */
export function validateUsedQtyMaterial(line: {
  issueMethod?: unknown;
  lineStatus?: unknown;
  usedQty: Quantity;
  reportedPickQty?: Quantity;
  /** What the browser says of a text that is no number. */
  validationMessage?: string | null;
}): string | null {
  const { usedQty, reportedPickQty } = line;
  // A value that is already a number passes without a comparison, so a caller that wants the pick
  // limit applied has to hand over text.
  if (typeof usedQty === 'number') return null;
  if (StringUtils.isNullOrEmptyOrNULLStringWithTrim(usedQty)) {
    return line.validationMessage
      ? getString('ToolTip_PleaseSpecifyANumber', 'Please specify a valid number')
      : null;
  }
  // The sign is dropped before comparing, so a return is limited like a use: with 5 picked, "-6"
  // is too much and "-5" is not. Without a picked quantity there is no limit.
  const isTooMuch =
    !StringUtils.isNullOrEmpty(reportedPickQty) &&
    isPickList(line.issueMethod, line.lineStatus) &&
    Math.abs(ParseUtils.parseFloat(usedQty)) > ParseUtils.parseFloat(reportedPickQty);
  return isTooMuch
    ? getString(
        'MessageBox_UsedQtyGreaterThanReportedPickQty',
        undefined,
        ...[usedQty, reportedPickQty].map(writtenNumber),
      )
    : null;
}

/** What stands against saving a material line, or null. */
export function validateMaterial(line: {
  issueMethod: unknown;
  lineType: unknown;
  lineStatus: unknown;
  serviceLineWarehouseId?: string | null;
  serviceLineAddressFromWarehouseId?: string | null;
  usedQty: Quantity;
  reportedPickQty?: Quantity;
  reportedPickQtyisForChecking?: boolean;
  isSerializedItem?: boolean;
}): string | null {
  if (line.isSerializedItem) return getString('MessageBox_OnlyOneForLotControlledMaterial');
  const isDistributed = ParseUtils.parseInt(line.lineType) === ServiceLineTypes.Material_LineType_3;
  const { serviceLineWarehouseId: to, serviceLineAddressFromWarehouseId: from } = line;
  if (isDistributed && !checkIfFromWarehouseValid(to, from)) return getString('MessageBox_DOWarehouseCheck');
  // Has to come before the comparison below, so that text that is no number gets its own message
  // instead of being compared.
  const ofUsedQty = validateUsedQtyMaterial(line);
  if (ofUsedQty) return ofUsedQty;
  // Covers quantities given as numbers, which the shared test lets through, and does so only when
  // the caller asks for it. The sign counts here: with 5 picked, 6 is refused and -6 passes.
  return line.reportedPickQtyisForChecking &&
    ParseUtils.parseFloat(line.usedQty) > ParseUtils.parseFloat(line.reportedPickQty)
    ? getString(
        'MessageBox_UsedQtyCannotBeGreaterThanReportedPickQty',
        'Used quantity can not be greater than the reported pick quantity.',
        ...[line.usedQty, line.reportedPickQty].map(writtenNumber),
      )
    : null;
}

/** What the technician should know about the quantity typed into a stock line of a list, or null. */
export function checkServiceLineWarningUsingFilter(
  layout: FilterLayoutResponse,
  row: FilterRow,
  typedQty: Quantity,
): string | null {
  // Columns are read through the layout, since a row's values can't be addressed by column name
  // alone.
  const read = (column: ColumnOf<'ServiceLine'>): unknown =>
    getValueFromFilterRow(layout, row, `ServiceLine.${column}`);
  const numberOf = (column: ColumnOf<'ServiceLine'>): number => ParseUtils.parseFloat(read(column));
  const [lineType, lineStatus, issueMethod] = (['LineType', 'LineStatus', 'IssueMethod'] as const).map(
    numberOf,
  );
  // Other kinds of line get no warning, whatever was typed.
  if (!STOCK_LINES.includes(lineType ?? 0)) return null;

  if (isPickList(issueMethod, lineStatus)) {
    const reportedPickQty = read('ReportedPickQty') as Quantity;
    // The typed quantity is turned into text on purpose: as the number 7 it would pass unchecked,
    // as "7" it is compared with the picked quantity. An empty entry gives no message, because no
    // browser message is passed along.
    return validateUsedQtyMaterial({
      issueMethod,
      lineStatus,
      usedQty: String(typedQty ?? ''),
      reportedPickQty,
    });
  }
  const usedQty = ParseUtils.parseFloat(typedQty);
  const isPlain = lineType === ServiceLineTypes.Material_LineType_0;
  // Tested before the limit, so a positive quantity on a closed line is announced as a return and
  // never as too large.
  if (
    isOrderedBack({ LineType: lineType, Qty: read('Qty') }) ||
    (lineStatus === ServiceLineStatus.Closed && usedQty > 0)
  ) {
    return getString('MessageBox_ItemReturned', 'Quantity specified will be returned.');
  }
  // Lines with the pick list method and this status have already returned above, so the status
  // alone here means a line with another issue method.
  const hasLimit =
    lineStatus === ServiceLineStatus.ReqPickList || (isPlain && issueMethod !== ISSUED_BY_PICK_LIST);
  // The typed quantity is the lower bound: with 7 typed against an ordered 5, the line is over the
  // limit even if the combined use comes out smaller. The message names the larger figure.
  const mostUsed = Math.max(usedQty, usedWith(readPartUse(layout, row), usedQty));
  if (!hasLimit || mostUsed <= numberOf('Qty')) return null;
  const refused = getString('MessageBox_UsedQtyTooLarge', undefined, mostUsed, numberOf('Qty'));
  // The form asks, and takes it.
  return `${refused} ${getString('MessageBox_ReportMoreInForm', 'If it is right, press "Cancel", open the part and enter it there.')}`;
}
