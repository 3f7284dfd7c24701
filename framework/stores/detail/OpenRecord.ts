import { typedEntries } from '../../common/cache/typedEntries';
import { DialogUtils } from '../../common/dialogs/DialogUtils';
import { isNumberType } from '../../common/dialogs/isNumberType';
import { convertIfColumnNameIsPrimaryKey, splitColumnName } from '../../common/entities/entityMaps';
import type { DialogDefinition, DialogMeta, DialogTable } from '../../common/records/dialogs';
import type { EntityMap, EntityRecord, EntriesPlace, RecordReading } from '../../common/records/uploads';
import { type ColumnInfo, keepDatesInOrder } from './datePairs';
import { applyChanges, type Changes, isRealChange } from './deltaMap';
import { FormNotes } from './FormNotes';
import { forcingField, keepEnteredValues, recreation } from './recreation';

/** The form's definition, the record in it and what was changed there. */
export abstract class OpenRecord extends FormNotes {
  readonly #state = this.hold(() => ({
    dialog: null as DialogMeta | null,
    entities: {} as EntityMap,
    reading: {} as RecordReading,
    /** What a new record is made for. */
    purpose: null as string | null,
    /** Names the open record, or what a new one is made for, in `typedEntries`; null while there is no record. */
    entriesId: null as string | null,
    changes: {} as Changes,
    /** Changes that the form itself made, such as default values: they are saved, but nobody misses them. */
    givenValues: new Set<string>(),
    /** The column that was written last, and whether it had no change of the technician's before. */
    lastWrite: { key: '', wasUntouched: false },
    /** What the record held in each changed column as the technician began to change it. */
    begunFrom: {} as EntityRecord,
    /** What the technician has entered last in each changed column. A choice elsewhere may have filled it since. */
    entered: {} as EntityRecord,
  }));

  protected setDialog(dialog: DialogMeta | null): void {
    this.#state.set({ dialog });
    this.#takeUpEntries();
  }
  /**
   * Takes a record. Of its tables that could not be read this time, the form keeps what it has. What it has given to the
   * record by itself goes: it was worked out from the last answer.
   */
  protected setEntities(read: EntityMap, reading: RecordReading = {}): void {
    const { unreadTables = [], tablesOfDevice = [] } = reading;
    const table = this.getMainTableName() ?? '';
    const isSameRecord = read[table]?.PrimaryKey === this.getMainTableEntity()?.PrimaryKey;
    const known = isSameRecord ? unreadTables.filter((name) => this.getEntity(name)) : [];
    const stillOfDevice = known.filter((name) => this.getReading().tablesOfDevice?.includes(name));
    const changes = this.getTypedValues();
    this.#state.givenValues.clear();
    this.#state.set({
      changes,
      entities: { ...read, ...Object.fromEntries(known.map((name) => [name, this.getEntity(name)])) },
      reading: {
        ...reading,
        unreadTables: unreadTables.filter((name) => !known.includes(name)),
        tablesOfDevice: [...tablesOfDevice, ...stillOfDevice],
      },
    });
    this.#takeUpEntries();
  }
  /**
   * Says what the next record is made for: its kind, and the job that it belongs to. A new record has another key each time
   * that it is made, so its entries come back with the next one for the same purpose.
   */
  setPurpose(purpose: string | null = null): void {
    this.#state.set({ purpose });
  }
  #takeUpEntries(): void {
    const { dialog, purpose } = this.#state;
    const record = this.getMainTableEntity();
    const entriesId =
      dialog && record ? `${dialog.PrimaryKey}_${purpose ?? record.PrimaryKey}`.toUpperCase() : null;
    if (entriesId === this.#state.entriesId) return;
    this.#state.givenValues.clear();
    this.#state.set({ entriesId, changes: typedEntries.read([entriesId]) ?? {} });
    this.#state.set({
      begunFrom: typedEntries.read(this.#placeBeside('BEFORE')) ?? {},
      entered: typedEntries.read(this.#placeBeside('ENTERED')) ?? {},
    });
  }
  /** Where `typedEntries` keeps what is typed into the fields of the open record. */
  placeOfFields(): EntriesPlace {
    return [this.#state.entriesId];
  }
  /** Where it keeps what is known of these entries. */
  #placeBeside(what: 'BEFORE' | 'ENTERED'): EntriesPlace {
    const { entriesId } = this.#state;
    return [entriesId && `${entriesId}_${what}`];
  }
  /** Where it keeps what is typed into a list of the open record. */
  placeOfList(filterGroupId: string): EntriesPlace {
    return [this.#state.entriesId, filterGroupId.toUpperCase()];
  }
  /** The lists of the open record into which something was typed that is not saved. */
  getListsWithEntries(): readonly string[] {
    return typedEntries.listsOf(this.#state.entriesId);
  }

  getDialog(): DialogDefinition | null {
    return this.#state.dialog?.dialog ?? null;
  }
  /** The key of the form's state in `DialogLocalStorage`. */
  getDialogId(): string | null {
    return this.#state.dialog?.PrimaryKey ?? null;
  }
  getMainTableAttributes(): DialogTable['@attributes'] | undefined {
    return this.getDialog()?.maintables.table['@attributes'];
  }
  getMainTableName(): string | undefined {
    return this.getMainTableAttributes()?.name;
  }

  /** Gives the record's tables as loaded, without what has been changed since. */
  getEntities(): EntityMap {
    return this.#state.entities;
  }
  getEntity(tableName: string): EntityRecord | undefined {
    return this.#state.entities[tableName];
  }
  getMainTableEntity(): EntityRecord | undefined {
    return this.getEntity(this.getMainTableName() ?? '');
  }
  getFieldValue(tableName: string, columnName: string): unknown {
    return this.getEntity(tableName)?.[columnName];
  }
  /** A copy. */
  getCurrentEntities(withChanges = false): EntityMap {
    return applyChanges(this.#state.entities, withChanges ? this.getDeltaEntityData() : {}, (table) =>
      this.#hasPlace(table),
    );
  }
  /** The tables of the open record that could not be read. What they hold is unknown, so their fields are locked. */
  getUnreadTables(): readonly string[] {
    return this.#state.reading.unreadTables ?? [];
  }
  getReading(): RecordReading {
    return this.#state.reading;
  }
  /** Whether a change of this table becomes part of the record: it was read, or the form has it and it holds nothing yet. */
  #hasPlace(table: string): boolean {
    const { dialog, entities } = this.#state;
    if (entities[table]) return true;
    const isOfForm = dialog?.dialog.subtables.table.some((one) => one['@attributes'].name === table);
    return Boolean(isOfForm && this.getMainTableEntity()) && !this.getUnreadTables().includes(table);
  }
  /** The columns with a change, not the form's own, that has no place in the record: a save would lose it. */
  getUnplacedColumns(): string[] {
    return Object.keys(this.getTypedValues()).filter((key) => !this.#hasPlace(splitColumnName(key)[0]));
  }

  getDeltaEntityData(): Changes {
    return this.#state.changes;
  }
  /** Gives what the record held in a changed column as its change began. Since then it may have been read anew. */
  getValueBefore(key: string): unknown {
    return this.#state.begunFrom[key];
  }
  /** The changes without those that the form itself made. */
  getTypedValues(): Changes {
    const { changes, givenValues } = this.#state;
    return Object.fromEntries(Object.entries(changes).filter(([key]) => !givenValues.has(key)));
  }
  /** Notes what the technician enters, right before it is written. */
  noteEntry(columnName: string, value: unknown): void {
    this.#state.entered[convertIfColumnNameIsPrimaryKey(columnName)] = value ?? null;
  }
  /** Gives what the technician has entered in the column last. Another choice may have moved it since. */
  getEntry(columnName: string): unknown {
    return this.#state.entered[convertIfColumnNameIsPrimaryKey(columnName)];
  }
  /** Whether the column holds what the technician has entered in it, and not what was there or what another choice has given. */
  isOwnEntry(columnName: string): boolean {
    const value = this.getTypedValues()[convertIfColumnNameIsPrimaryKey(columnName)] ?? '';
    return value !== '' && String(value) === String(this.getEntry(columnName) ?? '');
  }
  updateDeltaEntityValueMap(
    columnName: string,
    value: unknown,
    column?: ColumnInfo | null,
    isInitialValue = false,
  ): void {
    const key = convertIfColumnNameIsPrimaryKey(columnName);
    const before = this.getDeltaEntityData();
    // An emptied number is NaN to one box and '' to another. What is undefined would be missing in the stored text, and an
    // emptied field have its old value again.
    const isEmpty = Number.isNaN(value) || (value === '' && isNumberType(column?.dbType));
    const after = { ...before, [key]: isEmpty ? null : (value ?? null) };
    const wasUntouched = !Object.hasOwn(before, key) || this.#state.givenValues.has(key);
    Object.assign(this.#state.lastWrite, { key, wasUntouched }); // in place: the change below redraws
    if (wasUntouched) this.#state.begunFrom[key] = this.getFieldValue(...splitColumnName(key)) ?? null;
    this.#markLastWrite(isInitialValue);
    this.#setChanges(column ? keepDatesInOrder(before, after, column, this.getMainTableEntity()) : after);
  }
  /** Fills the columns into which nothing was entered. Nobody misses these values when the form is given up. */
  propose(values: Readonly<Record<string, unknown>>): void {
    const typed = this.getTypedValues();
    for (const [column, value] of Object.entries(values))
      if (!Object.hasOwn(typed, convertIfColumnNameIsPrimaryKey(column)))
        this.updateDeltaEntityValueMap(column, value, null, true);
  }
  #markLastWrite(isInitialValue: boolean): void {
    const { key, wasUntouched } = this.#state.lastWrite;
    if (isInitialValue && wasUntouched) this.#state.givenValues.add(key);
    else this.#state.givenValues.delete(key);
  }
  clearDeltaEntityValueMap(): void {
    this.#state.lastWrite.wasUntouched = false;
    this.#state.givenValues.clear();
    this.#state.set({ entered: {} });
    if (Object.keys(this.getDeltaEntityData()).length) this.#setChanges({});
  }
  /** Drops what the form has given by itself, so that it is worked out anew. */
  clearGivenValues(): void {
    const { changes, givenValues } = this.#state;
    const typed = this.getTypedValues();
    const hasGiven = Object.keys(changes).some((key) => givenValues.has(key));
    givenValues.clear();
    if (hasGiven) this.#setChanges(typed);
  }
  #setChanges(changes: Changes): void {
    this.#state.set({ changes });
    this.#store();
    this.emitChange();
  }
  /** What is typed is kept at once. What the form gives by itself it gives again. */
  #store(): void {
    const typed = this.getTypedValues();
    const ofTyped = (known: EntityRecord): EntityRecord =>
      Object.fromEntries(Object.entries(known).filter(([key]) => Object.hasOwn(typed, key)));
    typedEntries.write(this.placeOfFields(), typed);
    typedEntries.write(this.#placeBeside('BEFORE'), ofTyped(this.#state.begunFrom));
    typedEntries.write(this.#placeBeside('ENTERED'), ofTyped(this.#state.entered));
  }

  /**
   * Has the technician changed anything (in these tables)? With the type of a refused transaction it is noted as well
   * whether the change takes a new record.
   */
  isEntitiesChanged(
    tables?: Readonly<Record<string, unknown>> | null,
    transactionType?: string | null,
  ): boolean {
    const changes = this.getTypedValues();
    const field = forcingField(transactionType, changes, this.#state.entities);
    if (field) recreation.state.set({ isNeeded: true, editedFieldName: field });
    const isAsked = (key: string): boolean => {
      const [table] = splitColumnName(key);
      return tables ? Object.hasOwn(tables, table) : this.#hasPlace(table);
    };
    return (
      field !== undefined ||
      Object.entries(changes).some(
        ([key, value]) => isAsked(key) && isRealChange(this.#state.entities, key, value),
      )
    );
  }
  /** The new record takes the place of the refused one, and what was entered there becomes a change to it. */
  reCreateEntitiesAndUpdateDeltaEntityValueMap(): void {
    const dialog = this.getDialog();
    const changes = keepEnteredValues(this.getDeltaEntityData(), this.#state.entities, dialog);
    recreation.state.set({ refusedEntities: this.#state.entities });
    const entities = structuredClone(recreation.state.newEntities);
    this.#setChanges({});
    this.setEntities(dialog ? DialogUtils.addDialogEntities(dialog, entities) : entities);
    this.#setChanges(changes);
  }

  // This app uses nothing of what follows.
  getIsDialogLoaded(): boolean {
    return this.#state.dialog !== null;
  }
  /** Says afterwards whether the last write was the form's own. A change of the technician's never becomes one. */
  setIsForInitialValue(isInitialValue: boolean): void {
    this.#markLastWrite(isInitialValue);
    this.#store();
    this.changed();
  }
}
