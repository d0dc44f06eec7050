import { useWatch } from "../state/react.tsx";
import { useBack } from "../widget/back.ts";
import { MyAdaptiveLayout } from "./adaptive_layout/my_adaptive_layout.tsx";
import { startLocation, useBrowserHistory } from "./browser_history.ts";
import { goRouterNotiferProvider, shownPage, useRouter } from "./go_router_notifer.ts";
import { PageStack } from "./page_stack.tsx";

/** The app's pages, as the router has them. */
export function RoutedPages() {
  const state = useWatch(goRouterNotiferProvider);
  const router = useRouter();
  useBack(() => router.back());
  useBrowserHistory(shownPage(state)?.location ?? startLocation());
  const { config, stacks, branch } = state;
  const { above = [] } = stacks;
  return (
    <>
      {branch && (
        <MyAdaptiveLayout
          shell={{
            currentIndex: config.branches.indexOf(branch),
            goBranch: (...move) => router.goBranch(...move),
          }}
          isMobile={config.isMobile}
          showProfiles={config.showProfiles}
        >
          {config.branches.map((name) => (
            <PageStack key={name} pages={stacks[name] ?? []} isHidden={name !== branch || above.length > 0} />
          ))}
        </MyAdaptiveLayout>
      )}
      <PageStack pages={above} isHidden={false} isAbove={branch !== null} />
    </>
  );
}
