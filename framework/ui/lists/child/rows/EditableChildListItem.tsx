import { useEffect, useEffectEvent, useState } from 'react';
import { digitsIn } from '../../../../common/utils/writtenNumber';
import { EditableFilterStore } from '../../../../stores/EditableFilterStore';
import { Textbox } from '../../../kit/fields/Textbox';
import { useStore } from '../../../kit/follow';
import { FieldHelperMessage } from '../../../kit/notices/FieldHelperMessage';
import { ToastActionCreator } from '../../../kit/notices/ToastActionCreator';
import { text } from '../../../kit/text';
import type { ChildRowProps } from '../../rowTypes';
import { ChildFilterListItem } from './ChildFilterListItem';
import { valueIn } from './cells';
import { USED_QUANTITY } from './costRules';
import { EditableRow } from './EditableRow';
import { reasonOfLock } from './materialRules';
import { type RowInput, textRulesOf } from './rowInputs';

/** A row into which a used quantity, a reading or the values of a cost are typed while the form is edited. */
export function EditableChildListItem(props: ChildRowProps) {
  const row = new EditableRow(props);
  const { inputs } = row;
  const hasInputs = inputs.length > 0;
  const { isEditMode } = props;
  const { isEditAllowed, filterRow } = props.row;
  const startEdit = useEffectEvent(() => row.startEdit());
  // biome-ignore lint/correctness/useExhaustiveDependencies: an edit begins anew where the row's right to it has changed
  useEffect(() => {
    if (isEditMode) startEdit();
  }, [isEditMode, hasInputs, isEditAllowed]);
  const refused = useStore(EditableFilterStore, (store) => store.getRefusedText(filterRow.PrimaryKey));

  if (!isEditMode) return <ChildFilterListItem {...props} />;
  const lock =
    refused === undefined
      ? reasonOfLock(props.row)
      : text('Label_EntryRefused', 'Can no longer be changed. Not saved: {0}', refused);
  const open: ChildRowProps['onListItemClick'] = (...tapped) => {
    if (row.leave()) props.onListItemClick?.(...tapped);
    else
      ToastActionCreator.displayToast(
        text('MessageBox_SaveEntriesFirst', 'What you have entered here is not saved yet. Save it first.'),
      );
  };
  return (
    <ChildFilterListItem
      {...props}
      onListItemClick={props.onListItemClick && row.opensForm ? open : undefined}
      displayErrorMsg={undefined}
      // What an input does not begin with stays in sight: a meter's last reading, what was booked before.
      shownApart={inputs.flatMap(({ columnName, initialText }) => {
        const value = valueIn(props.row, columnName) ?? '';
        const isBooked =
          columnName === USED_QUANTITY && Number(valueIn(props.row, 'ServiceLine.ReportedQty'));
        const isInInput = initialText === digitsIn(columnName, value) || (initialText && Number(value) === 0);
        return isInInput && !isBooked ? columnName : [];
      })}
      className={hasInputs ? (inputs.length > 1 ? 'has-inputs' : 'has-input') : undefined}
    >
      {hasInputs
        ? inputs.map((input) => (
            <Input key={input.columnName} row={row} input={input} isLocked={props.isLocked} />
          ))
        : lock && <p className="note locked">{lock}</p>}
    </ChildFilterListItem>
  );
}

/** Follows the store by itself, so that a key does not draw the cards again. */
function Input({ row, input, isLocked }: { row: EditableRow; input: RowInput; isLocked?: boolean }) {
  const typed = useStore(EditableFilterStore, () => row.textOf(input));
  const [message, warning] = [row.messageOf(input), row.warningOf(input)];
  const [isJudged, setIsJudged] = useState(true);
  // The first digits of a reading are always too low. One that was left wrong is judged at each key until it is right.
  if (isJudged && row.isReading && !message && !warning) setIsJudged(false);
  return (
    <>
      <Textbox
        className="value"
        label={input.label}
        value={typed}
        {...textRulesOf(input)}
        placeholder={input.placeholder}
        required={input.isRequired}
        readonly={isLocked}
        errorMessage={isJudged ? message : undefined}
        onValueChange={(value) => row.type(input, value)}
        onBlur={() => setIsJudged(true)}
        unit={input.besideText}
      />
      <FieldHelperMessage type="warn" message={isJudged ? warning : undefined} />
      <FieldHelperMessage message={row.noteOf(input)} />
      {isLocked && (
        <FieldHelperMessage
          message={text('Label_CloseSearchToEnter', 'Close the search to enter something here.')}
        />
      )}
    </>
  );
}
