import { DialogGroupIDs, EMPTY_GUID } from 'tavrin-common/common/constants/ids';
import {
  choice,
  date,
  dateTime,
  decimalNumber,
  longText,
  mandatory,
  picked,
  readOnly,
  rules,
  text,
} from '../../forms/fields';
import type { Field, Form, Section } from '../../forms/formXml';
import { codeGroups } from '../codes';

const one = (title: string, ...fields: readonly Field[]): readonly Section[] => [{ title, fields }];

/** The forms of what a technician reports on an assignment. */
export const reportForms: readonly Form[] = [
  {
    name: 'Time report',
    mainTable: 'ServiceAssignmentReportedTime',
    subTables: ['ServiceAssignment', 'ServiceOrderHead'],
    groups: [
      {
        title: 'Time report',
        sections: one(
          'Time',
          choice('ServiceAssignmentReportedTime.TimeReportLineType', 'Type', codeGroups.timeType, mandatory),
          date('ServiceAssignmentReportedTime.TransactionDATE', 'Date', mandatory),
          decimalNumber('ServiceAssignmentReportedTime.LaborRunTimeHrs', 'Labor time'),
          decimalNumber('ServiceAssignmentReportedTime.TravelTimeHrs', 'Travel time'),
          dateTime('ServiceAssignmentReportedTime.ActualStartDATE', 'Start'),
          dateTime('ServiceAssignmentReportedTime.ActualFinishDATE', 'Finish'),
          choice('ServiceAssignmentReportedTime.LabourChargeCODE', 'Rate', codeGroups.labourCharge),
          choice(
            'ServiceAssignmentReportedTime.LaborCostingTypeCODE',
            'Kind of hours',
            codeGroups.costingType,
          ),
          choice('ServiceAssignmentReportedTime.InjuryFreeFlag', 'Free of injuries?', codeGroups.injuryFree),
        ),
      },
    ],
    triggers: (
      [
        ['31', ['TravelTimeHrs', 'ActualStartDATE', 'ActualFinishDATE']],
        ['32', ['TravelTimeHrs', 'LaborRunTimeHrs']],
        ['41', ['LaborRunTimeHrs', 'ActualStartDATE', 'ActualFinishDATE']],
        ['42', ['TravelTimeHrs', 'LaborRunTimeHrs']],
      ] as const
    ).flatMap(([value, columns]) =>
      (['onload', 'onchanged'] as const).map((event) => ({
        event,
        when: { column: 'ServiceAssignmentReportedTime.TimeReportLineType', operator: 'equal', value },
        set: columns.map((column) => ({
          type: 'column' as const,
          name: `ServiceAssignmentReportedTime.${column}`,
          action: 'hide',
        })),
      })),
    ),
  },
  {
    name: 'Line',
    mainTable: 'ServiceLine',
    subTables: ['ServiceLineAddress', 'Product', 'ProductWarehouse', 'Warehouse'],
    groups: [
      {
        title: 'Line',
        sections: one(
          'Item',
          picked(
            'ServiceLine.ProductNo',
            'Item number',
            {
              Tbl: ['Product', 'ProductDescription'],
              Col: ['Product.ProductNo', 'ProductDescription.ProductName'],
              Pk: 'Product.ProductNo',
              LeftJoin: [['PrimaryKey', 'ProductID']],
              OrderBy: 'Product.ProductNo',
              SetVal: [
                'Product.PrimaryKey=ServiceLine.ProductID',
                'ProductDescription.ProductName=ServiceLine.ProductName',
                'Product.BasicUnitCODE=ServiceLine.QtyBasicUnitCODE',
                'Product.SalesPrice=ServiceLine.SalesPrice',
              ],
              barcodeEnabled: true,
            },
            mandatory,
          ),
          text('ServiceLine.ProductName', 'Name', readOnly),
          decimalNumber('ServiceLine.Qty', 'Quantity'),
          decimalNumber('ServiceLine.UsedQty', 'Used'),
          choice('ServiceLine.QtyBasicUnitCODE', 'Unit', codeGroups.unit, readOnly),
          text('ServiceLine.SerialNumber', 'Serial number'),
          decimalNumber('ServiceLine.SalesPrice', 'Price'),
          choice('ServiceLine.PriceOrigin', 'Price from', codeGroups.priceOrigin),
          picked('ServiceLine.WarehouseID', 'Warehouse', {
            Tbl: 'Warehouse',
            Col: ['Warehouse.WarehouseIdentifier', 'Warehouse.Name'],
            Pk: 'Warehouse.PrimaryKey',
            Ftr: 'Warehouse.FacilityID=CRMUser.FacilityID',
          }),
          longText('ServiceLine.Remark', 'Remark'),
        ),
      },
    ],
  },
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
            { Tbl: 'Product', Col: 'Product.ProductNo', Pk: 'Product.PrimaryKey' },
            mandatory,
          ),
          decimalNumber('ServiceMiscCostLine.UsedQty', 'Quantity', mandatory),
          decimalNumber('ServiceMiscCostLine.SalesPrice', 'Price'),
          choice('ServiceMiscCostLine.PriceOrigin', 'Price from', codeGroups.priceOrigin),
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
          decimalNumber('EquipmentMeter.MeterValueSinceNew', 'Since new', readOnly),
          decimalNumber('EquipmentMeter.LastMeterReadingValue', 'Reading', mandatory),
          dateTime('EquipmentMeter.LastMeterReadingDATE', 'Read on'),
        ),
      },
    ],
  },
  {
    name: 'As-built meter',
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
          choice(
            'ServiceAssignmentElementValue.ReportedValue',
            'Result',
            EMPTY_GUID,
            rules('Browse', {
              Tbl: 'ServiceCheckListResultValue',
              Col: ['ServiceCheckListResultValue.Description'],
            }),
          ),
          choice('ServiceAssignmentElementValue.UnitCODE', 'Unit', codeGroups.unit, readOnly),
          longText('ServiceAssignmentElementValue.Remark', 'Remark'),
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
      title: group === 'AS_BUILT_REMOVE_COMPONENT' ? 'Remove component' : 'Install component',
      sections: one(
        '',
        text('AsBuiltStructure.Position', 'Position', readOnly),
        text('AsBuiltStructure.ProductNo', 'Above', readOnly),
        text('AsBuiltStructure.SerialNumber', 'Its serial number', readOnly),
        text(
          'AsBuiltStructure.ComponentProductNo',
          'Component',
          group === 'AS_BUILT_REMOVE_COMPONENT' ? readOnly : mandatory,
        ),
        text(
          'AsBuiltStructure.ComponentSerialNumber',
          'Serial number',
          group === 'AS_BUILT_REMOVE_COMPONENT' ? readOnly : mandatory,
        ),
        choice(
          'AsBuiltRemoveInstall.AsBuiltUpdTransTypeID',
          'Transaction type',
          codeGroups.asBuiltType,
          mandatory,
        ),
        text('AsBuiltRemoveInstall.AsBuiltUpdTransReasonCODE', 'Reason'),
        text('AsBuiltRemoveInstall.Status', 'Status'),
        choice('AsBuiltRemoveInstall.ReferenceOrderCategory', 'Order category', codeGroups.referenceCategory),
        text('AsBuiltRemoveInstall.ReferenceOrderNumber', 'Order'),
        text('AsBuiltRemoveInstall.ReferenceOrderLineNumber', 'Order line'),
        dateTime('AsBuiltRemoveInstall.TransactionDATE', 'Date', mandatory),
      ),
    })),
  },
];
