/*
 * Checks in a real browser how a file field and the text field that shows its name stay in step.
 * The create function puts the markup into a field, starts the control and notes the clicks and
 * changes on the file input. The tests then choose, clear or replace a file by mouse, keys or the
 * page's events, and compare the shown name with the files held. A script can't put a stored name
 * into a file input as its value, so that name comes in the value attribute.
 */
import $ from 'jquery';
import { afterEach, expect, test } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import '../../css/index.css';
import '../../locale/english';
import '../trackdirty/Trackdirty';
import { FileUpload } from './FileUpload';

/**
 * The class may stand on the input itself or on a label around it. The control has to find its
 * file input in both.
 */
const FORMS = {
  input: '<label for="photo">Photo</label><input id="photo" type="file" class="fileupload">',
  container: '<label class="fileupload">Photo <input name="photo" type="file"></label>',
};
/**
 * The handler returns false for a click, which in jQuery stops the default action, so no file
 * chooser opens and blocks the run. A change passes through.
 */
function create(markup: string) {
  const upload = new FileUpload($(`<div class="field">${markup}</div>`).appendTo('body').find('.fileupload'));
  const heard: string[] = [];
  upload.fileInput.on('click change', (event) => {
    heard.push(event.type);
    return event.type !== 'click'; // no chooser
  });
  return { upload, heard };
}
afterEach(() => void $('body').empty());

test.each(Object.entries(FORMS))(
  'on an %s: chooses once, shows the name and clears',
  async (_form, markup) => {
    const { upload, heard } = create(markup);
    const [input] = upload.fileInput as unknown as [HTMLInputElement];
    await userEvent.click(upload.svg[0] as HTMLElement);
    await userEvent.upload(input, new File(['x'], 'leak.jpg'));
    // The page's call to update must not wipe out the file that was just chosen.
    upload.updated();
    await expect.element(page.getByRole('textbox', { name: 'Photo' })).toHaveValue('leak.jpg');
    await userEvent.click(upload.svgClose[0] as HTMLElement);
    // One click from the icon, one change from the upload and one from clearing. A second click
    // would mean that the chooser opens twice.
    expect([heard, input.files?.length, upload.textInput.val()]).toEqual([
      ['click', 'change', 'change'],
      0,
      '',
    ]);
  },
);

test('in a label of its own it leaves the field before it alone', () => {
  // Both labels stand in one field, so taking its first label would hit the name's.
  create('<label>Name <input></label><label>Photo <input type="file" class="fileupload"></label>');
  expect($('label.audible')).toHaveLength(0);
});

test.each(['old.pdf', ''])('the next record has "%s" in place of the chosen file', async (name) => {
  const { upload } = create(FORMS.input);
  const [input] = upload.fileInput as unknown as [HTMLInputElement];
  await userEvent.upload(input, new File(['x'], 'leak.jpg'));
  // Even an empty name counts as the next record: the chosen file must go, or it would be sent
  // with the wrong one.
  upload.fileInput.attr('value', name).trigger('updated');
  expect([upload.textInput.val(), input.files?.length]).toEqual([name, 0]);
});

test('a new start leaves the chosen file, unless the page has written another name', async () => {
  const { upload } = create(FORMS.input.replace('type=', 'value="old.pdf" type='));
  const [input] = upload.fileInput as unknown as [HTMLInputElement];
  await userEvent.upload(input, new File(['x'], 'leak.jpg'));
  // The attribute began as old.pdf, so the first round brings nothing new and the file stays. The
  // second names the file already shown. Only next.pdf is new, and it drops the file.
  const shown = ['old.pdf', 'leak.jpg', 'next.pdf'].map((name) => {
    upload.fileInput.attr('value', name);
    upload.startAgain();
    return [upload.textInput.val(), input.files?.length];
  });
  expect(shown).toEqual([
    ['leak.jpg', 1],
    ['leak.jpg', 1],
    ['next.pdf', 0],
  ]);
});

test('the mark of a change does not stay for the next record', async () => {
  const { upload } = create(FORMS.input.replace('type=', 'data-trackdirty="true" type='));
  const input = upload.fileInput.trackdirty();
  await userEvent.upload(input[0] as HTMLElement, new File(['x'], 'leak.jpg'));
  // The mark is on the file input alone, not on the text field beside it.
  expect($('.dirty').get()).toEqual(input.get());
  input.attr('value', 'old.pdf').trigger('updated').trigger('resetdirty');
  expect($('.dirty').get()).toEqual([]);
});

test('Enter chooses and Backspace clears, but not in a read-only field', async () => {
  const { upload, heard } = create(FORMS.input.replace('type=', 'value="old.pdf" readonly type='));
  // Tab reaches the text field, but in a read-only field neither key may cause an event.
  await userEvent.keyboard('{Tab}{Enter}{Backspace}');
  expect([heard, upload.textInput.val()]).toEqual([[], 'old.pdf']);
  // Lifts the read-only state while the focus stays where it is, so no further Tab is needed.
  upload.enable();
  await userEvent.keyboard('{Enter}{Backspace}');
  expect([heard, upload.textInput.val()]).toEqual([['click', 'change'], '']);
});

test('a required file is checked in the field that is seen', async () => {
  const { upload } = create(FORMS.input.replace('type=', 'value="old.pdf" data-validate="required" type='));
  // Clears the stored name and leaves the field, which starts the check. The result may come
  // later, so it is polled.
  await userEvent.keyboard('{Tab}{Backspace}{Tab}');
  await expect.poll(() => upload.textInput.hasClass('error')).toBe(true);
});

test('a form asks for a required file once, and a stored one will do', () => {
  const { upload } = create(FORMS.input.replace('type=', 'data-validate="required" type='));
  // The call to wrap gives back the field and not the new form, hence the second parent.
  const form = upload.element.parent().wrap('<form data-validate-on="submit">').parent().validate();
  const found: unknown[] = [];
  // Adds two entries for each check: whether the form is valid and how many messages stand there.
  form.on('validated', (_event, isValid) => void found.push(isValid, $('.message-text').length));
  form.trigger('submit');
  upload.startAgain();
  found.push($('.message-text').length);
  upload.element.attr('value', 'old.pdf').trigger('updated');
  found.push($('.message-text').length);
  form.trigger('submit');
  // The first submit gives false and 1, the new start leaves that 1 message without doubling it,
  // the stored name brings it to 0, and the last submit gives true and 0.
  expect(found).toEqual([false, 1, 1, 0, true, 0]);
});
