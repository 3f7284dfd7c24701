import type { AutomationAttributes } from '../../core/attributes';
import { escapeHTML } from '../../core/escape';
import { type Entry, HANDLE, ITEM_ATTRIBUTES } from './entries';

/** The "data-action" of a button inside the list builder, or the button. */
type Button = string | JQuery;

export interface ListBuilderSettings {
  /** The items. Without any, those in the list view's markup serve. */
  dataset: Entry[];
  handle: string;
  btnAdd: Button;
  btnEdit: Button;
  btnDelete: Button;
  btnGoUp: Button;
  btnGoDown: Button;
  attributes: AutomationAttributes;
  template: string;
  /** The markup of an added item, and of the place where a dragged one will land. */
  templateNewItem: string;
  /** The content of an item after an edit. */
  templateItemContent: string;
}

const CONTENT = `${HANDLE}<div class="item-content"><p>{{text}}</p></div>`;
export const LISTBUILDER_DEFAULTS: ListBuilderSettings = {
  dataset: [],
  handle: '.handle',
  btnAdd: 'add',
  btnEdit: 'edit',
  btnDelete: 'delete',
  btnGoUp: 'goup',
  btnGoDown: 'godown',
  attributes: null,
  template: `<ul data-handle=".handle">{{#dataset}}{{#text}}<li${ITEM_ATTRIBUTES}>${CONTENT}</li>{{/text}}{{/dataset}}</ul>`,
  templateNewItem: `<li data-value="{{text}}" role="option">${CONTENT}</li>`,
  templateItemContent: '<p>{{text}}</p>',
};

export const withText = (template: string, text = ''): string =>
  template.replaceAll('{{text}}', () => escapeHTML(text));
