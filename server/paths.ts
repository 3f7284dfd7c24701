/** Paths that the demo servers answer; everything else is the app. */
export const SERVER_PATHS = /^\/(REST|kabro|gateway|developersts|_test|managed-config\.json)(?=[/?]|$)/;
