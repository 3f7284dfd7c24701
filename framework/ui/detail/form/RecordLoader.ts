import { CodeGroupActionCreator } from '../../../actions/CodeGroupActionCreator';
import { DialogActionCreator } from '../../../actions/DialogActionCreator';
import { openRecord } from '../../../actions/entities/openRecord';
import { typedEntries } from '../../../common/cache/typedEntries';
import { appDoes, application } from '../../../common/facts/application';
import type { DialogDefinition } from '../../../common/records/dialogs';
import { DialogLocalStorage } from '../../../common/storage/DialogLocalStorage';
import { gathered } from '../../../common/utils/gathered';
import { StringUtils } from '../../../common/utils/StringUtils';
import { eventEmitter } from '../../../core/eventEmitter';
import { DetailActionStore } from '../../../stores/DetailActionStore';
import { DetailDataStore } from '../../../stores/DetailDataStore';
import { DetailStore } from '../../../stores/DetailStore';
import { listen } from '../../kit/follow';
import { LateAnswers } from '../../kit/LateAnswers';
import type { DetailProps } from '../detailProps';
import { type UnreadableField, unreadableField } from './definitionFaults';
import { fieldsOf } from './fieldDescriptor';
import { keyOrNull, readRecord, showKeptRecord } from './readRecord';

/** Why a form has no record to show. */
export type Absence =
  | { readonly why: 'loading' | 'no record' | 'no dialog' | 'failed' }
  | ({ readonly why: 'unreadable' } & UnreadableField);

interface Owner {
  props(): DetailProps;
  /** `DetailStore` holds the record, for the first time or anew. */
  show(dialog: DialogDefinition): void;
  showNone(absence: Absence): void;
}

/**
 * Brings the record of a form into `DetailStore`, and keeps it fresh.
 *
 *   start ─► dialog ─► code groups ─► record ─► shown
 *                                       ▲
 *   a save, a sync result, its row ─────┘   during an edit or a read: when that has ended
 *
 * An answer that comes after a read had to go on without it is shown as soon as it is there, also during an edit.
 */
