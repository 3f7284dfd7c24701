import { MaterialStore } from 'tavrin-common/stores/MaterialStore';
import { Icon } from 'tavrin-common/ui/kit/icons/Icon';
import { text } from 'tavrin-common/ui/kit/text';
import type { MaterialModel } from '../MaterialModel';

/** Saves the cart as material lines of the job. */
export const AddMaterialsButton = ({ model }: { model: MaterialModel }) => (
  <button
    type="button"
    className="btn-primary"
    disabled={!MaterialStore.cartMaterials.length}
    onClick={() => void model.save()}
  >
    <Icon source="#icon-add" />
    {text('Button_AddMaterials', 'Add Materials')}
  </button>
);
