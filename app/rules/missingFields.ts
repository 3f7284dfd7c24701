import { DetailStore } from 'tavrin-common/stores/DetailStore';
import { listen } from 'tavrin-common/ui/kit/follow';
import { text } from 'tavrin-common/ui/kit/text';
import { withDetail } from '../base/kit/withDetail';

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

/** Asks for the fields of these names, or for all mandatory ones. */
export const fieldsRequired = (names?: string): string =>
  withDetail(text('MessageBox_FieldsRequired', 'Values for mandatory fields need to be entered.'), names);
