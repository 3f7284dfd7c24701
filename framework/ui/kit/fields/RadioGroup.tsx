/*
 * Draws a radio button for each item and reports the picked value. Nothing is kept here: the mark
 * moves once the owner passes a new `selectedValue`, compared strictly, so '1' does not mark 1.
 */
import './RadioGroup.css';
import { useId } from 'react';
import { IsFeatureEnabled } from '../../../common/facts/features';

export interface RadioGroupProps<V> {
  title?: string;
  items: readonly { text: string; value: V }[];
  /** Shown as it is given: the owner hands the picked value back. */
  selectedValue?: V | null;
  disableSelection?: boolean;
  onSelectChange?: (value: V) => void;
}

export function RadioGroup<V extends string | number>(props: RadioGroupProps<V>) {
  const { title, items, selectedValue, onSelectChange } = props;
  // One name joins the buttons into a single choice, and keeps two groups on a page apart.
  const name = useId();
  // `disableSelection` has no effect while the feature is off.
  const isDisabled = props.disableSelection && IsFeatureEnabled('ChildFilterSortButton');
  return (
    <fieldset className="radio-group" disabled={isDisabled}>
      {title && <legend>{title}</legend>}
      {items.map(({ text, value }) => (
        <label key={value} className="check">
          <input
            type="radio"
            name={name}
            checked={value === selectedValue}
            onChange={() => onSelectChange?.(value)}
          />
          {text}
        </label>
      ))}
    </fieldset>
  );
}
