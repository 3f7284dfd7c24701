import { useState } from 'react';
import { ScreenUtils } from 'tavrin-common/common/device/ScreenUtils';
import { text } from 'tavrin-common/ui/kit/text';
import { PlantSiteBrowser, type PlantSiteProps } from './PlantSiteBrowser';

/** Opens the plant's tree. A phone has no room for it, and so no button either. */
export function PlantSiteBrowserButton(props: PlantSiteProps) {
  const [isOpen, setIsOpen] = useState(false);
  if (!ScreenUtils.isTablet()) return null;
  return (
    <>
      <button type="button" className="btn-secondary" onClick={() => setIsOpen(true)}>
        {text('Button_ViewPlantSiteBrowser', 'View Plant/Site Browser')}
      </button>
      {isOpen && <PlantSiteBrowser {...props} onClose={() => setIsOpen(false)} />}
    </>
  );
}
