/*
 * Switches between a list and its details, and keeps the list disabled while a narrow window shows
 * the detail. A drilldown event or a click leads to drilldown, which marks the element, may
 * disable the list and tells the detail element which item was opened; drillup goes the other way.
 * The shown state lives both in a field and in a class, which setDetailShown changes together. A
 * resize renews the width flags before it decides about the list. The sidebar's toggle has its own
 * state, separate from the detail's.
 */
import $ from 'jquery';
import { Control, control, controlOf } from '../../core/Control';
import type { Target } from '../../core/elementOf';
import type { Given } from '../../core/settings';
// The lists are loaded first, so that `Initialize` starts them before the layout looks for them.
import '../../navigation/accordion/Accordion';
import { breakpoints } from '../../page/breakpoints';
import '../listview/ListView';
import {
  findElement,
  LIST_DETAIL_DEFAULTS,
  LIST_DETAIL_EDGE_BLEED_BREAKPOINTS,
  type ListDetailSettings,
  type ListType,
  listTypeOf,
} from './settings';
import './ListDetail.css';

export {
  LIST_DETAIL_DEFAULTS,
  LIST_DETAIL_EDGE_BLEED_BREAKPOINTS,
  LIST_DETAIL_SUPPORTED_LIST_TYPES,
  type ListDetailSettings,
} from './settings';

type Part = HTMLElement | undefined;
/**
 * Turns the null of a failed search into undefined, so that a missing icon is treated like a
 * missing part.
 */
const iconOf = (button: Part): Part => button?.querySelector<HTMLElement>('.icon') ?? undefined;

/** A list beside its details, or on a narrow screen one of the two at a time. */
@control('listdetail', LIST_DETAIL_DEFAULTS, {
  selector: '.list-detail',
  bare: 'ListDetail needs an element',
})
export class ListDetail extends Control<ListDetailSettings, HTMLElement> {
  listElement: Part;
  detailElement: Part;
  backElement: Part;
  backElementIcon: Part;
  listCloseElement: Part;
  toggleElement: Part;
  toggleElementIcon: Part;
  mainElement: Part;
  sidebarElement: Part;
  childrenListDetailElements: HTMLElement[] | undefined;
  /**
   * Undefined for an element that is no supported list; listElement is then undefined too, and no
   * list is enabled or disabled.
   */
  listComponentType: ListType | undefined;
  showDetail: boolean | undefined;
  showSidebar: boolean | undefined;
  edgeBleed: boolean | undefined;
  abovePhoneBreakpoint: boolean | undefined;
  aboveTabletBreakpoint: boolean | undefined;

  /** Without an element the instance is idle: it stands on one outside the page, and takes no settings. */
  constructor(element?: Target, given?: Given<ListDetailSettings>) {
    // A selector or a jQuery object is not an HTMLElement, so it also gives an idle instance.
    const isElement = element instanceof HTMLElement;
    super(isElement ? element : document.createElement('div'), isElement ? given : undefined);
  }

