import type { ComponentProps } from 'react';

/** One tab in a list of tabs. */
export const TabButton = ({ isSelected, ...button }: ComponentProps<'button'> & { isSelected: boolean }) => (
  <li role="presentation" className={isSelected ? 'tab-item is-selected' : 'tab-item'}>
    <button {...button} type="button" role="tab" aria-selected={isSelected} />
  </li>
);
