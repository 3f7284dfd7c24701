/*
 * Builds the head of the module navigation from a module button and a dropdown of roles, using the
 * page's markup and, with `generate` on, adding what it lacks. `build` makes the controls first
 * and then sets the mode's classes and the icon, as the icon needs a button to go into. The
 * getters search the page at each access, so they also find parts that were only just added. Later
 * roles come in through `updated`, which puts them in place of the present options.
 */
import $ from 'jquery';
import { Control, control, controlOf } from '../../core/Control';
import { createIcon } from '../../core/icons';
import type { Given } from '../../core/settings';
import '../../fields/dropdown/Dropdown';
import type { Dropdown } from '../../fields/dropdown/Dropdown';
import '../../overlays/button/Button';
import type { Button } from '../../overlays/button/Button';
import type { Accordion } from '../accordion/Accordion';
import {
  configureNavItemTooltip,
  type DisplayMode,
  isValidDisplayMode,
  setDisplayMode,
} from '../modulenav/displayModes';
import {
  moduleButtonSection,
  type Role,
  roleDropdownSection,
  roleOption,
  SWITCHER_ICON_HTML,
} from './sections';
import './ModuleNavSwitcher.css';

export { type Role, SWITCHER_ICON_HTML } from './sections';

export interface ModuleNavSwitcherSettings {
  displayMode: DisplayMode;
  /** Makes the module button and the dropdown where the markup lacks them. */
  generate: boolean;
  /** The name of the module button's icon, or a function that gives its markup. */
  icon: string | ((switcher: ModuleNavSwitcher) => string) | null;
  moduleButtonText: string;
  roleDropdownLabel: string;
  roles: readonly Role[];
}
export const MODULE_NAV_SWITCHER_DEFAULTS: ModuleNavSwitcherSettings = {
  displayMode: false,
  generate: true,
  // A function, because a plain string would be taken for the name of an icon and handed to
  // `createIcon`.
  icon: () => SWITCHER_ICON_HTML,
  moduleButtonText: 'Standard Module',
  roleDropdownLabel: 'Roles',
  roles: [],
};

/** The head of the module navigation: a module button and a dropdown of roles. What they do is the page's business. */
@control('modulenavswitcher', MODULE_NAV_SWITCHER_DEFAULTS)
export class ModuleNavSwitcher extends Control<ModuleNavSwitcherSettings> {
  get accordionEl(): HTMLElement | undefined {
    return this.element.closest('.accordion')[0];
  }
  get accordionAPI(): Accordion | undefined {
    return controlOf(this.accordionEl, 'accordion');
  }
  get containerEl(): HTMLElement | undefined {
    return this.element.closest('.module-nav-container')[0];
  }
  get moduleButtonContainerEl(): HTMLElement | undefined {
    return this.element.find('.module-nav-section.module-btn')[0];
  }
  get moduleButtonEl(): HTMLElement | undefined {
    return this.moduleButtonContainerEl?.querySelector('button') ?? undefined;
  }
  get moduleButtonAPI(): Button | undefined {
    return controlOf(this.moduleButtonEl, 'button');
  }
  get roleDropdownContainerEl(): HTMLElement | undefined {
    return this.element.find('.module-nav-section.role-dropdown')[0];
  }
  get roleDropdownEl(): HTMLSelectElement | undefined {
    return this.element.find<HTMLSelectElement>('select.dropdown')[0];
  }
  get roleDropdownAPI(): Dropdown | undefined {
    return controlOf(this.roleDropdownEl, 'dropdown');
  }