  override build(): void {
    const { element, settings } = this;
    // Comes first, as the steps below work on the elements found here.
    this.setInternalElementReference();
    this.showDetail = element.classList.contains('show-detail');
    this.showSidebar = true;
    this.edgeBleed = settings.edgeBleed;
    // Nested layouts that are added later are found only by another build.
    this.childrenListDetailElements = $(element).find('.list-detail').get();
    this.checkBreakpoints();

    const list = this.getListAPI();
    if (list) list.isControllingDetails = true;
    // Holds on to this very list, so the flag is removed from it even if a later build finds
    // another.
    this.undo(() => delete list?.isControllingDetails);
    this.setClass(this.backElement, 'list-detail-back-button');
    this.setClass(this.backElementIcon, 'go-back', this.showDetail);
    this.setClass(this.toggleElement, 'list-detail-toggle-button');
    this.setClass(this.toggleElementIcon, 'go-back');
    this.setAttr(this.toggleElement, { 'aria-expanded': true });
    // Clears the class of each breakpoint first, so that a changed setting leaves no second one
    // behind.
    for (const name of LIST_DETAIL_EDGE_BLEED_BREAKPOINTS)
      this.setClass(element, `bleeding-edge__${name}`, false);
    if (this.edgeBleed) this.setClass(element, `bleeding-edge__${settings.edgeBleedBreakpoint}`);
  }
  setInternalElementReference(): void {
    const { element, settings } = this;
    const list = findElement(settings.listElement);
    this.listComponentType = listTypeOf(list);
    this.listElement = this.listComponentType && list;
    this.detailElement = findElement(settings.detailElement);
    this.listCloseElement = findElement(settings.listCloseElement);
    this.backElement = findElement(settings.backElement);
    this.backElementIcon = iconOf(this.backElement);
    this.toggleElement = findElement(settings.toggleElement);
    this.toggleElementIcon = iconOf(this.toggleElement);
    // These two serve only the toggle, so without one they stay undefined.
    this.mainElement = this.toggleElement && $(element).find('.main')[0];
    this.sidebarElement = this.toggleElement && $(element).find('.sidebar')[0];
  }
  override handleEvents(): void {
    this.on('drilldown', (event, item: Target) => {
      // A nested layout's event would otherwise bubble up and open the outer detail as well.
      event.stopPropagation();
      this.drilldown(item, event.target);
    });
    this.on('drillup', (event) => {
      event.stopPropagation();
      this.drillup();
    });
    this.listen($(this.backElement ?? []), 'click', (event) => this.handleBackClick(event));
    this.listen($(this.toggleElement ?? []), 'click', () => this.handleToggleClick());
    this.listen($(this.listCloseElement ?? []), 'click', () => this.handleClose());
    this.listen(document.body, 'resize', () => this.handleResize());
  }

  drilldown(item?: Target | '', source?: Element): void {
    const { listElement } = this;
    // The source is compared with the list by inner markup, not by identity. Without a source, as
    // in calls from the buttons, only the shown state counts.
    if (this.showDetail || (source && listElement && source.innerHTML !== listElement.innerHTML)) return;
    // Read before the list is disabled, so that the answer tells where the focus was at the start.
    const hadFocus = listElement?.contains(document.activeElement);
    this.setDetailShown(true);
    if (!this.isAboveBreakpoint()) {
      this.getListAPI()?.disable();
      if (hadFocus) this.backElement?.focus();
    }
    // A call by triggerHandler does not bubble, so outer layouts do not hear of a nested item.
    $(this.detailElement ?? []).triggerHandler('activatescreen', [item]);
  }
  drillup(): void {
    if (!this.showDetail) return;
    const hadFocus = this.backElement?.contains(document.activeElement);
    // Done at any width, since the list may have been disabled before the window grew.
    this.getListAPI()?.enable();
    this.setDetailShown(false);
    // The focus moves only if the focused back button has vanished. It goes to the selected item
    // itself if that has a tabindex, otherwise to its first link.
    if (hadFocus && !$(this.backElement ?? []).is(':visible'))
      this.getListAPI()?.getSelected().find('a').addBack('[tabindex]')[0]?.focus();
  }
  toggleSidebar(hide: boolean): void {
    this.showSidebar = !hide;
    this.setClass(this.sidebarElement, 'hidden', hide);
    // Null takes the width away again, so that the style sheet decides.
    this.setStyle(this.mainElement, { width: hide ? '100%' : null });
    this.setClass(this.toggleElementIcon, 'go-back', !hide);
    this.setAttr(this.toggleElement, { 'aria-expanded': !hide });
  }

