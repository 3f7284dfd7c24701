import $ from 'jquery';
import { elementOf, type Target } from '../core/elementOf';
import { isComposing } from '../core/typedCharacter';
import { FADE_FRAMES } from './renderLoop';

/** What the manager needs of a dialog. */
export interface ModalInterface {
  readonly element: JQuery;
  readonly id?: string;
  readonly visible?: boolean;
  active?: boolean;
  isCancelled?: boolean;
  readonly settings?: { readonly overlayOpacity?: number };
  /** The contextual action panel that this dialog belongs to. */
  readonly capAPI?: unknown;
  readonly isFocused?: boolean;
  readonly focusableElems?: { readonly first?: Target; readonly last?: Target };
  setFocus?(which: 'first' | 'last'): void;
  close?(destroy?: boolean, noRefresh?: boolean): unknown;
  destroy(): unknown;
}

const BASE_LEVEL = 1020;
const INACTIVE_LEVEL = BASE_LEVEL - 100;

function check(value: unknown, failure: string): asserts value is ModalInterface {
  const { element, destroy } = (value ?? {}) as Partial<ModalInterface>;
  if (!element?.jquery || typeof destroy !== 'function') throw new Error(failure);
}
const isSame = (a: ModalInterface, b: ModalInterface): boolean => a.element[0] === b.element[0];

/** Keeps the dialogs of the page in order: which one is active, what lies over what, where Escape and Tab go. */
class ModalManager {
  modals: ModalInterface[] = [];
  /** The dialogs in the order in which they were activated. */
  private opened: ModalInterface[] = [];
  rootElem = $();
  overlayElem = $();
  readonly modalFadeDuration = FADE_FRAMES;
  hasEstablishedEvents = false;
  preRendered = false;

  constructor() {
    this.handleEvents();
  }

  get currentlyOpen(): ModalInterface[] {
    return this.modals.filter((modal) => modal.visible);
  }
  get last(): ModalInterface | undefined {
    return this.currentlyOpen.at(-1);
  }
  get currentlyActive(): ModalInterface | undefined {
    return this.modals.findLast((modal) => modal.active);
  }
  set currentlyActive(active: ModalInterface | undefined) {
    check(active, 'Cannot set the provided Modal API to currently displayed.');
    this.opened = [...this.opened.filter((modal) => !isSame(modal, active)), active];
    for (const [index, modal] of this.modals.entries()) {
      modal.active = isSame(modal, active);
      const level = modal.active ? BASE_LEVEL + index : modal.visible ? INACTIVE_LEVEL + index : '';
      modal.element.css('z-index', level);
    }
    this.refresh();
  }
  /** Activates the dialog that was opened before the one that has gone. */
  activateLast(): ModalInterface | undefined {
    const last = this.opened.findLast((modal) => modal.visible) ?? this.last;
    if (last) this.currentlyActive = last;
    return last;
  }

  register(modal: ModalInterface): void {
    check(modal, 'The provided API is not a Modal API, and cannot be registered.');
    this.checkRootElements();
    if (!this.modals.some((each) => isSame(each, modal))) this.modals.push(modal);
  }
  unregister(modal: ModalInterface): void {
    check(modal, 'The provided API is not a Modal API, and cannot be unregistered.');
    this.checkRootElements();
    this.modals = this.modals.filter((each) => !isSame(each, modal));
    this.opened = this.opened.filter((each) => !isSame(each, modal));
  }
  findById(id: string | undefined): ModalInterface | undefined {
    const found = id ? this.modals.filter((modal) => modal.id === id) : [];
    // The page may have taken a view out for a while, and show another one with the same ids.
    return found.find(({ element }) => element[0]?.isConnected) ?? found[0];
  }

