import ListItem from "@mui/material/ListItem";
import ListItemText from "@mui/material/ListItemText";
import { useWatch } from "../../../core/state/react.tsx";
import { installedAppsProvider } from "../data/installed_apps.ts";
import { AppIcon } from "./app_icon.tsx";
import { PackageName } from "./package_name.tsx";

/** Which app a package is; one that isn't installed has just its package name. */
export function AppInfo({ packageName }: { packageName: string }) {
  const name = useWatch(
    installedAppsProvider,
    ({ value = [] }) => value.find((app) => app.packageName === packageName)?.name,
  );
  return (
    // A remote control scrolls from one to the next.
    <ListItem disableGutters component="div" tabIndex={0} sx={{ gap: 2, py: 0.5, borderRadius: 2 }}>
      <AppIcon packageName={packageName} size={32} />
      <ListItemText
        primary={name === undefined ? <PackageName>{packageName}</PackageName> : <bdi>{name}</bdi>}
        secondary={name !== undefined && <PackageName>{packageName}</PackageName>}
        sx={{ overflowWrap: "anywhere" }}
      />
    </ListItem>
  );
}
