import { DialogTriggerEvaluator } from '../../common/dialogs/DialogTriggerEvaluator';
import { DialogTriggerMap } from '../../common/dialogs/DialogTriggerMap';
import { DialogUtils } from '../../common/dialogs/DialogUtils';
import { readUserDefinedData } from '../../common/dialogs/userDefinedData';
import { visibleGroups } from '../../common/dialogs/visibleGroups';
import { mergeOnlyExistingPropertiesOfReferenceMap } from '../../common/entities/entityMaps';
import { appDoes } from '../../common/facts/application';
import type {
  DialogDefinition,
  DialogGroup,
  DialogTrigger,
  DialogTriggeredMap,
  TriggerSetterMap,
} from '../../common/records/dialogs';
import type { EntityMap, EntityRecord } from '../../common/records/uploads';
import { DialogLocalStorage } from '../../common/storage/DialogLocalStorage';
import { EntityValidation } from '../../common/validation/EntityValidation';
import { VoklValidation } from '../../common/validation/VoklValidation';
import type { Changes } from './deltaMap';
import { emptyHuxMandatoryFields } from './huxMandatoryFields';
import { OpenRecord } from './OpenRecord';

type TabSelector = (tab: DialogGroup) => boolean;

/** What the form makes of its record: triggers, tabs, mandatory fields. */
export abstract class OpenForm extends OpenRecord {
  readonly #state = this.hold(() => ({
    headerText: null as string | null,
    /** The changes that the triggers have seen. */
    evaluatedChanges: {} as Changes,
  }));

  protected forgetHeaderText(): void {
    this.#state.set({ headerText: null });
  }

  getDialogTriggeredMap(): DialogTriggeredMap | null {
    return DialogTriggerMap.getDialogTriggeredMap();
  }
  removeColumnSetterFromTriggerMap(): void {
    DialogTriggerMap.removeColumnSetterFromTriggerMap();
  }
  reEvalTrigger(event: DialogTrigger['event'], withChanges = false): void {
    this.evaluateTriggers(event, withChanges ? this.getCurrentEntities(true) : this.getEntities());
    this.emitChange();
  }
  protected evaluateTriggers(event: DialogTrigger['event'], entities: EntityMap): void {
    const dialog = this.getDialog();
    const seen = mergeOnlyExistingPropertiesOfReferenceMap(entities, this.getReading().seenByTriggers ?? {});
    if (dialog) DialogTriggerMap.setupDialogTriggeredMap(dialog.groups, this.#settersOf(event, dialog, seen));
  }
  #settersOf(
    event: DialogTrigger['event'],
    { triggers }: DialogDefinition,
    entities: EntityMap,
  ): TriggerSetterMap {
    if (event === 'postcommit')
      return DialogTriggerEvaluator.generateSetterMapForPostCommit(triggers, entities);
    const before = this.#state.evaluatedChanges;
    const changes = this.getDeltaEntityData();
    this.#state.set({ evaluatedChanges: changes });
    if (event === 'onchanged')
      return DialogTriggerEvaluator.generateSetterMapForOnChange(triggers, entities, changes, before);
    DialogTriggerMap.clearDialogTriggerMap();
    return DialogTriggerEvaluator.generateSetterMapForOnLoad(triggers, entities);
  }

  /** What the check of the mandatory fields looks at; null without a form. */
  #formToCheck() {
    const dialog = this.getDialog();
    const deltaEntityValueMap = this.getDeltaEntityData();
    const map = structuredClone(this.getDialogTriggeredMap());
    return (
      dialog && {
        dialog,
        deltaEntityValueMap,
        dialogTriggeredMap: VoklValidation.checkLinkedMandatoryFields(map, deltaEntityValueMap),
        selectedTabIndex: DialogLocalStorage.getState(this.getDialogId())?.selectedTabIndex ?? 0,
        entities: this.getEntities(),
        unreadTables: this.getUnreadTables(),
        isOfDevice: this.getReading().newWork !== undefined,
        currentEntities: this.getCurrentEntities(true),
      }
    );
  }
  /** The columns of the selected tab that have to be filled and are not. */
  getEmptyMandatoryColumns(): string[] {
    const form = this.#formToCheck();
    return form ? EntityValidation.emptyMandatoryFields(form).map((field) => field['@attributes'].name) : [];
  }
  /** Checks the mandatory fields of the selected tab, and emits what is missing. */
  validateMandatory(dialogClassName: string | null = null): boolean {
    const form = this.#formToCheck();
    const columnTranslatedName = form && EntityValidation.validateMandatory(form);
    if (!columnTranslatedName) return true;
    this.emit('VALIDATE_MANDATORY_FAILED', { dialogClassName, columnTranslatedName });
    return false;
  }

  #tabs(): readonly DialogGroup[] {
    return visibleGroups(this.getDialog(), this.getDialogTriggeredMap());
  }
  getCurrentTabTranslatedName(tabIndex: number): string | null {
    return this.#tabs()[tabIndex]?.['@attributes'].translatedname ?? null;
  }
  /** A form with a single tab has the tab's name as its title. */
  extractDetailsScreenHeaderText(): void {
    const [tab, ...others] = this.#tabs();
    if (tab && !others.length) this.#state.set({ headerText: tab['@attributes'].translatedname });
  }
  getDetailScreenHeaderText(): string | null {
    return this.#state.headerText;
  }
  /** Lists that the form's fields take their values from, with the keys of their titles. */
  getFilterBrowseData(): { filterGroupId: string; userDefinedData: EntityRecord }[] {
    const dialog = this.getDialog();
    return (dialog ? DialogUtils.getFieldsByType(dialog, ['FilterBrowseControl']) : []).map(
      ({ '@attributes': { filtergroupid = '', userdefineddata } }) => ({
        filterGroupId: filtergroupid,
        userDefinedData: readUserDefinedData(userdefineddata) ?? {},
      }),
    );
  }

  // This app uses nothing of what follows.

  /** Checks the mandatory fields by the other application's rule: all tabs. */
  validateMandatoryHUX(selector?: TabSelector): boolean {
    const tabs = this.filterVisibleTabsForHUX(this.#tabs(), selector);
    const map = this.getDialogTriggeredMap();
    const names = emptyHuxMandatoryFields(tabs, map, this.getDeltaEntityData(), this.getEntities());
    if (names.length) this.emit('VALIDATE_MANDATORY_FAILED', names.join(', '));
    return names.length === 0;
  }

  /** Narrows the tabs of the other application's forms to those that the selector picks. Vokaline's stay as they are. */
  filterVisibleTabsForHUX(groups: readonly DialogGroup[], selector?: TabSelector): readonly DialogGroup[] {
    return appDoes('choosesTabs') && selector ? groups.filter(selector) : groups;
  }
  getFieldTranslatedName(columnName: string): string | undefined {
    const fields = this.#tabs().flatMap(({ section }) => section.flatMap(DialogUtils.getDialogSectionFields));
    const field = fields.find(({ '@attributes': { name } }) => name.split('.')[1] === columnName);
    return field?.['@attributes'].translatedname;
  }
}
