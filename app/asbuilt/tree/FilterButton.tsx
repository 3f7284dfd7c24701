/*
 * A button that shows how many filter choices are applied and opens a dialog to change them.
 * Opening puts the applied filter into a pending state, ticks change only that state, and applying
 * hands it to the owner, whose new filter then comes back as a prop.
 */
import { useState } from 'react';
import { IconButton } from 'tavrin-common/ui/kit/buttons/IconButton';
import { ModalDialog } from 'tavrin-common/ui/kit/dialogs/ModalDialog';
import { Checkbox } from 'tavrin-common/ui/kit/fields/Checkbox';
import { text } from 'tavrin-common/ui/kit/text';
import type { StructureFilter } from './structureTree';

/**
 * Each pair holds the filter's property, which also names the check box, and the key of its label.
 */
const CHOICES = [
  ['asbuiltPositions', 'Label_MeterPositions'],
  ['asbuiltMeterData', 'Label_MeterData'],
] as const;

/** Opens the filter of the as-built tree. Its ticks count only once they are applied. */
export function FilterButton({
  applied,
  onApply,
}: {
  applied: StructureFilter;
  onApply: (filter: StructureFilter) => void;
}) {
  // Undefined means that the dialog is closed. Each tick makes a new object, so the applied filter
  // stays unchanged when the dialog is cancelled.
  const [pending, setPending] = useState<StructureFilter>();
  return (
    <>
      <IconButton
        source="#icon-filter"
        label={text('Label_Filter')}
        count={CHOICES.filter(([name]) => applied[name]).length}
        onClick={() => setPending(applied)}
      />
      {pending && (
        <ModalDialog
          name="AsBuiltStructureFilter"
          title={text('Label_Filter')}
          disableCloseOverlayOnClick
          onClose={() => setPending(undefined)}
          secondaryButtonText={text('Button_Cancel')}
          primaryButtonText={text('Button_Apply')}
          onPrimaryButtonClick={() => {
            // The owner gets the whole filter, including choices that weren't touched, before the
            // pending state is dropped and the dialog disappears.
            onApply(pending);
            setPending(undefined);
          }}
          content={CHOICES.map(([name, key]) => (
            <Checkbox
              key={name}
              controlName={name}
              label={text(key)}
              value={pending[name]}
              onValueChange={(isTicked) => setPending({ ...pending, [name]: isTicked })}
            />
          ))}
        />
      )}
    </>
  );
}
