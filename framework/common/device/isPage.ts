/** Whether a file begins as a web page does. A network's sign-in page may have come in place of a document. */
export async function isPage(file: Blob): Promise<boolean> {
  const start = await file.slice(0, 200).text();
  return start.trimStart().startsWith('<');
}
