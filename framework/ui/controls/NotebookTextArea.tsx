/*
 * Shows a record's notes as an editable box, a locked text or, in the modern look, a message in
 * place of either. The value is decoded from base64 for display, and what is typed is encoded
 * again before the owner hears of it. The order of the early returns decides which face wins, and
 * the hooks stand before them because they must run on every render.
 */
import './controls.css';
import { useEffect, useRef } from 'react';
import { DetailActionCreator } from '../../actions/DetailActionCreator';
import { EmptyStateIconTypes } from '../../common/constants';
import { splitColumnName } from '../../common/entities/entityMaps';
import { base64 } from '../../core/codec/base64';
import { Textbox } from '../kit/fields/Textbox';
import { useLook } from '../kit/layout/UISwitcher';
import { EmptyStateComponent } from '../kit/notices/EmptyStateComponent';
import { text } from '../kit/text';
import { LockedValue } from './ControlFrame';
import { type ControlProps, isLocked } from './controlTypes';
import { textOf } from './text/textRules';

export interface NotebookTextAreaProps extends ControlProps {
  shouldFocus?: boolean;
  /** The notes could not be loaded. */
  hasErrorMessage?: boolean;
}

/** The notes of a record. It takes and reports them as base64. */
export function NotebookTextArea(props: NotebookTextAreaProps) {
  const { controlName, label, shouldFocus, className = '' } = props;
  const isModern = useLook() === 'modern';
  const wrapper = useRef<HTMLDivElement>(null);
  useEffect(() => {
    // The ref is on the wrapper, so the box is searched for within it. Where a message or a locked
    // text is shown there is no wrapper and nothing happens; a field unlocked later is not focused
    // either, as only a change of `shouldFocus` runs this.
    if (shouldFocus) wrapper.current?.querySelector('textarea')?.focus();
  }, [shouldFocus]);
  const notes = base64.read(textOf(props.value));

  // Goes before the check for empty notes: after a failed load the value may be empty too, and "No
  // Notes Found" would then be wrong. The classic look ignores the flag.
  if (isModern && props.hasErrorMessage)
    return (
      <EmptyStateComponent
        messageType={EmptyStateIconTypes.EmptyErrorLoading}
        messageTitle={text('Label_ErrorLoadingData', 'Error Loading Data')}
        messageInfo={text(
          'MessageBox_ListUnavailableContactAdministrator',
          'The list is unavailable. Please contact the administrator if reloading does not resolve this issue.',
        )}
        messageAction={{ type: 'reload', action: () => DetailActionCreator.onEmptyMessageRefresh() }}
      />
    );
  if (isModern && !notes && isLocked(props)) {
    // The first part of the column name makes the key of the owner's caption; the field's label is
    // the fallback.
    const owner = text(`Label_${splitColumnName(controlName)[0]}`, label);
    return (
      <EmptyStateComponent
        messageType={EmptyStateIconTypes.EmptyNoNotes}
        messageTitle={text('Label_NoNotesFound', 'No Notes Found')}
        messageInfo={text(
          'MessageBox_NoNotesRetrievedForEntity',
          'No notes were retrieved for the {0}.',
          owner,
        )}
      />
    );
  }
  if (isLocked(props)) return <LockedValue control={props} text={notes} />;
  return (
    <div ref={wrapper} className={`control-wrapper ${className}`.trim()}>
      <Textbox
        multiline
        applyChangeDelay
        id={props.id}
        name={controlName}
        label={label}
        className="control-value notebook"
        value={notes}
        placeholder={isModern ? text('Tooltip_NotebookHint', 'Type your notes here...') : undefined}
        required={props.isRequired}
        errorMessage={props.errorMessage}
        onValueChange={(typed) => props.onValueChange?.(controlName, base64.encode(typed))}
      />
    </div>
  );
}
