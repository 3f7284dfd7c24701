import { Icon } from 'tavrin-common/ui/kit/icons/Icon';
import { statusActionText, statusText } from './statusNames';

export interface StatusOptionMenuProps {
  status: string;
  nextStatuses: readonly string[];
  onChoose: (status: string) => void;
}

/** The present status, and under it those that may follow. */
export const StatusOptionMenu = ({ status, nextStatuses, onChoose }: StatusOptionMenuProps) => (
  <>
    <p className="selected-status">{statusText(status === 'Reset' ? 'Assigned' : status)}</p>
    <ul className="status-menu">
      {nextStatuses.map((name) => (
        <li key={name}>
          <button type="button" className={`status-option ${name}`} onClick={() => onChoose(name)}>
            <span className={`circle ${name}`}>
              <Icon source={`#icon-status-${name}`} />
            </span>
            {statusActionText(name)}
          </button>
        </li>
      ))}
    </ul>
  </>
);
