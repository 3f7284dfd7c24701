import {
  checkBox,
  choice,
  date,
  dateTime,
  decimalNumber,
  mandatory,
  picked,
  readOnly,
} from '../../forms/fields';
import type { Form, Trigger } from '../../forms/formXml';
import { fromUser } from '../../forms/rules';
import { codeGroups } from '../codes';

const column = (name: string): string => `ServiceAssignmentReportedTime.${name}`;

const START_AND_FINISH = ['ActualStartDATE', 'ActualFinishDATE'];
/** The fields in which each type of report says when and how long it was. A start has its own day. */
const FIELDS_BY_TYPE = {
  31: ['TransactionDATE', 'LaborRunTimeHrs'],
  32: START_AND_FINISH,
  41: ['TransactionDATE', 'TravelTimeHrs'],
  42: START_AND_FINISH,
};
const ALL_FIELDS = [...new Set(Object.values(FIELDS_BY_TYPE).flat())];

const HOURS = ['LaborRunTimeHrs', 'TravelTimeHrs'];

/** A field stays hidden until a trigger shows it, so each type names all fields. A type with hours can't do without them. */
const triggers = Object.entries(FIELDS_BY_TYPE).flatMap(([value, shown]) =>
  (['onload', 'onchanged'] as const).map(
    (event): Trigger => ({
      event,
      when: { column: column('TimeReportLineType'), operator: 'equal', value },
      set: [
        ...ALL_FIELDS.map((name) => [name, shown.includes(name) ? 'show' : 'hide'] as const),
        ...HOURS.map((name) => [name, shown.includes(name) ? 'makemandatory' : 'removemandatory'] as const),
      ].map(([name, action]) => ({ type: 'column', name: column(name), action })),
    }),
  ),
);

const users = { Tbl: 'CRMUser', Col: ['CRMUser.FirstName', 'CRMUser.Surname'] };

export const timeForm: Form = {
  name: 'Time report',
  mainTable: 'ServiceAssignmentReportedTime',
  subTables: ['ServiceAssignment', 'ServiceOrderHead'],
  groups: [
    {
      title: 'Time report',
      sections: [
        {
          title: 'Time',
          fields: [
            choice(column('TimeReportLineType'), 'Type', codeGroups.timeType, mandatory),
            date(column('TransactionDATE'), 'Date', mandatory),
            decimalNumber(column('LaborRunTimeHrs'), 'Labor time'),
            decimalNumber(column('TravelTimeHrs'), 'Travel time'),
            dateTime(column('ActualStartDATE'), 'Start'),
            dateTime(column('ActualFinishDATE'), 'Finish'),
            choice(column('LabourChargeCODE'), 'Rate', codeGroups.labourCharge),
            choice(column('LaborCostingTypeCODE'), 'Kind of hours', codeGroups.costingType),
            choice(column('InjuryFreeFlag'), 'Worked without an injury?', codeGroups.injuryFree),
            picked(column('TechnicianCRMUserID'), 'Technician', users, {
              ...readOnly,
              ...fromUser('PrimaryKey', users),
            }),
            checkBox(column('ForApproval'), 'Send for approval'),
          ],
        },
      ],
    },
  ],
  triggers,
};
