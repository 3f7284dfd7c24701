/*
 * Runs the signature dialog in a browser page, with mocks in place of the upload. The first test
 * takes one customer signature through a tap, a drawn line, viewport changes, an interrupted exit,
 * a failed upload and a second one that succeeds, and each step builds on the state left by the
 * one before. The helpers draw at shares of the pad's width and look for ink at shares of the
 * uploaded picture's width, so the check does not depend on screen size.
 */
import 'voskix/css/index.css';
import { cleanup, render } from '@testing-library/react';
import type { Outcome } from 'tavrin-common/actions/announce';
import { SigninStore } from 'tavrin-common/stores/SigninStore';
import { afterEach, expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import type { GivenSignature } from '../signatureRecords';
import { SignatureDialog } from './SignatureDialog';

afterEach(cleanup);

const button = (name: string) => page.getByRole('button', { name });
const pad = page.getByRole('img', { name: 'Signature_Customer' });

/** Draws across the middle of the pad, from a quarter of its width to three quarters. */
async function drawLine(): Promise<void> {
  // Measured at the time of drawing, because the test changes the viewport first and the pad can
  // change size with it.
  const { width, height } = pad.element().getBoundingClientRect();
  const at = (share: number) => ({ x: width * share, y: height / 2 });
  await userEvent.dragAndDrop(pad, pad, { sourcePosition: at(0.25), targetPosition: at(0.75) });
}

/** Says for each share of the picture's width whether there is ink at half its height. */
async function inkAt(image: string, shares: readonly number[]): Promise<boolean[]> {
  // `atob` gives a string with one character per byte, so the character codes are the bytes of the
  // PNG.
  const picture = await createImageBitmap(
    new Blob([Uint8Array.from(atob(image), (byte) => byte.charCodeAt(0))]),
  );
  const pen = new OffscreenCanvas(picture.width, picture.height).getContext('2d');
  pen?.drawImage(picture, 0, 0);
  // Index 3 is the alpha of the one pixel read. The ground is transparent, so any value above 0 is
  // ink. In a picture of 720 by 420, share 0.3 reads the pixel at 216, 210.
  return shares.map((share) =>
    Boolean(pen?.getImageData(picture.width * share, picture.height / 2, 1, 1).data[3]),
  );
}

test('a signature needs a line, and outlives turning the device, Cancel and a failed save', async () => {
  await page.viewport(1024, 768);
  // Holds the resolver of the latest upload, so the test decides when that upload ends and with
  // what outcome.
  let end = (_: Outcome<string>): void => undefined;
  const upload = vi.fn(
    (_: GivenSignature) =>
      new Promise<Outcome<string>>((resolve) => {
        end = resolve;
      }),
  );
  const onClose = vi.fn();
  render(<SignatureDialog kind="customer" upload={upload} onClose={onClose} />);
  await expect.element(page.getByText('Enter the name of who signs.')).toBeInViewport();
  await expect.element(button('Button_Clear')).toBeInViewport({ ratio: 1 });
  await page.viewport(390, 844);
  await page.getByLabelText('Label_SignedBy').fill('Ines');
  // A tap adds a stroke, which enables Clear, but its points do not lie more than 6 units from the
  // first, so OK stays disabled.
  await pad.click({ position: { x: 20, y: 20 } });
  await expect.element(button('Button_Clear')).toBeEnabled();
  await expect.element(button('Button_Ok')).toBeDisabled();
  const place = () => pad.element().getBoundingClientRect().top;
  const before = place();
  await drawLine();
  await expect.element(button('Button_Ok')).toBeEnabled();
  // The prompt for a signature goes away once the line is drawn. The pad must not move then, or
  // the next stroke would land elsewhere.
  expect(place()).toBe(before);
  await page.viewport(844, 390);

  await userEvent.keyboard('{Escape}');
  await page.getByRole('button', { name: 'Cancel', exact: true }).click();
  // The upload is still pending when the second click comes, and the count further down proves
  // that it started nothing.
  await button('Button_Ok').dblClick();
  await vi.waitFor(() => expect(upload).toHaveBeenCalled());
  end({ ok: false, error: new DOMException('', 'QuotaExceededError') });
  await expect.element(page.getByText('There is no space left on this device.')).toBeVisible();
  expect(upload).toHaveBeenCalledTimes(1);
  await page.getByRole('alertdialog').getByRole('button').click();
  expect(onClose).not.toHaveBeenCalled();

  await button('Button_Ok').click();
  await vi.waitFor(() => expect(upload).toHaveBeenCalledTimes(2));
  end({ ok: true, result: 'stored' });
  await vi.waitFor(() => expect(onClose).toHaveBeenCalledWith('stored'));
  const [{ signer = '', image = '' } = {}] = upload.mock.lastCall ?? [];
  expect(signer).toBe('Ines');
  // The line runs from 0.25 to 0.75 and its round ends add less than 0.01, so 0.2 and 0.8 stay
  // empty.
  expect(await inkAt(image, [0.2, 0.3, 0.7, 0.8])).toEqual([false, true, true, false]);
});

test('a technician who has entered nothing closes his pad unasked', async () => {
  const user = { FirstName: 'Mara', Surname: 'Lind' };
  // Set before rendering, because the dialog reads the user's name during its first render.
  vi.spyOn(SigninStore, 'getCurrentUser').mockReturnValue({ user } as never);
  const onClose = vi.fn();
  render(<SignatureDialog kind="technician" upload={vi.fn()} onClose={onClose} />);
  await expect.element(page.getByLabelText('Label_SignedBy')).toHaveValue('Mara Lind');
  await button('Button_Cancel').click();
  expect(onClose).toHaveBeenCalledTimes(1);
});
