import { lazy, Suspense, useState } from "react";
import { useWatch } from "../../../../core/state/react.tsx";
import { profilesUpdateRunProvider } from "../../notifier/profiles_update_run_notifier.ts";

const ProfilesUpdatePill = lazy(() => import("./profiles_update_pill.tsx"));

/** Lies over every screen. The pill's code is loaded with the first update. */
export function ProfilesUpdatePillPlace() {
  const hasRun = useWatch(profilesUpdateRunProvider, (run) => run !== null);
  const [isNeeded, setNeeded] = useState(hasRun);
  if (hasRun && !isNeeded) setNeeded(true);
  return (
    isNeeded && (
      <Suspense>
        <ProfilesUpdatePill />
      </Suspense>
    )
  );
}
