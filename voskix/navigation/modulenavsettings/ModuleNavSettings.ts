/*
 * Ties a popup menu to the settings button of the module navigation, and keeps the button's
 * classes in step with the display mode. `build` first finds or makes the menu's list, then
 * applies the mode, which configures the popup menu as well. The menu's place comes from a
 * callback that asks the navigation for its mode. `teardown` ends the menu and forgets the list,
 * so that a later `build` searches afresh.
 */
import $ from 'jquery';
import { Control, control, controlOf } from '../../core/Control';
import type { Given } from '../../core/settings';
import type { PlacementObject } from '../../motion/place/PlacementObject';
import '../../overlays/popupmenu/PopupMenu';
import type { PopupMenu, PopupMenuSettings } from '../../overlays/popupmenu/PopupMenu';
import { type DisplayMode, isValidDisplayMode, pageSide, setDisplayMode } from '../modulenav/displayModes';

export interface ModuleNavSettingsOptions {
  displayMode: DisplayMode;
}
export const MODULE_NAV_SETTINGS_DEFAULTS: ModuleNavSettingsOptions = { displayMode: false };

const MENU_CLASS = 'module-nav-settings-menu';
/** The pixels that the menu keeps from a collapsed navigation, and from the window's edge. */
const STRIP_GAP = 20;

/** The settings button of the module navigation, with its popup menu. */
@control('modulenavsettings', MODULE_NAV_SETTINGS_DEFAULTS)
export class ModuleNavSettings extends Control<ModuleNavSettingsOptions> {
  containerEl: HTMLElement | undefined;
  menuEl = $();

  get accordionEl(): HTMLElement | undefined {
    return this.element.closest('.accordion')[0];
  }
  get menuAPI(): PopupMenu | undefined {
    return controlOf(this.element, 'popupmenu');
  }

  override build(): this {
    this.renderChildComponents();
    this.setDisplayMode(this.settings.displayMode);
    // `setDisplayMode` leaves early on an invalid mode, and the button would then have no menu.
    if (!this.menuAPI) this.configurePopupMenu();
    return this;
  }
  renderChildComponents(): void {
    this.containerEl = this.element.closest('.module-nav-container')[0];
    this.detectPopupMenu();
    if (this.menuEl.length) return;
    this.menuEl = $('<ul class="popupmenu">');
    $('<div class="popupmenu-wrapper">').append(this.menuEl).insertAfter(this.element);
  }
  detectPopupMenu(): void {
    const { element } = this;
    // A menu that has been moved elsewhere may be that of another navigation.
    const isFree = (_index: number, list: HTMLElement): boolean =>
      !$('.module-nav-settings')
        .not(element)
        .get()
        .some((other) => controlOf(other, 'popupmenu')?.menu.is(list));
    // The order is a preference: a list right after the button wins over one in a wrapper there,
    // and a moved one is the last resort.
    const candidates = [
      element.next('.popupmenu'),
      element.next('.popupmenu-wrapper').children('.popupmenu'),
      $(`.popupmenu-wrapper.${MENU_CLASS} > .popupmenu`).filter(isFree),
    ];
    this.menuEl = candidates.find((each) => each.length)?.first() ?? $();
  }
  configurePopupMenu(): void {
    if (!this.menuEl.length) this.detectPopupMenu();
    this.element.popupmenu(this.getPopupmenuConfig());
  }
  getPopupmenuConfig(): Given<PopupMenuSettings> {
    // Reads the mode when it is called, not when the menu is configured. While collapsed, an x of
    // 100 becomes 120 with the menu on the right, or 80 with it on the left where the text runs
    // from right to left. A missing x counts as 0.
    const callback = (placed: PlacementObject): PlacementObject => {
      const nav = controlOf(this.element.closest('.module-nav'), 'modulenav');
      if (nav?.settings.displayMode !== 'collapsed') return placed;
      const placement = pageSide();
      const x = (placed.x ?? 0) + (placement === 'right' ? STRIP_GAP : -STRIP_GAP);
      return Object.assign(placed, { x, containerOffsetY: STRIP_GAP, placement });
    };
    return {
      cssClass: MENU_CLASS,
      offset: { x: 0, y: 10 },
      placementOpts: { placement: 'bottom', containerOffsetX: 8, containerOffsetY: 8, callback },
    };
  }
  /**
   * An unknown mode changes nothing, while `false` is valid and takes both mode classes off.
   */
  setDisplayMode(mode: unknown): void {
    if (!isValidDisplayMode(mode)) return;
    this.settings.displayMode = mode;
    setDisplayMode(mode, this.element);
    this.configurePopupMenu();
  }

  override teardown(): this {
    super.teardown();
    this.menuAPI?.destroy();
    this.menuEl = $();
    return this;
  }
}
