import './ListCard.css';
import type { ComponentProps, ReactNode } from 'react';
import { RowName } from '../../kit/fields/RowName';
import type { Card } from '../rowTypes';
import { nameOfCard } from './cardOf';

/** All other properties go to the `<li>`. */
export interface ListCardProps extends Card, Omit<ComponentProps<'li'>, 'title' | 'onClick'> {
  isSelected?: boolean;
  /** Stands before the texts: a picture or a check box. */
  picture?: ReactNode;
  /** Stand under the texts: a draft mark, the state of a change. */
  marks?: ReactNode;
  /** Stand under the whole row, in its full width. */
  messages?: ReactNode;
  /** The handler of a tap. Without it the card is only read. */
  onClick?: () => void;
  /** Stand at the end of the row: inputs and buttons. A tap on them is no tap on the card. */
  children?: ReactNode;
}

/** One row of any list: a title and some lines, all of it one target for the finger. */
export function ListCard(props: ListCardProps) {
  const { primaryKey, title, lines, isSelected, picture, marks, messages, onClick, children, ...item } =
    props;
  const classes = ['filter-item', isSelected && 'is-selected', picture && 'has-image', item.className];
  const texts = (
    <>
      {title && <strong dir="auto">{title} </strong>}
      {lines.map((line, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: a line is known by its place
        <span key={index} className="note" dir="auto">
          {line}{' '}
        </span>
      ))}
    </>
  );
  return (
    <li data-row={primaryKey} {...item} className={classes.filter(Boolean).join(' ')}>
      {picture && <div className="filter-item-picture">{picture}</div>}
      <div className="filter-item-main">
        {onClick ? (
          <button
            type="button"
            className="filter-item-content"
            aria-current={isSelected || undefined}
            aria-label={title || lines.length ? undefined : primaryKey}
            onClick={() => onClick()}
          >
            {texts}
          </button>
        ) : (
          <div className="filter-item-content">{texts}</div>
        )}
        {marks}
      </div>
      {children && (
        <div className="filter-item-end">
          <RowName value={nameOfCard(props)}>{children}</RowName>
        </div>
      )}
      {messages && <div className="filter-item-messages">{messages}</div>}
    </li>
  );
}
