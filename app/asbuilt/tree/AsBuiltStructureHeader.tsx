import { useState } from 'react';
import { text } from 'tavrin-common/ui/kit/text';
import { FilterButton } from './FilterButton';
import { type StructureControls, StructureHeader } from './StructureHeader';
import type { StructureFilter } from './structureTree';

export interface AsBuiltStructureHeaderProps extends StructureControls {
  filter: StructureFilter;
  onApplyFilter: (filter: StructureFilter) => void;
}

export const asBuiltTitle = (): string => text('Label_AsBuiltStructure');

/** The bar above the as-built tree, with its filter. */
export function AsBuiltStructureHeader({
  filter,
  onApplyFilter,
  isRootOpen,
  onExpandAll,
  ...controls
}: AsBuiltStructureHeaderProps) {
  // The tree comes with its root open, so the button first expands it, then collapses it.
  const [wasExpanded, setWasExpanded] = useState(false);
  return (
    <StructureHeader
      {...controls}
      title={asBuiltTitle()}
      isExpanded={isRootOpen && wasExpanded}
      onExpandAll={(isExpanded) => {
        setWasExpanded(isExpanded);
        onExpandAll(isExpanded);
      }}
    >
      <FilterButton applied={filter} onApply={onApplyFilter} />
    </StructureHeader>
  );
}
