import type { Script } from 'node:vm';
import { Day } from './Day';
import { beginEdit, type DemoForm, fillIn, pressSave } from './forms';
import { sendJob } from './hands';
import type { Language } from './typing';

/** Saves the open form, and sends what waits. False: the form has refused it. */
export async function saveForm(day: Day, { job, save = pressSave }: DemoForm): Promise<boolean> {
  if (!(await save(day))) return false;
  if (job) await sendJob(day.page);
  else if (day.page.named('button', 'Send')) await day.page.press('Send');
  await day.pass(2);
  return true;
}

/** Opens one of the forms, another one for each seed, in either look and in either culture. `work` says what is wrong in the end. */
export async function inForm(
  seed: number,
  app: Script,
  forms: readonly DemoForm[],
  work: (day: Day, form: DemoForm, language: Language) => Promise<string | undefined>,
): Promise<void> {
  const place = seed % forms.length;
  const form = forms[place] as DemoForm;
  // Each round gives a form another look or culture.
  const turn = place + Math.floor(seed / forms.length);
  const language = turn & 2 ? 'de-DE' : 'en-US';
  const day = await Day.begin(seed, app, {
    screen: 'tablet',
    isModern: turn % 2 === 0 && !form.isClassic,
    language,
    features: form.features,
    prepare: (server) => fillIn(server, form),
  });
  try {
    day.note(`${form.name}, ${language}`);
    await form.open(day.page);
    await beginEdit(day.page, form);
    const wrong = await work(day, form, language);
    if (wrong) throw new Error(wrong);
  } catch (error) {
    throw day.blame(String((error as Error).stack));
  }
}