  override build(): this {
    this.renderChildComponents();
    this.setDisplayMode(this.settings.displayMode);
    this.setModuleButtonIcon();
    if (!this.roleDropdownEl?.options.length) this.renderDropdownOptions(true);
    return this;
  }
  /**
   * The arrows start from the whole switcher as one header, whichever of its controls the key was
   * pressed in.
   */
  override handleEvents(): this {
    this.on('keydown', (event) => {
      if (event.key === 'ArrowUp') this.accordionAPI?.prevHeader(this.element);
      else if (event.key === 'ArrowDown') this.accordionAPI?.nextHeader(this.element);
      // The accordion would keep the space bar from pressing the module button.
      else if (event.key === ' ') event.stopPropagation();
    });
    return this;
  }
  renderChildComponents(): void {
    this.renderModuleButton();
    this.renderRoleDropdown();
  }
  renderModuleButton(): void {
    const { generate, moduleButtonText, displayMode } = this.settings;
    if (generate && !this.moduleButtonEl) this.element.prepend(moduleButtonSection(moduleButtonText));
    if (!this.moduleButtonEl) return;
    $(this.moduleButtonEl).button({ ripple: false });
    // The tooltip sits on the whole head but takes its words from the button, as the head's own
    // text would include the label and the options of the dropdown.
    configureNavItemTooltip(this.element, displayMode, this.moduleButtonEl);
  }
  renderRoleDropdown(): void {
    const { generate, roleDropdownLabel } = this.settings;
    if (generate && !(this.roleDropdownContainerEl && this.roleDropdownEl))
      this.element.append(roleDropdownSection(roleDropdownLabel));
    if (!this.roleDropdownEl) return;
    // The options go in before the dropdown control is made, so no refresh is asked for here.
    if (!this.roleDropdownEl.options.length) this.renderDropdownOptions();
    $<HTMLElement>(this.roleDropdownEl).dropdown({
      cssClass: 'role-dropdown',
      dropdownIcon: 'expand-all',
      extraListWrapper: true,
      width: 'parent',
      widthTarget: '.module-nav-switcher',
    });
  }
  /**
   * Without roles nothing is touched, so options that the page's markup brings stay as they are.
   */
  renderDropdownOptions(refresh = false): void {
    const { roles } = this.settings;
    if (roles?.length) this.setRoles(roles, refresh);
  }

  /** New roles take the place of those that are there. */
  override updated(given?: Given<ModuleNavSwitcherSettings>): this {
    super.updated(given);
    if (given?.roles) this.setRoles(given.roles, true);
    return this;
  }

  /**
   * Anything but `false`, 'collapsed' and 'expanded' is ignored, and the former mode and its
   * classes stay.
   */
  setDisplayMode(mode: unknown): void {
    if (!isValidDisplayMode(mode)) return;
    this.settings.displayMode = mode;
    setDisplayMode(mode, this.element);
  }
  setModuleButtonIcon(): void {
    const { icon } = this.settings;
    const markup =
      typeof icon === 'function' ? icon(this) : typeof icon === 'string' && icon && createIcon(icon);
    // An icon of null, an empty name or a function that gives no markup leaves the button's
    // present icon alone.
    if (!markup || !this.moduleButtonEl) return;
    // The old picture goes first, or the button would show two: a generated one already has the
    // default icon.
    $(this.moduleButtonEl).find('svg, img').first().remove();
    $(this.moduleButtonEl).prepend(markup);
  }
  setRoles(roles: readonly Role[], refresh = false): void {
    const list = this.roleDropdownEl;
    if (!Array.isArray(roles) || !list) return;
    // Replacing the options loses the choice, so its value is kept and set again if a new option
    // has it. With 'b' chosen, the roles 'c' and 'b' leave 'b' chosen, while 'c' and 'd' leave the
    // choice to the browser. Values are compared as strings, since `roleOption` turns a 5 into
    // '5'.
    const { value: chosen } = list;
    list.replaceChildren(...roles.map(roleOption));
    if ([...list.options].some(({ value }) => value === chosen)) list.value = chosen;
    if (refresh && roles.length) $(list).updated();
  }
  /**
   * Changes only the class and moves no real focus. Without a boolean it flips: a button that has
   * the document's focus or the class loses the class, and another one gains it.
   */
  toggleModuleButtonFocus(isFocused?: boolean): void {
    const button = this.moduleButtonEl;
    if (!button) return;
    const wasFocused = button === document.activeElement || button.classList.contains('is-focused');
    button.classList.toggle('is-focused', typeof isFocused === 'boolean' ? isFocused : !wasFocused);
  }

  override teardown(): this {
    super.teardown();
    // Any mode but 'collapsed' makes this call destroy the tooltip that `renderModuleButton` put
    // on the same element.
    configureNavItemTooltip(this.element, false);
    this.moduleButtonAPI?.destroy();
    this.roleDropdownAPI?.destroy();
    return this;
  }
}
