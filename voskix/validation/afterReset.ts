// The key or click that has saved a record may end when its form shows the next one, which it says nothing about.

/** The forms that were reset since the last key or press. */
const justReset = new Set<unknown>();
/** Whether a click is handled that is not the first of its kind, as the second half of a double click. */
let isRepeated = false;

window.addEventListener('reset', (event) => {
  if (!event.defaultPrevented) justReset.add(event.target);
});
for (const type of ['keydown', 'mousedown'] as const)
  window.addEventListener(
    type,
    ({ detail }) => {
      if (detail < 2) justReset.clear();
    },
    true,
  );
window.addEventListener(
  'click',
  ({ detail }) => {
    isRepeated = detail > 1;
    setTimeout(() => {
      isRepeated = false;
    });
  },
  true,
);

/** Whether nobody has pressed anything since the form of a field was reset. */
export const isJustReset = (field: JQuery): boolean => justReset.has(field.closest('form')[0]);
/** Whether a form is sent by the second half of the double click that has saved the record before. */
export const isSentAgain = (form: JQuery): boolean => isRepeated && isJustReset(form);
