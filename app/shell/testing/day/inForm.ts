import type { Script } from 'node:vm';
import { Day } from './Day';
import { type DemoForm, fillIn } from './forms';
import { answerAll } from './hands';
import type { Language } from './typing';

async function pressSave({ page, device }: Day): Promise<boolean> {
  const button = page.named('button', 'Save');
  if (!button || !page.isReady(button)) return false; // a wrong row locks it
  await page.press('Save');
  await answerAll(page);
  await device.advance(2_000); // a saved form closes
  return !page.named('button', 'Save');
}

/** Saves the open form, and sends what waits. False: the form has refused it. */
export async function saveForm(day: Day, { save = pressSave }: DemoForm): Promise<boolean> {
  if (!(await save(day))) return false;
  if (day.page.named('button', 'Upload')) await day.page.press('Upload');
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
    isModern: turn % 2 === 0,
    language,
    features: form.features,
    prepare: (server) => fillIn(server, form),
  });
  try {
    day.note(`${form.name}, ${language}`);
    await form.open(day.page);
    const wrong = await work(day, form, language);
    if (wrong) throw new Error(wrong);
  } catch (error) {
    throw day.blame(String((error as Error).stack));
  }
}
