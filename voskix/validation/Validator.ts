import $ from 'jquery';
import { Control, control, controlOf } from '../core/Control';
import type { Given } from '../core/settings';
import { extractEvents, filterValidations } from './eventNames';
import { FIELDS, getField, hasError, NAMED_FILES, REQUIRED, value } from './fields';
import { isFormValid, resetForm } from './forms';
import * as icons from './messages/icons';
import { showInlineMessage, toggleRadioMessage } from './messages/inline';
import { addMessage, removeMessage } from './messages/messages';
import { hideTooltipMessage, showTooltipMessage } from './messages/tooltips';
import { setIconOnParent } from './parentMarks';
import { setPrimaryBtn } from './primaryButton';
import { getTypes, type RuleRun, validate } from './validate';
import { watch, watchSubmit } from './watch';
import { tellOutcome } from './whenJudged';

export const VALIDATE_COMPONENT_NAME = 'validate';

export interface ValidatorSettings {
  inline: boolean;
  message: string;
  type: string;
  showTooltip: boolean;
  isHelpMessage: boolean;
}
export const VALIDATION_MESSAGE_DEFAULTS: ValidatorSettings = {
  inline: true,
  message: '',
  type: 'error',
  showTooltip: false,
  isHelpMessage: false,
};

/** Creates or updates a validator; a text calls the operation of that name. */
function plugin(element: HTMLElement, given?: Given<ValidatorSettings> | string, argument?: unknown): void {
  const existing = controlOf(element, 'validate');
  if (!(existing instanceof Validator)) new Validator(element, typeof given === 'string' ? undefined : given);
  else if (typeof given !== 'string') existing.updated(given);
  else {
    const operation: unknown = Reflect.get(existing, given);
    if (typeof operation === 'function') operation.call(existing, argument);
  }
}

/**
 * Validates the fields of a form or container, or a single field, by the rules that each names in "data-validate".
 * It only decides when. The messages belong to the fields, and outlive it.
 */
@control(VALIDATE_COMPONENT_NAME, VALIDATION_MESSAGE_DEFAULTS, { plugin, refreshes: false })
export class Validator extends Control<ValidatorSettings> {
  readonly fields = FIELDS;
  readonly isPlaceholderSupport = true;
  inputs: JQuery | undefined;

  extractEvents = extractEvents;
  filterValidations = filterValidations;
  getTypes = getTypes;
  value = value;
  validate = validate;
  getField = getField;
  hasError = hasError;
  resetForm = resetForm;
  isFormValid = isFormValid;
  setPrimaryBtn = setPrimaryBtn;
  setIconOnParent = setIconOnParent;

  addMessage = addMessage;
  removeMessage = removeMessage;
  showInlineMessage = showInlineMessage;
  toggleRadioMessage = toggleRadioMessage;
  showTooltipMessage = showTooltipMessage;
  hideTooltipMessage = hideTooltipMessage;
  showIcon = icons.showIcon;
  addPositive = icons.addPositive;
  removePositive = icons.removePositive;
  setErrorIconOpacity = icons.setErrorIconOpacity;
  calculateTextWidth = icons.calculateTextWidth;

  override build(): void {
    this.inputs = this.findInputs();
    this.attachEvents();
  }
  /**
   * Gives the fields that the page has added since validators of their own. Started again, this one would hear "submit" after
   * the page, which may ask there whether the form is valid.
   */
  watchAdded(): void {
    const added = this.findInputs().not(this.inputs ?? []);
    added.filter((_index, each) => !controlOf(each, 'validate')).validate();
  }
  attachEvents(): void {
    for (const each of this.inputs ?? []) {
      if (each.matches(REQUIRED)) this.setClass(each, 'required');
      watch(this, $(each));
    }
    if (this.element.is('form') && this.element.attr('data-validate-on')) watchSubmit(this);
  }

  /** Runs the rules of all fields, and says once whether none found an error. */
  validateForm(callback: (isValid: boolean) => void): void {
    tellOutcome(this.runRules(), callback);
  }
  runRules(): RuleRun[] {
    this.watchAdded();
    const fields = [...this.element.find(this.fields).filter('[data-validate]').not(NAMED_FILES)];
    return fields.flatMap((field, index) => this.validate($(field), false, index));
  }

  override destroy(): void {
    const panel = this.element.closest('.tab-panel, .expandable-pane');
    super.destroy();
    this.inputs = undefined;
    // The messages have gone with their fields, once these have left the page. Those of a new start stay.
    if (panel.length && !this.isStartedAgain) queueMicrotask(() => setIconOnParent(panel));
  }

  private findInputs(): JQuery {
    const { element, fields } = this;
    // A dropdown's field has copies of its select's attributes.
    return (element.is(fields) ? element : element.find(fields)).not('.dropdown-wrapper > div.dropdown');
  }
}

declare global {
  interface JQuery {
    validate(settingsOrOperation?: Given<ValidatorSettings> | string, argument?: unknown): this;
  }
}
