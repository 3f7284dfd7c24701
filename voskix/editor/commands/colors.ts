// The colour of text, and the colour behind it.
import $ from 'jquery';
import { controlOf } from '../../core/Control';
import { Environment } from '../../core/Environment';
import type { ColorPicker } from '../../fields/colorpicker/ColorPicker';
import { decimal2rgb, rgb2hex } from '../../fields/colorpicker/palette';
import type { Editor } from '../Editor';
import { focusAt } from '../selection';
import { buttonOf } from '../toolbar/buttons';
import { command } from './command';

export type ColorAction = 'foreColor' | 'backColor';
export interface ColorState {
  cpBtn: JQuery;
  cpApi: ColorPicker | undefined;
  color: string;
}

/** The themes' own text and ground. An icon in such a colour might not be seen. */
const THEME_COLORS = ['transparent', '#1a1a1a', '#f0f0f0', '#ffffff', '#313236'];
const BLACK = 'rgb(0, 0, 0)';
/** The size that marks the selected text, since no command gives it a background without a span. */
const MARK_SIZE = '2';

function showColor(button: JQuery, color: string, iconColor = color): void {
  button.attr('data-value', color).children('.icon').css('color', iconColor);
}

export function checkColorButtonState(this: Editor, action: ColorAction): ColorState {
  const cpBtn = buttonOf(this, action);
  const cpApi = controlOf(cpBtn, 'colorpicker');
  let color = document.queryCommandValue?.(action) ?? '';
  if (!cpApi || color === BLACK) return { cpBtn, cpApi, color };
  const holder = getSelection()?.focusNode?.parentElement;
  if (action === 'backColor' && holder && Environment.browser.isFirefox())
    color = getComputedStyle(holder).backgroundColor;
  color = rgb2hex(decimal2rgb(color));
  showColor(cpBtn, color, THEME_COLORS.includes(color.toLowerCase()) ? '' : color);
  return { cpBtn, cpApi, color };
}

function setBackground(editor: Editor, color: string): void {
  // Without selected text, the mark would stay and shrink what is typed next.
  if (editor.getrange()?.collapsed === false) command('fontSize', MARK_SIZE);
  const range = editor.getrange();
  for (const font of editor.element.find('font').filter((_index, each) => !!range?.intersectsNode(each))) {
    const isMarked = font.getAttribute('size') === MARK_SIZE;
    if (isMarked) font.removeAttribute('size');
    // Written as "background", which the clean-up lets through on the way back from the source view.
    if (isMarked || !color) font.style.background = color;
    if (!font.getAttribute('style')) font.removeAttribute('style');
  }
  editor.scheduleSync();
}

/** Opens the list of colours, and applies the one that is chosen. */
export function execColorActions(this: Editor, action: ColorAction): void {
  const { cpBtn, cpApi } = this.checkColorButtonState(action);
  const place = this.saveSelection();
  cpBtn.off('selected.editor').on('selected.editor', (_event, item?: JQuery & { element?: HTMLElement }) => {
    const swatch = $(item?.element ?? item ?? []);
    if (!swatch.is('a')) return;
    cpBtn.off('selected.editor');
    const digits = (swatch.attr('data-value') ?? '').toLowerCase().replace('#', '');
    const color = digits && `#${digits}`;
    showColor(cpBtn, color);
    focusAt(this, place);
    if (action === 'backColor') setBackground(this, color);
    else if (color) command(action, color);
    else command('removeFormat', action);
    // The closing list hands the focus to its button.
    this.after(0, () => focusAt(this));
  });
  cpApi?.toggleList();
}
