import { RowLinks, TableIDs } from 'tavrin-common/common/constants';
import { Detail } from 'tavrin-common/ui/detail/Detail';
import { ModalDialog } from 'tavrin-common/ui/kit/dialogs/ModalDialog';
import { text } from 'tavrin-common/ui/kit/text';
import type { MaterialModel } from '../MaterialModel';
import { getLineTypeDesc, type LineType } from '../materialTexts';

/** The form of a new material line, for an addition that needs more than a quantity: a delivery address, for one. */
export const MaterialDetailsDialog = ({ model, lineType }: { model: MaterialModel; lineType: LineType }) => (
  <ModalDialog
    name="AddMaterialAddressModal"
    title={getLineTypeDesc(lineType)}
    width="720px"
    disableCloseOverlayOnClick
    onClose={() => model.closeDetails()}
    secondaryButtonText={text('Button_Cancel')}
    primaryButtonText={text('Label_Save')}
    onPrimaryButtonClick={() => void model.addWithDetails()}
    content={
      <div className="add-delivery-address-modal">
        <Detail
          mainTableId={TableIDs.ServiceLine}
          rowLink={RowLinks.material}
          purpose={model.purposeOfDetails}
          isEditMode
          isFromAddMaterial
          lineType={lineType}
        />
      </div>
    }
  />
);
