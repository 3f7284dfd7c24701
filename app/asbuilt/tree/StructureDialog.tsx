import './StructureDialog.css';
import { useState } from 'react';
import { IconButton } from 'tavrin-common/ui/kit/buttons/IconButton';
import { ModalShell } from 'tavrin-common/ui/kit/dialogs/ModalShell';
import { Icon } from 'tavrin-common/ui/kit/icons/Icon';
import { BusyIndicator } from 'tavrin-common/ui/kit/notices/BusyIndicator';
import { FilterSearchBar } from 'tavrin-common/ui/kit/search/FilterSearchBar';
import { text } from 'tavrin-common/ui/kit/text';
import { setAllExpanded, type TreeNode } from 'tavrin-common/ui/kit/tree/forest';
import { TreeViewComponent } from 'tavrin-common/ui/kit/tree/TreeViewComponent';

export interface StructureNode extends TreeNode<StructureNode> {
  /** The node's first line, by which a preset names it. */
  readonly topText: string;
  /** All that the node says, for a typed search. */
  readonly text: string;
}

export interface StructureDialogProps {
  title: string;
  icon: string;
  emptyText: string;
  /** Undefined while it is loading. */
  forest: readonly StructureNode[] | undefined;
  /** The top text of the job's own node, which is marked while nothing else is searched. */
  preset: string;
  onForestChange: (forest: StructureNode[]) => void;
  onRefresh: () => void;
  onClose: () => void;
}

/** A tree in a large dialog, with search, expand-all and refresh above it. */
export function StructureDialog(props: StructureDialogProps) {
  const { title, forest, onForestChange, onClose } = props;
  /** Undefined while the search bar is hidden. */
  const [typed, setTyped] = useState<string>();
  /** The search bar was left: the way to the preset opens, also from a closed root. */
  const [seeksPreset, setSeeksPreset] = useState(false);
  const isRootOpen = Boolean(forest?.[0]?.expanded);
  const searchString = typed ?? (isRootOpen || seeksPreset ? props.preset : '');
  const isMatch = (node: StructureNode, query: string): boolean =>
    typed === undefined ? node.topText.toUpperCase() === query : node.text.toUpperCase().includes(query);

  function change(changed: StructureNode[]): void {
    setSeeksPreset(false);
    onForestChange(changed);
  }
  function endSearch(): void {
    setTyped(undefined);
    setSeeksPreset(true);
  }

  return (
    <ModalShell label={title} ignoresTapsBeside onDismiss={onClose} className="structure-container">
      <div className="structure-dialog">
        {typed === undefined ? (
          <div className="structure-header">
            <Icon source={props.icon} />
            <h1>{title}</h1>
            <IconButton
              source="#icon-search"
              label={text('Button_Search', 'Search')}
              onClick={() => setTyped('')}
            />
            <IconButton
              source="#icon-expand-all"
              className={isRootOpen ? 'is-expanded' : ''}
              label={
                isRootOpen ? text('Label_CollapseAll', 'Collapse all') : text('Label_ExpandAll', 'Expand all')
              }
              onClick={() => forest && change(setAllExpanded(forest, !isRootOpen))}
            />
            <IconButton
              source="#icon-refresh"
              label={text('Button_Refresh', 'Refresh')}
              onClick={props.onRefresh}
            />
            <IconButton source="#icon-close" label={text('Button_Close', 'Close')} onClick={onClose} />
          </div>
        ) : (
          <FilterSearchBar
            className="structure-header"
            text={typed}
            hasBackButton
            hasBarcode
            onSearchClick={setTyped}
            onBackButtonClick={endSearch}
          />
        )}
        <div className="structure-content">
          {!forest && <BusyIndicator />}
          {forest?.length === 0 && (
            <section className="empty-state">
              <h2>{props.emptyText}</h2>
            </section>
          )}
          {forest && forest.length > 0 && (
            <TreeViewComponent
              label={title}
              treeData={forest}
              searchString={searchString.toUpperCase()}
              doCaseInsensitiveSearch={isMatch}
              handleTreeOnChange={change}
              rowHeightHandler={({ node }) => (node.text === node.topText ? 62 : 75)}
            />
          )}
        </div>
      </div>
    </ModalShell>
  );
}
