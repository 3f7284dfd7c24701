import { zelk } from 'tavrin-common/core/zelk';

/**
 * Makes the function that takes these steps in their order. One that fails holds up no other, unless the server has gone.
 * The function then rejects, and takes the next time only what is left. Nothing is begun once another user has signed in.
 */
export function inSteps(steps: readonly (() => Promise<unknown>)[]): () => Promise<void> {
  const owner = zelk.auth.currentOwner();
  let left = steps;
  return async () => {
    const failures: unknown[] = [];
    const undone: (typeof steps)[number][] = [];
    for (const step of left) {
      if (zelk.auth.currentOwner() !== owner) return;
      if (failures.length && !zelk.isServerUsable()) undone.push(step);
      else
        await step().catch((error: unknown) => {
          failures.push(error);
          undone.push(step);
        });
    }
    left = undone;
    if (failures.length) throw failures[0];
  };
}
