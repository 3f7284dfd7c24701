export interface MaterialTabProps {
  label: string;
  isSelected: boolean;
  onTabClick: () => void;
}

/** The tab of one warehouse in the results. */
export const MaterialTab = ({ label, isSelected, onTabClick }: MaterialTabProps) => (
  <li role="presentation" className={isSelected ? 'tab-item is-selected' : 'tab-item'}>
    <button
      type="button"
      role="tab"
      className={isSelected ? 'tabHeader active' : 'tabHeader'}
      aria-selected={isSelected}
      onClick={onTabClick}
    >
      {label}
    </button>
  </li>
);
