import './MaterialContainer.css';
import { useEffect, useRef } from 'react';
import { EmptyStateIconTypes } from 'tavrin-common/common/constants';
import { MaterialStore } from 'tavrin-common/stores/MaterialStore';
import { listen, useModel, useStore } from 'tavrin-common/ui/kit/follow';
import { useLook } from 'tavrin-common/ui/kit/layout/UISwitcher';
import { BusyIndicator } from 'tavrin-common/ui/kit/notices/BusyIndicator';
import { EmptyStateComponent } from 'tavrin-common/ui/kit/notices/EmptyStateComponent';
import { text } from 'tavrin-common/ui/kit/text';
import { MaterialCartDisplay } from './cart/MaterialCartDisplay';
import { MaterialCartPreview } from './cart/MaterialCartPreview';
import { MaterialHeader } from './MaterialHeader';
import { MaterialModel } from './MaterialModel';
import { MaterialDetailsDialog } from './search/MaterialDetailsDialog';
import { MaterialSearchBar, SEARCH_INPUT_NAME } from './search/MaterialSearchBar';
import { MaterialSearchResult } from './search/MaterialSearchResult';
import { WarehouseDropdown } from './warehouses/WarehouseDropdown';

export interface MaterialContainerProps {
  serviceAssignmentId: string;
  /** The list to which the new lines belong. */
  filterGroupId: string;
  /** The cart has been written. These of its lines may be used at once; the others were ordered from elsewhere. */
  onSaved: (atHand: readonly string[]) => void;
  onLeave: () => void;
}

/** The tablet's screen for adding material to a job: search in the warehouses, cart, and one save for all lines. */
export function MaterialContainer({
  serviceAssignmentId,
  filterGroupId,
  onSaved,
  onLeave,
}: MaterialContainerProps) {
  const model = useModel(() => new MaterialModel(serviceAssignmentId, filterGroupId, onSaved));
  const { results, awaited } = useStore(MaterialStore, (store) => store);
  const { view, isAdding, isCartPreviewOpen, detailsFor } = model.state;
  const searchArea = useRef<HTMLDivElement>(null);

  useEffect(
    () =>
      listen(MaterialStore, {
        EMPTY_MESSAGE_RESET_MATERIAL_SEARCH: () => {
          const input = searchArea.current?.querySelector<HTMLInputElement>(`[name=${SEARCH_INPUT_NAME}]`);
          input?.focus();
          input?.select(); // other words take the place of those that have found nothing
        },
      }),
    [],
  );

  return (
    <>
      <MaterialHeader model={model} onLeave={onLeave} />
      <main className="material-screen">
        {/* The search stays as it is while the cart is looked at. */}
        <div ref={searchArea} hidden={view === 'cart'}>
          <div className="search-bar">
            <WarehouseDropdown />
            <MaterialSearchBar onSearch={(wanted) => void model.search(wanted)} />
          </div>
          {results ? (
            <MaterialSearchResult model={model} results={results} />
          ) : (
            <BeforeResults isSearching={awaited.size > 0} />
          )}
        </div>
        {view === 'cart' && <MaterialCartDisplay model={model} />}
        <BusyIndicator isActive={isAdding} overlay />
      </main>
      {isCartPreviewOpen && <MaterialCartPreview model={model} />}
      {detailsFor && <MaterialDetailsDialog model={model} lineType={detailsFor} />}
    </>
  );
}

function BeforeResults({ isSearching }: { isSearching: boolean }) {
  const isModern = useLook() === 'modern';
  const title = text('Label_EnterSearch', 'Enter a Search Query');
  if (isSearching) return <BusyIndicator text={text('Label_Loading', 'Loading')} />;
  if (!isModern)
    return (
      <section className="empty-state">
        <h2>{title}</h2>
      </section>
    );
  return (
    <EmptyStateComponent
      messageType={EmptyStateIconTypes.EmptySearchData}
      messageTitle={title}
      messageInfo={text('MessageBox_EnterKeywordsSearchForData', 'Enter keywords to search for data')}
    />
  );
}
