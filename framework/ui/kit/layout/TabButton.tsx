import { type ComponentProps, useLayoutEffect, useRef } from 'react';

/** Scrolls the strip of a tab, and nothing around it, until the tab and a bit of its neighbours show. */
function reveal(item: HTMLElement): void {
  const strip = item.closest('.tabs');
  if (!strip) return;
  const tab = item.getBoundingClientRect();
  const { left, right, width } = strip.getBoundingClientRect();
  const margin = Math.max(0, Math.min(40, (width - tab.width) / 2));
  strip.scrollLeft += Math.min(0, tab.left - margin - left) + Math.max(0, tab.right + margin - right);
}

export interface TabButtonProps extends ComponentProps<'button'> {
  isSelected: boolean;
  children: string;
}

/** One tab in a list of tabs. The selected one comes into view, also when a longer text has moved it. */
export function TabButton({ isSelected, ...button }: TabButtonProps) {
  const item = useRef<HTMLLIElement>(null);
  // biome-ignore lint/correctness/useExhaustiveDependencies: another text has another width
  useLayoutEffect(() => {
    if (isSelected && item.current) reveal(item.current);
  }, [isSelected, button.children]);
  return (
    <li ref={item} role="presentation" className={isSelected ? 'tab-item is-selected' : 'tab-item'}>
      <button {...button} type="button" role="tab" aria-selected={isSelected} />
    </li>
  );
}
