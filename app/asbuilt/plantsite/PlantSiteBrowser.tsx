import { useEffect, useState } from 'react';
import { announce } from 'tavrin-common/actions/announce';
import { PlantSiteService } from 'tavrin-common/services/PlantSiteService';
import { text } from 'tavrin-common/ui/kit/text';
import { StructureDialog, type StructureNode } from '../tree/StructureDialog';
import { type Position, positionTree } from './positionTree';

export interface PlantSiteProps {
  modelSite: string;
  modelSiteDescription: string;
  /** The first line of the job's own position or equipment, which the tree marks. */
  searchString: string;
}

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

/** Reads the site's positions. A failure is logged, and shows like a site without any. */
async function readForest(modelSite: string, description: string): Promise<StructureNode[]> {
  const outcome = await announce('Error fetching PlantSiteData', async () =>
    positionTree(await PlantSiteService.getPlantSiteData(modelSite), modelSite, description),
  );
  return outcome.ok && outcome.result ? [nodeOf(outcome.result)] : [];
}

/** The positions of a plant as a tree, only to be read. It is fetched at every opening. */
export function PlantSiteBrowser(props: PlantSiteProps & { onClose: () => void }) {
  const { modelSite, modelSiteDescription } = props;
  const [forest, setForest] = useState<readonly StructureNode[]>();
  const isLoading = forest === undefined;
  useEffect(() => {
    if (isLoading) void readForest(modelSite, modelSiteDescription).then(setForest);
  }, [isLoading, modelSite, modelSiteDescription]);

  return (
    <StructureDialog
      title={text('Label_PlantSiteBrowser', 'Plant/Site Browser')}
      emptyText={text('Label_PlantSiteNotCreated', 'Plant/site structure has not been created.')}
      forest={forest}
      preset={props.searchString}
      onForestChange={setForest}
      onRefresh={() => setForest(undefined)}
      onClose={props.onClose}
    />
  );
}
