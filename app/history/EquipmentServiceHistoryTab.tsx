import { TabButton } from 'tavrin-common/ui/kit/layout/TabButton';
import type { ServiceHistoryTab } from '../base/AppConstants';

export interface HistoryTabProps {
  label: string;
  tab: ServiceHistoryTab;
  isSelected: boolean;
  onTabClick: (tab: ServiceHistoryTab) => void;
}

/** One tab of the history screen. Unlike the tabs of a form, these are not remembered for the way back. */
export const EquipmentServiceHistoryTab = ({ label, tab, isSelected, onTabClick }: HistoryTabProps) => (
  <TabButton
    isSelected={isSelected}
    className={isSelected ? 'tabHeader active' : 'tabHeader'}
    tabIndex={isSelected ? 0 : -1}
    onClick={() => onTabClick(tab)}
  >
    {label}
  </TabButton>
);
