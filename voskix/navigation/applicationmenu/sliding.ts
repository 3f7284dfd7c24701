// Opening and closing. What is asked for during a slide is dropped.
//
//     closed ─► opening ─► "applicationmenuopen" ─► open ─► closing ─► "applicationmenuclose" ─► closed
import $ from 'jquery';
import { transitionEndName } from '../../core/animation';
import { Environment } from '../../core/Environment';
import { raise } from '../../core/raise';
import type { ApplicationMenu } from './ApplicationMenu';
import { fitPages } from './resizer';
import { MENU } from './settings';

/** The longest that a slide takes. A hidden menu has no transition that could end. */
const SLIDE_MS = 300;
const IN_BAR = '.header *, .masthead *';

export function skipTransitions(self: ApplicationMenu, skips: boolean): void {
  self.setClass(self.menu.add('.page-container'), 'no-transition', skips);
}

function afterSlide(self: ApplicationMenu, finish: () => void): void {
  const end = (): void => {
    self.timeout?.();
    self.timeout = undefined;
    self.off('.slide');
    finish();
  };
  self.on(`${transitionEndName()}.slide`, (event) => {
    if (event.target === event.currentTarget) end();
  });
  self.timeout = self.after(SLIDE_MS, end);
}

/** Tells the triggers and the page whether the menu is open. */
function showState(self: ApplicationMenu, isOpen: boolean): void {
  self.setAttr(self.triggers, { 'aria-expanded': isOpen });
  const inBars = self.triggers.filter(IN_BAR);
  if (isOpen) inBars.find('.icon.app-header').removeClass('go-back');
  raise(inBars, 'icon-change');
  self.setClass(self.menu, 'show-shadow', isOpen && !self.isLargerThanBreakpoint());
  if (Environment.features.touch) self.setClass(document.body, 'is-open-touch', isOpen);
  // On iOS a tap on plain content is no click unless that looks clickable.
  if (Environment.os.name === 'ios')
    self.setClass(self.getAdjacentContainerElement(), 'ios-click-target', isOpen);
  if (self.settings.resizable) fitPages(self, isOpen);
}

function announce(self: ApplicationMenu, event: string): void {
  self.isAnimating = false;
  self.raise(event);
  $(document.body).triggerHandler('resize');
}

export function openMenu(this: ApplicationMenu, noFocus = false, byUser = false, alreadyOpen = false): void {
  if (this.isAnimating) return;
  const { menu } = this;
  this.isAnimating = !alreadyOpen;
  this.adjustHeight();
  showState(this, true);
  if (!alreadyOpen) {
    // Reading the height lays the closed menu out, so that it has a place to slide from.
    menu.css('display', '').height();
    menu.addClass('is-open');
  }
  if (!noFocus) menu.find('.is-selected > a')[0]?.focus({ preventScroll: !alreadyOpen });

  const finish = (): void => {
    if (byUser) [this.userOpened, this.userClosed] = [true, false];
    if (!alreadyOpen) announce(this, 'applicationmenuopen');
    skipTransitions(this, false);
  };
  if (alreadyOpen) finish();
  else afterSlide(this, finish);
  // The click that opened the menu is still on its way to the document.
  this.after(0, () => closeAtOutsideClick(this));
}

function closeAtOutsideClick(self: ApplicationMenu): void {
  self.off('.outside');
  if (!self.isOpen()) return;
  self.listen(document, 'click.outside', ({ target, originalEvent }) => {
    // The path also knows a target that its own handler has taken out of the menu.
    const path = originalEvent?.composedPath() ?? $(target).parents().addBack().get();
    const isInside = path.some((each) => each instanceof Element && each.matches(MENU));
    if (!isInside && !self.isLargerThanBreakpoint()) self.closeMenu(true);
  });
}

export function closeMenu(this: ApplicationMenu, byUser = false): void {
  if (this.isAnimating) return;
  const { menu } = this;
  this.isAnimating = true;
  showState(this, false);
  afterSlide(this, () => {
    // The focus would vanish with the menu.
    if (menu[0]?.contains(document.activeElement)) this.triggers[0]?.focus();
    menu.css('display', 'none');
    if (byUser) [this.userOpened, this.userClosed] = [false, true];
    announce(this, 'applicationmenuclose');
  });
  menu.removeClass('is-open');
  this.off('.outside');
}

/** Opens or closes the menu as the viewport asks, unless the user has decided otherwise. */
export function testWidth(this: ApplicationMenu): void {
  const isLarge = this.isLargerThanBreakpoint();
  if (this.isOpen()) {
    this.setClass(this.menu, 'show-shadow', !isLarge);
    if (!isLarge && !this.userOpened) this.closeMenu();
  } else if (isLarge && this.settings.openOnLarge && !this.userClosed) this.openMenu(true);
}

export function handleDismissOnClick(this: ApplicationMenu): void {
  if (!this.settings.dismissOnClickMobile) return;
  this.userOpened = false;
  if (!this.isLargerThanBreakpoint()) this.closeMenu();
}
