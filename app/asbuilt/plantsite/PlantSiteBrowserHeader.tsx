import { text } from 'tavrin-common/ui/kit/text';
import { type StructureControls, StructureHeader } from '../tree/StructureHeader';

export const plantSiteTitle = (): string => text('Label_PlantSiteBrowser', 'Plant/Site Browser');

/** The bar above the plant's tree. Its expand button collapses the tree whenever the root is open. */
export const PlantSiteBrowserHeader = ({ isRootOpen, ...controls }: StructureControls) => (
  <StructureHeader {...controls} title={plantSiteTitle()} isExpanded={isRootOpen} />
);
