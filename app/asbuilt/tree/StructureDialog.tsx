import './StructureDialog.css';
import { type ReactNode, useState } from 'react';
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
  readonly lineCount: number;
}

export interface StructureDialogProps {
  title: string;
  emptyText: string;
  /** The roots of the structure; undefined while it is loading. */
  forest: readonly StructureNode[] | undefined;
  /** The top text of the job's own node, which is marked while nothing else is searched. */
  preset?: string;
  /** Stand before the dialog's own buttons. */
  buttons?: ReactNode;
  /** Covers the tree while something that was picked in it is prepared. */
  isBusy?: boolean;
  onForestChange: (forest: StructureNode[]) => void;
  onRefresh: () => void;
  onClose: () => void;
}

/** The least height of a row in px, by the number of its lines. */
const ROW_HEIGHTS = [62, 62, 75, 100, 120, 150];

/** A tree in a large dialog, with search, expand-all and refresh above it. */
export function StructureDialog(props: StructureDialogProps) {
  const { title, forest, preset = '', onForestChange, onClose } = props;
  /** The search text; undefined while the search bar is hidden. */
  const [typed, setTyped] = useState<string>();
  /** The search bar was left: the way to the preset opens, also from a closed root. */
  const [seeksPreset, setSeeksPreset] = useState(false);
  const isRootOpen = Boolean(forest?.[0]?.expanded);
  const [wasExpanded, setWasExpanded] = useState(false);
  // A tree that comes with its root open is first expanded by the button, then collapsed.
  const isExpanded = isRootOpen && (wasExpanded || props.preset !== undefined);
  const searchString = typed ?? (isRootOpen || seeksPreset ? preset : '');
  const isMatch = (node: StructureNode, query: string): boolean =>
    typed === undefined ? node.topText.toUpperCase() === query : node.text.toUpperCase().includes(query);

  function change(changed: StructureNode[]): void {
    setSeeksPreset(false);
    onForestChange(changed);
  }
  function toggleExpansion(): void {
    setWasExpanded(!isExpanded);
    if (forest) change(setAllExpanded(forest, !isExpanded));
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
            <Icon source="#icon-process" />
            <h1>{title}</h1>
            {props.buttons}
            <IconButton
              source="#icon-search"
              label={text('Button_Search', 'Search')}
              onClick={() => setTyped('')}
            />
            <IconButton
              source="#icon-expand-all"
              className={isExpanded ? 'is-expanded' : ''}
              label={
                isExpanded ? text('Label_CollapseAll', 'Collapse all') : text('Label_ExpandAll', 'Expand all')
              }
              onClick={toggleExpansion}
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
          {props.isBusy && <BusyIndicator overlay />}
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
              rowHeightHandler={({ node }) => ROW_HEIGHTS[node.lineCount] ?? 62}
            />
          )}
        </div>
      </div>
    </ModalShell>
  );
}
