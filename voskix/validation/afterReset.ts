// The key or click that has saved a record may end when its form shows the next one, which it says nothing about.

/** The form that was reset last, until the next key or press. */
let lastReset: EventTarget | null = null;
/** Whether a click is handled that is not the first of its kind, as the second half of a double click. */
let isRepeated = false;

window.addEventListener('reset', (event) => {
  if (!event.defaultPrevented) lastReset = event.target;
});
for (const type of ['keydown', 'mousedown'] as const)
  window.addEventListener(
    type,
    ({ detail }) => {
      if (detail < 2) lastReset = null;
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
export const isJustReset = (field: JQuery): boolean =>
  lastReset !== null && field.closest('form')[0] === lastReset;
/** Whether a form is sent by the second half of the double click that has saved the record before. */
export const isSentAgain = (form: JQuery): boolean => isRepeated && isJustReset(form);
