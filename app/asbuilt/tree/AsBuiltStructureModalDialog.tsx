/*
 * Connects the as-built tree to the shared StructureDialog: nodeOfPart makes the nodes, useForest
 * holds them with their opened branches, and the header adds the filter. A picked action travels
 * from a node's menu through onPick to the owner of this dialog, which also supplies the filter
 * and the loading states.
 */
import { text } from 'tavrin-common/ui/kit/text';
import { AsBuiltStructureHeader, asBuiltTitle } from './AsBuiltStructureHeader';
import { nodeOfPart } from './PartTitle';
import { StructureDialog } from './StructureDialog';
import type { PositionAction, StructureFilter, StructurePart } from './structureTree';
import { useForest } from './useForest';

export interface AsBuiltStructureModalDialogProps {
  tree: StructurePart | undefined;
  filter: StructureFilter;
  isLoading: boolean;
  hasFailed: boolean;
  /** Covers the tree while a removal or installation is prepared. */
  isBusy: boolean;
  /**
   * The action's row is a copy that also carries the MainEquipmentID of the job.
   */
  onPick: (action: PositionAction) => void;
  onApplyFilter: (filter: StructureFilter) => void;
  onRefresh: () => void;
  onClose: () => void;
}

/** The dialog with the parts of an equipment, where one is picked to be removed or installed. */
export function AsBuiltStructureModalDialog(props: AsBuiltStructureModalDialogProps) {
  // Nodes are built only when the tree object changes, so they keep the onPick of that render. A
  // new onPick alone doesn't reach them.
  const [forest, setForest] = useForest(props.tree, (root) => nodeOfPart(root, props.onPick));
  return (
    <StructureDialog
      title={asBuiltTitle()}
      emptyText={text('Label_AsBuildNotCreated', 'As build structure has not been created.')}
      renderHeader={(controls) => (
        <AsBuiltStructureHeader {...controls} filter={props.filter} onApplyFilter={props.onApplyFilter} />
      )}
      forest={props.isLoading ? undefined : forest}
      hasFailed={props.hasFailed}
      isBusy={props.isBusy}
      onForestChange={setForest}
      onRefresh={props.onRefresh}
      onClose={props.onClose}
    />
  );
}
