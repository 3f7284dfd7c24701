import './TabBar.css';
import { type KeyboardEvent, useState } from 'react';
import { readingKey } from '../readingKey';
import { areTabsHidden } from './areTabsHidden';
import { TabButton } from './TabButton';
import { useTabMemory } from './useTabMemory';

export interface Tab {
  /** The tab's identity, not its place in the bar. */
  readonly index: number;
  readonly text: string;
}
interface TabChoice<T extends Tab = Tab> {
  readonly item: T;
  readonly index: number;
}
export interface TabBarProps<T extends Tab> {
  items?: readonly T[];
  /** The `index` of the selected tab at the start, and whenever it changes. */
  selectedTabIndex?: number;
  onTabChanged?: (choice: TabChoice<T>) => void;
  disabled?: boolean;
  /** Says why the other tabs are disabled, when one of them is tapped. */
  onDisabledTap?: () => void;
  /** The first tab is reported when the bar appears. */
  returnToDefault?: boolean;
  /** Id of the element that shows the selected tab's content. */
  panelId?: string;
}

const KEY_MOVES: Readonly<Record<string, (at: number) => number>> = {
  ArrowRight: (at) => at + 1,
  ArrowLeft: (at) => at - 1,
  Home: () => 0,
  End: () => -1,
};

/** The arrows only move the focus: a tab may load a list, so Enter or Space selects. */
export function moveAlongTabs(event: KeyboardEvent<HTMLElement>): void {
  const tabs = [...event.currentTarget.querySelectorAll<HTMLElement>('button')];
  const to = KEY_MOVES[readingKey(event)]?.(tabs.findIndex((tab) => tab.matches(':focus')));
  if (to === undefined) return;
  event.preventDefault();
  tabs.at(to % tabs.length)?.focus();
}

/** A strip of tabs. Shown again after going back, it returns to the tab that was chosen. */
export function TabBar<T extends Tab>(props: TabBarProps<T>) {
  const { selectedTabIndex: given = 0, disabled, onTabChanged } = props;
  const items = areTabsHidden() ? [] : (props.items ?? []);
  const [state, setState] = useState({ given, selected: given });
  if (state.given !== given) setState({ given, selected: given });
  const selected = items.find(({ index }) => index === state.selected);

  const select = useTabMemory(items, {
    selected,
    onAppear() {
      const first = props.items?.[0];
      if (props.returnToDefault && first) onTabChanged?.({ item: first, index: 0 });
    },
    onSelect(item) {
      onTabChanged?.({ item, index: item.index });
      setState((now) => ({ ...now, selected: item.index }));
    },
  });

  return (
    <div className={disabled ? 'tabs disabled' : 'tabs'}>
      {items.length > 0 && (
        // biome-ignore lint/a11y/noNoninteractiveElementToInteractiveRole: a list of tabs
        <ul role="tablist" onKeyDown={moveAlongTabs}>
          {items.map((item) => (
            <TabButton
              key={item.index}
              isSelected={item === selected}
              tabIndex={item === (selected ?? items[0]) ? 0 : -1}
              aria-controls={item === selected ? props.panelId : undefined}
              aria-disabled={disabled || undefined}
              onClick={() => (disabled ? item !== selected && props.onDisabledTap?.() : select(item))}
            >
              {item.text}
            </TabButton>
          ))}
        </ul>
      )}
    </div>
  );
}
