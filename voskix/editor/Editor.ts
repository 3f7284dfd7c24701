import { Control, control } from '../core/Control';
import { htmlEntities } from '../core/escape';
import { keepFocus } from '../core/keepFocus';
import { labelsOf } from '../core/labelsOf';
import type { Given } from '../core/settings';
import { uniqueId } from '../core/uniqueId';
import type { Tooltip } from '../overlays/tooltip/Tooltip';
import { getCleanedHtml } from './cleaning/cleanHtml';
import { stripAttribute, stripStyles } from './cleaning/styles';
import { cleanWordHtml, isWordFormat } from './cleaning/wordHtml';
import * as actions from './commands/actions';
import { clearFormatting } from './commands/clearFormatting';
import * as colors from './commands/colors';
import { command } from './commands/command';
import * as dialogs from './commands/dialogs';
import * as links from './commands/links';
import { fixLinkFormat } from './commands/linkValues';
import * as field from './field';
import * as paste from './paste';
import { takeHeaderEntries, takeLegacyHeaders, withLinkDefaults } from './prepare';
import * as selection from './selection';
import { EDITOR_DEFAULTS, type EditorSettings } from './settings';
import { formatHtml } from './source/formatHtml';
import * as source from './source/sourceView';
import * as views from './source/views';
import * as sync from './sync';
import * as states from './toolbar/buttonStates';
import * as buttons from './toolbar/buttons';
import * as shortcuts from './toolbar/shortcuts';
import * as toolbar from './toolbar/toolbar';
import * as typing from './typing';
import { bindUndo, type Change, forgetSteps, type Undone } from './undo';
import './Editor.css';

export * from './settings';

type PasteHandler = (event: JQuery.TriggeredEvent) => false | undefined;

/**
 * Makes a block of the page a rich-text editor, with a toolbar, a source view, and dialogs for links and images. Its
 * value is the element's markup. What is pasted or typed as source is cleaned; what the page put there is the page's.
 * Handlers bound as ".editing" end with `destroyToolbar`, the others with `teardown`.
 */
@control('editor', EDITOR_DEFAULTS, { selector: '.editor' })
export class Editor extends Control<EditorSettings> {
  id: string | undefined;
  /** The field around the element. Without one, the editor has no sync, no "change" and no marks. */
  container: JQuery | undefined;
  label: JQuery | undefined;
  toolbar: JQuery | undefined;
  fontPickerElem: JQuery | undefined;
  sourceView: JQuery | undefined;
  textarea: JQuery | undefined;
  lineNumbers: number | undefined;
  modals: Record<dialogs.DialogKind, JQuery> | undefined;
  linkPreview: Tooltip | undefined;
  selection: Selection | undefined;
  /** The last selection inside the editor, to which a command returns. */
  selectionRange: Range | undefined;
  /** The selection at the opening of a dialog. */
  savedSelection: Range[] | undefined;
  pastedData: string | null = null;
  pasteWrapper: PasteHandler | undefined;
  pasteWrapperHtml: PasteHandler | undefined;
  insertions: MutationObserver | undefined;
  /** All that its texts and pictures have looked like. */
  looks = new Set<string>();
  /** What Ctrl+Z takes back beyond the browser's own steps. */
  changes: Change[] = [];
  /** What was taken back of them, the last one at the end. */
  undone: Undone[] = [];
  /** The text of the source view whose content stands in the element. */
  takenSource: string | undefined;
  /** The nodes of the content, as they were when the source view opened. */
  visualContent: Node[] = [];
  /** The line break that was taken out of an editor without text, with its paragraph. */
  emptyLine: Node[] = [];
  /** Cancels the sync, while one is waiting. */
  cancelSync: (() => void) | undefined;
  isComposing = false;
  isPreview = false;
  /** A page that sets this gets a whole editor in spite of `preview`. */
  previewRendered = false;

