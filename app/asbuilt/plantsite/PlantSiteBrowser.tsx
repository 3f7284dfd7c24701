import { useEffect, useState } from 'react';
import { announce } from 'tavrin-common/actions/announce';
import { PlantSiteService } from 'tavrin-common/services/PlantSiteService';
import { PlantSiteBrowserModalDialog } from './PlantSiteBrowserModalDialog';
import { type Position, positionTree } from './positionTree';

export interface PlantSiteProps {
  modelSite: string;
  modelSiteDescription: string;
  /** The first line of the job's own position or equipment, which the tree marks. */
  searchString: string;
}

/** A site that has been read. One without positions has no tree. */
interface Site {
  readonly tree: Position | undefined;
  readonly hasFailed: boolean;
}

/** Reads the site's positions. */
async function readSite(modelSite: string, description: string): Promise<Site> {
  const outcome = await announce('Error fetching PlantSiteData', async () =>
    positionTree(await PlantSiteService.getPlantSiteData(modelSite), modelSite, description),
  );
  return { tree: outcome.ok ? outcome.result : undefined, hasFailed: !outcome.ok };
}

/** The positions of a plant as a tree, only to be read. It is fetched at every opening. */
export function PlantSiteBrowser(props: PlantSiteProps & { onClose: () => void }) {
  const { modelSite, modelSiteDescription } = props;
  const [site, setSite] = useState<Site>();
  const isLoading = site === undefined;
  useEffect(() => {
    if (isLoading) void readSite(modelSite, modelSiteDescription).then(setSite);
  }, [isLoading, modelSite, modelSiteDescription]);

  return (
    <PlantSiteBrowserModalDialog
      tree={site?.tree}
      isLoading={isLoading}
      hasFailed={Boolean(site?.hasFailed)}
      preset={props.searchString}
      onRefresh={() => setSite(undefined)}
      onClose={props.onClose}
    />
  );
}
