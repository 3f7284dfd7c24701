/*
 * Holds the short forms for costs, meter readings, inspection tasks and the exchange of parts,
 * mostly with a single section per tab. The identifying fields of a meter or task are read-only,
 * and the technician fills in the value. On the cost form the item is picked, and its number and
 * price are copied into the line, where the price can still be changed. Removing and installing a
 * part come from one map over two group ids: the part and its serial number are read-only when it
 * is removed, and mandatory when it is installed.
 */
import { DialogGroupIDs, EMPTY_GUID } from 'tavrin-common/common/constants/ids';
import {
  choice,
  dateTime,
  decimalNumber,
  longText,
  mandatory,
  picked,
  readOnly,
  reporter,
  rowChoice,
  text,
} from '../../forms/fields';
import type { Field, Form, Section } from '../../forms/formXml';
import { rules } from '../../forms/rules';
import { codeGroups } from '../codes';
import { costs } from '../products';
import { EQUIPMENT_STATUSES } from './baseData';

/**
 * Wraps the fields in a list of one section, as a group wants a list even for one. The section
 * gets no id, so a trigger that hides sections by id, as the line form has, could not name it. Use
 * a written-out section where that is needed.
 */
const one = (title: string, ...fields: readonly Field[]): readonly Section[] => [{ title, fields }];

/**
 * The options do not come from a code group, as they do for the other choices here: EMPTY_GUID
 * stands in that place and the Browse rule supplies the rows. It offers the values that belong to
 * the task's ServiceCheckListResult, shows their description and stores their ExpectedValue. Both
 * tabs of the inspection form hold this same object, so a change made for one of them reaches the
 * other as well.
 */
const reportedValue = choice(
  'ServiceAssignmentElementValue.ReportedValue',
  'Result',
  EMPTY_GUID,
  rules('Browse', {
    Tbl: 'ServiceCheckListResultValue',
    Col: ['ServiceCheckListResultValue.Description'],
    Pk: 'ServiceCheckListResultValue.ExpectedValue',
    Ftr: 'ServiceCheckListResultValue.ServiceCheckListResultID=ServiceCheckListResult.PrimaryKey',
  }),
);

/** The smaller forms of what a technician reports on an assignment. */
export const reportForms: readonly Form[] = [
  {
    name: 'Cost',
    mainTable: 'ServiceMiscCostLine',
    subTables: ['Product', 'ServiceAssignment'],
    groups: [
      {
        title: 'Cost',
        sections: one(
          'Cost',
          picked(
            'ServiceMiscCostLine.ProductID',
            'Item number',
            {
              Tbl: 'Product',
              Col: 'Product.ProductNo',
              Pk: 'Product.PrimaryKey',
              Ftr: `Product.ProductGroupID=${costs}`,
              SetVal: [
                'Product.ProductNo=ServiceMiscCostLine.ProductNo',
                'Product.SalesPrice=ServiceMiscCostLine.SalesPrice',
              ],
            },
            mandatory,
          ),
          decimalNumber('ServiceMiscCostLine.UsedQty', 'Quantity', mandatory),
          decimalNumber('ServiceMiscCostLine.SalesPrice', 'Price per unit in EUR'),
          choice('ServiceMiscCostLine.MiscCostStatus', 'Status', codeGroups.costStatus, readOnly),
          longText('ServiceMiscCostLine.Remark', 'Remark'),
        ),
      },
    ],
  },
  {
    name: 'Meter',
    mainTable: 'EquipmentMeter',
    subTables: ['MeterIdentifierExtended', 'Equipment'],
    groups: [
      {
        title: 'Meter',
        sections: one(
          'Reading',
          text('EquipmentMeter.MeterIdentifier', 'Meter', readOnly),
          decimalNumber('EquipmentMeter.LastMeterReadingValue', 'Reading', mandatory),
          dateTime('EquipmentMeter.LastMeterReadingDATE', 'Read on'),
        ),
      },
    ],
  },
  {
    name: 'Meter of a part',
    mainTable: 'AsBuiltStructureMeters',
    subTables: ['MeterIdentifierExtended', 'Equipment'],
    groups: [
      {
        title: 'Meter',
        sections: one(
          'Reading',
          text('AsBuiltStructureMeters.Position', 'Position', readOnly),
          text('AsBuiltStructureMeters.MeterIdentifier', 'Meter', readOnly),
          decimalNumber('AsBuiltStructureMeters.LastMeterReadingValue', 'Reading', mandatory),
        ),
      },
    ],
  },
  {
    name: 'Inspection task',
    mainTable: 'ServiceAssignmentElementValue',
    subTables: ['ServiceCheckListTask', 'ServiceCheckListResult'],
    groups: [
      {
        id: DialogGroupIDs.INSPECTION_TASKS,
        title: 'Task',
        sections: one(
          '',
          text('ServiceCheckListTask.Description', 'Task', readOnly),
          reportedValue,
          choice('ServiceAssignmentElementValue.UnitCODE', 'Unit', codeGroups.unit, readOnly),
          longText('ServiceAssignmentElementValue.Remark', 'Remark'),
          reporter('ServiceAssignmentElementValue.ReportingReponsible', 'Reported by', 'EmployeeNumber'),
        ),
      },
      // Clients never show this tab: it tells the safety check which inputs its rows get.
      {
        title: 'Safety check',
        // The tab "Safety check" among the lists depends on the same switch. When it is off,
        // `dialogs` drops this group and the form keeps only "Task". The remark is held to 60
        // characters here, while the one on the tab "Task" is a long text without that limit,
        // although both write to the same column.
        isThere: (isOn) => isOn('AllowRemarksAgainstSafetyCheckTasks'),
        sections: one(
          '',
          reportedValue,
          text('ServiceAssignmentElementValue.Remark', 'Remark', rules('Text', { MaxLength: 60 })),
        ),
      },
    ],
  },
  {
    name: 'Remove or install',
    mainTable: 'AsBuiltRemoveInstall',
    subTables: ['AsBuiltStructure', 'Equipment'],
    groups: (['AS_BUILT_REMOVE_COMPONENT', 'AS_BUILT_INSTALL_COMPONENT'] as const).map((group) => ({
      id: DialogGroupIDs[group],
      title: group === 'AS_BUILT_REMOVE_COMPONENT' ? 'Remove part' : 'Install part',
      sections: one(
        '',
        text('AsBuiltStructure.Position', 'Position', readOnly),
        text('AsBuiltStructure.ProductNo', 'Built into', readOnly),
        text('AsBuiltStructure.SerialNumber', 'Its number', readOnly),
        text(
          'AsBuiltStructure.ComponentProductNo',
          'Part',
          group === 'AS_BUILT_REMOVE_COMPONENT' ? readOnly : mandatory,
        ),
        text(
          'AsBuiltStructure.ComponentSerialNumber',
          'Serial number',
          group === 'AS_BUILT_REMOVE_COMPONENT' ? readOnly : mandatory,
        ),
        choice(
          'AsBuiltRemoveInstall.AsBuiltUpdTransTypeID',
          'Kind of change',
          codeGroups.asBuiltType,
          mandatory,
        ),
        rowChoice('AsBuiltRemoveInstall.Status', 'Condition of the part', EQUIPMENT_STATUSES),
        dateTime('AsBuiltRemoveInstall.TransactionDATE', 'Date', mandatory),
      ),
    })),
  },
];
