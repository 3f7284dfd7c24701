import { isPartType } from '../../../common/constants';
import { LoggerUtils } from '../../../common/device/LoggerUtils';
import { DialogTriggerEvaluator } from '../../../common/dialogs/DialogTriggerEvaluator';
import { DialogTriggerMap } from '../../../common/dialogs/DialogTriggerMap';
import {
  columnValue,
  convertIfColumnNameIsPrimaryKey,
  splitColumnName,
} from '../../../common/entities/entityMaps';
import type { DialogDefinition } from '../../../common/records/dialogs';
import type { EntityMap, EntityRecord } from '../../../common/records/uploads';
import { DetailStore } from '../../../stores/DetailStore';
import type { Changes } from '../../../stores/detail/deltaMap';
import { fills } from '../../controls/browse/linkedValues';
import { isContactDetail } from '../../controls/contactDetails';
import { takingBack } from '../../controls/recordValues';
import type { ColumnUpdate } from '../../kit/fields/fieldTypes';
import { fieldState } from '../factory/fieldState';
import { givenValues, type RecordState } from '../factory/givenValues';
import { triggerValues } from '../factory/triggerValues';
import type { FieldDescriptor } from '../formTypes';
import { dateOfReading } from './dateOfReading';
import { fieldsOf } from './fieldDescriptor';
import { triggerOverride } from './fieldTriggers';
import { fieldValue } from './fieldValue';
import { movedFinish } from './movedFinish';
import { outdatedItemNumber } from './outdatedItemNumber';
import { outdatedPlaces } from './outdatedPlaces';
import { outdatedRows, outdatedWords } from './outdatedRows';

const keyOf = ({ ColumnName }: ColumnUpdate): string => convertIfColumnNameIsPrimaryKey(ColumnName);
/** A value for a table that could not be read has no place. Its fields are locked, so nobody has entered it. */
function withPlace({ ColumnName }: ColumnUpdate): boolean {
  const isUnread = DetailStore.getUnreadTables().includes(splitColumnName(ColumnName)[0]);
  if (isUnread) LoggerUtils.warn(`[Detail] ${ColumnName} takes no value: its table was not read`);
  return !isUnread;
}
/** What is picked, such as an item or its unit, goes by the choice beside it, and so does the number of a single piece. */
const belongsToChoice = ({
  columnName,
  codeGroupId,
  subtableId1,
  userDefinedData,
}: FieldDescriptor): boolean =>
  Boolean(codeGroupId || subtableId1 || userDefinedData?.Tbl || userDefinedData?.Switch) ||
  columnName.endsWith('SerialNumber');
const signOf = ({ ColumnName, Value }: ColumnUpdate): string => `${ColumnName}=${Value ?? ''}`;

/**
 * Writes values into the open record and lets its triggers answer.
 *
 *   updates ─► pending changes ─► triggers ─► values that they order ─┐
 *                    ▲────────────────────────────────────────────────┘ until nothing is new, or a value comes again
 */
export class FormValues {
  /** What the triggers give to a record that is only read. It is shown, and is no change to the record. */
  shownOnly: Changes = {};
  readonly #dialog: DialogDefinition;
  /** All fields of the form. Sections that hide each other may have one for the same column. */
  readonly #all: readonly FieldDescriptor[];
  readonly #fields: ReadonlyMap<string, FieldDescriptor>;
  readonly #isNewEntity: boolean;
  /** What the choice in a field gives to others. */
  readonly #given: Map<string, readonly ColumnUpdate[]>;
  readonly #reportFault: (fault: string) => void;

  constructor(
    dialog: DialogDefinition,
    isNewEntity: boolean,
    given: Map<string, readonly ColumnUpdate[]>,
    reportFault: (fault: string) => void,
  ) {
    this.#given = given;
    this.#dialog = dialog;
    this.#all = fieldsOf(dialog.groups.group);
    this.#fields = new Map(this.#all.map((field) => [field.columnName, field]));
    this.#isNewEntity = isNewEntity;
    this.#reportFault = reportFault;
  }

  /**
   * Writes what the technician has entered, with a finish that its start takes along and the date of a reading, and empties
   * the places and numbers that go with another value of the column.
   */
  enter(ColumnName: string, Value: unknown): void {
    const before = DetailStore.getCurrentEntities(true);
    DetailStore.noteEntry(ColumnName, this.#isOfChosen(ColumnName, before) ? null : Value);
    this.write([
      { ColumnName, Value },
      ...movedFinish(ColumnName, Value, before),
      ...dateOfReading(ColumnName, Value),
      ...outdatedItemNumber(ColumnName, Value, before),
    ]);
    if (ColumnName === 'ServiceLine.UsedQty' && this.#isNewPart()) this.follow(ColumnName, { Qty: Value });
    const after = DetailStore.getCurrentEntities(true);
    const outdated = outdatedPlaces(this.#fields.values(), before, after, this.#given);
    if (outdated.length) this.write(outdated);
  }

  /** Whether a part is added of which nothing was needed so far. As much is needed then as was used. */
  #isNewPart(): boolean {
    const { LineType, Qty } = DetailStore.getEntity('ServiceLine') ?? {};
    return this.#isNewEntity && isPartType(Number(LineType)) && !Number(Qty);
  }

  /** Whether the column says how to reach somebody who is chosen beside it. What is entered for him goes with him. */
  #isOfChosen(columnName: string, record: EntityMap): boolean {
    return (
      isContactDetail(columnName) &&
      this.#all.some(
        (field) => fills(field.userDefinedData, columnName) && Boolean(columnValue(record, field.columnName)),
      )
    );
  }

