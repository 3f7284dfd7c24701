/*
 * Runs the bar in jsdom with the real stores and follows a press of Save to its effect: an action
 * heard on `DetailActionStore`, or a call of `onSave` and the upload after it. The features and
 * the connection are set by the tests that depend on them.
 */
import '../testing/jsdom';
import { act, cleanup, fireEvent, render, screen } from '@testing-library/react';
import { afterEach, expect, test, vi } from 'vitest';
import { ViewTransactionActionCreator } from '../../actions/ViewTransactionActionCreator';
import { RowLinks, TableIDs } from '../../common/constants';
import { features } from '../../common/facts/features';
import { environment } from '../../core/environment';
import { DetailActionStore } from '../../stores/DetailActionStore';
import { listen } from '../kit/follow';
import { SaveSubmitButtonBar } from './SaveSubmitButtonBar';

afterEach(() => {
  cleanup();
  // Gives back the real `connectionType`, so that a faked "none" does not reach the next test.
  vi.restoreAllMocks();
});
/**
 * A string matches the whole name, so "Save" does not find "Save and Submit" while the dialog is
 * open.
 */
const press = (name: string) => fireEvent.click(screen.getByRole('button', { name }));

test('Save sends the action that the check box has chosen', () => {
  const heard: string[] = [];
  const stop = listen(DetailActionStore, {
    SAVE_AS_CACHE: () => heard.push('kept'),
    SAVE_AND_SUBMIT: () => heard.push('sent'),
  });
  render(<SaveSubmitButtonBar mainTableId={TableIDs.Opportunity} cacheStatus="CACHED" isSaveAsCacheShown />);
  press('Save');
  fireEvent.click(screen.getByLabelText('Save as draft'));
  press('Save');
  stop();
  expect(heard).toEqual(['kept', 'sent']);
});

// The third value also sets the connection. The time log is tested on wifi, so that its own reason
// shows; the other two rows have no network and differ in whether the box is ticked.
test.each([
  ['in the time log', 'ServiceAssignmentReportedTime', true, 'Save as draft', false, /in the job/],
  ['of hours offline', 'ServiceAssignmentReportedTime', false, 'Save as draft', false, /only online/],
  ['of what is sent later', 'Opportunity', false, 'Keep on this device for now', true, /To be sent once/],
] as const)(
  'below a box that nobody can change stands why: %s',
  (_, table, isTimeLogSummaryScreen, name, checked, description) => {
    features.list = [{ FeatureID: 'EditEditableTimeSummaryScreen', Enabled: true }];
    vi.spyOn(environment, 'connectionType').mockReturnValue(isTimeLogSummaryScreen ? 'wifi' : 'none');
    const screenOf = { mainTableId: TableIDs[table], isTimeLogSummaryScreen };
    render(<SaveSubmitButtonBar {...screenOf} isSaveAsCacheShown />);
    const box = screen.getByRole('checkbox', { name, description });
    expect(box).toMatchObject({ disabled: true, checked });
  },
);

test.each([true, false])(
  'an upload follows the save, and only one that has written: %s',
  async (isWritten) => {
    features.list = [{ FeatureID: 'AllowTechEditCacheInTransactionManager', Enabled: true }];
    const upload = vi.spyOn(ViewTransactionActionCreator, 'uploadCacheTransactionsPerAssignment');
    upload.mockResolvedValue({ ok: true, result: [] });
    // Replaced once `onSave` runs, so that the test decides when the save ends.
    let endSave = (): void => undefined;
    const onSave = () =>
      new Promise<boolean>((resolve) => {
        endSave = () => resolve(isWritten);
      });
    const rowLink = RowLinks.multipleServiceErrorReportUpdate;
    render(<SaveSubmitButtonBar isFromTransaction rowLink={rowLink} primaryKey="JOB" onSave={onSave} />);
    press('Save');
    await act(async () => press('Save and Submit'));
    // The save is still pending here, and the upload must wait for its answer. With `false` it
    // must not start at all.
    expect(upload).not.toHaveBeenCalled();
    await act(async () => endSave());
    expect(upload.mock.calls).toEqual(isWritten ? [['JOB']] : []);
  },
);
