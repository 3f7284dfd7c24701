import './SaveSubmitButtonBar.css';
import { useId, useRef, useState } from 'react';
import { DetailActionCreator } from '../../actions/DetailActionCreator';
import { DialogActionCreator } from '../../actions/DialogActionCreator';
import { ViewTransactionActionCreator } from '../../actions/ViewTransactionActionCreator';
import { getSelectedEntities } from '../../api/transactions/correctionRequests';
import { noConnectionText, waitsForNetworkText } from '../../common/device/noConnectionText';
import { application } from '../../common/facts/application';
import { StringUtils } from '../../common/utils/StringUtils';
import { DetailStore } from '../../stores/DetailStore';
import { EditableFilterStore } from '../../stores/EditableFilterStore';
import { InspectionTaskStore } from '../../stores/InspectionTaskStore';
import { ServiceAssignmentReportedTimeStore } from '../../stores/ServiceAssignmentReportedTimeStore';
import { SettingsStore } from '../../stores/SettingsStore';
import { Checkbox } from '../kit/fields/Checkbox';
import { flushChanges } from '../kit/fields/useDelayedChange';
import { areValuesComing, valuesHaveCome } from '../kit/fields/valuesOnTheirWay';
import { useStore } from '../kit/follow';
import { useLook } from '../kit/layout/UISwitcher';
import { FieldHelperMessage } from '../kit/notices/FieldHelperMessage';
import { text } from '../kit/text';
import { useIsOnline } from '../kit/useIsOnline';
import { keyOrNull } from './form/readRecord';
import { SaveConfirmation } from './SaveConfirmation';
import {
  COST_STATUS,
  type Confirmation,
  confirmationOf,
  type DraftBox,
  type DraftFacts,
  draftBox,
  draftColumnOf,
  type FixedBy,
  type SaveScreen,
  saveAction,
} from './saveAction';

export interface SaveSubmitButtonBarProps extends SaveScreen {
  /** The screen allows Save now; true unless given. */
  readonly isSubmitEnabled?: boolean;
  /** Shows why the form cannot be saved as it is. */
  readonly displayErrorMsg?: (text: string) => void;
}

/** Without a network a change that is no draft is only kept: the box is ticked, but must not promise that nothing is sent. */
const labelOf = ({ fixedBy, isDraft, isTicked }: DraftBox): string =>
  fixedBy === 'no network' && isTicked && !isDraft
    ? text('Label_KeepForNow', 'Keep on this device for now')
    : text('Label_SaveAsDraft', 'Save as draft');

/**
 * Says why "Save as draft" cannot be chosen. Without a network only a draft stays one; what is ticked all the same is sent
 * once there is one.
 */
const WHY_FIXED: Readonly<Record<FixedBy, (box: DraftBox) => string>> = {
  'no network': ({ isDraft, isTicked }) => {
    if (isDraft) return noConnectionText();
    if (isTicked) return waitsForNetworkText();
    return `${text('MessageBox_DraftNeedsNetwork', 'A draft can be made only online.')} ${noConnectionText()}`;
  },
  'running time': () =>
    text('MessageBox_DraftOfRunningTime', 'This time is still running. Choose this once it has ended.'),
  'time log': () => text('MessageBox_DraftInTimeLog', 'Choose this in the job, in the tab "Time".'),
};

const draftFacts = (isOnline: boolean): DraftFacts => ({
  isOnline,
  isAutoReporting: StringUtils.isTrue(SettingsStore.getAutoreportTime()),
  loaded: DetailStore.getEntities(),
  current: DetailStore.getCurrentEntities(true),
  loadedCacheStatus: DetailStore.getCacheStatus(),
});

/** A row of a list in the form has a wrong entry, or the value of an inspection task was emptied. */
function useHasListError(): boolean {
  const hasError = useStore(EditableFilterStore, (store) => store.isItemsContainsError());
  const values = useStore(InspectionTaskStore, (store) => Object.values(store.getChangedInspectionItems()));
  return hasError || values.some((value) => !String(value ?? '').trim());
}

