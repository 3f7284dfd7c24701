/*
 * Makes one model and one search for the menu entry and gives them to both the header and the
 * list, which meet only through these two objects.
 */
import 'tavrin-common/ui/detail/GenericBaseData.css';
import '../basedata/HomeContent.css';
import './GenericListContainer.css';
import { useModel } from 'tavrin-common/ui/kit/follow';
import type { ContainerProps } from '../containers';
import { GenericList } from './GenericList';
import { GenericListHeader, searchOfList } from './GenericListHeader';
import { GenericListModel } from './GenericListModel';

/** The screen of a start-menu entry that is a list of the server. */
export function GenericListContainer({ menu, onActionButtonClick }: ContainerProps) {
  const model = useModel(() => new GenericListModel(menu));
  // Comes second because it needs the model's filterGroupId, which is an empty string if the menu
  // entry has none.
  const search = useModel(() => searchOfList(model.filterGroupId));
  return (
    <>
      <GenericListHeader model={model} search={search} onActionButtonClick={onActionButtonClick} />
      <main id="maincontent" className="home-content">
        <GenericList model={model} isSearching={search.isOpen} />
      </main>
    </>
  );
}
