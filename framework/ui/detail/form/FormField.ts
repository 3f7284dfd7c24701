import {
  columnValue,
  convertIfColumnNameIsPrimaryKey,
  splitColumnName,
} from '../../../common/entities/entityMaps';
import type { DialogTriggeredMap } from '../../../common/records/dialogs';
import type { EntityMap, EntityRecord } from '../../../common/records/uploads';
import { type Changes, isRealChange } from '../../../stores/detail/deltaMap';
import { Followable } from '../../kit/follow';
import { controlTypeOf } from '../factory/controlRules';
import { fieldState } from '../factory/fieldState';
import { languageIn } from '../factory/givenValues';
import type { FieldDescriptor, FieldFacts, FieldPlace, FieldProps, FormScope } from '../formTypes';
import { triggerOverride } from './fieldTriggers';
import { codesOf, fieldValue } from './fieldValue';

/** The open record at one moment, as all fields of a tab see it. */
export interface FormState extends Pick<FormScope, 'isEditMode' | 'isNewEntity' | 'overrideDisabled'> {
  readonly facts: Omit<FieldFacts, 'field'>;
  readonly loaded: EntityMap;
  readonly changes: Changes;
  /** The changes without what the form has given by itself. */
  readonly typed: Changes;
  readonly map: DialogTriggeredMap | null;
  readonly codeGroups: Readonly<Record<string, readonly EntityRecord[]>>;
  readonly isGroupEnabled: boolean;
  /** Their fields are locked. */
  readonly unreadTables: readonly string[];
  /** What a Save was refused for, by column. */
  readonly refusals: Readonly<Record<string, string>>;
}

/** All that is drawn of a field. */
export interface FieldView extends FieldProps {
  readonly controlType: string;
  readonly isVisible: boolean;
  /** The technician has changed the value, and it is not saved. */
  readonly isChanged: boolean;
  /** Counts the times that the form has kept another value than the control had reported. */
  readonly revision: number;
}

const REMINDER = 'ReminderControl';

function viewOf(field: FieldDescriptor, place: FieldPlace, form: FormState): Omit<FieldView, 'revision'> {
  const { columnName } = field;
  const key = convertIfColumnNameIsPrimaryKey(columnName);
  const facts = { ...form.facts, field };
  const trigger = triggerOverride(form.map, columnName);
  const codes = codesOf(field, form.codeGroups);
  const { value, initialValue } = fieldValue(field, form.loaded, form.changes, codes);
  const hasChange = Object.hasOwn(form.changes, key);
  const start = `${splitColumnName(columnName)[0]}.StartDATE`;
  return {
    ...fieldState(facts, form, trigger),
    field,
    place,
    codes,
    initialValue,
    value: hasChange ? value : (languageIn(field) ?? value),
    controlType: controlTypeOf(facts),
    isGroupEnabled: form.isGroupEnabled,
    isChanged:
      Object.hasOwn(form.typed, key) &&
      form.isEditMode &&
      !form.isNewEntity &&
      isRealChange(form.loaded, key, value),
    columnToSet: form.map?.column.find(({ name }) => name === columnName)?.columnToSet,
    startDateValue: field.fieldType === REMINDER ? columnValue(facts.entities, start) : undefined,
    errorMessage: form.refusals[columnName],
  };
}

const isSameView = (a: FieldView, b: FieldView): boolean =>
  (Object.keys(a) as (keyof FieldView)[]).every((key) => Object.is(a[key], b[key]));

/** A field of the tab that shows. Its row follows it alone, so a typed letter draws one field and not the form. */
export class FormField extends Followable {
  view: FieldView;

  constructor(field: FieldDescriptor, place: FieldPlace, form: FormState) {
    super();
    this.view = { ...viewOf(field, place, form), revision: 0 };
  }

  /** How the field is drawn may depend on other columns than its own. */
  get followsOthers(): boolean {
    const { userDefinedData, fieldType } = this.view.field;
    return userDefinedData !== null || fieldType === REMINDER;
  }

  /** `isTakenBack`: the value is not the one that the control has reported. */
  update(form: FormState, isTakenBack = false): void {
    const revision = this.view.revision + Number(isTakenBack);
    const view = { ...viewOf(this.view.field, this.view.place, form), revision };
    if (isSameView(view, this.view)) return;
    this.view = view;
    this.changed();
  }
}