  /**
   * Writes the values that follow from a choice in one field, by column without its table. Of what its last choice has
   * given, that goes which no longer follows and still stands.
   */
  follow(source: string, values: EntityRecord): void {
    const record = DetailStore.getCurrentEntities(true);
    const given: ColumnUpdate[] = [...this.#fields.keys()].flatMap((ColumnName) => {
      const [, column] = splitColumnName(ColumnName);
      const isMeant = ColumnName !== source && Object.hasOwn(values, column);
      return isMeant ? { ColumnName, Value: values[column] ?? null } : [];
    });
    const isOver = ({ ColumnName }: ColumnUpdate): boolean =>
      !given.some((one) => one.ColumnName === ColumnName);
    const outdated = takingBack((this.#given.get(source) ?? []).filter(isOver), record);
    this.#given.set(source, given);
    this.fill([...outdated, ...given]);
  }

  /** Writes what a choice says of other fields. What the technician has entered there himself stays. */
  fill(updates: readonly ColumnUpdate[], isInitialValue = false): void {
    const entities = DetailStore.getCurrentEntities(true);
    this.write(
      updates.filter((update) => !this.#isKept(update, entities)),
      isInitialValue,
    );
  }
  /** What nobody could correct goes with the choice, and so does what may belong to the one before. */
  #isKept({ ColumnName }: ColumnUpdate, entities: EntityMap): boolean {
    const field = this.#fields.get(ColumnName);
    if (!field || belongsToChoice(field) || !DetailStore.isOwnEntry(ColumnName)) return false;
    const trigger = triggerOverride(DetailStore.getDialogTriggeredMap(), ColumnName);
    const { isReadOnly, isDisabled } = fieldState({ field, entities }, { isEditMode: true }, trigger);
    return !isReadOnly && !isDisabled;
  }

  /** Initial values are saved with the record, but nobody is asked before they are discarded. */
  write(updates: readonly ColumnUpdate[], isInitialValue = false): void {
    const written = new Set<string>();
    const isWanted = (update: ColumnUpdate): boolean => withPlace(update) && this.#isNew(update, written);
    for (let next = updates.filter(withPlace); next.length; next = this.#ordered().filter(isWanted)) {
      const record = DetailStore.getCurrentEntities(true);
      const outdated = [
        ...outdatedRows(this.#all, this.#dialog, next, record),
        ...outdatedWords(next, DetailStore.getEntities(), record),
      ];
      for (const update of [...next, ...outdated]) {
        const { ColumnName, Value } = update;
        written.add(signOf(update));
        DetailStore.updateDeltaEntityValueMap(
          ColumnName,
          Value,
          this.#fields.get(ColumnName),
          isInitialValue,
        );
      }
      DetailStore.removeColumnSetterFromTriggerMap();
      DetailStore.reEvalTrigger('onchanged');
    }
  }

  /**
   * Evaluates the triggers anew for the record as it stands, and gives the values that loading orders. What pending
   * changes have shown, hidden or required holds again; a column with such a change takes no value.
   */
  evaluate(): ColumnUpdate[] {
    const { groups, triggers } = this.#dialog;
    const changes = DetailStore.getDeltaEntityData();
    DetailStore.reEvalTrigger('onload', true);
    const ordered = this.#ordered().filter((update) => !Object.hasOwn(changes, keyOf(update)));
    if (Object.keys(changes).length) {
      const loaded = DetailStore.getEntities();
      const setters = DialogTriggerEvaluator.generateSetterMapForOnChange(triggers, loaded, changes, {});
      DialogTriggerMap.setupDialogTriggeredMap(groups, setters);
    }
    return ordered;
  }

  /** The record has arrived, or its edit has begun or ended. */
  begin(): void {
    const ordered = this.evaluate();
    const isEdited = DetailStore.isEditMode();
    this.shownOnly = isEdited ? {} : Object.fromEntries(ordered.map((one) => [keyOf(one), one.Value]));
    if (isEdited) this.write(ordered, true);
  }

  /** Gives the fields of a tab that is edited the values of the user and of their default rules. */
  giveDefaults(fields: readonly FieldDescriptor[]): void {
    if (DetailStore.isEditMode()) this.write(givenValues(fields, this.#record()), true);
  }

  #record(): RecordState {
    return {
      entities: DetailStore.getCurrentEntities(true),
      changes: DetailStore.getDeltaEntityData(),
      isNewEntity: this.#isNewEntity,
      isEditMode: DetailStore.isEditMode(),
    };
  }

  /** The values that the last evaluation has ordered and the fields do not have yet. */
  #ordered(): ColumnUpdate[] {
    const map = DetailStore.getDialogTriggeredMap();
    const fields = (map?.column ?? []).flatMap(({ name, setValue, clearValue }) =>
      setValue || clearValue ? (this.#fields.get(name) ?? []) : [],
    );
    if (!fields.length) return [];
    const record = this.#record();
    return fields.flatMap((field) => {
      const { value } = fieldValue(field, record.entities, record.changes);
      return triggerValues([field], map, record).filter(({ Value }) => `${Value ?? ''}` !== `${value ?? ''}`);
    });
  }

  /** Triggers order fixed values, so those that set each other off must come round to one that was written before. */
  #isNew(update: ColumnUpdate, written: ReadonlySet<string>): boolean {
    if (!written.has(signOf(update))) return true;
    this.#reportFault(`The triggers of ${update.ColumnName} set each other off without end.`);
    return false;
  }
}
