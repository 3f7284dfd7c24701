/** Draws the organisation's logo anew, so that it can be stored as text. Rejects when it cannot be had or read. */
export async function toPicture(source: string): Promise<string> {
  const image = new Image();
  image.crossOrigin = 'anonymous';
  image.src = source;
  await image.decode();
  const surface = document.createElement('canvas');
  surface.width = image.naturalWidth;
  surface.height = image.naturalHeight;
  surface.getContext('2d')?.drawImage(image, 0, 0);
  return surface.toDataURL('image/png');
}
