import { useState } from 'react';
import { Checkbox } from './Checkbox';

export interface SelectableFilterProps {
  filterId: string;
  filterName?: string;
  /** Whether the item starts selected: from then on it keeps its own state. */
  isSelected: boolean;
  onClick?: (isSelected: boolean, filterId: string) => void;
}

/** A row that is chosen or not. */
export function SelectableFilterItem({
  filterId,
  filterName = '',
  onClick,
  ...start
}: SelectableFilterProps) {
  const [isSelected, setIsSelected] = useState(start.isSelected);
  return (
    <li className={isSelected ? 'is-selected' : undefined}>
      <Checkbox
        label={filterName}
        value={isSelected}
        onValueChange={(isTicked) => {
          setIsSelected(isTicked);
          onClick?.(isTicked, filterId);
        }}
      />
    </li>
  );
}
