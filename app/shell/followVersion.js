// Stands in the page's markup. A new version of the app deletes the files of this one when it takes over, and that can happen at
// any moment of a start: the page before may have asked for it just when it was left.
if (navigator.serviceWorker?.controller)
  navigator.serviceWorker.addEventListener('controllerchange', () => location.reload());

// It may also happen before this script runs. Then the page's program is gone, and the new version's page names another.
addEventListener(
  'error',
  async ({ target }) => {
    if (!(target instanceof HTMLScriptElement)) return;
    const newest = await fetch('/');
    if (newest.ok && !(await newest.text()).includes(new URL(target.src).pathname)) location.reload();
  },
  true,
);
