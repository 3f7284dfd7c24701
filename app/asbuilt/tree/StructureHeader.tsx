import type { ReactNode } from 'react';
import { IconButton } from 'tavrin-common/ui/kit/buttons/IconButton';
import { RefreshButton } from 'tavrin-common/ui/kit/buttons/RefreshButton';
import { Icon } from 'tavrin-common/ui/kit/icons/Icon';
import { FilterSearchBar } from 'tavrin-common/ui/kit/search/FilterSearchBar';
import { text } from 'tavrin-common/ui/kit/text';

/** What a `StructureDialog` tells its header, and what the header can ask of it. */
export interface StructureControls {
  /** The search text; undefined while the search bar is hidden. */
  typed: string | undefined;
  isRootOpen: boolean;
  onType: (typed: string) => void;
  onEndSearch: () => void;
  onExpandAll: (isExpanded: boolean) => void;
  onRefresh: () => void;
  onClose: () => void;
}

export interface StructureHeaderProps extends Omit<StructureControls, 'isRootOpen'> {
  title: string;
  /** Whether the next tap on the expand button collapses the tree. */
  isExpanded: boolean;
  /** Stand before the header's own buttons. */
  children?: ReactNode;
}

/** The bar above a tree: its title with search, expand-all, refresh and close, or the search bar in their place. */
export function StructureHeader(props: StructureHeaderProps) {
  const { title, typed, isExpanded, onType, onClose } = props;
  return typed === undefined ? (
    <div className="structure-header">
      <Icon source="#icon-process" />
      <h1>{title}</h1>
      {props.children}
      <IconButton source="#icon-search" label={text('Button_Search', 'Search')} onClick={() => onType('')} />
      <IconButton
        source="#icon-expand-all"
        className={isExpanded ? 'is-expanded' : ''}
        label={isExpanded ? text('Label_CollapseAll', 'Collapse all') : text('Label_ExpandAll', 'Expand all')}
        onClick={() => props.onExpandAll(!isExpanded)}
      />
      <RefreshButton onRefresh={props.onRefresh} />
      <IconButton source="#icon-close" label={text('Button_Close', 'Close')} onClick={onClose} />
    </div>
  ) : (
    <FilterSearchBar
      className="structure-header"
      text={typed}
      hasBackButton
      hasBarcode
      onSearchClick={onType}
      onBackButtonClick={props.onEndSearch}
    />
  );
}
