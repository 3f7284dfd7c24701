import { StatusType } from 'tavrin-common/common/constants/statuses';
import { base64 } from 'tavrin-common/core/codec/base64';
import { units, wrongTime } from './codes';
import { assignment, checkTask, element, elementValue, equipment, line, other, timeReport } from './keys';
import { jonas, mainFacility, mainWarehouse, mara, van1 } from './people';
import { productOf } from './products';
import { type Ago, type At, rows, type Tables } from './rows';
import texts from './texts.json';

/** When the assignments came to their statuses. */
export const statusTimes = (ago: Ago): Tables[string] =>
  rows(
    'PrimaryKey ServiceAssignmentID ServiceAssignmentElementID CRMUserID Status UpdateDATE',
    ...(
      [
        [StatusType.Assigned, 300],
        [StatusType.TravelStarted, 60],
        [StatusType.ArrivedOnSite, 35],
        [StatusType.SafetyCheck, 30],
        [StatusType.WorkStarted, 25],
      ] as const
    ).map(([status, minutes], index) => [
      other(2000 + index),
      assignment(3),
      element(3),
      mara,
      status,
      ago(minutes),
    ]),
    [other(2010), assignment(4), element(4), mara, StatusType.WorkStarted, ago(180)],
    [other(2011), assignment(4), element(4), mara, StatusType.WorkCompleted, ago(120)],
    [other(2012), assignment(5), element(5), mara, StatusType.WorkCompleted, ago(90)],
  );

/** Clients report whole minutes. */
const toMinute = (time: number): number => time - (time % 60_000);

