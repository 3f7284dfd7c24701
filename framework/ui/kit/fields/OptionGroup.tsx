import './OptionGroup.css';
import { type ReactNode, useId } from 'react';

/** Choices of a list under a heading of their own. */
export function OptionGroup({ title, children }: { title: string; children: ReactNode }) {
  const id = useId();
  return (
    // biome-ignore lint/a11y/useSemanticElements: a group of options, not of a form's fields
    <div role="group" aria-labelledby={id}>
      <div id={id} className="tc-dropdown-label" role="presentation">
        {title}
      </div>
      {children}
    </div>
  );
}
