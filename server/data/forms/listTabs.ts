/*
 * Lays out the tabs that show an assignment's lists, in the order of the array. Tabs that depend
 * on a switch carry an isThere, and where two ways of reporting exclude each other, their
 * conditions are opposites, so one way is there whatever the switch says. Where a tab needs a
 * known id, it is written after the spread of tabOf, so that it wins over one from there.
 */
import { DialogGroupIDs } from 'tavrin-common/common/constants/ids';
import { browseList, editableList, list, serviceHistory, tabOf } from '../../forms/fields';
import type { Group } from '../../forms/formXml';
import { listsOfAssignment as lists } from '../lists/ofAssignment';
import { listsOfFeatures } from '../lists/ofFeatures';
import { vanStock } from '../lists/stock';

/**
 * These lists serve the tabs that a switch turns on or off.
 */
const { costRecords, labour, travel } = listsOfFeatures;
/**
 * Inspection and safety tasks are edited in the same column of the same table.
 */
const REPORTED_VALUE = 'ServiceAssignmentElementValue.ReportedValue';

/**
 * Both cost tabs have the list name 'Expenses' and the same id, and differ in the table whose
 * quantity and price are edited. They may therefore never be there together, which their opposite
 * conditions on one switch ensure.
 */
const costsOf = (table: string, costs: { id: string }): Group => ({
  ...tabOf('Costs', editableList('Expenses', 'Costs', costs, [`${table}.UsedQty`, `${table}.SalesPrice`])),
  id: DialogGroupIDs.MISC_COSTS,
});

/** The tabs of an assignment that hold its lists. Clients remember the first list of each kind: have only one. */
export const listTabs: readonly Group[] = [
  // What the office wants known before the visit.
  tabOf(
    'Office notes',
    list('OrderNotes', 'Order notes', lists.orderNotes),
    list('EquipmentNotes', 'Equipment notes', lists.equipmentNotes),
  ),
  {
    ...tabOf('Time', list('TimeReports', 'Time', lists.time)),
    // On gives the single tab "Time"; off gives "Labor" and "Travel" in its place.
    isThere: (isOn) => isOn('EnhancedTimeReporting'),
  },
  { ...tabOf('Labor', list('Labor', 'Labor', labour)), isThere: (isOn) => !isOn('EnhancedTimeReporting') },
  { ...tabOf('Travel', list('Travel', 'Travel', travel)), isThere: (isOn) => !isOn('EnhancedTimeReporting') },
  tabOf(
    'Material',
    editableList(
      'Material',
      'Material',
      lists.material,
      ['ServiceLine.UsedQty'],
      'ServiceLine.QtyBasicUnitCODE',
    ),
  ),
  { ...costsOf('ServiceLine', lists.costs), isThere: (isOn) => !isOn('UseTkw402MiForMiscCost') },
  { ...costsOf('ServiceMiscCostLine', costRecords), isThere: (isOn) => isOn('UseTkw402MiForMiscCost') },
  {
    ...tabOf(
      'Meters',
      editableList('MeterReadings', 'Meters', lists.meters, ['EquipmentMeter.LastMeterReadingValue']),
    ),
    id: DialogGroupIDs.METER_READINGS,
  },
  {
    ...tabOf(
      'Readings of parts',
      editableList('AsBuiltMeterReadings', 'Readings of parts', lists.asBuiltMeters, [
        'AsBuiltStructureMeters.LastMeterReadingValue',
      ]),
    ),
    id: DialogGroupIDs.AS_BUILT_METER_READINGS,
  },
  {
    ...tabOf(
      'Inspection',
      editableList('InspectionTasks', 'Inspection tasks', lists.inspection, [REPORTED_VALUE]),
    ),
    id: DialogGroupIDs.INSPECTION_TASKS,
  },
  // Clients show this list in the safety check, not as a tab.
  {
    ...tabOf(
      'Safety check',
      editableList(
        'SafetyTasks',
        'Safety tasks',
        lists.safety,
        [REPORTED_VALUE, 'ServiceAssignmentElementValue.Remark'],
        'ServiceAssignmentElementValue.UnitCODE',
      ),
    ),
    // The group "Safety check" of the form "Inspection task" hangs on this switch too. Change both
    // together, or the list and the inputs for its rows would part.
    isThere: (isOn) => isOn('AllowRemarksAgainstSafetyCheckTasks'),
  },
  tabOf('Status log', list('SafetyLog', 'Status log', lists.log)),
  tabOf(
    'History',
    list('History', 'Earlier jobs, as planned', lists.history),
    serviceHistory('ServiceHistory', 'Service history: what was done'),
  ),
  tabOf(
    'In the van',
    browseList('VanStock', 'In the van', vanStock, 'Navigation_VanInventory', 'Label_VanWarehouse'),
  ),
];
