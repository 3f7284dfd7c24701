const ADDRESS_LIFE_MS = 60_000;

/** An address of a file, which stays valid long enough for a slow device to read it. */
export function addressOf(blob: Blob): string {
  const address = URL.createObjectURL(blob);
  setTimeout(() => URL.revokeObjectURL(address), ADDRESS_LIFE_MS);
  return address;
}

/** Hands a file to the user, for the folder of downloads. */
export function saveFile(name: string, content: Blob): void {
  const link = document.createElement('a');
  link.href = addressOf(content);
  link.download = name;
  link.click();
}
