// The fields of the list row that stands beside a record.
import {
  ServiceAssignmentReportedTimeLineTypes,
  ServiceLineMiscCostStatuses,
  TableIDs,
} from 'tavrin-common/common/constants';
import { IsFeatureEnabled } from 'tavrin-common/common/facts/features';
import { getValueFromFilterRow } from 'tavrin-common/common/lists/rowValues';
import type { FilterColumn, LayoutAndContent } from 'tavrin-common/common/records/lists';
import type { ColumnName } from 'tavrin-common/common/records/tables';
import type { EntityRecord } from 'tavrin-common/common/records/uploads';
import { ParseUtils } from 'tavrin-common/common/utils/ParseUtils';
import { StringUtils } from 'tavrin-common/common/utils/StringUtils';
import { cellText, textInRow } from 'tavrin-common/ui/lists/cards/cardOf';
import type { CardTexts } from 'tavrin-common/ui/lists/rowTypes';
import { StatusFlowLocalStorage } from '../../base/state/StatusFlowLocalStorage';

export type Field = FilterColumn & { readonly Value?: unknown };
export type Codes = readonly EntityRecord[];

export const isOfTable = ({ Layout }: LayoutAndContent, tableId: string): boolean =>
  Layout.MainTableID.toUpperCase() === tableId;

/** A column's value in the first row as a text, whether it is visible or not. */
export const rawText = ({ Layout, Content }: LayoutAndContent, column: ColumnName): string =>
  String(getValueFromFilterRow(Layout, Content?.FilterRow[0], column) ?? '');

/** Joins the texts that are not empty: "PUMP-70 | P-7". */
export const joined = (texts: readonly unknown[]): string =>
  texts.filter((one) => (one ?? '') !== '').join(' | ');

/** The first row's visible fields in the layout's order, but for those that are left out. */
export function visibleFields({ Layout, Content }: LayoutAndContent, leftOut: readonly string[]): Field[] {
  return (Content?.FilterRow[0]?.Row ?? [])
    .flatMap(({ ColumnOrder, Value }) => {
      const column = Layout.ColumnList.find((one) => one.ColumnOrder === ColumnOrder);
      return column?.Hidden === 0 && !leftOut.includes(column.ColumnName) ? { ...column, Value } : [];
    })
    .sort((a, b) => a.ColumnOrder - b.ColumnOrder);
}

/** The fields of the panel. The status button and the sub-header show the others. */
export const panelFields = (list: LayoutAndContent): Field[] =>
  visibleFields(list, [
    'ServiceAssignment.NumberOfTransactionErrors',
    'ORREXResponseTable.ResponseErrorMessage',
    'ServiceAssignmentElement.Status',
    'ServiceAssignment.AssignmentPlannedStartDATE',
  ]);

/** What turns a field's value into words. A code whose group has no record among `codes` is empty. */
function textsOf({ CodeGroupID }: Field, codes: Codes | undefined): CardTexts {
  const group = CodeGroupID ?? '';
  const ofGroup = codes?.filter(({ Codegroupid }) =>
    StringUtils.equalsIgnoreCase(String(Codegroupid), group),
  );
  return {
    statusList: StatusFlowLocalStorage.getStatusNames(),
    codeGroups: ofGroup && { [group]: ofGroup },
  };
}
export const fieldText = (field: Field, codes: Codes | undefined): string =>
  cellText(field, field.Value, textsOf(field, codes));

const { LaborByHours, LaborByStartStop, TravelByHours, TravelByStartStop } =
  ServiceAssignmentReportedTimeLineTypes;
const HOURS = [
  'ServiceAssignmentReportedTime.TravelTimeHrs',
  'ServiceAssignmentReportedTime.LaborRunTimeHrs',
];
const CLOCK = [
  'ServiceAssignmentReportedTime.ActualStartDATE',
  'ServiceAssignmentReportedTime.ActualFinishDATE',
];
/** The columns that mean nothing in a time report, by its line type. */
const UNUSED: Readonly<Partial<Record<number, readonly string[]>>> = {
  [LaborByStartStop]: HOURS,
  [TravelByStartStop]: HOURS,
  [LaborByHours]: CLOCK,
  [TravelByHours]: CLOCK,
};

function shownValue(list: LayoutAndContent, { ColumnName, Value }: Field): unknown {
  if (isOfTable(list, TableIDs.ServiceAssignmentReportedTime)) {
    const lineType = ParseUtils.parseInt(rawText(list, 'ServiceAssignmentReportedTime.TimeReportLineType'));
    return UNUSED[lineType]?.includes(ColumnName) ? null : Value;
  }
  const isCostStatus =
    ColumnName === 'ServiceMiscCostLine.MiscCostStatus' &&
    isOfTable(list, TableIDs.ServiceMiscCostLine) &&
    IsFeatureEnabled('UseTkw402MiForMiscCost');
  return isCostStatus ? Value || ServiceLineMiscCostStatuses.Draft : Value;
}

/** The lines of a record that is no assignment. Its first field stands in the sub-header. */
export const plainLines = (list: LayoutAndContent, codes: Codes | undefined) =>
  panelFields(list)
    .slice(1)
    .map((field) => ({
      order: field.ColumnOrder,
      caption: field.Caption,
      text: textInRow(
        list.Layout,
        list.Content?.FilterRow[0],
        field,
        shownValue(list, field),
        textsOf(field, codes),
      ),
    }));
