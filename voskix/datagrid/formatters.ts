import { Checkbox, Colorpicker, Dropdown, Favorite, MultiSelect } from './formatters/choices';
import { DateCell, Time } from './formatters/dates';
import { Alert, Badge, ClassRange, ProcessIndicator, Tag, TargetedAchievement } from './formatters/progress';
import {
  Expander,
  GroupFooterRow,
  GroupRow,
  RowReorder,
  SelectionCheckbox,
  SelectionRadio,
  Tree,
} from './formatters/rows';
import * as text from './formatters/text';
import './formatters/formatters.css';

/** The functions that turn a cell's value into markup. A column names one as its `formatter`. */
export const formatters = {
  ...text,
  Date: DateCell,
  Time,
  Checkbox,
  Favorite,
  Colorpicker,
  Dropdown,
  MultiSelect,
  SelectionCheckbox,
  SelectionRadio,
  RowReorder,
  Expander,
  Tree,
  GroupRow,
  GroupFooterRow,
  ClassRange,
  Tag,
  Badge,
  Alert,
  TargetedAchievement,
  ProcessIndicator,
};
