import { SafetyCheckActionCreator } from 'tavrin-common/actions/SafetyCheckActionCreator';
import { hasRemarks, VALUE } from 'tavrin-common/api/safety/tasks';
import { DialogUtils } from 'tavrin-common/common/dialogs/DialogUtils';
import { splitColumnName } from 'tavrin-common/common/entities/entityMaps';
import { ParseUtils } from 'tavrin-common/common/utils/ParseUtils';
import {
  type EditableColumn,
  SafetyCheckStore,
  type SafetyTask,
} from 'tavrin-common/stores/SafetyCheckStore';
import { RowName } from 'tavrin-common/ui/kit/fields/RowName';
import { Textbox } from 'tavrin-common/ui/kit/fields/Textbox';
import { text } from 'tavrin-common/ui/kit/text';
import { ReportedValueInput } from './ReportedValueInput';
import { failureOf, REPORTED_VALUE, rowTexts } from './taskTexts';
import { useTaskWords } from './useTaskWords';

interface ItemProps {
  task: SafetyTask;
}

/** One task of the safety check. Whatever is entered goes to `SafetyCheckStore` at once. */
export const SafetyInspectionItem = ({ task }: ItemProps) =>
  hasRemarks() ? <TaskWithRemarks task={task} /> : <PlainTask task={task} />;

function PlainTask({ task }: ItemProps) {
  const { name, unit } = useTaskWords(task);
  return <ReportedValueInput task={task} label={name} beside={unit} />;
}

/** The card lines of the task's row, and an input for each column that the list lets edit. */
function TaskWithRemarks({ task }: ItemProps) {
  const { title, lines, textOf } = rowTexts(task);
  return (
    <fieldset className="safety-check-list">
      <legend>
        {title}
        {lines.map((line) => (
          <span key={line} className="sub-info">
            {line}
          </span>
        ))}
      </legend>
      <RowName value={title}>
        {SafetyCheckStore.getEditableColumns()?.map((column) => {
          const { columnName, columnAttributes, readOnlyColumnName } = column;
          const shown = {
            task,
            label: columnAttributes?.translatedname || text('Label_Result', 'Result'),
            beside: textOf(readOnlyColumnName),
            isRequired: columnAttributes?.mandatory === '1',
          };
          return columnName === REPORTED_VALUE ? (
            <ReportedValueInput key={columnName} {...shown} />
          ) : (
            <ColumnInput key={columnName} {...shown} column={column} />
          );
        })}
      </RowName>
    </fieldset>
  );
}

interface ColumnInputProps extends ItemProps {
  column: EditableColumn;
  label: string;
  beside: string;
  isRequired: boolean;
}

/** The input of a further column, as a rule the remark. Only a single line of the form can be typed in here. */
function ColumnInput({
  task,
  column: { columnName, columnAttributes },
  label,
  beside,
  isRequired,
}: ColumnInputProps) {
  if (columnAttributes?.type !== 'SingleLineTextBox') return null;
  const maxLength = DialogUtils.getUserDefinedValue(columnAttributes.userdefineddata, 'MaxLength');
  const serviceAssignmentElementValueID = String(task[VALUE].PrimaryKey);
  return (
    <Textbox
      label={label}
      required={isRequired}
      type={columnAttributes.dbtype === 'char' ? 'text' : 'number'}
      maxLength={ParseUtils.parseInt(maxLength) || undefined}
      value={String(task[VALUE][splitColumnName(columnName)[1]] ?? '')}
      errorMessage={failureOf(task, columnName)}
      onValueChange={(reportValue) =>
        SafetyCheckActionCreator.onInspectionItemChanged({
          reportValue,
          serviceAssignmentElementValueID,
          columnName,
        })
      }
      unit={beside}
    />
  );
}