  setExcludedButtons = toolbar.setExcludedButtons;
  getAutomationAttributes = toolbar.getAutomationAttributes;
  createToolbar = toolbar.createToolbar;
  bindButtons = toolbar.bindButtons;
  switchToolbars = toolbar.switchToolbars;
  isBtnOverflowedItem = toolbar.isBtnOverflowedItem;
  buttonTemplate = buttons.buttonTemplate;
  getButtonLabels = buttons.getButtonLabels;
  getIcon = buttons.getIcon;
  checkActiveButtons = states.checkActiveButtons;
  checkButtonState = states.checkButtonState;
  activateButton = states.activateButton;
  hideToolbarActions = states.hideToolbarActions;
  setupKeyboardEvents = shortcuts.setupKeyboardEvents;
  triggerClick = shortcuts.triggerClick;

  getrange = selection.getrange;
  getSelectionStart = selection.getSelectionStart;
  getSelectionParentElement = selection.getSelectionParentElement;
  getSelectedParentElement = selection.getSelectionParentElement;
  getSelectionElement = selection.getSelectionElement;
  getSelectionData = selection.getSelectionData;
  isListItemChild = selection.isListItemChild;
  findElementInSelection = selection.findElementInSelection;
  saveSelection = selection.saveSelection;
  restoreSelection = selection.restoreSelection;
  checkSelection = selection.checkSelection;
  checkSelectionElement = selection.checkSelectionElement;

  execAction = actions.execAction;
  execFormatBlock = actions.execFormatBlock;
  insertImage = actions.insertImage;
  execColorActions = colors.execColorActions;
  checkColorButtonState = colors.checkColorButtonState;
  clearFormatting = clearFormatting;
  bindModals = dialogs.bindModals;
  createURLModal = dialogs.createURLModal;
  createImageModal = dialogs.createImageModal;
  createLink = links.createLink;
  updateCurrentLink = links.updateCurrentLink;
  restoreLinkSelection = links.restoreLinkSelection;
  fixLinkFormat = fixLinkFormat;
  bindAnchorPreview = links.bindAnchorPreview;

  toggleSource = views.toggleSource;
  orderedListTypeStyling = views.orderedListTypeStyling;
  setupTextareaEvents = source.setupTextareaEvents;
  adjustSourceLineNumbers = source.adjustSourceLineNumbers;
  wrapTextInTags = source.wrapTextInTags;
  insertTextAreaContent = source.insertTextAreaContent;

  bindPaste = paste.bindPaste;
  onPasteTriggered = paste.onPasteTriggered;
  pasteHtmlAtCaret = paste.pasteHtmlAtCaret;
  getCleanedHtml = getCleanedHtml;
  cleanWordHtml = cleanWordHtml;
  isWordFormat = isWordFormat;
  stripStyles = stripStyles;
  stripAttribute = stripAttribute;
  htmlEntities = htmlEntities;

  bindParagraphCreation = typing.bindParagraphCreation;
  bindTab = typing.bindTab;
  initTextarea = sync.initTextarea;
  scheduleSync = sync.scheduleSync;
  resetEmptyEditor = sync.resetEmptyEditor;
  bindWindowActions = field.bindWindowActions;
  setRowsHeight = field.setRowsHeight;
  setPreviewMode = field.setPreviewMode;

