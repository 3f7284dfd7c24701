import { Icon } from 'tavrin-common/ui/kit/icons/Icon';
import { statusActionText, statusText } from './statusNames';

export interface StatusOptionMenuProps {
  /** What is to be done in the assignment. */
  title?: string;
  status: string;
  nextStatuses: readonly string[];
  onChoose: (status: string) => void;
}

/** The assignment with its present status, and under it those that may follow. */
export const StatusOptionMenu = ({ title, status, nextStatuses, onChoose }: StatusOptionMenuProps) => (
  <>
    <header className="selected-status">
      {title && <p>{title}</p>}
      <p className="note">{statusText(status === 'Reset' ? 'Assigned' : status)}</p>
    </header>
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
