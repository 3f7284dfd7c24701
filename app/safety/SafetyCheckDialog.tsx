/*
 * Draws the safety check from two sources: the tasks come from the store, and what may be done
 * with them comes from the model. Buttons and answers go back to the model, which saves, gives up
 * elements or ends the check, and its new state decides which layers show. The list can appear
 * before the model is ready, but stays disabled until then.
 */
import './SafetyCheckDialog.css';
import { VALUE } from 'tavrin-common/api/safety/tasks';
import { SafetyCheckStore, type SafetyTask } from 'tavrin-common/stores/SafetyCheckStore';
import { MessageDialog } from 'tavrin-common/ui/kit/dialogs/Dialog';
import { ModalDialog } from 'tavrin-common/ui/kit/dialogs/ModalDialog';
import { useModel, useStore } from 'tavrin-common/ui/kit/follow';
import { text } from 'tavrin-common/ui/kit/text';
import { DiscardDialog } from '../base/dialogs/discard';
import { SafetyCheckMessageDialog } from './SafetyCheckMessageDialog';
import { SafetyCheckModel, type SafetyCheckProps } from './SafetyCheckModel';
import { SafetyInspectionItem } from './SafetyInspectionItem';
import { noticeTexts, type SafetyNotice } from './safetyNotices';
import { skillOf } from './taskTexts';

/** The safety check. Its notices, messages and question lie over the list, which keeps what was entered. */
export function SafetyCheckDialog(props: SafetyCheckProps) {
  const model = useModel(() => new SafetyCheckModel(props));
  // Pairs of an element's id and its tasks. With none, the list is not drawn, though a notice or
  // message still can be.
  const groups = useStore(SafetyCheckStore, (store) => Object.entries(store.getSafetyCheckList()));
  const isRepeated = useStore(SafetyCheckStore, (store) => store.isRepeated());
  // Only the first notice is taken. Confirming it makes the model drop it from the array, so
  // several notices show one after another.
  const {
    isReady,
    notices: [notice],
    messages,
    isAskingToDiscard,
  } = model.state;

  // The layers are siblings, not branches of one choice, so opening a message or the discard
  // question leaves the list mounted beneath it. The promises can be ignored here because the
  // model itself turns away a second write while one runs.
  return (
    <>
      {groups.length > 0 && (
        <ModalDialog
          name="safety-check"
          title={text('Label_Safety_Check')}
          primaryButtonText={text('Button_Confirm')}
          disablePrimaryButton={!isReady}
          onPrimaryButtonClick={() => void model.confirm()}
          secondaryButtonText={text('Button_Cancel')}
          onClose={() => model.cancel()}
          disableCloseOverlayOnClick
          content={
            <fieldset className="safety-check" disabled={!isReady} aria-busy={!isReady}>
              {isRepeated && (
                <p className="note">
                  {text('Label_SafetyCheckAnew', 'Each start of work needs a new safety check.')}
                </p>
              )}
              {groups.map(([elementId, tasks]) => (
                <Group key={elementId} tasks={tasks} />
              ))}
            </fieldset>
          }
        />
      )}
      {notice && <Notice notice={notice} onConfirm={() => void model.confirmNotice()} />}
      {messages.length > 0 && (
        <SafetyCheckMessageDialog messageList={messages} onClose={() => model.dismissMessages()} />
      )}
      {isAskingToDiscard && <DiscardDialog onAnswer={(isDiscarded) => model.answerDiscard(isDiscarded)} />}
    </>
  );
}

/** The tasks of one element, under its skill. */
function Group({ tasks }: { tasks: readonly SafetyTask[] }) {
  // The first task speaks for the whole group. Without a skill the heading is left out and the
  // tasks still show.
  const skill = skillOf(tasks[0]);
  return (
    <section className="safety-check-group-card">
      {skill && <h2>{skill}</h2>}
      {tasks.map((task) => (
        <SafetyInspectionItem key={String(task[VALUE].PrimaryKey)} task={task} />
      ))}
    </section>
  );
}

/** Shows a notice that closes only when it is confirmed. */
function Notice({ notice, onConfirm }: { notice: SafetyNotice; onConfirm: () => void }) {
  // Taken by position, so the order in which `noticeTexts` returns its three parts matters.
  const [top, elements, bottom] = noticeTexts(notice);
  return (
    <MessageDialog
      title={text('Label_ConfirmationTitle')}
      buttons={[{ text: text('Button_Confirm', 'Confirm'), isPrimary: true, click: onConfirm }]}
    >
      <p>{top}</p>
      <p className="safety-check-elements">{elements}</p>
      <p>{bottom}</p>
    </MessageDialog>
  );
}