export class RecordLoader {
  readonly #owner: Owner;
  /** Set once the form has all that it needs but its record. */
  #dialog: DialogDefinition | undefined;
  #hasRecord = false;
  #isReading = false;
  #isStale = false;
  /** A save has changed the record since it was read. */
  #isSaved = false;
  readonly #lateAnswers = new LateAnswers(
    () => void this.#showLateAnswers(),
    () => this.#reloadUnlessEdited(),
  );
  /** Counts starts, ends and dialogs: what an earlier one has begun is dropped. */
  #run = 0;

  constructor(owner: Owner) {
    this.#owner = owner;
  }

  start(): () => void {
    const { mainTableId, primaryKey } = this.#owner.props();
    const reload = (): void => this.#reloadUnlessEdited();
    const atOutcomes = gathered(reload);
    const ownRow = (): string | undefined => {
      const { primaryKey: key, mergedFilter } = DetailDataStore.getData();
      return StringUtils.equalsIgnoreCase(key, primaryKey) ? JSON.stringify(mergedFilter.Content) : undefined;
    };
    let row = ownRow();
    const followRow = (): void => {
      const now = ownRow();
      if (!now || now === row) return;
      row = now;
      reload();
    };
    const stops = [
      listen(DetailStore, {
        DIALOG_LOADED: () => void this.#takeDialog(),
        ALL_ENTITIES_FETCHED: () => this.#takeRecord(),
        DETAIL_CLEARED: () => this.#forget(),
        ENTITY_UPDATED: () => {
          this.#isSaved = true;
          reload();
        },
        // The screen may begin the next edit at once, as it does for a line that stays open.
        IS_EDIT_MODE_CHANGED: () => queueMicrotask(() => this.#isStale && reload()),
      }),
      // Some screens open another record's row whenever this record arrives: reading again for that would never end.
      listen(DetailDataStore, { CHANGE_EVENT: followRow }),
      listen(DetailActionStore, { ON_DETAIL_REFRESH: reload, ON_EMPTY_MESSAGE_REFRESH: reload }),
      listen(eventEmitter, {
        QM_SYNC_WITH_SUCCESS: atOutcomes.ask,
        QM_SYNC_STOPPED_SINCE_ERROR: atOutcomes.ask,
        QM_SYNC_STOPPED_SINCE_TIMEOUT: atOutcomes.ask,
      }),
      atOutcomes.stop,
      primaryKey ? this.#lateAnswers.follow(primaryKey) : () => undefined,
    ];
    if (mainTableId) {
      openRecord.dropAll();
      DetailStore.clearEntities();
      void DialogActionCreator.fetchDialog(mainTableId, application.formFactor);
    } else this.#owner.showNone({ why: 'no record' });
    return () => {
      for (const stop of stops) stop();
      this.#run++;
      this.#dialog = undefined;
      this.#hasRecord = false;
    };
  }

  /** Reads the record again, also during an edit, whose entries stay. A new record is not made a second time. */
  async reload(): Promise<void> {
    const dialog = this.#dialog;
    const props = this.#owner.props();
    if (!dialog || (this.#hasRecord && !keyOrNull(props.primaryKey))) return;
    // Nobody waits for an answer from before a save, unless it is the first.
    const isFirst = !this.#hasRecord || DetailStore.getReading().isPreliminary;
    this.#isStale = this.#isReading && (isFirst || !this.#isSaved);
    if (this.#isStale) return;

    this.#isReading = true;
    if (!this.#hasRecord) this.#owner.showNone({ why: 'loading' });
    if (!this.#hasRecord && props.showsBaseDataFirst && !props.isFromGeneric)
      await readRecord(dialog, { ...props, isFromGeneric: true });
    if (!this.#hasRecord || this.#isSaved) {
      this.#isSaved = false;
      await showKeptRecord(dialog, props, this.#hasRecord);
    }
    if (this.#dialog) await this.#lateAnswers.during(() => readRecord(dialog, props));
    this.#isReading = false;
    // The server has refused the record, or has none any more.
    if (DetailStore.getReading().isPreliminary) this.#hasRecord = false;
    // A record that shows stays when it cannot be read again.
    if (this.#dialog && !this.#hasRecord) this.#owner.showNone({ why: 'failed' });
    if (this.#isStale) this.#reloadUnlessEdited();
  }

  async #showLateAnswers(): Promise<void> {
    if (this.#dialog && this.#hasRecord) await showKeptRecord(this.#dialog, this.#owner.props(), true);
  }

  /** A transaction's record is never read again by itself: reading it begins its edit. */
  #reloadUnlessEdited(): void {
    if (this.#owner.props().isFromTransaction) return;
    if (DetailStore.isEditMode()) this.#isStale = true;
    else void this.reload();
  }

  async #takeDialog(): Promise<void> {
    const run = ++this.#run;
    const dialog = DetailStore.getDialog();
    const unreadable = dialog && unreadableField(dialog);
    if (!dialog || unreadable) {
      this.#dialog = undefined;
      this.#hasRecord = false;
      this.#owner.showNone(unreadable ? { why: 'unreadable', ...unreadable } : { why: 'no dialog' });
      if (unreadable) DetailStore.emitParseDialogError(unreadable.groupName, unreadable.fieldName);
      return;
    }
    // The way back from a record forgets the state of the form that is on top of this stack.
    const id = DetailStore.getDialogId();
    if (id && !DialogLocalStorage.isDialogIdInStack(id)) DialogLocalStorage.addDialogIdToStack(id);

    const codeGroupIds = new Set(
      fieldsOf(dialog.groups.group).flatMap(({ codeGroupId }) => codeGroupId ?? []),
    );
    await Promise.all([
      codeGroupIds.size && CodeGroupActionCreator.getCodeGroupsFromDb([...codeGroupIds]),
      typedEntries.load(),
    ]);
    if (run !== this.#run) return;
    this.#dialog = dialog;
    if (this.#hasRecord) this.#owner.show(dialog);
    else await this.#readFirst();
  }

  async #readFirst(): Promise<void> {
    const { primaryKey, purpose, isFromGeneric, isEditMode = false } = this.#owner.props();
    const isNew = !keyOrNull(primaryKey);
    if (isNew && isFromGeneric) {
      this.#dialog = undefined;
      return this.#owner.showNone({ why: 'no record' });
    }
    DetailStore.clearFieldErrors();
    DetailStore.setPurpose(purpose);
    DetailStore.setIsEditMode(appDoes('editsAsScreenSays') ? isEditMode : isNew);
    await this.reload();
  }

  /** The base data answers with no table at all for a record that it does not have. */
  #takeRecord(): void {
    if (!this.#dialog || !Object.keys(DetailStore.getEntities()).length) return;
    this.#hasRecord = true;
    this.#owner.show(this.#dialog);
  }

  #forget(): void {
    if (!this.#hasRecord) return;
    this.#hasRecord = false;
    this.#isStale = false;
    if (!DetailStore.getDialog()) this.#dialog = undefined;
    this.#owner.showNone({ why: 'no record' });
  }
}
