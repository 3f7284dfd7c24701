/*
 * Draws the top bar of the material screen and decides what going back means there. The view comes
 * from the model and the count from the store, while the job in the title comes from the
 * assignment summary. The title's button and the device's back button share one function, so they
 * cannot differ.
 */
import { MaterialActionCreator } from 'tavrin-common/actions/MaterialActionCreator';
import { jobNumber } from 'tavrin-common/common/entities/jobNumber';
import { MaterialStore } from 'tavrin-common/stores/MaterialStore';
import { useStore } from 'tavrin-common/ui/kit/follow';
import { Icon } from 'tavrin-common/ui/kit/icons/Icon';
import { text } from 'tavrin-common/ui/kit/text';
import { useBackButton } from 'tavrin-common/ui/kit/useBackButton';
import { TitleWithButtons } from '../base/kit/TitleWithButtons';
import { readAssignmentSummary } from '../base/state/assignmentSummary';
import type { MaterialModel } from './MaterialModel';

/** The title, the way back and the number of entries in the cart. Back leads from the cart to the search, and then out. */
export function MaterialHeader({ model, onLeave }: { model: MaterialModel; onLeave: () => void }) {
  // Counts entries, not pieces: one line with a quantity of 5 shows 1. At 0 the number stays,
  // without the badge.
  const count = useStore(MaterialStore, (store) => store.cartMaterials.length);
  const isCartShown = model.state.view === 'cart';
  const cartTitle = text('Label_MyCart', 'My Cart');
  const { workOrderNo, workOrderOperationNo } = readAssignmentSummary() ?? {};
  const job = jobNumber([workOrderNo, workOrderOperationNo]);

  async function goBack(): Promise<void> {
    // Going from the cart to the search loses nothing, so nothing is asked. Leaving the screen
    // waits for mayLeave, which asks if the cart has entries and empties it on consent.
    if (isCartShown) MaterialActionCreator.showCart(false);
    else if (await model.mayLeave()) onLeave();
  }
  useBackButton(() => void goBack());

  return (
    <header className="header">
      <TitleWithButtons
        title={isCartShown ? cartTitle : text('Label_AddMaterial', 'Add Material', job)}
        detailView
        isForChildView
        onActionButtonClick={() => void goBack()}
      />
      {!isCartShown && (
        <button
          type="button"
          className="btn-tertiary cart-summary"
          onClick={() => MaterialActionCreator.showCartPreview(true)}
        >
          <Icon source="#icon-cart" />
          {cartTitle} <span className={count ? 'badge' : ''}>{count}</span>
        </button>
      )}
    </header>
  );
}
