import { EmptyStateIconTypes } from '../../../common/constants';
import type { EmptyStateProps } from '../../kit/notices/EmptyStateComponent';
import { text } from '../../kit/text';
import { type EmptyList, listEmptyState } from '../cards/listEmptyState';

export interface EmptyChildList extends EmptyList {
  /** The column that makes the list one of notes. */
  readonly notesColumn?: string;
  /** Present when the list offers to add a record. */
  readonly onAdd?: () => void;
  /** What can be added, in place of the usual words. */
  readonly invitation?: string;
}

/** Says why a child list has no rows. A list that takes new records invites to add one; notes have words of their own. */
export function childEmptyState({
  notesColumn,
  onAdd,
  invitation,
  ...list
}: EmptyChildList): EmptyStateProps {
  const usual = listEmptyState(list);
  if (list.hasError) return notesColumn ? { ...usual, messageAction: undefined } : usual;
  if (list.isSearching) {
    const info = text(
      'MessageBox_NoMatchFoundTryAnotherSearchInput',
      'No match found. Try another search input value',
    );
    return notesColumn ? { ...usual, messageInfo: info } : usual;
  }
  if (onAdd)
    return {
      messageType: EmptyStateIconTypes.EmptyNewProject,
      messageTitle: text('Label_AddNewEntity', 'Add new {0}', list.name ?? ''),
      messageInfo:
        invitation ?? text('MessageBox_NoLinesRetrievedAddRecord', 'No lines retrieved. Add a new record.'),
      messageAction: { type: 'add', action: () => onAdd() },
    };
  if (!notesColumn) return usual;
  return {
    messageType: EmptyStateIconTypes.EmptyNoNotes,
    messageTitle: text('Label_NoNotesFound', 'No Notes Found'),
    messageInfo: text(
      'MessageBox_NoNotesRetrievedForEntity',
      'No notes were retrieved for the {0}',
      text(`Label_${notesColumn}`),
    ),
  };
}
