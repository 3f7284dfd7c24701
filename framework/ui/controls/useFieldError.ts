import { useEffect } from 'react';
import { DetailStore } from '../../stores/DetailStore';
import type { ControlProps } from './controlTypes';

/** Keeps a control's error among those of the open form, which is not saved while it has any. */
export function useFieldError(
  { controlName, label }: Pick<ControlProps, 'controlName' | 'label'>,
  errorMessage: string | undefined,
): void {
  // The form empties its list when it loads a record, so the error is filed after every drawing.
  useEffect(() => {
    if (errorMessage) DetailStore.addFieldError({ controlName, label, errorMessage });
  });
  const hasError = Boolean(errorMessage);
  useEffect(
    () => (hasError ? () => DetailStore.removeFieldError(controlName) : undefined),
    [controlName, hasError],
  );
}

/** Says whether the column was changed and is not saved yet. Only such values are checked, never the server's own. */
export const hasPendingChange = (controlName: string): boolean =>
  Object.hasOwn(DetailStore.getDeltaEntityData(), controlName);
