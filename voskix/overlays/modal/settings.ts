import type { AutomationAttributes } from '../../core/attributes';
import { breakpoints } from '../../page/breakpoints';
import type { ButtonEntry } from '../buttonset/ButtonSet';
import type { Modal } from './Modal';

export const MODAL_TRIGGER_SETTINGS = ['click', 'immediate'] as const;
export const MODAL_FULLSIZE_SETTINGS = [false, 'responsive', 'always'] as const;

/** One button of a dialog. It is also the settings of its `Button`. */
export interface ModalButton extends ButtonEntry {
  /** Takes the place of closing the dialog. */
  click?(this: HTMLElement, event: JQuery.TriggeredEvent, modal: Modal): unknown;
  /** Keeps validation from disabling the button: true in a dialog's row, false in an action panel. */
  validate?: boolean;
  tabindex?: number;
  attributes?: AutomationAttributes;
  /** The section of a flex toolbar that the button goes into. */
  align?: 'left' | 'center' | 'right';
  /** The name and settings of the search field that the type "input" gives in an action panel. */
  name?: string;
  searchfieldSettings?: object;
}

export type ModalContent = string | JQuery | HTMLElement;
/** Delivers a dialog's content. The answers true and false only end the waiting. */
export type ModalSource = (respond: (content: ModalContent | boolean) => boolean, context: object) => void;

export interface ModalSettings {
  /** An "immediate" dialog opens by itself, and is destroyed when it has closed. */
  trigger: (typeof MODAL_TRIGGER_SETTINGS)[number];
  buttons: readonly ModalButton[] | null;
  isAlert: boolean;
  /** Markup, which is cleaned; elements; or a whole dialog with the class "modal". */
  content: ModalContent | null;
  cssClass: string | null;
  autoFocus: boolean;
  id: string | null;
  /** The pixels that the body leaves free: of nine tenths of the window's height, and of its width. */
  frameHeight: number;
  frameWidth: number;
  beforeShow: ModalSource | null;
  useFlexToolbar: boolean;
  showCloseBtn: boolean;
  closeBtnOptions: { attributes: AutomationAttributes; closeBtnTooltip: string };
  maxWidth: number | null;
  /** Fills the window: always, or when that is narrower than `breakpoint`. */
  fullsize: (typeof MODAL_FULLSIZE_SETTINGS)[number];
  breakpoint: string;
  overlayOpacity: number;
  /** Closing leaves the focus where it is. */
  noRefocus: boolean;
  /** What gets the focus back, in place of the trigger. */
  triggerButton: JQuery | HTMLElement | string | null;
  /** Hides the dialog while another one lies over it. */
  hideUnderneath: boolean;
  /** Enter in a field does not press the primary button. */
  suppressEnterKey: boolean;
  icon: string | null;
  iconClass: string | null;
  /** The title's markup. */
  title?: string;
  attributes?: AutomationAttributes;
  centerTitle?: boolean;
  onFocusChange?(modal: Modal, element: HTMLElement): void;
}

export const MODAL_DEFAULTS: ModalSettings = {
  trigger: 'click',
  buttons: null,
  isAlert: false,
  content: null,
  cssClass: null,
  autoFocus: true,
  id: null,
  frameHeight: 180,
  frameWidth: 0,
  beforeShow: null,
  useFlexToolbar: false,
  showCloseBtn: false,
  closeBtnOptions: { attributes: [], closeBtnTooltip: 'Close' },
  maxWidth: null,
  fullsize: false,
  breakpoint: 'phone-to-tablet',
  overlayOpacity: 0.7,
  noRefocus: false,
  triggerButton: null,
  hideUnderneath: false,
  suppressEnterKey: false,
  icon: null,
  iconClass: null,
};

/** Puts the default in place of a value that is none of the allowed ones. */
export function handleModalDefaults(settings: ModalSettings): ModalSettings {
  const { trigger, fullsize, breakpoint } = settings;
  if (trigger && !MODAL_TRIGGER_SETTINGS.includes(trigger)) settings.trigger = MODAL_DEFAULTS.trigger;
  if (fullsize && !MODAL_FULLSIZE_SETTINGS.includes(fullsize)) settings.fullsize = MODAL_DEFAULTS.fullsize;
  if (breakpoint && !breakpoints.available.includes(breakpoint))
    settings.breakpoint = MODAL_DEFAULTS.breakpoint;
  return settings;
}
