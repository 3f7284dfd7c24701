import { formXml } from '../../forms/formXml';
import type { StoredRecord } from '../../store/Table';
import { dialog } from '../keys';
import { DemoTableIDs } from '../tables';
import { assignmentForm } from './assignment';
import { baseDataForms } from './baseData';
import { receivingForms } from './receiving';
import { reportForms } from './reports';

export const forms = [assignmentForm, ...reportForms, ...baseDataForms, ...receivingForms];

/** The rows of the table "Dialog". */
export const dialogs = (changed: number): readonly StoredRecord[] =>
  forms.map((form, index) => {
    let number = (index + 1) * 1000;
    return {
      PrimaryKey: dialog(index + 1),
      MainTableID: DemoTableIDs[form.mainTable],
      Version: 1,
      DialogLayoutID: dialog(100 + index),
      FormFactor: '2',
      Name: form.name,
      ChangeDATE: changed,
      XML: formXml(form, () => dialog(number++)),
    };
  });
