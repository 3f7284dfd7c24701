import { ScreenUtils } from 'tavrin-common/common/device/ScreenUtils';
import { useModel } from 'tavrin-common/ui/kit/follow';
import { text } from 'tavrin-common/ui/kit/text';
import { useIsOnline } from 'tavrin-common/ui/kit/useIsOnline';
import { AsBuiltModel } from './AsBuiltModel';
import { AsBuiltStructure } from './AsBuiltStructure';
import type { JobEquipment } from './tree/structureTree';

/** Opens the structure of the job's main equipment, on a tablet and online. Back from its form, it opens by itself. */
export function AsBuiltStructureButton(job: JobEquipment) {
  const model = useModel(() => new AsBuiltModel(job));
  const isOnline = useIsOnline();
  if (!ScreenUtils.isTablet())
    return <p className="note">{text('Label_PartsOnTablet', 'A tablet shows the installed parts.')}</p>;
  return (
    <>
      {isOnline && (
        <button type="button" className="btn-secondary" onClick={() => void model.open()}>
          {text('Button_ViewAsBuiltStructure')}
        </button>
      )}
      {model.state.isOpen && <AsBuiltStructure model={model} />}
    </>
  );
}
