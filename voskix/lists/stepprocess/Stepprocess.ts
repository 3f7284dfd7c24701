/*
 * Joins a step list to its panels, with most of the work done by functions from the neighbouring
 * modules, which are assigned as fields and reach the control through "this". build() looks up the
 * list, decorates its items and selects the marked one; handleEvents() adds keys, clicks and
 * buttons. The modules share the list and the flag for a running slide, and find items, links and
 * folders through the small lookups here. These query the page on each call, so a refilled list
 * needs no new control, just the "updated" event.
 */
import $ from 'jquery';
import { Control, control, controlOf } from '../../core/Control';
import { classOrSelector } from '../../core/classOrSelector';
import { warnAboutRemoval } from '../../core/deprecation';
import type { Target } from '../../core/elementOf';
import '../../core/icons';
import type { Given } from '../../core/settings';
import '../scrollaction/ScrollAction';
import { decorateNode } from './decorateNode';
import * as folders from './folders';
import { handleKeys, setupEvents } from './handlers';
import * as navigation from './navigation';
import * as selection from './selection';
import { STEPPROCESS_DEFAULTS, type StepprocessSettings } from './settings';
import './Stepprocess.css';

export { STEPPROCESS_DEFAULTS, type StepprocessSettings } from './settings';

/** A list of steps beside their panels, walked by clicks or by a previous and a next button. */
@control('stepprocess', STEPPROCESS_DEFAULTS, { restarts: true, refreshes: false })
export class Stepprocess extends Control<StepprocessSettings> {
  stepList = $();
  /**
   * True from the start of a folder's slide until finishSlide(). Key actions are dropped
   * meanwhile.
   */
  isAnimating = false;

  decorateNode = decorateNode;
  handleKeys = handleKeys;
  setupEvents = setupEvents;

  /**
   * These functions use "this", so they have to be called on the control and not passed around
   * bare.
   */
  selectStep = selection.selectStep;
  selectStepFinish = selection.selectStepFinish;
  unSelectedNode = selection.unSelectedNode;
  showStepPanel = selection.showStepPanel;
  goToNextStep = selection.goToNextStep;
  goToPreviousStep = selection.goToPreviousStep;

  getNextNode = navigation.getNextNode;
  getPreviousNode = navigation.getPreviousNode;
  getNextStep = navigation.getNextStep;
  getPreviousStep = navigation.getPreviousStep;

  folderOpen = folders.folderOpen;
  folderClose = folders.folderClose;
  folderToggle = folders.folderToggle;

  constructor(element: Target, given?: Given<StepprocessSettings>) {
    super(element, given);
    warnAboutRemoval('Stepprocess');
  }

  override build(): void {
    const { stepList, contentScroll, stepListScroll } = this.settings;
    // A restart in the middle of a slide could otherwise leave the flag set, and the keys would
    // stay dead.
    this.isAnimating = false;
    this.stepList = this.inPage(stepList);
    this.setClass(this.element, 'step-process');
    this.setClass(this.stepList, 'step-list');
    // An area without a selector is skipped. The others get a scrollaction that marks the elements
    // of class "main" or "sidebar".
    for (const [area, scrollActionTarget] of [
      [contentScroll, 'main'],
      [stepListScroll, 'sidebar'],
    ])
      if (area) this.childControl(this.inPage(area), 'scrollaction', { scrollActionTarget });
    // The first selection may open a folder, whose slide can end at once.
    this.listen(
      this.stepList,
      'animateopencomplete animateclosedcomplete',
      ({ target }: JQuery.TriggeredEvent) => folders.finishSlide(this, $(target)),
    );
    this.initSteps();
  }
  /** Decorates the steps that stand in the list, and selects the marked one. */
  initSteps(): void {
    // Decorating has to come first: it gives folders their classes and clears aria-current, which
    // would wipe out a selection already made.
    for (const item of this.items) this.decorateNode(item);
    this.selectStep(this.linkOf(this.getSelectedStep()));
    this.focusFirst();
  }
  override handleEvents(): void {
    this.handleKeys();
    this.setupEvents();
  }
  /** Ends the process and empties its list. A page that fills it again raises "updated" on it. */
  unbind(): this {
    return this.teardown();
  }
  override teardown(): this {
    super.teardown();
    this.stepList.empty();
    return this;
  }

  get items(): JQuery {
    // Finds the steps inside folders too, in the order of the page.
    return this.stepList.find(classOrSelector(this.settings.stepLi));
  }
  get links(): JQuery {
    return this.stepList.find(classOrSelector(this.settings.stepLink));
  }
  itemOf(inside: Target): JQuery {
    // An item counts as its own, so both a link and its list item can be passed in. Null gives an
    // empty collection.
    return $((inside ?? []) as HTMLElement).closest(classOrSelector(this.settings.stepLi));
  }
  linkOf(item: Target): JQuery {
    // Looks at direct children, since a deeper search in a folder's item would also return the
    // links of the steps in it.
    return $((item ?? []) as HTMLElement).children(classOrSelector(this.settings.stepLink));
  }
  folderOf(item: Target): JQuery {
    return $((item ?? []) as HTMLElement).children(classOrSelector(this.settings.stepFolder));
  }
  /** The items of the folders around a link, the nearest first. */
  foldersAround(link: Target): JQuery {
    // Starts above the link's own item: a step in folder b gives b, while the link of b itself
    // gives nothing at the top level.
    return this.itemOf(link).parentsUntil(this.stepList, '.folder');
  }
  /** The elements of the page that match, without those inside another step process. */
  inPage(selector: string): JQuery {
    return $(classOrSelector(selector), document).filter((_index, element) => this.owns(element));
  }
  owns(element: HTMLElement): boolean {
    const around = $(element).parents().get();
    // The parents come nearest first, so with nested processes the inner one owns the element. An
    // element outside any process counts as owned by whichever process asks, which lets buttons
    // stand elsewhere on the page.
    const owner = around.find((each) => controlOf(each, 'stepprocess'));
    return !owner || this.element.is(owner);
  }

  getSelectedStep(): JQuery {
    return this.items.filter('.is-selected');
  }
  isFolder(element: Target): boolean {
    return $(element ?? []).hasClass('folder');
  }
  isOpen(element: Target): boolean {
    // Works for an item and for its folder list, as both carry the class. While a folder slides
    // shut the two differ: the item has lost the class, the list still has it.
    return $(element ?? []).hasClass('is-open');
  }
  isInFolder(element: Target): boolean {
    // A folder's own link is not inside that folder, so it gives false unless the folder is nested
    // in another.
    return !!element && this.folderOf(this.items).find(element).length > 0;
  }
  setIcon(icon: Target, name: string): void {
    // Reduces a class string to the bare icon name: "icon-caret-down hide-focus" becomes
    // "caret-down".
    $(icon ?? []).changeIcon(name.replace(/icon-|hide-focus|\s/g, ''));
  }
  focusFirst(): void {
    // decorateNode() sets the links to tabindex -1, so the first item gives the Tab key a way into
    // the list.
    this.items.first().attr('tabindex', 0);
  }
  setFocus(link: Target): void {
    // Without a link the focus stays where it is, which is what the arrow keys rely on at the ends
    // of the list.
    $<HTMLElement>((link ?? []) as HTMLElement)[0]?.focus();
  }
}
