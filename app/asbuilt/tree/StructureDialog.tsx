import './StructureDialog.css';
import { type ReactNode, useState } from 'react';
import { ModalShell } from 'tavrin-common/ui/kit/dialogs/ModalShell';
import { BusyIndicator } from 'tavrin-common/ui/kit/notices/BusyIndicator';
import { setAllExpanded, type TreeNode } from 'tavrin-common/ui/kit/tree/forest';
import { TreeViewComponent } from 'tavrin-common/ui/kit/tree/TreeViewComponent';
import { ListFailure, listEmptyState } from 'tavrin-common/ui/lists/cards/ListBody';
import type { StructureControls } from './StructureHeader';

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
  /** The structure could not be read, or not again. */
  hasFailed: boolean;
  /** The roots of the structure; undefined while it is loading. */
  forest: readonly StructureNode[] | undefined;
  /** The top text of the job's own node, which is marked while nothing else is searched. */
  preset?: string;
  renderHeader: (controls: StructureControls) => ReactNode;
  /** Covers the tree while something that was picked in it is prepared. */
  isBusy?: boolean;
  onForestChange: (forest: StructureNode[]) => void;
  onRefresh: () => void;
  onClose: () => void;
}

/** The least height of a row in px, by the number of its lines. */
const ROW_HEIGHTS = [62, 62, 75, 100, 120, 150];

/** A tree in a large dialog, searched, expanded and refreshed from the header above it. */
export function StructureDialog(props: StructureDialogProps) {
  const { title, forest, preset = '', onForestChange, onClose } = props;
  /** The search text; undefined while the search bar is hidden. */
  const [typed, setTyped] = useState<string>();
  /** The search bar was left: the way to the preset opens, also from a closed root. */
  const [seeksPreset, setSeeksPreset] = useState(false);
  const isRootOpen = Boolean(forest?.[0]?.expanded);
  const searchString = typed ?? (isRootOpen || seeksPreset ? preset : '');
  const isMatch = (node: StructureNode, query: string): boolean =>
    typed === undefined ? node.topText.toUpperCase() === query : node.text.toUpperCase().includes(query);

  function change(changed: StructureNode[]): void {
    setSeeksPreset(false);
    onForestChange(changed);
  }
  function expandAll(isExpanded: boolean): void {
    if (forest) change(setAllExpanded(forest, isExpanded));
  }
  function endSearch(): void {
    setTyped(undefined);
    setSeeksPreset(true);
  }

  return (
    <ModalShell label={title} ignoresTapsBeside onDismiss={onClose} className="structure-container">
      <div className="structure-dialog">
        {props.renderHeader({
          typed,
          isRootOpen,
          onType: setTyped,
          onEndSearch: endSearch,
          onExpandAll: expandAll,
          onRefresh: props.onRefresh,
          onClose,
        })}
        <div className="structure-content">
          {!forest && <BusyIndicator />}
          {props.isBusy && <BusyIndicator overlay />}
          {forest && props.hasFailed && (
            <ListFailure {...listEmptyState({ hasError: true, onReload: props.onRefresh })} />
          )}
          {forest?.length === 0 && !props.hasFailed && (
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
