// The title as a menu of pages.
import $ from 'jquery';
import { controlOf } from '../../core/Control';
import '../../overlays/button/Button';
import '../../overlays/popupmenu/PopupMenu';
import type { Header } from './Header';

/** What "selected" hands over: a menu's link, or the record of a toolbar's item. */
export type Chosen = JQuery | { element: JQuery | HTMLElement };
/**
 * A jQuery object has no `element` property, so the `in` check tells the two forms apart; an
 * item's record may hold a bare element, which `$` wraps.
 */
export const elementOfChoice = (chosen: Chosen): JQuery => $('element' in chosen ? chosen.element : chosen);

const SAMPLE_PAGES = `<ul class="popupmenu">
  <li class="is-checked"><a href="#">Page One Title</a></li>
  <li><a href="#">Page Two Title</a></li>
  <li><a href="#">Page Three Title</a></li>
  <li class="is-disabled"><a href="#">Page Four Title</a></li>
  <li><a href="#">Page Five Title</a></li>
</ul>`;

/**
 * Wraps the heading in a button once. A second call finds the button and returns the same one, so
 * building again does not nest buttons.
 */
function buttonOf(header: Header): JQuery {
  const title = header.toolbarElem.children('.title');
  if (!title.find('.btn-menu').length)
    title.children('h1').wrap('<button id="header-menu" type="button" class="btn-menu">');
  return title.find('.btn-menu');
}

export function buildPopupmenu(this: Header): void {
  this.changeToolbar(() => {
    const button = buttonOf(this);
    // A running menu knows its own list, wherever that now stands; otherwise the list right after
    // the button is taken, and failing that the sample pages.
    const found = controlOf(button, 'popupmenu')?.menu ?? button.next('.popupmenu');
    const list = (found.length ? found : $(SAMPLE_PAGES).insertAfter(button)).addClass('is-selectable');
    const heading = button.children('h1');
    // Runs on the first build only. On a later one the heading may show a chosen page, and saving
    // that text would lose the title that removePopupmenu puts back.
    if (!this.titlePopup) {
      this.titleBeforeMenu = heading.text();
      // The first checked link wins, then the first link of the list. A list without links leaves
      // the heading as it was.
      const [shown] = [...list.find('.is-checked > a'), ...list.find('li > a')];
      heading.text(shown?.textContent ?? this.titleBeforeMenu);
    }
    button.button().popupmenu();
    [this.titlePopup, this.titlePopupMenu] = [button, list];
    this.element.addClass('has-popupmenu-title');

    // Drops the listener of an earlier build, so that one choice is not handled twice.
    this.off('.title-menu');
    this.listen(button, 'selected.title-menu', (_event, chosen: Chosen) => {
      const entry = elementOfChoice(chosen).not(button);
      if (entry.length) heading.text(entry.text());
    });
  });
}

export function removePopupmenu(this: Header): void {
  const { titlePopup: button, titlePopupMenu: list } = this;
  if (!button) return;
  this.changeToolbar(() => {
    controlOf(button, 'popupmenu')?.destroy();
    controlOf(button, 'button')?.destroy();
    list?.remove();
    // `before` moves the heading out of the button first; removing the button with the heading
    // still inside would take the title away too.
    button.before(button.children('h1').text(this.titleBeforeMenu)).remove();
    this.titlePopup = this.titlePopupMenu = undefined;
    this.element.removeClass('has-popupmenu-title');
  });
}
