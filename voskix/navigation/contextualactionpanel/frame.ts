// The panel's element and the dialog's structure around its content.
import $ from 'jquery';
import { UndoStack } from '../../core/UndoStack';
import { borrow } from '../../overlays/lending';
import { nodesOf } from '../../overlays/modal/frame';
import { findComponentsOnElements } from '../../page/findComponents';
import type { ContextualActionPanel } from './ContextualActionPanel';

export const PANEL = '.contextual-action-panel';
type Content = NonNullable<ContextualActionPanel['settings']['content']>;

/** Makes a panel for the setting `content`, unless that is one. */
export function buildPanel(self: ContextualActionPanel): JQuery {
  const content = nodesOf(self.settings.content ?? '');
  self.shownContent = self.settings.content;
  if (content.is(PANEL)) return lend(self, content.first());
  const panel = self.own($('<div class="contextual-action-panel">'));
  return panel.append(typeof self.settings.content === 'string' ? content : lendInTurn(self, content));
}

/** Lends the panel elements of the page, until `teardown` or the end of their turn. */
export function lend(self: ContextualActionPanel, elements: JQuery, turn = new UndoStack()): JQuery {
  self.undo(() => turn.unwind());
  for (const element of elements) turn.push(borrow(element));
  return elements;
}
/** Lends the panel its content, which goes back when another one takes its turn. */
function lendInTurn(self: ContextualActionPanel, content: JQuery): JQuery {
  self.turn = new UndoStack();
  return lend(self, content, self.turn);
}

/** Puts the content into a dialog's body, until `teardown`. */
export function wrapContent(self: ContextualActionPanel): void {
  const { panel } = self;
  const body = $('<div class="modal-body">').append(panel.contents() as JQuery);
  const content = $('<div class="modal-content">').append(body).appendTo(panel);
  self.undo(() => void content.before(body.contents() as JQuery).remove());
}

/** Whether the panel has a content already. Looked up by its id, that may be the panel itself, which has taken the id over. */
function hasContent({ panel, shownContent }: ContextualActionPanel, content: Content): boolean {
  return typeof content === 'string' ? content === shownContent : $(content).closest(panel).length > 0;
}

/** Brings the content of the present settings into the dialog's body. What is there already stays as it is. */
export function takeContent(self: ContextualActionPanel): void {
  const { content } = self.settings;
  if (!content || hasContent(self, content)) return;
  const body = self.panel.find('.modal-body').first();
  // The page's own elements go back to their places, with their handlers and what was typed.
  self.turn.unwind();
  findComponentsOnElements(body.find('*'), 'destroy', [], true);
  body.empty();
  body.append(typeof content === 'string' ? nodesOf(content) : lendInTurn(self, nodesOf(content)));
  self.shownContent = content;
}
