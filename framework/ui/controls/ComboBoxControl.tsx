/*
 * Lets a form field take one code out of a group of records. The group is turned into entries;
 * only active ones that are not taken are offered, while the current value is looked up among all
 * entries, so a retired code can still be displayed. A pick runs through `choose`, which reports
 * it, passes on the code's event parameters and remembers the entry. Values that the control
 * itself reports go out with `isInitialValue`, which tells them apart from a user's change.
 */
import { useEffect, useEffectEvent, useMemo, useState } from 'react';
import { ChangeValuesActionCreator } from '../../actions/ChangeValuesActionCreator';
import { LoggerUtils } from '../../common/device/LoggerUtils';
import type { EntityRecord } from '../../common/records/uploads';
import { StringUtils } from '../../common/utils/StringUtils';
import { DetailControlStore } from '../../stores/DetailControlStore';
import type { ChangeOrigin } from '../kit/fields/fieldTypes';
import { ChoiceField } from './ChoiceField';
import { isAccountTerm, readAccountTerm } from './choice/accountTerms';
import {
  type CodeEntry,
  codeEntries,
  entryOf,
  lockedCodeText,
  markedIfRetired,
  NO_CODE,
} from './choice/codeEntries';
import { RESPONSIBLE_COLUMN, readListedUsers } from './choice/listedUsers';
import { useTopEntries } from './choice/useTopEntries';
import { type ControlProps, isLocked } from './controlTypes';
import { isSameKey, listOf } from './recordValues';
import { useLookup } from './useLookup';

export interface ComboBoxControlProps extends ControlProps {
  isNewEntity?: boolean;
  /** The rows of the table Code that belong to the field's group. */
  codeGroup?: readonly EntityRecord[];
  /** `columnToSet` is there when a trigger sets another column from this one. */
  trigger?: { readonly columnToSet?: string };
  /** Hears the parameters of the code that becomes the value; null where they cannot be read. */
  validateCodeEventDescription?: (eventParameters: unknown, codeGroupName: string) => void;
  /** The value is the field's default, which a new record has to be told of. */
  hasDefaultValueForComboBox?: boolean | number;
  /** The list that the form belongs to. */
  filterGroupId?: string | null;
}
/**
 * One shared array, so a missing group keeps its identity between renders. A new `[]` as default
 * would make the `useMemo` below build the entries again on every render.
 */
const NO_CODES: readonly EntityRecord[] = [];

function validateCodeEvent(
  { codeGroup, validateCodeEventDescription }: ComboBoxControlProps,
  value: unknown,
): void {
  // A value without a row in the group, such as an emptied field, ends here: the handler is not
  // called, not even with null.
  const code = codeGroup?.find(({ PrimaryKey }) => isSameKey(PrimaryKey, value));
  if (!code || !validateCodeEventDescription) return;
  let parameters: unknown = null;
  try {
    // Missing parameters become the text "null", which parses to null without an error. An empty
    // string does not parse: it is logged, and the handler below still gets null.
    parameters = JSON.parse(String(code.EventParameter ?? null));
  } catch (error) {
    const what = `Event Parameters is an invalid object: ${code.EventParameter}. Error: ${error}`;
    LoggerUtils.error(`[ComboBoxControl - validateCodeEvent] ${what}`);
  }
  validateCodeEventDescription(parameters, String(code.Codegroupname));
}

/** One code out of a group, with those chosen most often on top. */
export function ComboBoxControl(props: ComboBoxControlProps) {
  const { controlName, value, userDefinedData, codeGroup = NO_CODES, onValueChange } = props;
  const isEditable = !isLocked(props);
  // Keeps the value from the first render; `useState` ignores later ones. `isTaken` spares it, so
  // after another user was picked the first one can still be chosen again, although the list
  // already holds them.
  const [firstValue] = useState(value);
  const term = useLookup(value, () => readAccountTerm(controlName, value));
  const listedUsers = useLookup(controlName, () =>
    controlName === RESPONSIBLE_COLUMN ? readListedUsers(props.filterGroupId) : undefined,
  );
  const entries = useMemo(() => codeEntries(controlName, codeGroup), [controlName, codeGroup]);
  const isTaken = (key: unknown): boolean =>
    !isSameKey(key, firstValue) && Boolean(listedUsers?.some((user) => isSameKey(user, key)));
  // The flag is compared as the text '0', so an entry with any other value there is not offered.
  const offered = entries.filter((entry) => entry.inactive === '0' && !isTaken(entry.value));
  const { topEntries, remember } = useTopEntries(controlName, codeGroup, offered, isEditable);

  // A user's language comes as its short code, and is stored by its key.
  const own = entryOf(entries, value);
  // Only tried where no entry matches by key. The match below goes by `globalCodeId`, and the
  // effect on `language` then reports the entry's key in place of the short code.
  const isLanguage = isEditable && !own && value && userDefinedData?.ColumnValue === 'CRMUser.LanguageID';
  const language = isLanguage ? entries.find(({ globalCodeId }) => globalCodeId === value) : undefined;
  const selected = own ?? language;

  // An effect event sees the props of the latest render, so the effects that call it need not list
  // them as dependencies and do not run again when they change.
  const reportInitial = useEffectEvent((key: unknown) =>
    onValueChange?.(controlName, key, { isInitialValue: true }),
  );
  const onFirstValue = useEffectEvent(() => {
    validateCodeEvent(props, value);
    if (props.hasDefaultValueForComboBox && props.isNewEntity && !StringUtils.isEmpty(value))
      reportInitial(value);
  });
  // The empty list ties this to mounting: later values pass their event parameters on through
  // `choose`.
  useEffect(() => onFirstValue(), []);
  useEffect(() => {
    if (language) reportInitial(language.value);
  }, [language]);

  function report(key: unknown, origin?: ChangeOrigin): void {
    // The store knows the column before the owner hears of the value, so a handler that runs at
    // once can already read it there.
    DetailControlStore.setColumnToChange(controlName);
    onValueChange?.(controlName, key, origin);
  }
  function choose(entry: CodeEntry): void {
    const isTriggerEmptied = props.trigger?.columnToSet && entry.value === null;
    report(entry.value, isTriggerEmptied ? { isTriggerColumnValueIsSetToNone: true } : undefined);
    validateCodeEvent(props, entry.value);
    // Neither this call nor `remember` is awaited: the choice has been reported by then and does
    // not wait for them.
    if (userDefinedData && listOf(userDefinedData.SupportedTypes).length)
      void ChangeValuesActionCreator.setMappedValues(userDefinedData, entry.value, controlName);
    void remember(entry);
  }

  return (
    <ChoiceField
      control={props}
      lockedText={isAccountTerm(controlName) ? (term ?? '') : lockedCodeText(controlName, value, entries)}
      menuItems={[NO_CODE, ...offered]}
      topEntries={topEntries}
      selectedDropDownMenu={selected ? markedIfRetired(selected, offered) : null}
      onDropDownMenuItemSelected={choose}
    />
  );
}
