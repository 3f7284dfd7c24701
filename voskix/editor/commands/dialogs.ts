// The dialogs that ask for a link and for an image.
import $ from 'jquery';
import { addAttributes } from '../../core/attributes';
import { controlOf } from '../../core/Control';
import { Environment } from '../../core/Environment';
import { escapeHTML } from '../../core/escape';
import { Dropdown } from '../../fields/dropdown/Dropdown';
import { Locale } from '../../locale/Locale';
import { Modal } from '../../overlays/modal/Modal';
import { Validation } from '../../validation/Validation';
import type { Editor } from '../Editor';
import { targetNamed } from '../prepare';
import { focusAt } from '../selection';
import { buttonOf } from '../toolbar/buttons';
import { fixLinkFormat } from './linkValues';

export type DialogKind = 'url' | 'image';

// Registered when the module loads, under the name that the address field of the link dialog lists
// in data-validate. An empty value passes here, because the "required" rule beside it answers for
// that.
Validation.rules.linkAddress = {
  id: 'linkAddress',
  type: 'error',
  message: '',
  check(value) {
    // Translated at each check, so that the message follows the current locale.
    this.message = Locale.translate('LinkAddressValidation');
    return !String(value ?? '').trim() || fixLinkFormat(String(value)) !== '';
  },
};

const text = (key: string): string => escapeHTML(Locale.translate(key));

/** A field of the link dialog. */
export const linkField = (editor: Editor, name: 'url' | 'class' | 'target' | 'isclickable'): JQuery =>
  editor.modals?.url.find(`[name^="em-${name}-"]`).first() ?? $();

/**
 * The id serves as the name too, and linkField finds the link dialog's fields by the start of that
 * name. Without rules, the label gets no "required" class and the input no data-validate.
 */
const textField = (id: string, labelKey: string, value: string, rules = ''): string =>
  `<div class="field"><label for="${id}"${rules ? ' class="required"' : ''}>${text(labelKey)}</label>` +
  `<input id="${id}" name="${id}" type="text" autocapitalize="off" spellcheck="false" value="${escapeHTML(value ?? '')}"` +
  `${rules && ` inputmode="url" data-validate="${rules}"`}></div>`;

/**
 * A dialog that already stands in the page under this id is given back as it is, so new fields or
 * titles don't reach it.
 */
function drawDialog(editor: Editor, kind: DialogKind, titleKey: string, fields: string): JQuery {
  const id = `modal-${kind}-${editor.id}`;
  const standing = document.getElementById(id);
  if (standing) return $(standing);
  const dialog = $(
    `<div class="modal editor-modal-${kind}" id="${id}" data-init="false"><div class="modal-content">` +
      `<div class="modal-header"><h1 class="modal-title">${text(titleKey)}</h1></div>` +
      `<div class="modal-body${kind === 'image' ? ' no-scroll' : ''}">${fields}<div class="modal-buttonset">` +
      `<button type="button" class="btn-modal btn-cancel">${text('Cancel')}</button>` +
      `<button type="button" class="btn-modal-primary">${text('Insert')}</button></div></div></div></div>`,
  );
  const attributes = editor.getAutomationAttributes('-editor-modal');
  if (attributes) dialog.find('select').attr('data-options', JSON.stringify({ attributes }));
  // The index counts within each kind: in the link dialog the address is "input0" and the class
  // "input1", while the buttons are "button0" and "button1". The checkbox is left out, as it is no
  // text input.
  for (const [part, selector] of Object.entries({ input: 'input[type="text"]', button: 'button' }))
    for (const [index, each] of [...dialog.find(selector)].entries()) {
      // The label must be found by the old id, before addAttributes can change it.
      const label = dialog.find(`label[for="${each.id}"]`);
      addAttributes(each, editor, attributes, `${part}${index}`);
      label.attr('for', each.id); // one of the attributes may be a new id
    }
  return dialog.appendTo(document.body);
}

export function createURLModal(this: Editor): JQuery {
  const { anchor } = this.settings;
  const { targets = {}, defaultTargetText, target } = anchor;
  // Each option is a pair of value and shown text. A name without a translation is shown as it
  // stands.
  const options = Object.entries(targets).map(([name, value]) => [
    value,
    Locale.translate(name, { showAsUndefined: true }) ?? name,
  ]);
  // A default target that the settings don't name is offered under its own value.
  if (!targetNamed(targets, defaultTargetText)) options.push([target, target]);
  const [box, select] = [`em-isclickable-${this.id}`, `em-target-${this.id}`];
  const clickable =
    `<div class="field"><div class="check"><input type="checkbox" class="checkbox" id="${box}" name="${box}"${anchor.isClickable ? ' checked' : ''}>` +
    `<label for="${box}" class="checkbox-label">${text('Clickable')}</label></div></div>`;
  const fields = [
    textField(`em-url-${this.id}`, 'Url', anchor.url, 'required linkAddress'),
    anchor.showIsClickable ? clickable : '',
    textField(`em-class-${this.id}`, 'CssClass', anchor.class),
    `<div class="field"><label for="${select}" class="label">${text('Target')}</label>`,
    `<select id="${select}" name="${select}" class="dropdown">`,
    ...options.map(([value, name]) => `<option value="${escapeHTML(value)}">${escapeHTML(name)}</option>`),
    '</select></div>',
  ];
  return drawDialog(this, 'url', 'InsertLink', fields.join(''));
}

