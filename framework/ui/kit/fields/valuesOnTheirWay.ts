import { askedIn } from '../../../common/dispatch/visits';

const coming = new Set<Promise<void>>();

/** Holds the form's Save back until a value has come that takes its time, such as the content of a chosen file. */
export async function awaitValue<T>(value: Promise<T>, take: (value: T) => void): Promise<void> {
  const isStillThere = askedIn('record');
  const taken = value.then((come) => {
    if (isStillThere()) take(come);
  });
  coming.add(taken);
  await taken.finally(() => coming.delete(taken));
}
export const areValuesComing = (): boolean => coming.size > 0;
/** Resolves once all have come, or one has failed, with whether they are there. Those of a record that was left are not. */
export const valuesHaveCome = (): Promise<boolean> =>
  Promise.all(coming).then(askedIn('record'), () => false);