  /** Shows the overlay behind the active dialog, or takes it away. */
  refresh(): void {
    if (!this.currentlyActive && this.activateLast()) return; // `activateLast` has refreshed
    this.checkOverlayVisibility();
    if (this.currentlyActive) this.showContainers();
    else this.hideContainers();
  }
  checkOverlayVisibility(): void {
    const opacity = this.currentlyActive?.settings?.overlayOpacity;
    if (opacity) this.overlayElem.css('background-color', `rgba(0, 0, 0, ${opacity})`);
  }
  showContainers(): void {
    this.rootElem.add(this.overlayElem).removeAttr('aria-hidden');
    const { documentElement: root, body } = document;
    const { width } = root.getBoundingClientRect();
    $(body).addClass('modal-engaged');
    // That takes the page's scroll bar away, and the page would jump aside.
    const lost = root.getBoundingClientRect().width - width;
    const padding = Number.parseFloat(getComputedStyle(root).paddingRight);
    if (lost > 0) root.style.paddingRight = `${padding + lost}px`;
  }
  hideContainers(): void {
    this.rootElem.add(this.overlayElem).attr('aria-hidden', 'true');
    $(document.body).removeClass('modal-engaged');
    document.documentElement.style.paddingRight = '';
  }
  checkRootElements(): void {
    const root = $('#jov-modal-root');
    if (root.length) {
      this.rootElem = root;
      this.overlayElem = root.children('.overlay');
    } else if (this.rootElem.length) this.rootElem.appendTo(document.body);
    else this.render();
  }
  render(): void {
    this.overlayElem = $('<div class="overlay" aria-hidden="true">');
    this.rootElem = $('<div id="jov-modal-root" class="modal-page-container" aria-hidden="true">')
      .append(this.overlayElem)
      .appendTo(document.body);
  }

  /** Closes the dialog on that element, else the top one. */
  close(target?: Target, isCancelled = false): void {
    const element = elementOf(target);
    const modal = element ? ($.data(element, 'modal') as ModalInterface | undefined) : this.last;
    if (modal && isCancelled) modal.isCancelled = true;
    modal?.close?.();
  }
  closeLast(isCancelled = false): void {
    this.close(undefined, isCancelled);
  }
  closeAll(isCancelled = false): void {
    for (const modal of [...this.modals]) {
      if (isCancelled) modal.isCancelled = true;
      modal.close?.(undefined, true);
    }
    this.refresh();
  }
  destroyAll(onlyPanels = false): void {
    for (const modal of [...this.modals]) {
      if (onlyPanels && !modal.capAPI) continue;
      modal.isCancelled = true;
      modal.close?.(undefined, true);
      modal.destroy();
    }
    this.refresh();
  }

  handleEvents(): void {
    if (this.hasEstablishedEvents) this.teardown();
    $(document).on('keydown.modalmanager', (event) => {
      if (event.key === 'Escape' && !isComposing(event)) {
        const around = $(event.target as unknown as HTMLElement).closest('.modal');
        this.close(around.length ? around : this.currentlyActive?.element, true);
      }
      if (event.key === 'Tab') this.setModalFocus(event.shiftKey ? 'last' : 'first', event);
    });
    // The second press of a double click on a button that opens a dialog must not take the focus from its field, wherever
    // it lands. A single press may: on a phone it puts the keyboard away.
    let atFirstPress: ModalInterface | undefined;
    $(document).on('mousedown.modalmanager', (event) => {
      if ((event.originalEvent?.detail ?? 0) < 2) atFirstPress = this.currentlyActive;
      else if (this.currentlyActive && this.currentlyActive !== atFirstPress) event.preventDefault();
    });
    this.hasEstablishedEvents = true;
    $(() => {
      this.checkRootElements();
      this.preRendered = true;
    });
  }
  /** Tab goes round inside the active dialog, and into it from outside. */
  setModalFocus(which: 'first' | 'last', event: { preventDefault(): void }): void {
    const active = this.currentlyActive;
    if (!active) return;
    const edge = elementOf(active.focusableElems?.[which === 'first' ? 'last' : 'first']);
    if (active.isFocused && document.activeElement !== edge) return;
    event.preventDefault();
    active.setFocus?.(which);
  }
  teardown(): void {
    $(document).off('.modalmanager');
    this.hasEstablishedEvents = false;
    if (!this.preRendered) return;
    this.rootElem.remove();
    this.rootElem = this.overlayElem = $();
    this.preRendered = false;
  }
}
export const modalManager = new ModalManager();
