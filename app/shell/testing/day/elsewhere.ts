import { assignment } from 'tavrin-server/data/keys';
import type { Day } from './Day';
import type { Fault } from './faults';
import { answer, goHome, goTo, hurryBack, shownJobs, tapForm } from './hands';

const HELD_BACK_MS = 5_000;
const LOOKS = 6;
const LISTS = ['Time Log', 'Customers', 'Equipment'];

/** Opens a job on which nobody has worked, or a row of a list, and stays until the answers have come. */
async function goElsewhere(day: Day): Promise<void> {
  const { page, dice, device, jobs, lookedAt, server } = day;
  if (page.front !== page.body) return; // the answer is there already
  await hurryBack(page);
  await page.until('cards', () => shownJobs(page).length);
  const place = dice.pick([...LISTS, ...shownJobs(page).filter((job) => !jobs.has(job))]);
  day.note(`goes to ${place}`);
  if (typeof place === 'number') {
    lookedAt.add(place);
    await tapForm(page, place);
  } else {
    await goTo(page, place);
    await page.tap('row', () => page.all('[data-row] button')[0]);
  }

  const names = [...jobs].map((each) =>
    String(server.store.table('ServiceAssignment').get(assignment(each))?.Description),
  );
  for (let looks = 0; looks < LOOKS; looks++) {
    await device.advance(HELD_BACK_MS);
    if (page.front === page.body) continue;
    if (!names.some((name) => page.text().includes(name)))
      day.breaks(`Over ${place}, nobody knows which job this is about: ${page.text()}`);
    await answer(page);
  }
  await goHome(page);
}

/** The technician waits for no answer, and is elsewhere when it comes. */
export const ELSEWHERE = {
  'the technician is elsewhere by the time of the answer': {
    strike(day) {
      const { page } = day;
      const waits = page.inPlaceOfWaiting;
      page.inPlaceOfWaiting = () => goElsewhere(day);
      return () => {
        page.inPlaceOfWaiting = waits;
      };
    },
    async network({ device }, request, send) {
      const answered = await send(request);
      await device.wait(HELD_BACK_MS);
      return answered;
    },
  },
} satisfies Readonly<Record<string, Fault>>;
