/*
 * Opens a dialog that compares a tag with the ones it was given. A scan is compared at once, typed
 * text only on Enter or the confirming button. Both ways go through `compare`, which either
 * reports the match or remembers the refused tag, and the error shows for as long as that tag
 * stands in the box.
 */
import { useState } from 'react';
import { ModalDialog } from 'tavrin-common/ui/kit/dialogs/ModalDialog';
import { Textbox } from 'tavrin-common/ui/kit/fields/Textbox';
import { ScanButton } from 'tavrin-common/ui/kit/search/ScanButton';
import { text } from 'tavrin-common/ui/kit/text';

export interface AssetTagValidationFormProps {
  /** The equipment's asset tag and serial number, in lower case. Either will do. */
  tags: readonly string[];
  onMatch: () => void;
  onCancel: () => void;
}

/** Takes a scanned or typed tag, and stays open until it is the right one. */
export function AssetTagValidationForm({ tags, onMatch, onCancel }: AssetTagValidationFormProps) {
  const [entered, setEntered] = useState('');
  // Undefined until the first refusal, so that the empty box at the start does not equal it and
  // shows no error.
  const [refused, setRefused] = useState<string>();

  function compare(value: string): void {
    // `tags` are in lower case, so " AB-12 " has to become "ab-12" before it can match.
    const tag = value.trim().toLowerCase();
    if (!tag) return;
    setEntered(tag);
    if (tags.includes(tag)) onMatch();
    else setRefused(tag);
  }
  return (
    <ModalDialog
      title={text('Label_ConfirmationTitle')}
      primaryButtonText={text('Button_Confirm')}
      disablePrimaryButton={!entered}
      onPrimaryButtonClick={() => compare(entered)}
      secondaryButtonText={text('Button_Cancel')}
      onClose={onCancel}
      content={
        <Textbox
          label={text('MessageBox_ScanOrTypeEquipmentTag')}
          value={entered}
          errorMessage={entered === refused ? text('MessageBox_ErrorEquipmentTagNotMatch') : undefined}
          onValueChange={(typed) => setEntered(typed)}
          onKeyDown={({ key }) => key === 'Enter' && compare(entered)}
        >
          <ScanButton onScanned={compare} />
        </Textbox>
      }
    />
  );
}
