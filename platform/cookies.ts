/** Deletes every cookie that the page can see; those of other sites and the server's own stay. */
export async function clearCookies(): Promise<void> {
  if ('cookieStore' in globalThis) {
    for (const { name } of await cookieStore.getAll()) if (name !== undefined) await cookieStore.delete(name);
    return;
  }
  for (const cookie of globalThis.document?.cookie.split('; ') ?? []) {
    // biome-ignore lint/suspicious/noDocumentCookie: this browser has no other way
    document.cookie = `${cookie.split('=')[0]}=; max-age=0; path=/`;
  }
}
