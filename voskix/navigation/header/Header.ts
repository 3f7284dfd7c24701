import $ from 'jquery';
import { Control, control, controlOf } from '../../core/Control';
import { warnAboutDeprecation } from '../../core/deprecation';
import type { Given } from '../../core/settings';
import { UndoStack } from '../../core/UndoStack';
import type { Breadcrumb } from '../breadcrumb/Breadcrumb';
import '../toolbar/Toolbar';
import '../toolbarflex/ToolbarFlex';
import * as backButton from './backButton';
import * as levels from './levels';
import * as pageChanger from './pageChanger';
import * as rows from './rows';
import { ATTRIBUTE_SETTINGS, HEADER_DEFAULTS, type HeaderSettings } from './settings';
import * as titleMenu from './titleMenu';
import * as trail from './trail';
import './Header.css';

export { HEADER_DEFAULTS, type HeaderSettings } from './settings';

const SCROLL_THRESHOLD = 15;

/** The bar at the top of a page: a toolbar whose title follows the user down into detail pages and back. */
@control('header', HEADER_DEFAULTS, { selector: 'header.header' })
export class Header extends Control<HeaderSettings> {
  titleText = $();
  /** The titles from the top level down to the one that shows. */
  levelsDeep: string[] = [];
  toolbarElem = $();
  breadcrumb: JQuery | undefined;
  breadcrumbAPI: Breadcrumb | undefined;
  tabsContainer: JQuery | undefined;
  wizard: JQuery | undefined;
  titlePopup: JQuery | undefined;
  titlePopupMenu: JQuery | undefined;
  /** The title that comes back when its menu goes. */
  titleBeforeMenu = '';
  changer: JQuery | undefined;
  /** The back button that the header has made, for want of a title button. */
  backButton: JQuery | undefined;
  /** Takes back what makes the page's own title button a back button. */
  readonly backMarks = new UndoStack();
  /** The rows that are on their way out, each with the step that ends that at once. */
  readonly leaving = new Map<rows.RowName, () => void>();

  drilldown = levels.drilldown;
  drillup = levels.drillup;
  reset = levels.reset;

  buildTitleButton = backButton.buildTitleButton;
  handleTitleButtonEvents = backButton.handleTitleButtonEvents;
  removeButton = backButton.removeButton;
  removeBackButton = backButton.removeBackButton;

  getCurrentBreadcrumbData = trail.getCurrentBreadcrumbData;
  buildBreadcrumb = trail.buildBreadcrumb;
  adjustBreadcrumb = trail.adjustBreadcrumb;
  removeBreadcrumb = trail.removeBreadcrumb;

  buildTabs = rows.buildTabs;
  removeTabs = rows.removeTabs;
  buildWizard = rows.buildWizard;
  removeWizard = rows.removeWizard;
  buildPopupmenu = titleMenu.buildPopupmenu;
  removePopupmenu = titleMenu.removePopupmenu;

  initPageChanger = pageChanger.initPageChanger;
  updatePageChanger = pageChanger.updatePageChanger;

  get toolbarAPI(): VoskControls['toolbarflex' | 'toolbar'] | undefined {
    return controlOf(this.toolbarElem, 'toolbarflex') ?? controlOf(this.toolbarElem, 'toolbar');
  }
  /** @deprecated Use `toolbarAPI`. */
  get toolbar(): Header['toolbarAPI'] {
    warnAboutDeprecation('toolbarAPI', 'toolbar');
    return this.toolbarAPI;
  }
  /** The button before the title, which opens the application menu or leads back. A title menu is none. */
  get titleButton(): JQuery {
    const parent = this.toolbarElem.is('.flex-toolbar') ? '.toolbar-section:first-child' : '.title';
    return this.element
      .find(`${parent} > button`)
      .not('.btn-menu')
      .add(this.backButton ?? []);
  }
  get hasTitleButton(): boolean {
    return this.titleButton.length > 0;
  }

