import { WebAPIExecutor } from './WebAPIExecutor';

/** A place in a plant where machines stand. */
export interface PlantSitePosition {
  readonly ModelSitePositionID: string;
  /** The position that this one lies in; null for one at the top. */
  readonly HigherPositionID: string | null;
  readonly Name: string;
  readonly ProductNo: string | null;
  readonly Description: string | null;
  readonly Status: string;
}

export const PlantSiteService = {
  getPlantSiteData: (modelSite: string): Promise<readonly PlantSitePosition[]> =>
    WebAPIExecutor.getList({ urlResource: '/ModelSite/GetPositions', data: { ModelSite: modelSite } }),
};
