// The panel's element and the dialog's structure around its content.
import $ from 'jquery';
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
  return panel.append(typeof self.settings.content === 'string' ? content : lend(self, content));
}

/** Notes where the page's own elements stand and whether they show, to give them back so at `teardown`. */
export function lend(self: ContextualActionPanel, elements: JQuery): JQuery {
  for (const element of elements) {
    const putBack = rememberPlace(element);
    self.undo(() => void (putBack() || $(element).detach()));
  }
  for (const element of elements.filter('*'))
    self.setStyle(element, { display: element.style.display || null });
  self.setClass(elements.filter('*'), 'hidden is-hidden', false);
  reveal(elements);
  return elements;
}

/** Puts the content into a dialog's body, until `teardown`. */
export function wrapContent(self: ContextualActionPanel): void {
  const { panel } = self;
  const body = $('<div class="modal-body">').append(panel.contents() as JQuery);
  const content = $('<div class="modal-content">').append(body).appendTo(panel);
  self.undo(() => void content.before(body.contents() as JQuery).remove());
}

type Content = ContextualActionPanel['settings']['content'];

export function isSameContent(one: Content, other: Content): boolean {
  if (typeof one === 'string' || typeof other === 'string') return one === other;
  return $(one ?? [])[0] === $(other ?? [])[0];
}

/** Puts another content into the dialog's body. */
export function replaceContent(self: ContextualActionPanel, content: NonNullable<Content>): void {
  const body = self.panel.find('.modal-body').first();
  findComponentsOnElements(body.find('*'), 'destroy', [], true);
  const nodes = nodesOf(content);
  // The page's own elements go back to their places with the panel, and keep their handlers until then.
  body.contents().detach();
  body.append(typeof content === 'string' ? nodes : lend(self, nodes));
}
