// The kinds of element that a flex toolbar takes as its items.

export const buttonFilter = (element: Element): boolean =>
  !element.parentElement?.closest('.searchfield-wrapper, .toolbar-searchfield-wrapper');

export function hyperlinkFilter(element: Element): boolean {
  if (element.nodeName !== 'A') throw new Error('Unspecified error occured');
  return !element.parentElement?.closest('.popupmenu');
}

const PLAIN = ':not(.btn-menu):not(.btn-actions):not(.colorpicker-editor-button)';

/** The types with the elements that they take. The last row that takes an element gives its type. */
export const TOOLBAR_ELEMENTS = [
  { type: 'button', selector: `button${PLAIN}, input[type="button"]${PLAIN}`, filter: buttonFilter },
  { type: 'menubutton', selector: '.btn-menu' },
  { type: 'actionbutton', selector: '.btn-actions' },
  { type: 'colorpicker', selector: '.colorpicker-editor-button' },
  { type: 'hyperlink', selector: 'a[href]', filter: hyperlinkFilter },
  { type: 'checkbox', selector: 'input[type="checkbox"]' },
  { type: 'radio', selector: 'input[type="radio"]' },
  { type: 'searchfield', selector: '.searchfield' },
  { type: 'toolbarsearchfield', selector: '.toolbarsearchfield' },
] as const;
export type ItemType = (typeof TOOLBAR_ELEMENTS)[number]['type'];

type ComponentName = 'button' | 'popupmenu' | 'colorpicker' | 'hyperlink' | 'searchfield';
export type ItemComponent = VoskControls[ComponentName];

/** The control that an item of each type starts on its element. */
export const TOOLBAR_COMPONENT_APIS: Readonly<Partial<Record<ItemType, ComponentName>>> = {
  button: 'button',
  actionbutton: 'popupmenu',
  colorpicker: 'colorpicker',
  menubutton: 'popupmenu',
  hyperlink: 'hyperlink',
  searchfield: 'searchfield',
  toolbarsearchfield: 'searchfield',
};

export const findItemType = (element: Element): ItemType | undefined =>
  TOOLBAR_ELEMENTS.findLast(
    (row) => element.matches(row.selector) && (!('filter' in row) || row.filter(element)),
  )?.type;

export function getToolbarItemType(element: Element | undefined): ItemType {
  const type = element && findItemType(element);
  if (!type) throw new Error(`Element ${element} is not a valid Toolbar Item Type.`);
  return type;
}