/** Save, Cancel and "Save as draft" under a record that is edited. It decides what Save does; the screen does it. */
export function SaveSubmitButtonBar(props: SaveSubmitButtonBarProps) {
  const { isSubmitEnabled = true, isSaveAsCacheShown, mainTableId, onSave } = props;
  const transactionType = String(props.transactionType ?? '');
  const [choice, setChoice] = useState<boolean>();
  const [confirmation, setConfirmation] = useState<Confirmation>();
  const isSaving = useRef(false);
  const isOnline = useIsOnline();
  const hasListError = useHasListError();
  const isDisabled = useLook() === 'modern' && (!isSubmitEnabled || hasListError);
  const isReportingTime =
    useStore(DetailStore, (store) => store.getIsSavingReportTime()) ||
    Boolean(ServiceAssignmentReportedTimeStore.getReportLaborTimePriorToOperationCompletion());
  const draft = isSaveAsCacheShown ? draftBox(props, draftFacts(isOnline), choice) : undefined;
  const hintId = useId();

  function toggleCheckbox(isTicked: boolean): void {
    const column = draftColumnOf(props);
    if (column)
      DetailStore.updateDeltaEntityValueMap(column.name, isTicked ? column.Draft : column.Preliminary);
    // The form of a cost may be another for a draft: its triggers of loading run again.
    if (column === COST_STATUS && mainTableId)
      void DialogActionCreator.fetchDialog(mainTableId, application.formFactor);
    setChoice(isTicked);
  }

  async function save(): Promise<boolean> {
    const action = saveAction(props, draft?.isTicked ?? false);
    if (action === 'executeTransactionAction') ViewTransactionActionCreator[action](transactionType);
    else if (!onSave) DetailActionCreator[action]();
    else {
      isSaving.current = true;
      return onSave(action).finally(() => {
        isSaving.current = false;
      });
    }
    return true;
  }
  async function onSaveClick(): Promise<void> {
    if (isSaving.current) return;
    if (areValuesComing()) {
      isSaving.current = true;
      const areThere = await valuesHaveCome();
      isSaving.current = false;
      if (!areThere) return;
    }
    flushChanges();
    // A text that is no value was not passed on: saving now would keep the old one without a word.
    const error = DetailStore.refuseFieldError();
    const asked = confirmationOf(props, () =>
      DetailStore.isEntitiesChanged(getSelectedEntities(transactionType)),
    );
    if (error) props.displayErrorMsg?.(error);
    else if (asked) setConfirmation(asked);
    else void save();
  }
  async function onConfirm(): Promise<void> {
    const assignmentId = keyOrNull(props.primaryKey);
    setConfirmation(undefined);
    if (confirmation === 'ACTION_CONFIRM_DIALOG') await save();
    else if (assignmentId && (await save()))
      await ViewTransactionActionCreator.uploadCacheTransactionsPerAssignment(assignmentId);
  }
  function onCancelClick(): void {
    flushChanges();
    props.handleCancelButtonClick?.();
  }

  return (
    <>
      <div className="detail-bottom-bar">
        <button
          type="button"
          name="detail-btn-submit"
          className={isDisabled && !isReportingTime ? 'btn-primary disable-btn' : 'btn-primary'}
          disabled={isDisabled}
          onClick={() => void onSaveClick()}
        >
          {text('Label_Save', 'Save')}
        </button>
        <button type="button" className="btn-secondary" onClick={onCancelClick}>
          {text('Button_Cancel', 'Cancel')}
        </button>
        {draft && (
          <div className="save-as-draft">
            <Checkbox
              controlName="save-as-cache"
              className="checkbox-with-label-container-auto"
              label={labelOf(draft)}
              value={draft.isTicked}
              disabled={draft.fixedBy !== undefined}
              hintId={draft.fixedBy && hintId}
              onValueChange={toggleCheckbox}
            />
            {draft.fixedBy && <FieldHelperMessage id={hintId} message={WHY_FIXED[draft.fixedBy](draft)} />}
          </div>
        )}
      </div>
      {confirmation && (
        <SaveConfirmation
          confirmation={confirmation}
          onConfirm={() => void onConfirm()}
          onClose={() => setConfirmation(undefined)}
        />
      )}
    </>
  );
}
