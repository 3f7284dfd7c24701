export interface PluginMapping {
  /** The name of the plugin. */
  readonly name: string;
  /** The markup that the plugin starts on; by default the class of the plugin's name. */
  readonly selector?: string;
  /** Does the row's work in place of the plugin. */
  readonly run?: (container: JQuery, name: string, selector: string) => void;
}

/**
 * The rows that `Initialize` walks. Each plugin adds its own row when it is loaded. A control imports those that
 * it creates, so they start before it and it finds them ready.
 */
export const PLUGIN_MAPPINGS: PluginMapping[] = [];
