import { text } from 'tavrin-common/ui/kit/text';
import { FilterBrowseListControl } from 'tavrin-common/ui/lists/online/FilterBrowseListControl';
import { TitleWithButtons } from '../base/kit/TitleWithButtons';
import { RouterAPI } from '../base/navigation/RouterAPI';

/** The online browse of the list that the path names. There is no form to fill, so a choice only closes its dialog. */
export function FilterBrowseScreen() {
  const [, , filterGroupId = ''] = RouterAPI.history.location.pathname.split('/');
  return (
    <>
      <header className="header">
        <TitleWithButtons
          title={text('Label_Search', 'Search')}
          detailView
          isForChildView
          onActionButtonClick={RouterAPI.backToPreviousPath}
        />
      </header>
      <main style={{ padding: 'var(--vosk-space-4)' }}>
        <FilterBrowseListControl filterGroupId={filterGroupId} />
      </main>
    </>
  );
}
