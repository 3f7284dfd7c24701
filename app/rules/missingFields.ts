import { DetailStore } from 'tavrin-common/stores/DetailStore';
import { listen } from 'tavrin-common/ui/kit/follow';

/** Checks the open tab of the form, which marks its empty mandatory fields. Gives their names; undefined for none. */
export function missingFields(dialogClassName?: string): string | undefined {
  let names: string | undefined;
  const stop = listen(DetailStore, {
    VALIDATE_MANDATORY_FAILED: (missing) => {
      names = typeof missing === 'string' ? missing : missing.columnTranslatedName;
    },
  });
  DetailStore.validateMandatory(dialogClassName);
  stop();
  return names;
}
