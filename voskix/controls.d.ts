/** Every control by the name of its plugin. A class that is not there yet counts as `any`. */
interface VoskControls {
  about: import('./overlays/About').About;
  busyindicator: import('./overlays/BusyIndicator').BusyIndicator;
  button: import('./overlays/Button').Button;
  buttonset: import('./overlays/ButtonSet').ButtonSet;
  icon: import('./overlays/icon/Icon').Icon;
  message: import('./overlays/Message').Message;
  modal: import('./overlays/Modal').Modal;
  notification: import('./overlays/Notification').Notification;
  notificationbadge: import('./overlays/notificationbadge/NotificationBadge').NotificationBadge;
  popdown: import('./overlays/Popdown').Popdown;
  popupmenu: import('./overlays/PopupMenu').PopupMenu;
  toast: import('./overlays/Toast').Toast;
  tooltip: import('./overlays/Tooltip').Tooltip;
  mask: import('./masks/maskinput/MaskInput').MaskInput;
  validate: import('./validation/Validator').Validator;
  arrange: import('./motion/arrange/Arrange').Arrange;
  drag: import('./motion/drag/Drag').Drag;
  place: import('./motion/place/Place').Place;
  virtualscroll: import('./motion/virtualscroll/VirtualScroll').VirtualScroll;
  hideFocus: import('./core/hidefocus/HideFocus').HideFocus;
  personalize: import('./themes/personalize/Personalize').Personalize;
  calendar: import('./dates/Calendar').Calendar;
  calendartoolbar: import('./dates/CalendarToolbar').CalendarToolbar;
  datepicker: import('./dates/DatePicker').DatePicker;
  monthview: import('./dates/MonthView').MonthView;
  timepicker: import('./dates/TimePicker').TimePicker;
  weekview: import('./dates/WeekView').WeekView;
  autocomplete: import('./fields/Autocomplete').Autocomplete;
  colorpicker: import('./fields/ColorPicker').ColorPicker;
  dropdown: import('./fields/Dropdown').Dropdown;
  fieldfilter: import('./fields/FieldFilter').FieldFilter;
  fieldoptions: import('./fields/FieldOptions').FieldOptions;
  fileupload: import('./fields/FileUpload').FileUpload;
  fileuploadadvanced: import('./fields/FileUploadAdvanced').FileUploadAdvanced;
  formcompact: import('./fields/FormCompact').FormCompact;
  listbuilder: import('./fields/ListBuilder').ListBuilder;
  multiselect: import('./fields/MultiSelect').MultiSelect;
  progress: import('./fields/Progress').Progress;
  searchfield: import('./fields/SearchField').SearchField;
  slider: import('./fields/Slider').Slider;
  spinbox: import('./fields/Spinbox').Spinbox;
  swaplist: import('./fields/SwapList').SwapList;
  tag: import('./fields/Tag').Tag;
  taglist: import('./fields/TagList').TagList;
  textarea: import('./fields/Textarea').Textarea;
  trackdirty: import('./fields/Trackdirty').Trackdirty;
  accordion: import('./navigation/Accordion').Accordion;
  actionsheet: import('./navigation/ActionSheet').ActionSheet;
  applicationmenu: import('./navigation/ApplicationMenu').ApplicationMenu;
  blockgrid: import('./navigation/Blockgrid').Blockgrid;
  breadcrumb: import('./navigation/Breadcrumb').Breadcrumb;
  cards: import('./navigation/Cards').Cards;
  circlepager: import('./navigation/CirclePager').CirclePager;
  contextualactionpanel: import('./navigation/ContextualActionPanel').ContextualActionPanel;
  expandablearea: import('./navigation/expandablearea/ExpandableArea').ExpandableArea;
  header: import('./navigation/Header').Header;
  hierarchy: import('./navigation/Hierarchy').Hierarchy;
  homepage: import('./navigation/Homepage').Homepage;
  hyperlink: import('./navigation/Hyperlink').Hyperlink;
  modulenav: import('./navigation/ModuleNav').ModuleNav;
  modulenavsettings: import('./navigation/ModuleNavSettings').ModuleNavSettings;
  modulenavswitcher: import('./navigation/ModuleNavSwitcher').ModuleNavSwitcher;
  pager: import('./navigation/Pager').Pager;
  splitter: import('./navigation/Splitter').Splitter;
  swipeaction: import('./navigation/SwipeAction').SwipeAction;
  toolbar: import('./navigation/Toolbar').Toolbar;
  toolbarflex: import('./navigation/ToolbarFlex').ToolbarFlex;
  toolbarflexitem: import('./navigation/ToolbarFlexItem').ToolbarFlexItem;
  emptymessage: import('./lists/EmptyMessage').EmptyMessage;
  listdetail: import('./lists/ListDetail').ListDetail;
  listview: import('./lists/ListView').ListView;
  multitabs: import('./lists/MultiTabs').MultiTabs;
  scrollaction: import('./lists/ScrollAction').ScrollAction;
  stepprocess: import('./lists/Stepprocess').Stepprocess;
  tabs: import('./lists/Tabs').Tabs;
  tree: import('./lists/Tree').Tree;
  wizard: import('./lists/Wizard').Wizard;
  datagrid: import('./datagrid/Datagrid').Datagrid;
  lookup: import('./datagrid/Lookup').Lookup;
  editor: import('./editor/Editor').Editor;
  fontpicker: import('./editor/FontPicker').FontPicker;
  chart: import('./charts/Chart').Chart;
  stepchart: import('./charts/StepChart').StepChart;
  treemap: import('./charts/Treemap').Treemap;
  popover: import('./overlays/Tooltip').Tooltip;
  toolbarsearchfield: import('./fields/SearchField').SearchField;
  verticaltabs: import('./lists/Tabs').Tabs;
}
type VoskPlugins<Q> = {
  [K in keyof VoskControls]: (settings?: import('./core/settings').Given<VoskControls[K]['settings']>) => Q;
};
interface JQuery<TElement = HTMLElement> extends VoskPlugins<JQuery<TElement>> {
  /** Plugins that are no controls; the file that defines one adds it here. */
  timer(callback: (() => void) | undefined, timeoutMs: number): import('./core/timer').TimerHandle;
  changeIcon(icon?: string): this;
  getIconName(): string | undefined;
  highlight(term: string): this;
  unhighlight(): this;
  animateOpen(settings?: import('./core/settings').Given<import('./core/animation').AnimationSettings>): this;
  animateClosed(
    settings?: import('./core/settings').Given<import('./core/animation').AnimationSettings>,
  ): this;
  isAnimating(): boolean;
  bindFirst(events: string, handler: (event: JQuery.TriggeredEvent, ...extra: never[]) => unknown): this;
  listEvents(): Record<string, import('./core/handlers').HandlerList> | undefined;
  enable(): this;
  disable(): this;
  readonly(): this;
  isHiddenAtBreakpoint(): boolean;
  debouncedResize(handler?: (event: JQuery.TriggeredEvent) => void): this;
  destroy(): this;
  closeChildren(): this;
  handleResize(): this;
  initialize(
    settings?: string | import('./core/settings').Given<import('./page/Initialize').InitializeSettings>,
  ): this;
}
interface JQueryStatic {
  actualChar: typeof import('./core/typedCharacter').actualChar;
  copyToClipboard: typeof import('./core/clipboard').copyToClipboard;
  createIcon: typeof import('./core/icons').createIcon;
  createIconElement: typeof import('./core/icons').createIconElement;
  createIconPath: typeof import('./core/icons').createIconPath;
  getBaseURL: typeof import('./core/base').getBaseURL;
  parseOptions: typeof import('./core/utils').utils.parseOptions;
  transitionEndName: typeof import('./core/animation').transitionEndName;
}
/** What a page may set before the library loads. */
declare var VoskConfig:
  | { readonly renderLoop?: { readonly noAutoStart?: boolean }; readonly nonce?: unknown }
  | undefined;
