/*
 * A toggle button in a list item that keeps its own pressed state. The caller's `isSelected` gives
 * only the first value; a later change of it does not move the chip.
 */
import './FilterChip.css';
import { useState } from 'react';
import type { SelectableFilterProps } from '../fields/SelectableFilterItem';
import { Icon } from '../icons/Icon';

/** The same choice as `SelectableFilterItem`, as one chip among others. */
export function FilterChip({ filterId, filterName, onClick, ...start }: SelectableFilterProps) {
  const [isSelected, setIsSelected] = useState(start.isSelected);
  return (
    <li>
      <button
        type="button"
        className="filter-chip"
        aria-pressed={isSelected}
        onClick={() => {
          setIsSelected(!isSelected);
          // `isSelected` is still the value of this render, so its negation is the new choice here
          // too.
          onClick?.(!isSelected, filterId);
        }}
      >
        {isSelected && <Icon source="#icon-check" />}
        {filterName}
      </button>
    </li>
  );
}
