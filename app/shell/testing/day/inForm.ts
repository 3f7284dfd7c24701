import type { Script } from 'node:vm';
import { Day } from './Day';
import { type DemoForm, fillIn } from './forms';
import { answerAll } from './hands';
import type { Language } from './typing';

/** Saves the open form, and sends what waits. False: the form has refused it. */
export async function saveForm(day: Day): Promise<boolean> {
  const { page, device } = day;
  await page.press('Save');
  const asked = await answerAll(page);
  await device.advance(2_000); // a saved form closes
  if (page.named('button', 'Save')) {
    day.note(`refused: ${asked}`);
    return false;
  }
  if (page.named('button', 'Upload')) await page.press('Upload');
  await day.pass(2);
  return true;
}

/** Opens one of the forms, another one for each seed, in either look and in either culture. `work` says what is wrong in the end. */
export async function inForm(
  seed: number,
  app: Script,
  forms: readonly DemoForm[],
  work: (day: Day, language: Language) => Promise<string | undefined>,
): Promise<void> {
  const form = forms[seed % forms.length] as DemoForm;
  const language = Math.floor(seed / forms.length) % 2 ? 'de-DE' : 'en-US';
  const day = await Day.begin(seed, app, {
    screen: 'tablet',
    isModern: seed % 2 === 0,
    language,
    features: form.features,
    prepare: (server) => fillIn(server, form),
  });
  try {
    day.note(`${form.name}, ${language}`);
    await form.open(day.page);
    const wrong = await work(day, language);
    if (wrong) throw new Error(wrong);
  } catch (error) {
    throw day.blame(String((error as Error).stack));
  }
}
