/*
 * Draws one tab button that keeps no state: the parent says whether it is selected, which sets
 * both the flag and the active class.
 */
import { TabButton } from 'tavrin-common/ui/kit/layout/TabButton';

export interface MaterialTabProps {
  label: string;
  isSelected: boolean;
  onTabClick: () => void;
}

/** The tab of one warehouse in the results. */
export const MaterialTab = ({ label, isSelected, onTabClick }: MaterialTabProps) => (
  <TabButton
    isSelected={isSelected}
    className={isSelected ? 'tabHeader active' : 'tabHeader'}
    onClick={onTabClick}
  >
    {label}
  </TabButton>
);
