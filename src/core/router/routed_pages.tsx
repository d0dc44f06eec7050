import type { ReactNode } from "react";
import { useListen, useWatch } from "../state/react.tsx";
import { useBack } from "../widget/focus/back.ts";
import { MyAdaptiveLayout } from "./adaptive_layout/my_adaptive_layout.tsx";
import { startLocation, useBrowserHistory } from "./browser_history.ts";
import { BrokenPage, ErrorBoundary } from "./error_boundary.tsx";
import { goRouterNotiferProvider, shownPage, useRouter } from "./go_router_notifer.ts";
import { PageStack } from "./page_stack.tsx";
import { usePrefetch } from "./use_prefetch.ts";

interface Props {
  /** The traffic figures, which are shown at the bottom of a wide navigation rail. */
  sideBarStats?: ReactNode;
}

/** Renders the router's state: the shell with its branches, and the pages above it. */
export function RoutedPages({ sideBarStats }: Props) {
  const state = useWatch(goRouterNotiferProvider);
  const router = useRouter();
  useBack(() => router.back());
  const shown = shownPage(state);
  useBrowserHistory(shown?.location ?? startLocation());
  usePrefetch(state.config.routes, shown);
  const { config, stacks, branch } = state;
  const { above = [] } = stacks;
  return (
    <ErrorBoundary fallback={(error, retry) => <LostPages error={error} onRetry={retry} />}>
      {branch && (
        <div inert={above.length > 0} style={{ display: "contents" }}>
          <MyAdaptiveLayout
            shell={{ currentIndex: config.branches.indexOf(branch), goBranch: (...move) => router.goBranch(...move) }}
            isMobile={config.isMobile}
            showProfiles={config.showProfiles}
            sideBarStats={sideBarStats}
          >
            {config.branches.map((name) => (
              <PageStack
                key={name}
                pages={stacks[name] ?? []}
                isHidden={name !== branch}
                isCovered={above.length > 0}
              />
            ))}
          </MyAdaptiveLayout>
        </div>
      )}
      <PageStack pages={above} isAbove={branch !== null} />
    </ErrorBoundary>
  );
}

/** A page that fails while it is taken down takes its own boundary along, and all pages go. The next one brings them back. */
function LostPages(props: { error: unknown; onRetry: () => void }) {
  useListen(goRouterNotiferProvider, props.onRetry);
  return <BrokenPage {...props} />;
}
