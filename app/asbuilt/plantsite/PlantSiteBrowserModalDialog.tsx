/*
 * Shows the positions of a plant in a StructureDialog under its own header. useForest turns the
 * incoming tree into nodes and keeps the opened branches until another tree object comes, while
 * the dialog sends each changed forest back through setForest. While loading, the forest is
 * withheld, which the dialog shows as busy and not as empty.
 */
import { text } from 'tavrin-common/ui/kit/text';
import { StructureDialog, type StructureNode } from '../tree/StructureDialog';
import { useForest } from '../tree/useForest';
import { PlantSiteBrowserHeader, plantSiteTitle } from './PlantSiteBrowserHeader';
import type { Position } from './positionTree';

export interface PlantSiteBrowserModalDialogProps {
  tree: Position | undefined;
  isLoading: boolean;
  hasFailed: boolean;
  /** The first line of the position or equipment that the tree marks. */
  preset: string;
  onRefresh: () => void;
  onClose: () => void;
}

/**
 * A position with two lines gets a row of 75 px even if the second is empty, because lineCount
 * counts entries and not visible text. A preset marks a node only if it equals the whole topText,
 * ignoring case.
 */
const nodeOf = ({ lines, children }: Position): StructureNode => ({
  topText: lines[0] ?? '',
  text: lines.join(''),
  lineCount: lines.length,
  title: (
    <>
      <b>{lines[0]}</b>
      {lines[1] && <p className="note">{lines[1]}</p>}
    </>
  ),
  children: children.map(nodeOf),
});

/** The dialog with the positions of a plant. */
export function PlantSiteBrowserModalDialog({
  tree,
  isLoading,
  ...dialog
}: PlantSiteBrowserModalDialogProps) {
  // Without a tree the forest is an empty list, which brings up the empty text unless the reading
  // failed.
  const [forest, setForest] = useForest(tree, nodeOf);
  return (
    <StructureDialog
      {...dialog}
      title={plantSiteTitle()}
      emptyText={text('Label_PlantSiteNotCreated', 'Plant/site structure has not been created.')}
      renderHeader={(controls) => <PlantSiteBrowserHeader {...controls} />}
      forest={isLoading ? undefined : forest}
      onForestChange={setForest}
    />
  );
}
