import { text } from 'tavrin-common/ui/kit/text';
import { TitleWithButtons } from '../base/kit/TitleWithButtons';

/** The title bar of the history screen, with the way back. */
export const EquipmentServiceHistoryHeader = ({ onBack }: { onBack: () => void }) => (
  <header className="header">
    <TitleWithButtons
      title={text('Label_EquipmentServiceHistory', 'Equipment Service History')}
      detailView
      isForChildView
      onActionButtonClick={() => onBack()}
    />
  </header>
);
