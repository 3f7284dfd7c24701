/*
 * Tests the drop area in a DOM, mostly with a `send` that only collects the statuses, so that a
 * test plays the server by calling `setCompleted` itself. The tests cover the limits, the
 * counting, resets, the focus, the events of the own sender and drops beside the area. The queries
 * go over the whole page, so the body is emptied after each test.
 */
import $ from 'jquery';
import { afterEach, expect, test, vi } from 'vitest';
import '../../locale/english';
import { FileUploadAdvanced, type FileUploadAdvancedSettings, type UploadStatus } from './FileUploadAdvanced';

/**
 * The name is also the content, so a file has as many bytes as its name has letters: "a.pdf" has
 * 5, "bb.pdf" 6.
 */
const filesOf = (...names: string[]): File[] => names.map((name) => new File([name], name));
const errors = (): string[] => Array.from($('.msg'), (message) => message.textContent);

function create(settings: Partial<FileUploadAdvancedSettings>) {
  const sent: UploadStatus[] = [];
  const upload = new FileUploadAdvanced($('<div>').appendTo('body'), {
    // The given settings come after this, so `send: null` brings the own sender back.
    send: (_, status) => sent.push(status),
    ...settings,
  });
  return { upload, sent };
}
afterEach(() => {
  $('body').destroy().empty();
  vi.restoreAllMocks();
});

// Too many files give one error for all of them, while wrong types and sizes give one each. The
// last case starts 3 files at a limit of 2, since only uploads that ran before the call count.
test.each([
  [{ allowedTypes: 'pdf | png' }, ['a.PDF', 'b.xpdf', 'pdf'], 1, 2],
  [{ maxFileSize: 5 }, ['a.pdf', 'bb.pdf'], 1, 1],
  [{ maxFiles: 1 }, ['a', 'b'], 0, 1],
  [{ maxFilesInProcess: 2 }, ['a', 'b', 'c'], 3, 0],
])('with %j, of %j there start %i, with %i errors', (settings, names, started, refused) => {
  const { upload, sent } = create(settings);
  upload.handleFileUpload(filesOf(...names));
  expect([sent.length, errors().length]).toEqual([started, refused]);
});

test('finished and running uploads count, also after "updated", until they are removed', () => {
  const { upload, sent } = create({ maxFiles: 2 });
  const remove = vi.fn();
  upload.handleFileUpload(filesOf('a', 'b'));
  upload.updated();
  sent[0]?.setCompleted({ remove });
  // One finished, one running and one new make 3, over the limit of 2. Removing the finished one
  // below makes room.
  upload.handleFileUpload(filesOf('c'));
  expect(errors()).toEqual(['Error: No more than 2 files are allowed']);
  $('.completed .action').trigger('click');
  upload.handleFileUpload(filesOf('c'));
  expect([errors(), sent.length, remove.mock.calls.length]).toEqual([[], 3, 1]);
});

test('a reset leaves only what is still being sent', () => {
  const { upload, sent } = create({ maxFiles: 2, allowedTypes: 'pdf' });
  const form = upload.element.wrap('<form>').parent()[0] as HTMLFormElement;
  upload.updated().handleFileUpload(filesOf('a.pdf', 'b.pdf'));
  sent[0]?.setCompleted();
  upload.showError('Broken');
  form.reset();
  // One running and one new just fit the limit of 2. New rows go right under the drop area, so
  // "c.pdf" comes first.
  upload.handleFileUpload(filesOf('c.pdf'));
  expect(
    $('.file-row .description')
      .get()
      .map((each) => each.textContent),
  ).toEqual(['c.pdf', 'b.pdf']);
});

test('after an upload, the focus is back on the drop area, where Enter removes nothing', () => {
  const { upload, sent } = create({});
  upload.handleFileUpload(filesOf('a'));
  expect(document.activeElement?.textContent).toBe('Cancel the upload');
  sent[0]?.setCompleted();
  expect(document.activeElement).toBe(upload.dropArea.find('input')[0]);
});

test.each([
  [201, 'filecompleteuploading'],
  [500, 'filefailed'],
  [0, 'filefailed'],
  ['cancel', 'fileaborted'],
])('the own sender: %s ends in "%s" alone', (answer, expected) => {
  const send = vi.spyOn(XMLHttpRequest.prototype, 'send').mockReturnValue();
  const { upload } = create({ send: null, fileName: 'photos[]' });
  const heard: string[] = [];
  upload.element.on('filecompleteuploading filefailed fileaborted', ({ type }) => void heard.push(type));
  upload.handleFileUpload(filesOf('a.jpg'));
  const request = send.mock.contexts[0] as XMLHttpRequest;
  if (answer === 'cancel') $('.action').trigger('click');
  else vi.spyOn(request, 'status', 'get').mockReturnValue(answer as number);
  // After a cancel this comes too late: the upload has ended, so no "filefailed" may follow.
  request.dispatchEvent(new ProgressEvent('loadend'));
  const form = send.mock.lastCall?.[0] as FormData;
  expect([heard, [...form.keys()]]).toEqual([[expected], ['photos[]']]);
});

test.each([false, true])(
  'a drop is taken unless the area is disabled (%s), and never opened',
  (isDisabled) => {
    const { upload, sent } = create({ isDisabled });
    const drop = (target: Element | undefined) =>
      target?.dispatchEvent(
        Object.assign(new Event('drop', { bubbles: true, cancelable: true }), {
          dataTransfer: { files: filesOf('a') },
        }),
      );
    // `dispatchEvent` gives false when the event was cancelled, which keeps the browser from
    // opening the file.
    expect([drop(upload.dropArea[0]), drop(document.body), sent.length]).toEqual([
      false,
      false,
      isDisabled ? 0 : 1,
    ]);
  },
);
