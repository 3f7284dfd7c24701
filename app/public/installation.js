// Part of the service worker. Each file of an installation is checked against its checksum. One that does not fit may lie
// in the browser's own cache since a network's sign-in page answered for it, so it is asked for once more past that.
const worker = /** @type {any} */ (self);
const fetchAsAsked = self.fetch;

worker.fetch = async (/** @type {Request} */ request, /** @type {RequestInit} */ options) => {
  try {
    return await fetchAsAsked(request, options);
  } catch (error) {
    if (!request.integrity || !navigator.onLine) throw error;
    try {
      return await fetchAsAsked(new Request(request, { cache: 'reload' }), options);
    } catch {
      for (const page of await worker.clients.matchAll({ includeUncontrolled: true }))
        page.postMessage({ refusedFile: request.url });
      throw error;
    }
  }
};

// Pages of earlier versions ask a new one to take over while they are still loading, and would lose the files that they
// wait for. Only the browser knows when no page needs the old version.
worker.skipWaiting = async () => undefined;