/** What is already reported on the assignments: the third has something in every list. */
export const reports = (at: At, ago: Ago): Tables => ({
  ServiceAssignmentElement: rows(
    'PrimaryKey ServiceAssignmentID ElementNumber ElementType Status CRMUserID EmployeeNumber RunTime InspectionIdentity NewVersion',
    [element(102), assignment(2), 2, 5, 140, mara, '1007', 0, 'Safety check', 0],
    [element(103), assignment(3), 2, 5, 145, mara, '1007', 0, 'Yearly check', 0],
    [element(104), assignment(3), 3, 5, 198, mara, '1007', 0, 'Valve check', 0],
    [element(105), assignment(3), 4, 5, 145, mara, '1007', 0, 'Filter check', 1],
  ),
  ServiceAssignmentElementValue: rows(
    'PrimaryKey ServiceAssignmentElementID ServiceCheckListTaskID SequenceNumber ReportedValue Remark ResultIdentity UnitCODE UpdateDATE',
    [elementValue(201), element(102), checkTask(1), 10, '', '', 'VOLT', units.volt, ago(180)],
    [elementValue(202), element(102), checkTask(2), 20, '', '', 'YESNO', null, ago(180)],
    [elementValue(301), element(103), checkTask(3), 10, '', '', 'BAR', units.bar, ago(180)],
    [elementValue(302), element(103), checkTask(4), 20, '', '', 'TEXT', null, ago(180)],
    [elementValue(303), element(103), checkTask(5), 30, '', '', 'STATE', null, ago(180)],
    [elementValue(304), element(104), checkTask(6), 10, '', '', 'BAR', units.bar, ago(180)],
    [elementValue(305), element(105), checkTask(7), 10, '', '', 'BAR', units.bar, ago(180)],
  ),
  ServiceAssignmentTime: statusTimes(ago),
  ServiceAssignmentReportedTime: rows(
    'PrimaryKey ServiceAssignmentID TimeReportLineType Status LaborRunTimeHrs TravelTimeHrs ActualStartDATE ActualFinishDATE TimeSuffix TransactionDATE UpdateDATE CreateDATE',
    [timeReport(1), assignment(3), 41, 10, null, 0.5, null, null, 1, at(0), ago(35), ago(35)],
    // It ended before the work that runs now, which reports itself.
    [
      timeReport(2),
      assignment(3),
      32,
      10,
      null,
      null,
      toMinute(ago(46)),
      toMinute(ago(26)),
      2,
      at(0),
      ago(26),
      ago(26),
    ],
    [timeReport(3), assignment(3), 31, 15, 1, null, null, null, 3, at(-1), at(-1, '17:00'), at(-1, '17:00')],
    [
      timeReport(4),
      assignment(3),
      31,
      90,
      1.5,
      null,
      null,
      null,
      4,
      at(-1),
      at(-1, '15:00'),
      at(-1, '15:00'),
    ],
    [
      timeReport(5),
      assignment(6),
      31,
      10,
      1,
      null,
      null,
      null,
      null,
      at(-1),
      at(-1, '15:02'),
      at(-1, '15:02'),
    ],
    [timeReport(6), assignment(4), 31, 10, 1, null, null, null, 1, at(0), ago(120), ago(120)],
    [timeReport(7), assignment(7), 31, 90, 1, null, null, null, 1, at(-1), at(-1, '14:00'), at(-1, '14:00')],
    [
      timeReport(8),
      assignment(91),
      31,
      90,
      2,
      null,
      null,
      null,
      1,
      at(-380),
      at(-380, '12:00'),
      at(-380, '12:00'),
    ],
  ).map((report) => ({
    ...report,
    // The approval of a job hands in its hours. What was rejected had been handed in, and is again by its next save.
    ForApproval: Number(Number(report.Status) >= 15 || report.ServiceAssignmentID === assignment(6)),
    ...(report.Status === 15 && {
      RejectionReasonCODE: wrongTime,
      RejectionReasonText: 'The gate log says half an hour.',
    }),
    TechnicianCRMUserID: report.ServiceAssignmentID === assignment(91) ? jonas : mara,
    FacilityID: mainFacility,
  })),
  ServiceLine: [
    { n: 301, of: 3, product: 'SEAL-12', LineType: 10, LineStatus: 20, Qty: 2, OrderedQty: 2 },
    {
      n: 302,
      of: 3,
      product: 'FILTER-3',
      LineType: 10,
      LineStatus: 80,
      IssueMethod: 1,
      WarehouseID: mainWarehouse,
      PickingStatus: 60,
      Qty: 1,
      OrderedQty: 1,
      ReportedPickQty: 1,
    },
    {
      n: 303,
      of: 3,
      product: 'BEARING-9',
      LineType: 10,
      LineStatus: 60,
      IssueMethod: 1,
      WarehouseID: mainWarehouse,
      Qty: 1,
      OrderedQty: 1,
    },
    {
      n: 304,
      of: 3,
      product: 'OIL-1',
      LineType: 10,
      LineStatus: 90,
      Qty: 1.5,
      OrderedQty: 1.5,
      UsedQty: 1.5,
      ReportedQty: 1.5,
      IsComplete: 1,
    },
    { n: 305, of: 3, product: 'PARKING', LineType: 2, LineStatus: 20, UsedQty: 1, MiscCostStatus: 10 },
    { n: 306, of: 3, product: 'TOLL', LineType: 2, LineStatus: 90, UsedQty: 1, MiscCostStatus: 30 },
    { n: 401, of: 4, product: 'PARKING', LineType: 2, LineStatus: 20, UsedQty: 1, MiscCostStatus: 10 },
  ].map(({ n, of, product, ...fields }) => ({
    PrimaryKey: line(n),
    ServiceAssignmentID: assignment(of),
    TechnicianCRMUserID: mara,
    ServiceLineNumber: n % 100,
    WarehouseID: van1,
    IssueMethod: 0,
    ...productOf(product),
    ...fields,
  })),
  ServiceLineAddress: [301, 302, 303, 304, 305, 306, 401].map((n) => ({
    PrimaryKey: other(7000 + n),
    ServiceLineID: line(n),
  })),
  ServiceRepairNotebook: rows(
    'PrimaryKey ServiceAssignmentID Status TextData UpdateDATE',
    [other(2101), assignment(4), 20, base64.encode('Safety valve cleaned, pressure holds again.'), ago(120)],
    [other(2102), assignment(91), 20, base64.encode('Seal changed\nTest run 20 minutes'), at(-380, '12:00')],
  ),
  SafetyCheckLog: rows('PrimaryKey ServiceAssignmentID TextLine1 TextData ReportingDATE', [
    other(2003),
    assignment(3),
    texts.Label_SafetyCheckPassed,
    base64.encode('Voltage at the isolator: 0.2 V\nArea secured? Yes'),
    ago(30),
  ]),
  DeallocatedWork: rows(
    'PrimaryKey CRMUserID ServiceAssignmentID ServiceAssignmentElementID OrderNumber ServiceAssignmentNumber TransactionDATE',
    [other(2301), mara, assignment(90), element(90), '0004000090', '10', ago(150)],
  ),
  Note: rows(
    'PrimaryKey ServiceAssignmentID EquipmentID TextData',
    [other(2201), assignment(3), null, 'Report at the gate, ask for Ines Okafor.'],
    [other(2202), assignment(3), null, 'The line stands still from 11:00 to 13:00.'],
    [other(2203), null, equipment(1), 'The shut-off valve is behind the cabinet.'],
  ),
});