  /**
   * Returns true and leaves the click alone when there is nothing to do: no detail is open, and
   * edge bleed is off or no item is selected. Otherwise it uses up the click, so that handlers
   * bound later on the same button do not run.
   */
  handleBackClick(event: Pick<Event, 'preventDefault' | 'stopImmediatePropagation'>): boolean {
    const item = this.getCurrentSelectedListItem();
    if (this.showDetail) {
      this.drillup();
      // A nested layout without an open detail returns at once, so all can be asked.
      for (const nested of this.childrenListDetailElements ?? []) controlOf(nested, 'listdetail')?.drillup();
    } else if (this.edgeBleed && item) this.drilldown(item);
    else return true;
    event.preventDefault();
    event.stopImmediatePropagation();
    return false;
  }
  handleToggleClick(): void {
    // A shown sidebar gives true, which means hide.
    this.toggleSidebar(!!this.showSidebar);
  }
  handleClose(): void {
    this.drilldown(this.getCurrentSelectedListItem());
  }
  handleResize(): void {
    this.checkBreakpoints();
    const { edgeBleed, showDetail } = this;
    const isAbove = this.isAboveBreakpoint();
    const isDisabled = this.listElement?.classList.contains('is-disabled');
    // With edge bleed an open detail on 900 pixels disables the list, and 1100 enables it. Without
    // edge bleed, a list disabled on a phone stays so until the width is above the tablet
    // breakpoint or the user goes back.
    if (isDisabled && (this.aboveTabletBreakpoint || (edgeBleed && isAbove && !showDetail)))
      this.getListAPI()?.enable();
    else if (!isDisabled && edgeBleed && !isAbove && showDetail && !this.aboveTabletBreakpoint)
      this.getListAPI()?.disable();
    this.setClass(this.backElementIcon, 'go-back', !isAbove && !!showDetail);
    // A narrow window has no hidden sidebar, so the toggle's choice is dropped and not remembered.
    if (!isAbove && this.toggleElement) this.toggleSidebar(false);
  }

  isAboveBreakpoint(): boolean {
    const checks = { phone: this.abovePhoneBreakpoint, tablet: this.aboveTabletBreakpoint };
    // The setting picks the flag even when edge bleed is off, since drilldown asks here too. Flags
    // that are undefined after a teardown count as not above.
    return checks[this.settings.edgeBleedBreakpoint] === true;
  }
  getListAPI(): VoskControls[ListType] | undefined {
    return this.listComponentType && controlOf(this.listElement, this.listComponentType);
  }
  /**
   * An empty string means that there is no list, undefined that nothing is selected. Callers treat
   * both as no item.
   */
  getCurrentSelectedListItem(): HTMLElement | undefined | '' {
    return this.listElement ? this.getListAPI()?.getSelected()[0] : '';
  }

  override teardown(): this {
    super.teardown();
    // Cleared references make later calls harmless: drillup, for one, returns at once because
    // showDetail is undefined.
    this.listElement = this.detailElement = this.listCloseElement = this.listComponentType = undefined;
    this.backElement = this.backElementIcon = this.toggleElement = this.toggleElementIcon = undefined;
    this.mainElement = this.sidebarElement = this.childrenListDetailElements = undefined;
    this.showDetail = this.showSidebar = this.edgeBleed = undefined;
    this.abovePhoneBreakpoint = this.aboveTabletBreakpoint = undefined;
    return this;
  }
  override destroy(): void {
    super.destroy();
    // jQuery keeps the options once it has read them from the markup; without this a new layout
    // could get the old ones.
    $(this.element).removeData('options');
  }

  /** The layout's class outlasts a rebuild, which reads the state from it. */
  private setDetailShown(isShown: boolean): void {
    this.showDetail = isShown;
    this.element.classList.toggle('show-detail', isShown);
    this.setClass(this.backElementIcon, 'go-back', isShown);
  }
  private checkBreakpoints(): void {
    // The flags are a snapshot, so they have to be renewed before isAboveBreakpoint is asked about
    // a new width.
    this.abovePhoneBreakpoint = breakpoints.isAbove('phone-to-tablet');
    this.aboveTabletBreakpoint = breakpoints.isAbove('desktop');
  }
}