/**
 * Only "required" is checked in the dialog. Whether the address may be used is decided by
 * insertImage, which does nothing with one that isSafeUrl refuses.
 */
export function createImageModal(this: Editor): JQuery {
  return drawDialog(
    this,
    'image',
    'InsertImage',
    textField(`image-${this.id}`, 'Url', this.settings.image.url, 'required'),
  );
}

function showLinkValues(editor: Editor): void {
  const { anchor } = editor.settings;
  linkField(editor, 'url').val(anchor.url);
  linkField(editor, 'class').val(anchor.class);
  linkField(editor, 'isclickable').prop('checked', anchor.isClickable);
  const list = linkField(editor, 'target');
  // A link whose target the settings don't name keeps it, unless another one is chosen.
  const isOffered = list.children().is((_index, each) => each.getAttribute('value') === anchor.target);
  // The option stays in the list for later openings. The Option constructor takes plain text, so
  // nothing needs escaping here.
  if (anchor.target && !isOffered) list.append(new Option(anchor.target, anchor.target));
  // Setting a value by script fires no event, so "updated" is triggered by hand.
  list.val(anchor.target).trigger('updated');
}

/**
 * The selection must be back in the editor by now, since it decides whether a link is changed or a
 * new one made. In the source view no link is looked for, and createLink writes to the text area.
 */
function apply(editor: Editor, kind: DialogKind, input: JQuery): void {
  const link = !editor.sourceViewActive() && editor.findElementInSelection('a', editor.element[0]);
  if (kind === 'image') editor.insertImage(String(input.val()));
  else if (link) editor.updateCurrentLink(link);
  else editor.createLink(input);
}

function bindDialog(editor: Editor, kind: DialogKind, dialog: JQuery): void {
  const modal = new Modal(dialog, { noRefocus: false });
  // The editor opens the dialog itself, when it has read the link at the selection.
  modal.trigger.off(`click.${modal.uid}`);
  const input = dialog.find('input').first();
  // Events of the same name can bubble up from controls inside the dialog. Only those fired on the
  // dialog itself count.
  const on = (type: string, handler: (isCancelled: unknown) => void): void =>
    void dialog.on(
      `${type}.editor`,
      (event, given: unknown) => void (dialog.is(event.target) && handler(given)),
    );

  // drawDialog may have given back a standing dialog. Its older handlers would apply the input a
  // second time.
  dialog.off('.editor');
  on('beforeopen', () => {
    // Saved before the focus moves into the dialog. The close handler and createLink both go back
    // to this place.
    editor.savedSelection = editor.saveSelection();
    modal.oldActive = editor.getCurrentElement();
  });
  on('open', () => {
    // The fields are filled before the input is focused, so that the text selected below is the
    // new address.
    if (kind === 'url') showLinkValues(editor);
    modal.disableSubmit();
    // A focused field would bring up the keyboard over the dialog.
    if (kind === 'image' && Environment.features.touch) dialog.find('.btn-modal-primary')[0]?.focus();
    else input.trigger('focus').trigger('select');
  });
  on('beforeclose', () => {
    modal.settings.noRefocus = editor.isBtnOverflowedItem(
      buttonOf(editor, kind === 'url' ? 'anchor' : 'image'),
    );
  });
  on('close', (isCancelled) => {
    // This comes before apply, which works at the selection, and runs after a cancel too, so that
    // the place in the text is kept.
    focusAt(editor, editor.savedSelection);
    if (!isCancelled) apply(editor, kind, input);
  });
}

export function bindModals(this: Editor): Editor {
  // The modals must be set before the next line, because linkField searches in them.
  this.modals = { url: this.createURLModal(), image: this.createImageModal() };
  new Dropdown(linkField(this, 'target'));
  bindDialog(this, 'url', this.modals.url);
  bindDialog(this, 'image', this.modals.image);
  return this;
}

export function openDialog(editor: Editor, kind: DialogKind): void {
  controlOf(editor.modals?.[kind], 'modal')?.open();
}

export function removeDialogs(editor: Editor): void {
  // The dropdown goes first, while linkField can still find its select through editor.modals.
  controlOf(linkField(editor, 'target'), 'dropdown')?.destroy();
  for (const dialog of Object.values(editor.modals ?? {})) {
    // The handlers are taken off before the closing below. Otherwise the close handler would move
    // the selection and, unless told of a cancel, apply what the dialog holds.
    const modal = controlOf(dialog.off('.editor'), 'modal');
    if (modal) modal.settings.noRefocus = true;
    modal?.close();
    modal?.destroy();
    dialog.remove();
  }
  editor.modals = undefined;
}
