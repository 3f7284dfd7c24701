import './Section.css';
import { Children, type ReactNode, useId, useState } from 'react';
import { Icon } from '../icons/Icon';

export interface SectionProps {
  /** The title of the header, which shows only with one. */
  title?: string | null;
  /** The first half of the children, rounded up, stands in the first column. A phone shows one below the other. */
  twoColumns?: boolean;
  isCollapsible?: boolean;
  /** A collapsible section starts open. */
  isOpen?: boolean;
  /** Something in it has to be seen: it opens, and cannot be closed for as long. */
  isNeeded?: boolean;
  children?: ReactNode;
}

/** A block of a form under its title. What a collapsed one holds stays alive, with all that was typed there. */
export function Section({
  title,
  twoColumns,
  isCollapsible,
  isOpen = false,
  isNeeded = false,
  children,
}: SectionProps) {
  const contentId = useId();
  const [isExpanded, setIsExpanded] = useState(isOpen);
  if (isNeeded && !isExpanded) setIsExpanded(true);
  // Without a header nobody could open it again.
  const canCollapse = Boolean(isCollapsible && title);
  const isCollapsed = canCollapse && !isExpanded;
  const all = Children.toArray(children);
  const half = twoColumns ? Math.ceil(all.length / 2) : all.length;
  const classes = ['ui-section', twoColumns ? 'two-columns' : 'one-column', isCollapsed && 'is-collapsed'];

  return (
    <section className={classes.filter(Boolean).join(' ')}>
      {title && (
        <div className="ui-section-header">
          <h2>
            {canCollapse ? (
              <button
                type="button"
                aria-expanded={isExpanded}
                aria-controls={contentId}
                onClick={() => setIsExpanded(isNeeded || !isExpanded)}
              >
                {title}
                <Icon source="#icon-caret-up" />
              </button>
            ) : (
              title
            )}
          </h2>
        </div>
      )}
      <div id={contentId} className="ui-section-content" hidden={isCollapsed}>
        <div className="ui-section-column">{all.slice(0, half)}</div>
        {twoColumns && <div className="ui-section-column">{all.slice(half)}</div>}
      </div>
    </section>
  );
}
