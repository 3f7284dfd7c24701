import { useEffect, useRef } from 'react';
import { TabLevelLocalStorage } from '../../../common/storage/TabLevelLocalStorage';
import { StringUtils } from '../../../common/utils/StringUtils';

interface TabEvents<T> {
  /** The selected tab. A bar without one is not yet a level of its own. */
  readonly selected: T | undefined;
  onAppear(): void;
  onSelect(item: T): void;
}

function storedIndex(): unknown {
  const choice = StringUtils.isJson(TabLevelLocalStorage.getPrevTabValue());
  return choice && typeof choice === 'object' && 'index' in choice ? choice.index : undefined;
}

/**
 * Remembers the chosen tab for each level of nested records. A bar that appears is one level deeper; one that is
 * shown after `TabLevelLocalStorage.goBack` selects the tab of its level. Gives the function that selects a tab.
 */
export function useTabMemory<T extends { readonly index: number; readonly text: string }>(
  items: readonly T[],
  { selected, onAppear, onSelect }: TabEvents<T>,
): (item: T) => void {
  const hasSelection = selected !== undefined;
  const life = useRef({ hasAppeared: false, hasLevel: false, shown: selected?.index });
  const remember = ({ index, text }: T): void =>
    TabLevelLocalStorage.setTabValue(JSON.stringify({ item: { index, text }, index }));
  function select(item: T): void {
    onSelect(item);
    remember(item);
  }

  useEffect(() => {
    const { hasAppeared, hasLevel, shown } = life.current;
    life.current = { hasAppeared: true, hasLevel: hasLevel || hasSelection, shown: selected?.index };
    if (!hasAppeared) onAppear();
    if (!hasSelection) return;
    if (TabLevelLocalStorage.takeBackClick()) {
      const stored = storedIndex();
      const item = items.find(({ index }) => index === stored);
      if (item) select(item);
    } else if (!hasLevel) {
      TabLevelLocalStorage.addTabLevel();
      TabLevelLocalStorage.setTabValue(''); // what stands there is of another record
    } else if (shown !== selected.index) remember(selected); // a refusal leads to a tab that nobody has tapped
  });
  return select;
}