  override init(): this {
    this.setup();
    super.init();
    if (this.settings.demoOptions) this.initPageChanger();
    return this;
  }
  setup(): this {
    const { element, settings } = this;
    for (const [attribute, key] of ATTRIBUTE_SETTINGS) {
      const value = element.attr(attribute);
      if (value) settings[key] = value === 'true';
    }
    for (const key of ['tabs', 'wizardTicks'] as const)
      if (!Array.isArray(settings[key])) settings[key] = null;
    // While the title is a menu, it stands in its button.
    this.titleText = element.find('.title > h1, .title > .btn-menu > h1');
    this.levelsDeep = [this.titleText.text()];
    return this;
  }
  override build(): this {
    const { toolbarSettings, tabs, wizardTicks, usePopupmenu, addScrollClass } = this.settings;
    this.toolbarElem = this.element.find('.toolbar, .flex-toolbar');
    if (!this.toolbarElem.length) return this;
    if (!this.isStartedAgain || !this.toolbarAPI)
      this.toolbarElem[this.toolbarElem.is('.flex-toolbar') ? 'toolbarflex' : 'toolbar'](toolbarSettings);
    if (tabs?.length) this.buildTabs();
    if (wizardTicks?.length) this.buildWizard();
    if (usePopupmenu) this.buildPopupmenu();
    if (addScrollClass) this.followScrolling();
    return this;
  }
  override handleEvents(): this {
    // Lists and accordions raise "drilldown" too, and a form "reset".
    this.on('reset drilldown drillup', ({ type, target }: JQuery.TriggeredEvent, title?: string) => {
      if (!this.element.is(target)) return;
      if (type === 'reset') this.reset();
      else if (type === 'drilldown') this.drilldown(title);
      else this.drillup(title);
    });
    this.listen(document.documentElement, 'themechanged colorschanged', () => this.updatePageChanger());
    this.handleTitleButtonEvents();
    return this;
  }

  /** Maps the id of each colour to itself. */
  personalizationColors(colors: Readonly<Record<string, { id: string }>>): Record<string, string> {
    return Object.fromEntries(Object.values(colors).map(({ id }) => [id, id]));
  }
  removeClasses(element?: HTMLElement | JQuery | null, classes?: string | string[] | null): boolean {
    if (!element || !classes) return false;
    if (typeof classes !== 'string' && !Array.isArray(classes))
      throw new TypeError('Classes parameter must be a string or an array of strings.');
    $(element).removeClass(classes);
    return true;
  }
  /** Changes the toolbar's markup, and has the toolbar read it anew. */
  changeToolbar(change: () => void): void {
    const toolbar = this.toolbarAPI?.teardown();
    change();
    toolbar?.init();
  }

  override get isInUse(): boolean {
    return this.element.has('.is-open').length > 0;
  }
  /** A header whose user has gone to a lower level stays there. */
  override startAgain(): void {
    if (this.levelsDeep.length < 2) super.startAgain();
  }
  override updated(given?: Given<HeaderSettings>): this {
    this.merge(given);
    return this.reset(this.settings).unbind().init();
  }
  unbind(): this {
    return this.teardown();
  }
  override teardown(): this {
    for (const finish of [...this.leaving.values()]) finish();
    backButton.unbindTitleButton(this);
    return super.teardown();
  }
  override destroy(): void {
    super.destroy();
    if (this.hasTitleButton) this.toolbarElem.removeClass('has-title-button');
    pageChanger.removePageChanger(this);
  }

  private followScrolling(): void {
    const areas = this.element.next('.scrollable');
    const [area] = areas.length === 1 ? areas : [];
    const threshold = this.settings.scrollThreshold || SCROLL_THRESHOLD;
    const mark = (): void =>
      this.setClass(this.element, 'is-scrolled-down', (area?.scrollTop ?? scrollY) > threshold);
    this.listen(area ?? window, 'scroll', mark);
    mark();
  }
}
