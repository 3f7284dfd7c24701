/*
 * Checks how the server's answers and the signatures on the device become sections, rows, titles
 * and the right to delete. One set of facts serves as the base, and each case overrides the part
 * that it is about. The time zone settings are a shared object, so the tests that compare times
 * set them first.
 */
import { DateUtils } from 'tavrin-common/common/dates/DateUtils';
import { regional } from 'tavrin-common/common/facts/regional';
import { expect, test } from 'vitest';
import { documentSections, type ListFacts } from './documentSections';

/**
 * The creator is in capitals and the user's address is not, so deletable rows also prove that case
 * is ignored.
 */
const item = (id: string, type = 'Captured Images', createdBy = 'MARA@example.com') => ({
  id,
  pid: id,
  createdTS: '',
  createdBy,
  attrs: { attr: [{ name: 'VOKL_DocType', value: type }] },
  resrs: { res: [{ url: '/a', filename: 'a b.png' }] },
});
const found = (...items: ReturnType<typeof item>[]) => ({
  items: { searchCount: `${items.length}`, item: items },
});

/**
 * Groups left out, such as captureImage, give "?", while equipmentDocument answers with no items
 * and gives an empty section. The item without a resource gets no row.
 */
const FACTS: ListFacts = {
  documentList: {
    workOrderOp: found(item('own'), item('office', undefined, 'office'), {
      ...item('empty'),
      resrs: { res: [] },
    }),
    equipmentDocument: found(),
    service: found({ ...item('service'), resrs: { res: [{ url: '/a', filename: null as never }] } }),
    customerSignature: found(item('customer', 'Customer Signature')),
    technicianSignature: found(item('technician', 'Technician Signature')),
  },
  idStatusMap: {},
  signatures: (['waiting', 'refused'] as const).map((standing) => ({
    ...{ guvIdentifier: standing, kind: 'technician', standing, reason: '' },
    ...{ signee: '', date: 1, comment: '', docType: 'Technician Signature' },
  })),
  refused: [],
  isOnline: true,
  handlesSignatures: true,
  maySignAgain: () => true,
  user: { EMail: 'mara@example.com' },
};

// "?" is a section that could not be read; "*" marks a signature, "-" what may be deleted.
test.each<[string, Partial<ListFacts>, string]>([
  ['online', {}, 'own-,office | ? |  | ? | service | customer* | refused*-,technician*-,waiting*-'],
  [
    'offline',
    { isOnline: false },
    'own,office | ? |  | ? | service | customer* | refused*-,technician*-,waiting*-',
  ],
  ['one signature of a kind', { handlesSignatures: false }, 'own-,office | ? |  | ? | service | refused*-'],
  [
    'nobody signed in',
    { user: undefined, maySignAgain: (kind) => kind === 'technician' },
    'own,office | ? |  | ? | service | refused*-,technician*,waiting*-',
  ],
])('%s', (_, facts, expected) => {
  // Turns each section into a short text: an own document that may be deleted becomes "own-".
  // Without a user the waiting signature keeps its "-", since its deletion does not depend on a
  // creator.
  const sections = documentSections({ ...FACTS, ...facts }).map(
    ({ rows }) =>
      rows?.map((row) => `${row.key}${row.signature ? '*' : ''}${row.canDelete ? '-' : ''}`).join() ?? '?',
  );
  expect(sections.join(' | ')).toBe(expected);
});

test('a signature has the time that its viewer shows, where the server names no zone too', () => {
  // At five and a half hours ahead of UTC, 08:00 becomes 13:30, hence the 1:30 below.
  Object.assign(regional, { serverTimeZone: 'Asia/Kolkata', useDeviceTimeZone: false });
  const time = '2026-05-13T08:00:00';
  const customerSignature = found({ ...item('own', 'Customer Signature'), ...{ lastChangedTS: time } });
  const sections = documentSections({ ...FACTS, documentList: { customerSignature } });
  const [row] = sections.find(({ heading }) => heading === 'Label_CustomerSignatures')?.rows ?? [];
  expect(row?.title).toBe(DateUtils.utcDateTimeToLocalDateTime(time, 6));
  // The line above would still hold if the conversion itself went wrong, as both sides use it;
  // this one pins the hour.
  expect(row?.title).toContain('1:30');
});

// Local time, epoch milliseconds, plain words and no label: the last falls back to the file's
// name, with its space kept.
test.each([
  ['13-05-2026 08:00:00', '05/13/2026 8:00 AM'],
  [String(Date.UTC(2026, 4, 13, 8)), '05/13/2026 8:00 AM'],
  ['Plan of hall 3', 'Plan of hall 3'],
  ['', 'a b.png'],
])('a document that is labelled "%s" is called "%s"', (value, title) => {
  Object.assign(regional, { serverTimeZone: 'UTC', useDeviceTimeZone: false });
  const attr = [{ name: 'VOKL_Label', value }];
  const captureImage = found({ ...item('own'), attrs: { attr } });
  const sections = documentSections({ ...FACTS, documentList: { captureImage } });
  // Looks for one match among the rows, because the signatures of the base facts are listed too.
  expect(sections.flatMap(({ rows }) => rows ?? [])).toContainEqual(expect.objectContaining({ title }));
});
