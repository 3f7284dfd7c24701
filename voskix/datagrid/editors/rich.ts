/*
 * Edits a cell's markup in a popover over that cell. On opening, the original value is cleaned,
 * put into the editable area and shown with its buttons. Ctrl+Enter only hides the popover and
 * moves on; the commit hangs on the hiding itself, so a popover that closes in another way commits
 * too.
 */
import $ from 'jquery';
import { isRTL } from '../../core/direction';
import { escapeHTML } from '../../core/escape';
import { cleanContent } from '../../editor/cleaning/tree';
import { Editor } from '../../editor/Editor';
import { Popover } from '../../overlays/tooltip/Tooltip';
import { keyOf } from '../editing/Edit';
import { FieldEditor } from './FieldEditor';

/**
 * Each group but the first gets a separator before it: header1, header2, separator, bold and so
 * on.
 */
const BUTTONS = [
  ['header1', 'header2'],
  ['bold', 'italic', 'underline'],
  ['foreColor'],
  ['justifyLeft', 'justifyCenter', 'justifyRight'],
].flatMap((group, at) => (at ? ['separator', ...group] : group));
/** How far the popover reaches above the cell's content, beyond that content's height. */
const RISE_PX = 35;

/** The editor of rich text, in a popover over its cell. */
export class RichTextEditor extends FieldEditor {
  static override readonly kind = 'editor';
  declare editorWidth: string;

  init(): void {
    const { container, grid, column } = this;
    const { width, ...given } = column.editorOptions ?? {};
    this.editorWidth = grid.setUnit(String(width ?? container.outerWidth() ?? ''));
    this.input = $('<div class="editor" data-init="false">').attr('aria-label', this.label);
    for (const area of this.input) area.innerHTML = cleanContent(String(this.originalValue ?? ''));
    const wrapper = this.add(
      $('<div class="editor-wrapper">').css('width', this.editorWidth).append(this.input),
    );
    this.undo(() => void container.removeAttr('style'));
    this.own(
      new Editor(this.input, {
        buttons: { editor: [...BUTTONS], source: [] },
        excludeButtons: { editor: [], source: [] },
        ...given,
      }),
    );
    const popover = this.openPopover(wrapper);
    this.listen(wrapper, 'keydown', (event) => {
      // Enter alone goes on to the text as usual. With Ctrl or Meta, the false below keeps the key
      // from adding a line and from reaching handlers further out.
      if (keyOf(event) !== 'Enter' || !(event.ctrlKey || event.metaKey)) return true;
      popover.hide();
      grid.setNextActiveCell(event);
      return false;
    });
  }
  /**
   * The offset lifts the popover over the cell: with an inline height of 40px, y is -40 - 35 =
   * -75. Without such a height it is -35.
   */
  private openPopover(content: JQuery): Popover {
    const popover = new Popover(this.container, {
      content,
      placement: 'bottom',
      placementOpts: {
        x: 0,
        y: -(Number.parseFloat(this.container[0]?.style.height ?? '') || 0) - RISE_PX,
        parent: this.td,
        parentXAlignment: isRTL() ? 'right' : 'left',
        strategies: ['flip', 'nudge', 'shrink'],
      },
      trigger: 'manual',
      tooltipElement: '#editor-popup',
      extraClass: 'editor-popup',
      initializeContent: false,
      onHidden: () => {
        // When the grid no longer has this editor as its open one, a hiding popover must neither
        // commit nor move the focus.
        if (this.grid.editor !== this) return;
        this.commit();
        this.focusCell();
      },
    });
    popover.show();
    const popup = popover.tooltip.attr({ role: 'dialog', 'aria-label': this.label });
    this.undo(() => {
      // This comes before the popup is removed, since the focus would be lost with the element
      // that holds it. A focus elsewhere on the page is left alone.
      if (popup.has(':focus').length) this.td[0]?.focus();
      popover.destroy();
      popup.remove();
    });
    return popover;
  }

  /**
   * Nothing to write: init has already filled the area with the cleaned value.
   */
  override write(): void {}
  override read(): string {
    return escapeHTML(this.input.html());
  }
  /**
   * Gives the bare markup, where read passes it through escapeHTML; the two results are not
   * interchangeable.
   */
  override snapshot(): string {
    return this.input.html();
  }
  override focus(): void {
    const [area] = this.input;
    if (!area) return;
    area.focus();
    // Selects the last block and collapses the selection to its end, so that typing goes on after
    // the text. An area without child elements is taken as a whole.
    getSelection()?.selectAllChildren(area.lastElementChild ?? area);
    getSelection()?.collapseToEnd();
  }
}
