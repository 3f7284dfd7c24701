/*
 * Reads the codes of one group from the base data for a component, which renders again when they
 * arrive.
 */
import { useEffect, useState } from 'react';
import { LoggerUtils } from 'tavrin-common/common/device/LoggerUtils';
import type { EntityRecord } from 'tavrin-common/common/records/uploads';
import { BaseDataDbService } from 'tavrin-common/services/basedata/BaseDataDbService';

type Codes = readonly EntityRecord[];
/**
 * One shared array, so that renders without codes get the same reference.
 */
const NONE: Codes = [];

/** The codes of one group; none until they are read, and none when that fails. */
export function useCodes(groupId: string): Codes {
  const [codes, setCodes] = useState<{ groupId: string; list: Codes }>();
  useEffect(() => {
    let isShown = true;
    BaseDataDbService.fetchCodeGroupsFromDb([groupId]).then(
      (groups) => isShown && setCodes({ groupId, list: groups[groupId] ?? NONE }),
      (error: unknown) => LoggerUtils.error(`[codes - useCodes] ${groupId}: ${error}`),
    );
    return () => {
      isShown = false;
    };
  }, [groupId]);
  // After a change of group the state still holds the former group's list until the new read ends;
  // comparing the ids keeps it from being shown.
  return codes?.groupId === groupId ? codes.list : NONE;
}
