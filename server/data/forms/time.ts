/*
 * Describes the form for reporting time, whose fields change with the type of report. The table of
 * types and fields is turned into triggers that show what a type needs and hide the rest, on
 * loading and on each change of type. A separate trigger keeps the section on a rejection out of
 * sight unless the report has that status.
 */
import {
  checkBox,
  choice,
  date,
  dateTime,
  decimalNumber,
  longText,
  mandatory,
  readOnly,
  reporter,
} from '../../forms/fields';
import type { Form, Section, Trigger } from '../../forms/formXml';
import { onlyWhile } from '../../forms/rules';
import { codeGroups } from '../codes';
import { dialog } from '../keys';

/**
 * Puts the form's table before a column name, so the lists below can hold bare names.
 */
const column = (name: string): string => `ServiceAssignmentReportedTime.${name}`;

/**
 * Types 32 and 42 use the same pair.
 */
const START_AND_FINISH = ['ActualStartDATE', 'ActualFinishDATE'];
/** The fields in which each type of report says when and how long it was. A start has its own day. */
const FIELDS_BY_TYPE = {
  31: ['TransactionDATE', 'LaborRunTimeHrs'],
  32: START_AND_FINISH,
  41: ['TransactionDATE', 'TravelTimeHrs'],
  42: START_AND_FINISH,
};
/**
 * The set drops repeats, which leaves five names. Type 31 therefore shows two fields and hides
 * three, whatever type was chosen before.
 */
const ALL_FIELDS = [...new Set(Object.values(FIELDS_BY_TYPE).flat())];

/** A field stays hidden until a trigger shows it, so each type names all fields. */
const showByType = Object.entries(FIELDS_BY_TYPE).flatMap(([value, shown]) =>
  (['onload', 'onchanged'] as const).map(
    (event): Trigger => ({
      event,
      when: { column: column('TimeReportLineType'), operator: 'equal', value },
      set: ALL_FIELDS.map((name) => ({
        type: 'column',
        name: column(name),
        action: shown.includes(name) ? 'show' : 'hide',
      })),
    }),
  ),
);

/**
 * The fixed id is what hideRejection finds the section by.
 */
const rejection = {
  id: dialog(906),
  title: 'Rejected. Correct it, and save it to hand it in again.',
  fields: [
    choice(column('RejectionReasonCODE'), 'Reason', codeGroups.rejectionReason, readOnly),
    longText(column('RejectionReasonText'), 'What the office says', readOnly),
  ],
} satisfies Section;
/**
 * Status is compared on loading only; 15 is the one value that leaves the section visible.
 */
const hideRejection: Trigger = {
  event: 'onload',
  when: { column: column('Status'), operator: 'notequal', value: '15' },
  set: [{ type: 'section', id: rejection.id, action: 'hide' }],
};

/**
 * Fields that FIELDS_BY_TYPE does not name, such as the charge codes and the approval box, are
 * touched by no trigger and show for every type.
 */
export const timeForm: Form = {
  name: 'Time report',
  mainTable: 'ServiceAssignmentReportedTime',
  subTables: ['ServiceAssignment', 'ServiceOrderHead'],
  groups: [
    {
      title: 'Time report',
      sections: [
        rejection,
        {
          title: 'Time',
          fields: [
            choice(column('TimeReportLineType'), 'Type', codeGroups.timeType, mandatory),
            date(column('TransactionDATE'), 'Date', mandatory),
            decimalNumber(column('LaborRunTimeHrs'), 'Labor time', mandatory),
            decimalNumber(column('TravelTimeHrs'), 'Travel time', mandatory),
            dateTime(column('ActualStartDATE'), 'Start', mandatory),
            // A report that runs by itself gets its finish from the status that ends it.
            dateTime(
              column('ActualFinishDATE'),
              'Finish',
              onlyWhile('Mandatory', [column('AutoReporting'), '!=', 1]),
            ),
            choice(column('LabourChargeCODE'), 'Charged to the customer as', codeGroups.labourCharge),
            choice(column('LaborCostingTypeCODE'), 'Paid to you as', codeGroups.costingType),
            choice(column('InjuryFreeFlag'), 'Worked without an injury?', codeGroups.injuryFree),
            reporter(column('TechnicianCRMUserID'), 'Technician', 'PrimaryKey'),
            checkBox(column('ForApproval'), 'Hand in for approval'),
          ],
        },
      ],
    },
  ],
  triggers: [...showByType, hideRejection],
};
