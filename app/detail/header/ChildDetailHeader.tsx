/*
 * Draws the bar on top of a record and turns a press on it into an action. ChildDetailHeader
 * follows the model and hands its record to Buttons, which asks headerButtons for the names to
 * show, then pairs each name with a press and a face. Some presses go through the model, others
 * act on the record or its assignment directly, and "more" only opens the menu whose state Buttons
 * keeps. Without a record, or when the model hides the actions, only the title and the way back
 * remain.
 */
import { useEffect, useRef, useState } from 'react';
import { ServiceLineActionCreator } from 'tavrin-common/actions/ServiceLineActionCreator';
import { SyncPointStore } from 'tavrin-common/stores/SyncPointStore';
import { IconButton } from 'tavrin-common/ui/kit/buttons/IconButton';
import { useStore } from 'tavrin-common/ui/kit/follow';
import { OptionsMenu } from 'tavrin-common/ui/kit/popups/OptionsMenu';
import { text } from 'tavrin-common/ui/kit/text';
import { useIsOnline } from 'tavrin-common/ui/kit/useIsOnline';
import { useSafeTaps } from 'tavrin-common/ui/kit/useSafeTaps';
import { TitleWithButtons } from '../../base/kit/TitleWithButtons';
import { KabroActionCreators } from '../../documents/KabroActionCreators';
import type { DetailModel } from '../DetailModel';
import type { OpenRecord } from '../OpenRecord';
import { deleteRecord } from '../pending/deleteRecord';
import { deleteTransaction, ignoreEntityError } from '../pending/failedTransaction';
import { fateOf, fateOfIgnored, isAboutChange } from '../pending/fate';
import { GiveUpButton } from '../pending/GiveUpButton';
import { hasPendingChanges, uploadChanges } from '../pending/pendingChanges';
import { type HeaderButton, headerButtons } from './ChildDetailHeaderLogic';
import { viewDocuments } from './documentDialogs';
import { optionsMenu } from './optionsMenu';
import { requestedDialogs } from './requestedDialogs';
import { uploadNotices } from './uploadNotices';

type Face = readonly [icon: string, key: string, fallback: string];
/**
 * The name ignoreError has no face because GiveUpButton draws it. Leaving it out of the type means
 * that FACES can be read only after that name has been dealt with.
 */
const FACES: Readonly<Record<Exclude<HeaderButton, 'ignoreError'>, Face>> = {
  upload: ['upload', 'Button_Upload', 'Upload'],
  warranty: ['queries', 'Label_CheckItemWarranty', 'Check warranty'],
  documents: ['document', 'Label_Documents', 'Documents'],
  delete: ['delete', 'Button_Delete', 'Delete'],
  edit: ['edit', 'Button_Edit', 'Edit'],
  more: ['more', 'Label_More', 'More'],
};
const USABLE_WHILE_LOADING: readonly HeaderButton[] = ['edit', 'more'];

/** Whether the assignment has changes to upload. It asks anew after every change of the screen or of the sync point. */
function useHasPendingChanges(model: DetailModel): boolean {
  const [hasPending, setHasPending] = useState(false);
  const assignmentId = model.state.assignment?.summary.serviceAssignmentID;
  useStore(SyncPointStore, () => undefined);
  // Without a dependency list this runs after each render. That does not go round in circles,
  // since React drops a set state that equals the present one.
  useEffect(() => {
    // The cleanup runs before the next question and on unmounting, so a slow answer to an earlier
    // question, perhaps about another assignment, cannot overwrite a newer one.
    let isLatest = true;
    // An undefined answer changes nothing: the last known state of the button stays.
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
  const { summary } = record;
  const buttons = headerButtons(record);
  const bar = useRef<HTMLDivElement>(null);
  useSafeTaps(bar, buttons.toReversed().join(' ')); // a new one pushes those before it
  const presses: Record<HeaderButton, () => unknown> = {
    upload: () => summary?.serviceAssignmentID && uploadChanges(summary.serviceAssignmentID),
    warranty: () => ServiceLineActionCreator.triggerGetItemWarranty(),
    documents: () => viewDocuments(summary),
    // The same test picks GiveUpButton in the loop below. Change both together, or the button
    // would show the fate of a change and delete the record, or the reverse.
    delete: () => (isAboutChange(record) ? model.carryOut(deleteTransaction) : deleteRecord(record)),
    ignoreError: () => model.carryOut(ignoreEntityError),
    edit: () => model.edit(),
    more: () => setIsMenuOpen(true),
  };
  // Pending changes alter only the look of the upload button. Whether it shows at all is up to
  // headerButtons.
  const classes: Partial<Record<HeaderButton, string>> = {
    upload: hasPending ? 'pending' : '',
    edit: 'is-next',
  };
  return (
    <div className="buttonset" ref={bar}>
      {buttons.map((button) => {
        // While the model loads, buttons keep their place but are disabled, except edit and more.
        const isDisabled = model.state.isLoading && !USABLE_WHILE_LOADING.includes(button);
        const shared = { name: button, isDisabled, onClick: presses[button] };
        if (button === 'ignoreError')
          return <GiveUpButton key={button} {...shared} fate={fateOfIgnored(record)} />;
        if (button === 'delete' && isAboutChange(record))
          return <GiveUpButton key={button} {...shared} fate={fateOf(record)} />;
        const [icon, key, fallback] = FACES[button];
        return (
          <IconButton
            key={button}
            {...shared}
            source={`#icon-${icon}`}
            label={text(key, fallback)}
            className={classes[button]}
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
  // The value is not needed here, as the button rules read isOnline from the record. The call is
  // there for the render that a change of the connection brings.
  useIsOnline();
  useEffect(uploadNotices, []);
  useEffect(requestedDialogs, []);
  // The void keeps the call's result from React, which takes what an effect returns for its
  // cleanup function.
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
