import { ColorpickerEditor, DropdownEditor, MultiSelectEditor } from './editors/choices';
import { DateEditor, TimeEditor } from './editors/dates';
import { FileuploadEditor } from './editors/files';
import { LookupEditor } from './editors/lookup';
import { RichTextEditor } from './editors/rich';
import { AutocompleteEditor, InputEditor, SpinboxEditor, TextareaEditor } from './editors/text';
import { CheckboxEditor, FavoriteEditor } from './editors/toggles';
import './editors/editors.css';

/** The controls that edit a cell. A column names one as its `editor`; a grid that edits nothing loads none. */
export const editors = {
  Input: InputEditor,
  Textarea: TextareaEditor,
  Editor: RichTextEditor,
  Checkbox: CheckboxEditor,
  Colorpicker: ColorpickerEditor,
  MultiSelect: MultiSelectEditor,
  Dropdown: DropdownEditor,
  Date: DateEditor,
  Fileupload: FileuploadEditor,
  Time: TimeEditor,
  Lookup: LookupEditor,
  Autocomplete: AutocompleteEditor,
  Spinbox: SpinboxEditor,
  Favorite: FavoriteEditor,
};
