import { DetailActionCreator } from '../../actions/DetailActionCreator';
import { visibleGroups } from '../../common/dialogs/visibleGroups';
import { columnValue, convertIfColumnNameIsPrimaryKey } from '../../common/entities/entityMaps';
import { appDoes } from '../../common/facts/application';
import type { DialogDefinition } from '../../common/records/dialogs';
import type { FilterColumn, FilterRow } from '../../common/records/lists';
import type { EntityRecord } from '../../common/records/uploads';
import { DialogLocalStorage } from '../../common/storage/DialogLocalStorage';
import { ChangeValuesStore } from '../../stores/ChangeValuesStore';
import { DetailStore } from '../../stores/DetailStore';
import type { DetailEvents } from '../../stores/detail/DetailEvents';
import type { Changes } from '../../stores/detail/deltaMap';
import { EditModeDefaultValueStore } from '../../stores/EditModeDefaultValueStore';
import type { ChangeOrigin, ColumnUpdate } from '../kit/fields/fieldTypes';
import { listen, ScreenModel } from '../kit/follow';
import { text } from '../kit/text';
import type { ActiveTabInfo, DetailProps } from './detailProps';
import { formFacts } from './factory/fieldFacts';
import { definitionFaults } from './form/definitionFaults';
import { FormFaults } from './form/FormFaults';
import type { FormState } from './form/FormField';
import { FormValues } from './form/FormValues';
import { fieldsOf } from './form/fieldDescriptor';
import { isGroupEnabled } from './form/fieldTriggers';
import { findControl } from './form/findControl';
import { getServiceOrderTypeCategory } from './form/orderTypeCategory';
import { pickedColumns } from './form/pickedColumns';
import { type Absence, RecordLoader } from './form/RecordLoader';
import { keyOrNull } from './form/readRecord';
import { ShownTab } from './form/ShownTab';
import {
  activeTabInfo,
  displayedTabs,
  groupIdOf,
  isAmong,
  isQuickEntry,
  orderTypeToLookUp,
  type TabFacts,
  type TabInfo,
} from './form/tabs';
import type { ControlLocation, FieldDescriptor } from './formTypes';

/** The properties of the screen that tabs and fields depend on. */
const DRAWN_WITH = [
  'overrideDisabled',
  'leftPanelLayout',
  'leftPanelContent',
  'asBuiltTransactionCode',
] as const;

/** Whether the record holds what a control has reported. A trigger may have taken it back. */
function isKept(columnName: string, value: unknown): boolean {
  const [changes, key] = [DetailStore.getDeltaEntityData(), convertIfColumnNameIsPrimaryKey(columnName)];
  const kept = Object.hasOwn(changes, key)
    ? changes[key]
    : columnValue(DetailStore.getEntities(), columnName);
  const textOf = (one: unknown): string => (Number.isNaN(one) ? '' : String(one ?? ''));
  return textOf(kept) === textOf(value);
}

/**
 * The form of one record: its tabs, the fields of the selected one, and what is entered there. Record, pending changes,
 * triggers and edit mode live in `DetailStore`, where the screen around the form reads and changes them too.
 */
export class DetailForm extends ScreenModel {
  /** Why no record shows; undefined while the record shows. */
  absence: Absence | undefined = { why: 'loading' };
  tabs: readonly TabInfo[] = [];
  shown: ShownTab | undefined;
  /** Is made anew for each arrival of the record and each change of the tab. */
  activeTab: ActiveTabInfo | undefined;
  hasQuickEntry: boolean | undefined;
  isEditMode = false;
  isMapping = false;
  controlLocation: ControlLocation | null = null;
  readonly isNewEntity: boolean;
  readonly faults = new FormFaults();

