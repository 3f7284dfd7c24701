import { useEffect, useState } from 'react';
import { ServiceLineActionCreator } from 'tavrin-common/actions/ServiceLineActionCreator';
import { SyncPointStore } from 'tavrin-common/stores/SyncPointStore';
import { IconButton } from 'tavrin-common/ui/kit/buttons/IconButton';
import { useStore } from 'tavrin-common/ui/kit/follow';
import { OptionsMenu } from 'tavrin-common/ui/kit/popups/OptionsMenu';
import { text } from 'tavrin-common/ui/kit/text';
import { useIsOnline } from 'tavrin-common/ui/kit/useIsOnline';
import { TitleWithButtons } from '../../base/kit/TitleWithButtons';
import { KabroActionCreators } from '../../documents/KabroActionCreators';
import type { DetailModel } from '../DetailModel';
import type { OpenRecord } from '../OpenRecord';
import { deleteRecord } from '../pending/deleteRecord';
import { deleteTransaction, type Fate, fateOf, ignoreEntityError } from '../pending/failedTransaction';
import { hasPendingChanges, uploadChanges } from '../pending/pendingChanges';
import { type HeaderButton, headerButtons } from './ChildDetailHeaderLogic';
import { viewDocuments } from './documentDialogs';
import { optionsMenu } from './optionsMenu';
import { requestedDialogs } from './requestedDialogs';
import { uploadNotices } from './uploadNotices';

type Face = readonly [icon: string, key: string, fallback: string];
const FACES: Readonly<Record<HeaderButton, Face>> = {
  upload: ['upload', 'Button_Upload', 'Upload'],
  warranty: ['queries', 'Label_CheckItemWarranty', 'Check warranty'],
  documents: ['document', 'Label_Documents', 'Documents'],
  delete: ['delete', 'Button_Delete', 'Delete'],
  ignoreError: ['', 'Label_IgnoreError', 'Ignore error'],
  edit: ['edit', 'Button_Edit', 'Edit'],
  more: ['more', 'Label_More', 'More'],
};
/** The buttons that give a change up. Where its record stays, a bin would promise that it goes. */
const OF_FATE: Readonly<Record<Fate, Face>> = {
  GONE: FACES.delete,
  'AS BEFORE': ['', 'Button_UndoChange', 'Undo change'],
  'AS BOOKED': ['', 'Button_GiveUpChange', 'Give up change'],
};
const USABLE_WHILE_LOADING: readonly HeaderButton[] = ['edit', 'more'];

/** "Delete" is about a change in the transaction manager. So is the error of what the office has already, in its job too. */
function faceOf(button: HeaderButton, record: OpenRecord): Face {
  if (button === 'delete' && record.route.isFromTransaction) return OF_FATE[fateOf(record)];
  return button === 'ignoreError' && record.standing.isAccepted ? OF_FATE['AS BOOKED'] : FACES[button];
}

/** Whether the assignment has changes to upload. It asks anew after every change of the screen or of the sync point. */
function useHasPendingChanges(model: DetailModel): boolean {
  const [hasPending, setHasPending] = useState(false);
  const assignmentId = model.state.assignment?.summary.serviceAssignmentID;
  useStore(SyncPointStore, () => undefined);
  useEffect(() => {
    let isLatest = true;
    if (assignmentId)
      void hasPendingChanges(assignmentId).then((has) => isLatest && has !== undefined && setHasPending(has));
    return () => {
      isLatest = false;
    };
  });
  return hasPending;
}

function Buttons({ model, record }: { model: DetailModel; record: OpenRecord }) {
  const [isMenuOpen, setIsMenuOpen] = useState(false);
  const hasPending = useHasPendingChanges(model);
  const { summary, route } = record;
  const presses: Record<HeaderButton, () => unknown> = {
    upload: () => summary?.serviceAssignmentID && uploadChanges(summary.serviceAssignmentID),
    warranty: () => ServiceLineActionCreator.triggerGetItemWarranty(),
    documents: () => viewDocuments(summary),
    delete: () => (route.isFromTransaction ? model.carryOut(deleteTransaction) : deleteRecord(record)),
    ignoreError: () => model.carryOut(ignoreEntityError),
    edit: () => model.edit(),
    more: () => setIsMenuOpen(true),
  };
  const classes: Partial<Record<HeaderButton, string>> = {
    upload: hasPending ? 'pending' : '',
    edit: 'is-next',
  };
  return (
    <div className="buttonset">
      {headerButtons(record).map((button) => {
        const [icon, key, fallback] = faceOf(button, record);
        const isDisabled = model.state.isLoading && !USABLE_WHILE_LOADING.includes(button);
        // No sign says these: any arrow promises to send it again.
        if (!icon)
          return (
            <button
              key={button}
              type="button"
              name={button}
              className="btn-tertiary"
              disabled={isDisabled}
              onClick={presses[button]}
            >
              {text(key, fallback)}
            </button>
          );
        return (
          <IconButton
            key={button}
            name={button}
            source={`#icon-${icon}`}
            label={text(key, fallback)}
            className={`branding-icon ${classes[button] ?? ''}`}
            isDisabled={isDisabled}
            onClick={presses[button]}
          />
        );
      })}
      {isMenuOpen && (
        <OptionsMenu
          optionMenus={optionsMenu(record)}
          label={text('Label_More', 'More')}
          onClose={() => setIsMenuOpen(false)}
        />
      )}
    </div>
  );
}

/** The bar on top of a record: the way back, the title, and what can be done with the record. */
export function ChildDetailHeader({ model }: { model: DetailModel }) {
  const { state, record, hidesActions } = useStore(model, (same) => same);
  useIsOnline();
  useEffect(uploadNotices, []);
  useEffect(requestedDialogs, []);
  useEffect(() => void KabroActionCreators.checkIsKabroLogin(), []);
  return (
    <header className="header is-personalizable is-sticky">
      <TitleWithButtons
        title={state.title}
        detailView
        isForChildView
        onActionButtonClick={() => void model.goBack()}
      />
      {record && !hidesActions && <Buttons model={model} record={record} />}
    </header>
  );
}
