// An editor in a field, for the tests.
import $ from 'jquery';
import { controlOf } from '../../core/Control';
import type { Given } from '../../core/settings';
import '../../locale/english';
import { Editor, type EditorSettings } from '../Editor';

/** Makes an editor. "[" and "]" in the markup's texts are the ends of the selection. */
export function editorOf(html: string, settings?: Given<EditorSettings>): Editor {
  const field = $(
    `<div class="field"><span class="label">Report</span><div class="editor">${html}</div></div>`,
  );
  // The field has to stand in the document, since elements outside it take no focus, and
  // removeEditors looks for it there.
  $('<main>').append(field).appendTo('body');
  const editor = new Editor(field.children('.editor'), settings);
  // The opening sign is cut out before the closing one is looked for. "a[bc]d" gives 1 for the
  // start, then 3 in "abc]d", so "bc" is selected.
  const [start, end] = ['[', ']'].map((sign) => {
    const texts = editor.element.find('*').addBack().contents().get();
    const node = texts.find((each) => each instanceof Text && each.data.includes(sign));
    if (!(node instanceof Text)) return undefined;
    const offset = node.data.indexOf(sign);
    node.deleteData(offset, 1);
    return [node, offset] as const;
  });
  // Focusing can set a caret of its own, so the selection follows it. Without both signs none is
  // set.
  editor.element[0]?.focus();
  if (start && end) getSelection()?.setBaseAndExtent(...start, ...end);
  return editor;
}

export function removeEditors(): void {
  for (const element of $('.editor')) controlOf(element, 'editor')?.destroy();
  $('main').remove();
}
