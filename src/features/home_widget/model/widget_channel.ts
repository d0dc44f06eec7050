/** Leads to the host's side of the home-screen widget. */
export const widgetChannel = "com.korvane.app/widget";
