import { DialogTriggerEvaluator } from '../../common/dialogs/DialogTriggerEvaluator';
import { DialogTriggerMap } from '../../common/dialogs/DialogTriggerMap';
import { DialogUtils } from '../../common/dialogs/DialogUtils';
import { readUserDefinedData } from '../../common/dialogs/userDefinedData';
import { visibleGroups } from '../../common/dialogs/visibleGroups';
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
import { emptyMandatoryFields } from './mandatoryFields';
import { OpenRecord } from './OpenRecord';

/** What the form makes of its record: triggers, tabs, mandatory fields. */
export abstract class OpenForm extends OpenRecord {
  #headerText: string | null = null;
  /** Those that the triggers have seen. */
  #evaluatedChanges: Changes = {};

  protected forgetHeaderText(): void {
    this.#headerText = null;
  }

  getDialogTriggeredMap(): DialogTriggeredMap | null {
    return DialogTriggerMap.getDialogTriggeredMap();
  }
  removeColumnSetterFromTriggerMap(): void {
    DialogTriggerMap.removeColumnSetterFromTriggerMap();
  }
  reEvalTrigger(event: DialogTrigger['event'], withChanges = false): void {
    this.evaluateTriggers(event, this.getCurrentEntities(withChanges));
    this.emitChange();
  }
  protected evaluateTriggers(event: DialogTrigger['event'], entities: EntityMap): void {
    const dialog = this.getDialog();
    if (dialog)
      DialogTriggerMap.setupDialogTriggeredMap(dialog.groups, this.#settersOf(event, dialog, entities));
  }
  #settersOf(
    event: DialogTrigger['event'],
    { triggers }: DialogDefinition,
    entities: EntityMap,
  ): TriggerSetterMap {
    if (event === 'postcommit')
      return DialogTriggerEvaluator.generateSetterMapForPostCommit(triggers, entities);
    const before = this.#evaluatedChanges;
    const changes = this.getDeltaEntityData();
    this.#evaluatedChanges = changes;
    if (event === 'onchanged')
      return DialogTriggerEvaluator.generateSetterMapForOnChange(triggers, entities, changes, before);
    DialogTriggerMap.clearDialogTriggerMap();
    return DialogTriggerEvaluator.generateSetterMapForOnLoad(triggers, entities);
  }

  /** Of the selected tab. What is missing is announced. */
  validateMandatory(dialogClassName: string | null = null): boolean {
    const [dialog, id] = [this.getDialog(), this.getDialogId()];
    const deltaEntityValueMap = this.getDeltaEntityData();
    const map = structuredClone(this.getDialogTriggeredMap());
    const columnTranslatedName =
      dialog &&
      EntityValidation.validateMandatory({
        dialog,
        deltaEntityValueMap,
        dialogTriggeredMap: VoklValidation.checkLinkedMandatoryFields(map, deltaEntityValueMap),
        selectedTabIndex: DialogLocalStorage.getState(id)?.selectedTabIndex ?? 0,
        entities: this.getEntities(),
      });
    if (!columnTranslatedName) return true;
    this.emit(this.events.VALIDATE_MANDATORY_FAILED, { dialogClassName, columnTranslatedName });
    return false;
  }
  /** The other application's rule: all tabs. */
  validateMandatoryHUX(): boolean {
    const map = this.getDialogTriggeredMap();
    const names = emptyMandatoryFields(this.#tabs(), map, this.getDeltaEntityData(), this.getEntities());
    if (names.length) this.emit(this.events.VALIDATE_MANDATORY_FAILED, names.join(', '));
    return names.length === 0;
  }

  #tabs(): readonly DialogGroup[] {
    return visibleGroups(this.getDialog(), this.getDialogTriggeredMap());
  }
  getCurrentTabTranslatedName(tabIndex: number): string | null {
    return this.#tabs()[tabIndex]?.['@attributes'].translatedname ?? null;
  }
  getFieldTranslatedName(columnName: string): string | undefined {
    const fields = this.#tabs().flatMap(({ section }) => section.flatMap(DialogUtils.getDialogSectionFields));
    const field = fields.find(({ '@attributes': { name } }) => name.split('.')[1] === columnName);
    return field?.['@attributes'].translatedname;
  }
  /** A form with a single tab has the tab's name as its title. */
  extractDetailsScreenHeaderText(): void {
    const [tab, ...others] = this.#tabs();
    if (tab && !others.length) this.#headerText = tab['@attributes'].translatedname;
  }
  getDetailScreenHeaderText(): string | null {
    return this.#headerText;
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
}
