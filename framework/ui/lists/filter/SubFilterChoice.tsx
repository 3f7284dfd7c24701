/*
 * Draws a native select over the given choices and hands the id of the picked one to its owner; it
 * keeps no choice itself.
 */
import { Icon } from '../../kit/icons/Icon';
import { text } from '../../kit/text';

export interface SubFilterChoiceProps {
  choices: readonly { readonly id: string; readonly name: string }[];
  /**
   * While this is undefined, React leaves the select uncontrolled and the browser decides what is
   * shown, at first the first option.
   */
  chosenId: string | undefined;
  onChoose: (id: string) => void;
}

/** The device's own list of choices, for the few parts that a list has. */
export const SubFilterChoice = ({ choices, chosenId, onChoose }: SubFilterChoiceProps) => (
  <div className="field">
    <span className="picker">
      <select
        name="subFilter"
        aria-label={text('Label_Filter', 'Filter')}
        value={chosenId}
        onChange={(event) => onChoose(event.currentTarget.value)}
      >
        {choices.map(({ id, name }) => (
          <option key={id} value={id}>
            {name}
          </option>
        ))}
      </select>
      <Icon source="#icon-dropdown" />
    </span>
  </div>
);