  override settle(settings: EditorSettings, given: Given<EditorSettings>): EditorSettings {
    return given.buttons ? { ...settings, buttons: given.buttons } : settings;
  }
  override build(): void {
    const { element, settings } = this;
    this.id = `${uniqueId(element, 'editor')}-id`;
    this.container = element.parent('.field, .field-short');
    const label = element.prevAll('.label').first();
    this.label = label.length ? label : labelsOf(element).first();
    this.setClass(this.container, 'editor-container');
    if ((settings.preview || element.hasClass('is-preview')) && !this.previewRendered) {
      field.markAsPreview(this);
      return;
    }
    // The dialog writes its last values into this record, and they must not become the defaults of an update.
    const { anchor } = settings;
    this.undo(() => Object.assign(this.settings, { anchor }));
    settings.anchor = withLinkDefaults(anchor);
    settings.image = { ...EDITOR_DEFAULTS.image, ...settings.image };
    takeLegacyHeaders(settings);
    takeHeaderEntries(settings);
    this.setup();

    const { paragraphSeparator } = settings;
    if (['p', 'br', 'div'].includes(paragraphSeparator))
      command('defaultParagraphSeparator', paragraphSeparator);
    if (element.hasClass('is-disabled')) this.disable();
    else if (element.hasClass('is-readonly')) this.readonly();
    this.setRowsHeight();
    this.restoreAtReset(element.html(), (first) => {
      element.html(first);
      forgetSteps(this);
      sync.copyToSource(this);
    });
    if (settings.showHtmlView) this.toggleSource(true);
  }
  setup(): this {
    this.initElements().setupKeyboardEvents().bindWindowActions().bindPaste();
    selection.followSelection(this);
    return this;
  }
  initElements(): this {
    field.describe(this);
    this.initTextarea();
    this.bindParagraphCreation().bindTab();
    bindUndo(this);
    this.createToolbar().bindButtons().bindModals().bindAnchorPreview();
    return this;
  }

  sourceViewActive(): boolean {
    return this.element.hasClass('source-view-active');
  }
  /** What is being edited: the element, or in the source view the text area. */
  getCurrentElement(): JQuery {
    return (this.sourceViewActive() && this.textarea) || this.element;
  }
  /** Lets the buttons follow the caret after a key. */
  bindSelection(_text = ''): this {
    this.checkSelection();
    return this;
  }
  formatHtml(html: string): string {
    return formatHtml(html, this.settings.formatterTabsize);
  }

  isEditable(): boolean {
    return !this.isPreview && !this.element.is('.is-readonly, .is-disabled');
  }
  readonly(): void {
    field.setState(this, 'is-readonly');
  }
  disable(): void {
    field.setState(this, 'is-disabled');
  }
  enable(): void {
    field.setState(this);
  }

  override get isInUse(): boolean {
    const isWriting = Boolean(this.container?.[0]?.contains(document.activeElement));
    return (
      isWriting ||
      this.sourceViewActive() ||
      Object.values(this.modals ?? {}).some((dialog) => dialog.hasClass('is-visible'))
    );
  }
  /** Builds the editor anew. The teardown comes first, since it gives the link settings their first values back. */
  override updated(given?: Given<EditorSettings>): this {
    const showHtmlView = this.textarea && this.sourceViewActive();
    const returnFocus = keepFocus();
    this.teardown().merge({ showHtmlView, ...given });
    this.init();
    returnFocus();
    return this;
  }
  /** Removes the toolbar, the dialogs, and the handlers that edit. */
  destroyToolbar(): void {
    this.off('.editing');
    this.insertions?.disconnect();
    toolbar.removeToolbar(this);
    dialogs.removeDialogs(this);
    this.insertions = this.pasteWrapper = this.pasteWrapperHtml = undefined;
    this.raise('destroy.toolbar.editor');
  }
  /** Leaves the element with its content, no longer editable. What was typed last is kept, and told. */
  override teardown(): this {
    if (!this.id) return super.teardown();
    this.id = undefined;
    if (this.sourceViewActive()) source.takeSource(this);
    sync.flushSync(this);
    this.destroyToolbar();
    this.sourceView?.remove();
    this.element.attr('contenteditable', 'false');
    super.teardown();
    this.sourceView = this.textarea = this.container = this.label = this.lineNumbers = undefined;
    this.selection = this.selectionRange = this.savedSelection = undefined;
    this.isPreview = this.isComposing = false;
    this.changes = this.changes.filter(({ takeBack }) => !takeBack);
    this.undone = this.undone.filter(({ repeat }) => !repeat);
    return this;
  }
}
