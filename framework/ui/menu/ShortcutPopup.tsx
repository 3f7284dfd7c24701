/*
 * Puts a button beside a menu row that leads to a form and from there to a deletion question. An
 * id makes it an edit, and without one a shortcut is added. The popup keeps which dialog is open,
 * while the form keeps what is typed and loses it on closing. Additions, edits and confirmed
 * deletions go to NavigationActionCreator.
 */
import { useState } from 'react';
import { NavigationActionCreator } from '../../actions/NavigationActionCreator';
import { IconButton } from '../kit/buttons/IconButton';
import { ConfirmDialog } from '../kit/dialogs/ConfirmDialog';
import { Dialog } from '../kit/dialogs/Dialog';
import { Textbox } from '../kit/fields/Textbox';
import { text } from '../kit/text';

export interface ShortcutPopupProps {
  /** The id of the shortcut to edit or delete; without it one is added. */
  id?: string;
  /**
   * Name and path fill the form at first; the name also joins the button's label, so that several
   * edit buttons can be told apart.
   */
  name?: string;
  path?: string;
  /**
   * Called once an addition has been handed on, not after an edit.
   */
  onAdded?: () => void;
}

/** "example.com" is one as well. */
function webAddress(typed: string): string | undefined {
  const address = /^\w+:\/\//.test(typed) ? typed : `https://${typed}`;
  if (/\s/.test(address) || !URL.canParse(address)) return undefined; // browsers differ about spaces
  const { protocol, username } = new URL(address);
  return /^https?:$/.test(protocol) && !username ? address : undefined;
}

/** The button beside a row of the menu, and the dialogs behind it. */
export function ShortcutPopup({ id, onAdded, ...shortcut }: ShortcutPopupProps) {
  // One value instead of two flags, so the form and the question can never show together.
  const [shown, setShown] = useState<'none' | 'form' | 'deletion'>('none');
  const close = (): void => setShown('none');
  const title = id ? text('Label_EditShortcut', 'Edit shortcut') : text('Label_AddShortcut', 'Add shortcut');
  return (
    <>
      <IconButton
        source={id ? '#icon-edit' : '#icon-add'}
        label={shortcut.name ? `${title}: ${shortcut.name}` : title}
        onClick={() => setShown('form')}
      />
      {shown === 'form' && (
        <ShortcutForm
          {...shortcut}
          id={id}
          title={title}
          onAdded={onAdded}
          onClose={close}
          onDelete={() => setShown('deletion')}
        />
      )}
      {shown === 'deletion' && id && (
        <ConfirmDialog
          title={shortcut.name ?? ''}
          message={text('MessageBox_DeleteShortcut', 'Delete this shortcut?')}
          primaryButtonText={text('Button_Delete', 'Delete')}
          isDeletion
          onPrimaryButtonClick={() => NavigationActionCreator.deleteShortcutMenu(id)}
          onConfirmDialogClose={close}
        />
      )}
    </>
  );
}

interface ShortcutFormProps extends ShortcutPopupProps {
  title: string;
  onClose: () => void;
  /**
   * Only moves on to the question; nothing is deleted until that is confirmed.
   */
  onDelete: () => void;
}
function ShortcutForm({ id, title, onAdded, onClose, onDelete, ...before }: ShortcutFormProps) {
  // The old values are read only when the form mounts. Closing unmounts it, so the next opening
  // starts from the current props again.
  const [name, setName] = useState(before.name ?? '');
  const [typed, setTyped] = useState(before.path ?? '');
  // Derived on each render, so the error message, the Save button and save() all judge the same
  // text.
  const path = webAddress(typed.trim());

  function save(): void {
    if (!path) return;
    const shortcut = { name: name.trim(), path };
    if (id) NavigationActionCreator.editShortcutMenu({ ...shortcut, id });
    else {
      NavigationActionCreator.addNewShortcutMenu(shortcut);
      onAdded?.();
    }
    onClose();
  }
  return (
    <Dialog
      title={title}
      onDismiss={onClose}
      buttons={[
        { text: text('Button_Cancel', 'Cancel'), click: onClose },
        ...(id ? [{ text: text('Button_Delete', 'Delete'), click: onDelete, isDelete: true }] : []),
        {
          text: text('Button_Save', 'Save'),
          click: save,
          isPrimary: true,
          disabled: !name.trim() || !path,
        },
      ]}
    >
      <Textbox
        label={text('Label_ShortcutName', 'Name')}
        value={name}
        required
        onValueChange={(newName) => setName(newName)}
      />
      <Textbox
        label={text('Label_ShortcutAddress', 'Web address')}
        value={typed}
        required
        inputMode="url"
        errorMessage={
          typed.trim() && !path ? text('MessageBox_NoWebAddress', 'This is not a web address') : null
        }
        onValueChange={(newPath) => setTyped(newPath)}
      />
    </Dialog>
  );
}
