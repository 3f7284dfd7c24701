// The panel's element and the dialog's structure around its content.
import $ from 'jquery';
import { borrow, lend } from '../../overlays/lending';
import { nodesOf } from '../../overlays/modal/frame';
import type { ContextualActionPanel } from './ContextualActionPanel';

export const PANEL = '.contextual-action-panel';
type Content = NonNullable<ContextualActionPanel['settings']['content']>;

/** Makes a panel around the setting `content`, unless that is one. */
export function buildPanel(self: ContextualActionPanel): JQuery {
  const content = nodesOf(self.settings.content ?? '');
  if (content.is(PANEL)) return lendPanel(self, content.first());
  const panel = self.own($('<div class="contextual-action-panel">'));
  self.shownContent = self.settings.content;
  for (const place of panel)
    Object.assign(self.dialogState, { given: content, giveBackContent: lend(content, place) });
  return panel;
}
/** Shows a panel that is the page's, until `teardown`. */
export function lendPanel(self: ContextualActionPanel, panel: JQuery): JQuery {
  for (const each of panel) self.undo(borrow(each));
  return panel;
}

/** Puts the content into a dialog's body, until `teardown`. */
export function wrapContent(self: ContextualActionPanel): void {
  const { panel } = self;
  const body = $('<div class="modal-body">').append(panel.contents() as JQuery);
  const content = $('<div class="modal-content">').append(body).appendTo(panel);
  self.undo(() => void content.before(body.contents() as JQuery).remove());
}

/** Whether the panel has a content already. Looked up by its id, that may be the panel itself, which has taken the id over. */
export const hasContent = ({ panel, shownContent }: ContextualActionPanel, content: Content): boolean =>
  typeof content === 'string' ? content === shownContent : $(content).closest(panel).length > 0;
