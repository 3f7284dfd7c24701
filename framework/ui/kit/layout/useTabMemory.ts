import { useEffect, useRef } from 'react';
import { TabLevelLocalStorage } from '../../../common/storage/TabLevelLocalStorage';
import { StringUtils } from '../../../common/utils/StringUtils';

interface TabEvents<T> {
  /** A bar without a selected tab is not yet a level of its own. */
  readonly hasSelection: boolean;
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
  { hasSelection, onAppear, onSelect }: TabEvents<T>,
): (item: T) => void {
  const life = useRef({ hasAppeared: false, hasLevel: false });
  function select(item: T): void {
    const { index, text } = item;
    onSelect(item);
    TabLevelLocalStorage.setTabValue(JSON.stringify({ item: { index, text }, index }));
  }

  useEffect(() => {
    const { hasAppeared, hasLevel } = life.current;
    life.current = { hasAppeared: true, hasLevel: hasLevel || hasSelection };
    if (!hasAppeared) onAppear();
    if (!hasSelection) return;
    if (TabLevelLocalStorage.takeBackClick()) {
      const stored = storedIndex();
      const item = items.find(({ index }) => index === stored);
      if (item) select(item);
    } else if (!hasLevel) {
      TabLevelLocalStorage.addTabLevel();
      TabLevelLocalStorage.setTabValue(''); // what stands there is of another record
    }
  });
  return select;
}
