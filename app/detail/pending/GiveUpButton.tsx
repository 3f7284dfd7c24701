import { IconButton } from 'tavrin-common/ui/kit/buttons/IconButton';
import { buttonTextOf, type Fate } from './fate';

interface Props {
  fate: Fate;
  name?: string;
  isDisabled?: boolean;
  onClick: () => void;
}

/** Gives up the change of a record, and says what becomes of that. */
export function GiveUpButton({ fate, name, isDisabled, onClick }: Props) {
  const label = buttonTextOf(fate);
  const shared = { name, onClick };
  if (fate === 'GONE')
    return <IconButton {...shared} source="#icon-delete" label={label} isDisabled={isDisabled} />;
  // Where the record stays, a bin would promise that it goes, and any arrow that its change is sent again.
  return (
    <button {...shared} type="button" className="btn-tertiary" disabled={isDisabled}>
      {label}
    </button>
  );
}
