import { dispatch } from '../common/dispatch/CommonDispatcher';

declare module '../common/dispatch/ActionData' {
  interface ActionData {
    /** The column of an open form that holds the key of a related record. */
    BROWSE_RELATED_ENTITIES: { columnId: string };
    OPEN_RELATED_ENTITY: { columnId: string };
    DELETE_RELATED_ENTITY: { columnId: string };
  }
}

/** The related records of a form. Its application listens, and knows where they are shown. */
export const BrowseControlService = {
  browseRelatedEntities: (columnId: string): void => dispatch('BROWSE_RELATED_ENTITIES', { columnId }),
  openRelatedEntity: (columnId: string): void => dispatch('OPEN_RELATED_ENTITY', { columnId }),
  deleteRelatedEntity: (columnId: string): void => dispatch('DELETE_RELATED_ENTITY', { columnId }),
};
