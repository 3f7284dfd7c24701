import type { AutomationAttributes } from '../../core/attributes';
import { escapeHTML } from '../../core/escape';
import { translate } from '../../locale/translate';
import type { UploadStatus } from './statusRow';

/** The texts. Those of the drop area and of the errors are markup, which is cleaned. */
export interface UploadTexts {
  textDropArea: string;
  /** Holds an element of the class "hyperlink" around the words that open the chooser. */
  textDropAreaWithBrowse: string;
  textBtnCancel: string;
  textBtnCloseError: string;
  textBtnRemove: string;
  errorAllowedTypes: string;
  errorMaxFileSize: string;
  /** "{n}" stands for `maxFiles`. */
  errorMaxFiles: string;
  errorMaxFilesInProcess: string;
}

export interface FileUploadAdvancedSettings extends Partial<UploadTexts> {
  isStandalone: boolean;
  standaloneClass: string;
  isDisabled: boolean;
  showBrowseButton: boolean;
  /** The allowed extensions, between blanks or "|"; "*" allows all. */
  allowedTypes: string;
  maxFiles: number;
  maxFilesInProcess: number;
  /** The greatest size in bytes; -1 for any. */
  maxFileSize: number;
  /** The name of the form field that holds the file. */
  fileName: string;
  /** Uploads one file, and tells the status how that goes. */
  send: ((formData: FormData, status: UploadStatus) => unknown) | null;
  /** The address to which files are posted without `send`; empty for the page's own. */
  url: string;
  attributes: AutomationAttributes;
}

export const FILEUPLOADADVANCED_DEFAULTS: FileUploadAdvancedSettings = {
  isStandalone: true,
  standaloneClass: 'standalone',
  isDisabled: false,
  showBrowseButton: true,
  allowedTypes: '*',
  maxFiles: 99_999,
  maxFilesInProcess: 99_999,
  maxFileSize: -1,
  fileName: 'myfile',
  send: null,
  url: '',
  attributes: null,
};

/** The texts of the settings, and those of the language where the settings have none. */
export function textsOf(given: FileUploadAdvancedSettings): UploadTexts {
  const error = (key: string): string =>
    `<em>${escapeHTML(translate('Error'))}</em>: ${escapeHTML(translate(key))}`;
  return {
    textDropArea: given.textDropArea || translate('TextDropArea'),
    textDropAreaWithBrowse: given.textDropAreaWithBrowse || translate('TextDropAreaWithBrowse'),
    textBtnCancel: given.textBtnCancel || translate('TextBtnCancel'),
    textBtnCloseError: given.textBtnCloseError || translate('TextBtnCloseError'),
    textBtnRemove: given.textBtnRemove || translate('TextBtnRemove'),
    errorAllowedTypes: given.errorAllowedTypes || error('ErrorAllowedTypes'),
    errorMaxFileSize: given.errorMaxFileSize || error('ErrorMaxFileSize'),
    errorMaxFiles: (given.errorMaxFiles || error('ErrorMaxFiles')).replace('{n}', String(given.maxFiles)),
    errorMaxFilesInProcess: given.errorMaxFilesInProcess || error('ErrorMaxFilesInProcess'),
  };
}
