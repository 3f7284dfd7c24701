/*
 * Tells whether a line type is a part, and looks up currencies in the base data. The lookups give
 * rows, so a key that is not found yields an empty list, not an error.
 */
import { isPartType } from '../common/constants';
import { ParseUtils } from '../common/utils/ParseUtils';
import { BaseDataDbService } from '../services/basedata/BaseDataDbService';

interface Currency {
  readonly CurrencyCODE: string | null;
}

/**
 * NOCASE lets keys match that differ only in the case of their letters.
 */
const CURRENCY_OF_AGREEMENT = 'SELECT CurrencyCODE FROM AgreementHeader WHERE PrimaryKey = ? COLLATE NOCASE';
/**
 * The joins drop a facility without a division; two facilities of one division give its currency
 * twice.
 */
const CURRENCY_OF_DIVISION = `
  SELECT Division.CurrencyCODE AS CurrencyCODE
    FROM ServiceFacility
    JOIN Facility ON Facility.PrimaryKey = ServiceFacility.FacilityID
    JOIN Division ON Division.PrimaryKey = Facility.DivisionID
    WHERE ServiceFacility.ServiceID = ? COLLATE NOCASE`;

export const ServiceLineUtils = {
  isMaterial: (lineType: unknown): boolean => isPartType(ParseUtils.parseInt(lineType)),
  getAgreementCurrencyCODE: (agreementHeaderId: string): Promise<readonly Currency[]> =>
    BaseDataDbService.query<Currency>(CURRENCY_OF_AGREEMENT, [agreementHeaderId]),
  /** Gives the currency of each division that has a facility which offers the service. */
  getDivisionCurrencyCODE: (serviceId: string): Promise<readonly Currency[]> =>
    BaseDataDbService.query<Currency>(CURRENCY_OF_DIVISION, [serviceId]),
};
