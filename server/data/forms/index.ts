/*
 * Turns the list of forms into the stored records of the table "Dialog". For each form, the groups
 * and fields whose isThere says no to the switches are taken out first. Then triggers lose the
 * group setters whose tab went with them, and last formXml writes what is left. The order matters:
 * triggers are checked against the groups that stayed, and a part that was dropped never reaches
 * formXml.
 */
import { type Field, formXml, type Group } from '../../forms/formXml';
import type { StoredRecord } from '../../store/Table';
import type { IsOn } from '../../switches/Switchboard';
import { dialog } from '../keys';
import { DemoTableIDs } from '../tables';
import { assignmentForm } from './assignment';
import { baseDataForms } from './baseData';
import { leadForm } from './lead';
import { lineForm } from './line';
import { receivingForms } from './receiving';
import { reportForms } from './reports';
import { timeForm } from './time';

/**
 * The position here decides the keys of a form's record, so a form put in the middle shifts those
 * of all that follow.
 */
export const forms = [
  assignmentForm,
  timeForm,
  lineForm,
  ...reportForms,
  ...baseDataForms,
  leadForm,
  ...receivingForms,
];

/** The rows of the table "Dialog": each form with the tabs that go with the features. */
export const dialogs = (changed: number, isOn: IsOn): readonly StoredRecord[] =>
  forms.map((form, index) => {
    // Ids given out on demand start at 1000 for the first form and 2000 for the second, clear of
    // the fixed ones such as dialog(901). A form that used more than 1000 would run into the next
    // one's.
    let number = (index + 1) * 1000;
    const isThere = (part: Field | Group): boolean => part.isThere?.(isOn) ?? true;
    const groups = form.groups.filter(isThere).map((group) => ({
      ...group,
      sections: group.sections.map((section) => ({ ...section, fields: section.fields.filter(isThere) })),
    }));
    // A trigger that names a missing tab would be a fault of the form.
    const triggers = form.triggers?.map((trigger) => ({
      ...trigger,
      set: trigger.set.filter(
        (setter) => setter.type !== 'group' || groups.some(({ id }) => id === setter.id),
      ),
    }));
    // The first form gets dialog(1) as key and dialog(100) as layout, the second dialog(2) and
    // dialog(101).
    return {
      PrimaryKey: dialog(index + 1),
      MainTableID: DemoTableIDs[form.mainTable],
      Version: 1,
      DialogLayoutID: dialog(100 + index),
      FormFactor: '2',
      Name: form.name,
      ChangeDATE: changed,
      XML: formXml({ ...form, groups, triggers }, () => dialog(number++)),
    };
  });
