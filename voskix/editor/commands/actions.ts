// What the toolbar's actions do.
import { isSafeUrl } from '../../core/addresses';
import type { Editor } from '../Editor';
import { wrapLooseText } from '../looseText';
import { pathInside } from '../selection';
import { command, isCommandOn, TEXT_FORMATS } from './command';
import { openDialog } from './dialogs';
import { changeBlocks, partLines, toggleList } from './lines';

/**
 * A map finds only the names put into it, so an action called "constructor" gives nothing, where a
 * plain object would give an inherited function.
 */
type Actions = ReadonlyMap<string, (editor: Editor) => void>;

const IN_VISUAL_VIEW: Actions = new Map(
  Object.entries({
    // The link at the selection has to be read into settings.anchor first, since the dialog fills
    // its fields from there when it opens.
    anchor(editor: Editor) {
      editor.restoreLinkSelection();
      openDialog(editor, 'url');
    },
    image: (editor: Editor) => openDialog(editor, 'image'),
    foreColor: (editor: Editor) => editor.execColorActions('foreColor'),
    backColor: (editor: Editor) => editor.execColorActions('backColor'),
    clearFormatting: (editor: Editor) => editor.clearFormatting(),
    source: (editor: Editor) => editor.toggleSource(),
    visual: (editor: Editor) => editor.toggleSource(),
  }),
);
const IN_SOURCE_VIEW: Actions = new Map(
  Object.entries({
    anchor: (editor: Editor) => openDialog(editor, 'url'),
    visual: (editor: Editor) => editor.toggleSource(),
  }),
);

/**
 * In the source view, an action without an entry goes to the text area. In the visual view the
 * name decides: "append-h2" becomes execFormatBlock('h2'), and a name that fits no case runs as a
 * command of the document.
 */
export function execAction(this: Editor, action: string): void {
  const isSource = this.sourceViewActive();
  const run = (isSource ? IN_SOURCE_VIEW : IN_VISUAL_VIEW).get(action);
  if (run) run(this);
  else if (isSource) this.insertTextAreaContent('', action);
  else if (action.startsWith('append-')) this.execFormatBlock(action.slice('append-'.length));
  else if (/^insert(?:un)?orderedlist$/i.test(action)) toggleList(this, action);
  else if (action.startsWith('justify')) changeBlocks(this, () => command(action));
  else {
    // The list and justify cases get this from partLines, within changeBlocks.
    wrapLooseText(this);
    command(action);
  }
  this.checkSelection();
}

const LIST_COMMANDS = { ul: 'insertunorderedlist', ol: 'insertorderedlist' };

/** Gives the block at the selection a tag, or makes it a paragraph again if it has that tag. */
export function execFormatBlock(this: Editor, tag: string): void {
  if (!this.selection) this.checkSelection();
  if (!this.getrange()) return;
  // The selection is read inside the callback, since partLines may have given the line a new block
  // by then.
  changeBlocks(this, () => formatBlock(this, tag));
  this.checkActiveButtons();
}

function formatBlock(editor: Editor, tag: string): void {
  const anchor = getSelection()?.anchorNode ?? null;
  const { el: block, tagName } = editor.getSelectionData(anchor);
  if (tag === 'blockquote' && block?.parentElement?.localName === 'blockquote') {
    command('outdent');
    return;
  }
  // These commands toggle, so only those that are on may run.
  for (const format of TEXT_FORMATS) if (isCommandOn(format)) command(format);
  if (block?.querySelector('font'))
    for (const color of ['foreColor', 'backColor']) command('removeFormat', color);
  for (const [list, toggle] of Object.entries(LIST_COMMANDS)) {
    // Looked up in each turn, because the toggle of the turn before may have replaced the items.
    const item = pathInside(editor, anchor?.parentElement ?? undefined).find((each) => each.matches('li'));
    // For an item of an "ol", the "ul" turn is skipped and the "ol" turn runs insertorderedlist,
    // which ends the list there.
    if (!block?.innerHTML.startsWith(`<${list}>`) && item?.parentElement?.localName !== list) continue;
    command(toggle);
    command('removeFormat');
    partLines(editor); // an item may have several
  }
  command('formatBlock', tagName === tag ? 'p' : tag);
}

export function insertImage(this: Editor, url: string): void {
  if (url.trim() && isSafeUrl(url) && this.getrange()) command('insertImage', url.trim());
}
