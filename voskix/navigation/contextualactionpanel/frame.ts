// The panel's element and the dialog's structure around its content.
import $ from 'jquery';
import { UndoStack } from '../../core/UndoStack';
import { nodesOf, reveal } from '../../overlays/modal/frame';
import { rememberPlace } from '../../overlays/places';
import { findComponentsOnElements } from '../../page/findComponents';
import type { ContextualActionPanel } from './ContextualActionPanel';

export const PANEL = '.contextual-action-panel';

/** Makes a panel for the setting `content`, unless that is one. */
export function buildPanel(self: ContextualActionPanel): JQuery {
  const content = nodesOf(self.settings.content ?? '');
  if (content.is(PANEL)) return lend(self, content.first());
  const panel = self.own($('<div class="contextual-action-panel">'));
  return panel.append(typeof self.settings.content === 'string' ? content : lendInTurn(self, content));
}

/** Notes where the page's own elements stand and whether they show, to give them back so at `teardown`. */
export function lend(self: ContextualActionPanel, elements: JQuery, turn = new UndoStack()): JQuery {
  self.undo(() => turn.unwind());
  for (const element of elements) {
    const putBack = rememberPlace(element);
    turn.push(() => void (putBack() || $(element).detach()));
  }
  for (const element of elements.filter('*')) {
    turn.setStyle(element, 'display', element.style.display);
    for (const name of ['hidden', 'is-hidden']) turn.setClass(element, name, false);
  }
  reveal(elements);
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

type Content = ContextualActionPanel['settings']['content'];

/** Whether a panel shows a content already. Looked up by its id, that may be the panel itself, which has taken the id over. */
export function isShown({ panel }: ContextualActionPanel, content: Content, former: Content): boolean {
  if (typeof content === 'string' || typeof former === 'string') return content === former;
  return $(content ?? []).closest(panel).length > 0;
}

/** Puts another content into the dialog's body. */
export function replaceContent(self: ContextualActionPanel, content: NonNullable<Content>): void {
  const body = self.panel.find('.modal-body').first();
  // The page's own elements go back to their places, with their handlers and what was typed.
  self.turn.unwind();
  findComponentsOnElements(body.find('*'), 'destroy', [], true);
  body.empty();
  body.append(typeof content === 'string' ? nodesOf(content) : lendInTurn(self, nodesOf(content)));
}
