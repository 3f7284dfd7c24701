export type Stepping = 'none' | 'next' | 'prev';
export interface StepRequest {
  /** The link to be selected. It is missing when "next" is pressed on the last step. */
  stepLink?: JQuery;
  isStepping: Stepping;
}

/** The parts are named by selectors, in which a bare word is a class. */
export interface StepprocessSettings {
  /** Whether steps are taken in order: by the previous and next buttons, not by a click on a step. */
  linearProgression: boolean;
  folderIconOpen: string;
  folderIconClosed: string;
  stepList: string;
  stepLi: string;
  stepLink: string;
  stepFolder: string;
  btnPrev: string;
  btnNext: string;
  btnSaveClose: string;
  /** Is asked before each move. A true value allows it, a promise of one makes it wait. A deferred may also name another link. */
  beforeSelectStep: ((request: StepRequest) => unknown) | null;
  /** The scrolling content; "main" is marked while it scrolls down. */
  contentScroll?: string;
  /** The scrolling list of steps; "sidebar" is marked while it scrolls down. */
  stepListScroll?: string;
}
export const STEPPROCESS_DEFAULTS: StepprocessSettings = {
  linearProgression: false,
  folderIconOpen: 'caret-up',
  folderIconClosed: 'caret-down',
  stepList: '#step-list',
  stepLi: 'js-step',
  stepLink: 'js-step-link',
  stepFolder: 'js-step-folder',
  btnPrev: 'js-step-link-prev',
  btnNext: 'js-step-link-next',
  btnSaveClose: 'js-btn-save-changes',
  beforeSelectStep: null,
};