  #props: DetailProps;
  readonly #loader = new RecordLoader({
    props: () => this.#props,
    show: (dialog) => void this.#show(dialog),
    showNone: (absence) => this.#showNone(absence),
  });
  #values: FormValues | undefined;
  #orderType: { readonly code: string; readonly category: unknown } | undefined;
  #marksEmptyFields = false;
  /** The column that the technician has changed last. */
  #lastChanged = '';
  /** What the choices in fields give to others, by their columns. */
  readonly #given = new Map<string, readonly ColumnUpdate[]>();
  #refused: DetailEvents['FIELDS_REFUSED'] | undefined;
  #isWriting = false;

  constructor(props: DetailProps) {
    super();
    this.#props = props;
    this.isNewEntity = !keyOrNull(props.primaryKey);
  }

  get areTabsLocked(): boolean {
    return !appDoes('editsAsScreenSays') && (this.#props.isEditMode ?? this.isEditMode);
  }

  start(): () => void {
    const stops = [
      listen(DetailStore, {
        CHANGE_EVENT: () => this.#onChangeBySomeoneElse(),
        IS_EDIT_MODE_CHANGED: () => this.isEditMode !== DetailStore.isEditMode() && this.#begin(),
        VALIDATE_MANDATORY_FAILED: () => this.#markEmptyFields(),
        FIELDS_REFUSED: (refused) => this.#markRefused(refused),
      }),
      listen(ChangeValuesStore, {
        CHANGE_VALUES_STARTED: () => {
          this.isMapping = true;
          this.changed();
        },
        CHANGE_VALUES_FINISHED: (values) => this.#follow(String(values.controlName), values),
        CHANGE_VALUES_FINISHED_WITH_ERRORS: () => this.#follow(this.#lastChanged, {}),
      }),
      this.#loader.start(),
    ];
    return () => {
      for (const stop of stops) stop();
      DetailActionCreator.setIsSavingReportTime(false);
    };
  }

  /** Takes what the screen says now. */
  update(props: DetailProps): void {
    const before = this.#props;
    this.#props = props;
    if (appDoes('editsAsScreenSays') && props.isEditMode !== before.isEditMode)
      DetailStore.setIsEditMode(Boolean(props.isEditMode));
    if (props.reloadKey !== before.reloadKey || props.isFromGeneric !== before.isFromGeneric)
      void this.reload();
    // The tabs were drawn before this update, with the lock of the edit mode before it.
    if (props.isEditMode !== before.isEditMode) this.changed();
    if (props.wantedFields !== before.wantedFields) {
      const wanted = this.#wantedTab();
      if (wanted) this.selectTab(wanted.index);
      this.#tellOfTab(); // it may be the one that shows already
    }
    if (DRAWN_WITH.every((name) => props[name] === before[name])) return;
    const dialog = DetailStore.getDialog();
    if (dialog && this.#values && this.#lacksOrderType) void this.#show(dialog);
    else this.#draw('all');
  }

  reload(): Promise<void> {
    return this.#loader.reload();
  }

  selectTab(index: number): void {
    const tab = this.tabs.find((one) => one.index === index);
    if (!tab || this.areTabsLocked || tab.group === this.shown?.tab.group) return;
    this.controlLocation = null;
    this.#draw('all', tab);
  }

  /** A field that is removed reports what was typed last; after Cancel that must not become a change again. */
  readonly changeValue = (columnName: string, value: unknown, origin: ChangeOrigin = {}): void => {
    if (!DetailStore.isEditMode()) return;
    this.#lastChanged = columnName;
    this.#write((values) =>
      origin.isInitialValue
        ? values.write([{ ColumnName: columnName, Value: value }], true)
        : values.enter(columnName, value),
    );
    const { columns = [], alsoAbout = [] } = this.#refused ?? {};
    if ([...columns, ...alsoAbout].includes(columnName)) this.#refused = undefined;
    this.#draw('changes', undefined, isKept(columnName, value) ? undefined : columnName);
    this.#props.onValueChangeListener?.(origin.isTriggerColumnValueIsSetToNone ?? false, columnName, value);
  };
  /** Some fields fill their linked columns also in a record that is only read, where that is nobody's entry. */
  readonly changeColumns = (updates: readonly ColumnUpdate[], isInitialValue = false): void => {
    this.#write((values) => values.fill(updates, isInitialValue || !DetailStore.isEditMode()));
    this.#draw('changes');
  };
  readonly noteGiven = (columnName: string, given: readonly ColumnUpdate[]): void =>
    void this.#given.set(columnName, given);
  readonly pickRow = (columns: readonly FilterColumn[], row: FilterRow | null): void =>
    this.changeColumns(pickedColumns(columns, row));

  async #show(dialog: DialogDefinition): Promise<void> {
    const isFirst = !this.#values;
    const values = new FormValues(dialog, this.isNewEntity, this.#given, this.faults.report);
    this.#values = values;
    const code = orderTypeToLookUp(this.#tabFacts);
    if (code && this.#lacksOrderType) {
      this.#orderType = { code, category: await getServiceOrderTypeCategory(code) };
      if (this.#values !== values) return;
    }
    // What a new record lacks, or what the device alone has of one, says nothing of the definition.
    const { tablesOfDevice = [], isPreliminary } = DetailStore.getReading();
    const isOfServer = !this.isNewEntity && !isPreliminary;
    const stored = Object.fromEntries(
      Object.entries(isOfServer ? DetailStore.getEntities() : {}).filter(
        ([table]) => !tablesOfDevice.includes(table),
      ),
    );
    for (const fault of definitionFaults(dialog, stored)) this.faults.report(fault);
    if (isFirst) this.controlLocation = findControl(dialog, this.#props.findControl);
    this.absence = undefined;
    this.#begin();
    // What was typed before the app was ended may be on another tab. An edit, which begins by itself at the server's word, would
    // lock it out of reach.
    const seeksEntries = isFirst || !(isPreliminary || this.isEditMode);
    const tab = (seeksEntries && this.#tabWithEntries()) || (isFirst && this.#wantedTab());
    if (tab) this.#draw('all', tab);
    this.#tellOfTab();
  }
  #showNone(absence: Absence): void {
    this.absence = absence;
    this.shown = undefined;
    this.#values = undefined;
    this.changed();
  }

  /** The record has arrived, or its edit has begun or ended: triggers and default values start from there. */
  #begin(): void {
    if (this.absence) return;
    if (this.isEditMode !== DetailStore.isEditMode()) {
      this.#marksEmptyFields = false;
      this.#refused = undefined;
    }
    this.isEditMode = DetailStore.isEditMode();
    this.#write((values) => values.begin());
    if (this.shown) this.#giveDefaults(this.shown.tab);
    this.#draw('all');
  }
  #tabWithEntries(): TabInfo | undefined {
    const [typed, lists] = [DetailStore.getTypedValues(), DetailStore.getListsWithEntries()];
    return this.#tabWith(
      ({ columnName, filterGroupId = '' }) =>
        Object.hasOwn(typed, convertIfColumnNameIsPrimaryKey(columnName)) ||
        lists.includes(filterGroupId.toUpperCase()),
    );
  }
  #wantedTab(): TabInfo | undefined {
    return this.#tabWith(isAmong(this.#props.wantedFields));
  }
  /** Gives the shown tab if it has such a field, else the first one that does. */
  #tabWith(isMeant: (field: FieldDescriptor) => boolean): TabInfo | undefined {
    const hasOne = ({ group }: TabInfo): boolean => fieldsOf([group]).some(isMeant);
    return this.shown && hasOne(this.shown.tab) ? this.shown.tab : this.tabs.find(hasOne);
  }
  #giveDefaults({ group }: TabInfo): void {
    EditModeDefaultValueStore.clear();
    this.#write((values) => values.giveDefaults(fieldsOf([group])));
  }

  /** The screen has set a column itself, or has discarded all changes, and with them what the triggers made of them. */
  #onChangeBySomeoneElse(): void {
    if (this.#isWriting || this.absence) return;
    if (!Object.keys(DetailStore.getDeltaEntityData()).length) this.#write((values) => values.evaluate());
    this.#draw('all');
  }
  #markEmptyFields(): void {
    this.#marksEmptyFields = true;
    this.#draw('changes');
  }
  #markRefused(refused: DetailEvents['FIELDS_REFUSED']): void {
    this.#refused = refused;
    this.#draw('changes');
  }
  /** Fills the fields that follow from a code. */
  #follow(source: string, values: EntityRecord): void {
    this.isMapping = false;
    if (DetailStore.isEditMode()) this.#write((form) => form.follow(source, values));
    this.#draw('changes');
  }

  #write(work: (values: FormValues) => void): void {
    this.#isWriting = true;
    try {
      if (this.#values) work(this.#values);
    } finally {
      this.#isWriting = false;
    }
  }

  /**
   * Works out the tabs and their fields. The selected group stays selected when a trigger hides one before it, so its
   * index is stored anew: the check of the mandatory fields goes by that.
   */
  #draw(extent: 'all' | 'changes', chosen = this.shown?.tab, takenBack?: string): void {
    if (this.absence) return;
    const id = DetailStore.getDialogId();
    const groups = visibleGroups(DetailStore.getDialog(), DetailStore.getDialogTriggeredMap());
    const storedIndex = DialogLocalStorage.getState(id)?.selectedTabIndex;
    this.hasQuickEntry = groups.some(isQuickEntry);
    this.tabs = displayedTabs(groups, this.#tabFacts);
    const isChosen = ({ group, index }: TabInfo): boolean =>
      chosen ? groupIdOf(group) === groupIdOf(chosen.group) : index === storedIndex;
    const tab = this.tabs.find(isChosen) ?? this.tabs[0];
    if (tab && tab.index !== storedIndex) DialogLocalStorage.updateState(id, { selectedTabIndex: tab.index });

    if (!tab) this.shown = undefined;
    else if (tab.group !== this.shown?.tab.group || tab.index !== this.shown.tab.index) this.#open(tab);
    else if (extent === 'all') this.shown.update(this.#stateOf(tab));
    else this.shown.updateChanges(this.#stateOf(tab), takenBack);
    this.changed();
  }
  #open(tab: TabInfo): void {
    this.#giveDefaults(tab);
    this.shown = new ShownTab(tab, this.#stateOf(tab));
    this.#tellOfTab();
  }
  #tellOfTab(): void {
    this.activeTab = activeTabInfo(this.shown?.tab.group, this.#props.wantedFields);
    this.changed();
  }

  get #tabFacts(): TabFacts {
    const orderHead = DetailStore.getEntity('ServiceOrderHead');
    const orderTypeCategory = this.#orderType?.category;
    return { ...this.#props, isNewEntity: this.isNewEntity, orderHead, orderTypeCategory };
  }
  get #lacksOrderType(): boolean {
    const code = orderTypeToLookUp(this.#tabFacts);
    return code !== undefined && code !== this.#orderType?.code;
  }

  get #refusals(): FormState['refusals'] {
    const refused = this.#refused;
    const empty = this.#marksEmptyFields ? DetailStore.getEmptyMandatoryColumns() : [];
    const blank = text('MessageBox_CantBeBlank', "Can't be blank.");
    return Object.fromEntries([
      ...(refused?.columns ?? []).map((column) => [column, refused?.text]),
      ...empty.map((column) => [column, blank]),
    ]);
  }

  /** What was typed and is not saved shows in an edit only: it would look as if it were saved. */
  get #shownChanges(): Changes {
    const changes = DetailStore.getDeltaEntityData();
    if (this.isEditMode) return changes;
    const typed = DetailStore.getTypedValues();
    return Object.fromEntries(Object.entries(changes).filter(([key]) => !Object.hasOwn(typed, key)));
  }
  #stateOf({ group }: TabInfo): FormState {
    const { mainTableId, isFromTransaction = false, leftPanelLayout, leftPanelContent } = this.#props;
    const origin = { mainTableId: mainTableId ?? '', isFromTransaction, leftPanelLayout, leftPanelContent };
    const map = DetailStore.getDialogTriggeredMap();
    return {
      facts: formFacts(origin, DetailStore.getCurrentEntities(true)),
      loaded: DetailStore.getEntities(),
      changes: { ...this.#values?.shownOnly, ...this.#shownChanges },
      typed: DetailStore.getTypedValues(),
      map,
      codeGroups: DetailStore.getCodeGroups(),
      isEditMode: this.isEditMode,
      isNewEntity: this.isNewEntity,
      isGroupEnabled: isGroupEnabled(map, groupIdOf(group)),
      overrideDisabled: this.#props.overrideDisabled,
      unreadTables: DetailStore.getUnreadTables(),
      refusals: this.#refusals,
    };
  }
}
