// What goes with the rows of a child list: the data that they need, and the news for the header of the form.
import { CodeGroupActionCreator } from '../../../actions/CodeGroupActionCreator';
import { DetailActionCreator } from '../../../actions/DetailActionCreator';
import { InspectionTaskActionCreator } from '../../../actions/InspectionTaskActionCreator';
import { MiscCostReportingActionCreator } from '../../../actions/MiscCostReportingActionCreator';
import { ServiceLineActionCreator } from '../../../actions/ServiceLineActionCreator';
import { RowLinks } from '../../../common/constants';
import { IsFeatureEnabled } from '../../../common/facts/features';
import { getCodeGroupIDs, getValueFromFilterRow } from '../../../common/lists/rowValues';
import type { FilterLayoutResponse, FilterRow } from '../../../common/records/lists';
import { ParseUtils } from '../../../common/utils/ParseUtils';
import { DetailStore } from '../../../stores/DetailStore';
import { InspectionTaskStore } from '../../../stores/InspectionTaskStore';
import { NumberOfDecimalsStore } from '../../../stores/NumberOfDecimalsStore';
import { UNIT } from './inspection/inspectionTask';
import { isInspectionList, isMaterialList, isMeterList } from './listKind';

export interface LoadedList {
  readonly layout: FilterLayoutResponse;
  readonly rows: readonly FilterRow[];
}

/** The key of the assignment that the form shows; empty for any other record. */
export const openAssignmentId = (): string =>
  String(DetailStore.getCurrentEntities().ServiceAssignment?.PrimaryKey ?? '');

/** Tells the header which kind of list shows, so that it offers the right buttons. */
export function announceList({ layout }: LoadedList, filterGroupId: string, isEditable: boolean): void {
  if (isEditable && isInspectionList(layout)) DetailActionCreator.onInspectionListDisplayed(filterGroupId);
  else if (isMaterialList(layout)) {
    const check = DetailStore.getCurrentEntities().ServiceOrderHead?.WarrantyCheck;
    if (ParseUtils.parseWithDefault(check, undefined) !== 0) return;
    DetailActionCreator.onMaterialListDisplayed();
    void ServiceLineActionCreator.fetchItemWarrantyFromCache(openAssignmentId());
  } else if (isEditable && isMeterList(layout)) {
    if (IsFeatureEnabled('MandatoryMeterReading')) DetailActionCreator.onEquipmentMeterListDisplayed();
  } else {
    DetailActionCreator.onMaterialListRemoved();
    DetailActionCreator.onEquipmentMeterListRemoved();
  }
}

export function announceListRemoved(): void {
  DetailActionCreator.onInspectionListRemoved();
  DetailActionCreator.onMaterialListRemoved();
  DetailActionCreator.onEquipmentMeterListRemoved();
}

/** Asks the server how many decimals the quantities of costs may have. */
export async function loadDecimals({ layout, rows }: LoadedList): Promise<void> {
  if (layout.RowLink !== RowLinks.expense) return;
  NumberOfDecimalsStore.clearNumberOfDecimalsList();
  const products = rows.map((row) =>
    String(getValueFromFilterRow(layout, row, 'ServiceLine.ProductNo') ?? ''),
  );
  await Promise.all(
    [...new Set(products)].filter(Boolean).map(MiscCostReportingActionCreator.getNumberOfDecimals),
  );
}

/** Loads codes and units from the device into their stores. What fails is done without. */
export async function loadBaseDataOf(list: LoadedList): Promise<void> {
  const { layout } = list;
  const codeGroupIds = getCodeGroupIDs(layout);
  const unitGroupId = layout.ColumnList.find(({ ColumnName }) => ColumnName === UNIT)?.CodeGroupID;
  await Promise.all([
    codeGroupIds.length && CodeGroupActionCreator.getCodeGroupsFromDbForCardView(codeGroupIds),
    unitGroupId &&
      !InspectionTaskStore.hasDataForUnitOfMeasure() &&
      InspectionTaskActionCreator.fetchUnitOfMeasures(unitGroupId),
  ]);
}
