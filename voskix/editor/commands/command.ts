/** Runs an editing command of the document. One that the document does not know changes nothing. */
export const command = (name: string, value?: string): void =>
  void document.execCommand?.(name, false, value);

export const isCommandOn = (name: string): boolean => !!document.queryCommandState?.(name);

/** The commands that switch a look of the text on and off. */
export const TEXT_FORMATS = ['bold', 'italic', 'underline', 'strikethrough'] as const;
