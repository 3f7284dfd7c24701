// The switcher: a panel that slides over the links, where the user picks a role or a site.
import { controlOf } from '../../core/Control';
import { focusableElems } from '../../core/elements';
import '../expandablearea/ExpandableArea';
import type { ApplicationMenu } from './ApplicationMenu';

/** The pixels of the menu that stay free above the panel's content, for its trigger. */
const HEAD_HEIGHT = 71;

export function buildSwitcher(self: ApplicationMenu): void {
  const trigger = self.menu.find('.application-menu-switcher-trigger');
  if (!trigger.length) return;
  const panel = trigger.next('.expandable-area');
  [self.switcherTrigger, self.switcherPanel] = [trigger, panel];
  // A panel that `initialize` has started knows no trigger yet.
  if (!controlOf(panel, 'expandablearea')?.settings.trigger)
    self.childControl(panel, 'expandablearea', { trigger });
}

export function bindSwitcher(self: ApplicationMenu): void {
  const { switcherPanel: panel, menu } = self;
  if (!panel) return;
  /** Hears the panel's own event. Those of an accordion inside it have the same names. */
  const hear = (name: string, handle: () => void): void =>
    self.listen(panel, name, (event: JQuery.TriggeredEvent) => {
      if (panel.is(event.target)) handle();
    });

  if (controlOf(panel, 'expandablearea')?.isExpanded()) holdOpen(self, panel);
  hear('beforeexpand', () => {
    holdOpen(self, panel);
    self.settings.onExpandSwitcher?.(self, menu, self.settings);
  });
  hear('afterexpand', () => {
    const [first] = self.keyboardChangedFocus ? [] : focusableElems(panel);
    first?.classList.remove('hide-focus');
    first?.focus();
  });
  hear('collapse', () => {
    if (panel[0]?.contains(document.activeElement)) self.switcherTrigger?.[0]?.focus();
  });
  hear('aftercollapse', () => {
    self.setClass(menu, 'has-open-switcher', false);
    self.settings.onCollapseSwitcher?.(self, menu, self.settings);
    self.off('.applicationmenu-switcher');
    self.keyboardChangedFocus = false;
  });
}

function holdOpen(self: ApplicationMenu, panel: JQuery): void {
  self.setClass(self.menu, 'has-open-switcher');
  self.setStyle(panel.find('.content'), { height: `${(self.menu.height() ?? 0) - HEAD_HEIGHT}px` });
  self.off('.applicationmenu-switcher');
  self.on('keydown.applicationmenu-switcher', (event) => {
    if (event.key === 'Tab') self.keyboardChangedFocus = true;
    if (event.key !== 'Escape') return;
    event.preventDefault();
    self.closeSwitcherPanel();
  });
}

export function closeSwitcherPanel(this: ApplicationMenu): void {
  controlOf(this.switcherPanel, 'expandablearea')?.close();
  this.handleDismissOnClick();
}
