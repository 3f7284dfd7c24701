/*
 * Shows the messages of a refused save and, below them, the tasks whose reported value fails. The
 * messages come from the caller, but the tasks are read from the store at each render and tested
 * again here, so the list may be empty while messages show.
 */
import { VALUE } from 'tavrin-common/api/safety/tasks';
import { SafetyCheckStore, type SafetyTask } from 'tavrin-common/stores/SafetyCheckStore';
import { MessageDialog } from 'tavrin-common/ui/kit/dialogs/Dialog';
import { text } from 'tavrin-common/ui/kit/text';
import { failureOf, REPORTED_VALUE, wantedValue } from './taskTexts';
import { useTaskWords } from './useTaskWords';

export interface SafetyCheckMessageDialogProps {
  /**
   * Each text is also its React key, so the texts have to differ.
   */
  messageList: readonly string[];
  onClose: () => void;
}

/** A task whose value was refused, with the one that would do. */
function RefusedTask({ task }: { task: SafetyTask }) {
  // A hook cannot be called inside the `map` below, hence a component for each task.
  const { name, unit } = useTaskWords(task);
  const wanted = wantedValue(task, unit);
  return <li>{wanted ? `${name} (${wanted})` : name}</li>;
}

/** Says why a safety check was not saved. */
export const SafetyCheckMessageDialog = ({ messageList, onClose }: SafetyCheckMessageDialogProps) => (
  <MessageDialog
    type="error"
    title={text('Label_Safety_Check')}
    buttons={[{ text: text('Button_Ok', 'OK'), isPrimary: true, click: onClose }]}
    onDismiss={onClose}
  >
    {messageList.map((message) => (
      <p key={message}>{message}</p>
    ))}
    <ul>
      {Object.values(SafetyCheckStore.getSafetyCheckList())
        .flat()
        .filter((task) => failureOf(task, REPORTED_VALUE))
        .map((task) => (
          <RefusedTask key={String(task[VALUE].PrimaryKey)} task={task} />
        ))}
    </ul>
  </MessageDialog>
);
