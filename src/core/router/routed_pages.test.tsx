/*
 * Runs the router with stub pages to check that an error thrown while a page unmounts leaves the
 * user three ways on: retrying, going back, or opening another route. Each round opens the failing
 * page, leaves it, ends its animation and then takes one of the ways.
 */
import { act, fireEvent, screen } from "@testing-library/react";
import { useEffect } from "react";
import { afterAll, test, vi } from "vitest";
import { createDevice } from "../../../host/device/create_device.ts";
import { renderForTest } from "../../../testing/render_for_test.tsx";
import { startForTest } from "../../../testing/start_for_test.ts";
import { Preferences } from "../preferences/preferences.ts";
import { goBack } from "../widget/focus/back.ts";
import { activeBreakpointNotifierProvider } from "./adaptive_layout/active_breakpoint_notifier.ts";
import { goRouterNotiferProvider } from "./go_router_notifer.ts";
import { routePages } from "./route_pages.tsx";
import { RoutedPages } from "./routed_pages.tsx";

const device = createDevice();
afterAll(() => device.close());

const FailingAtTheEnd = () => {
  useEffect(
    () => () => {
      throw new Error("no way to end this");
    },
    [],
  );
  // The bare string makes the page's frame the element that `getByText` returns. `PageFrame`
  // ignores an `animationend` whose target is anything else.
  return "About Korvane";
};

test("a page that fails while it is taken down leaves a way on", async () => {
  vi.spyOn(console, "error").mockImplementation(() => {}); // React tells it, too
  vi.stubGlobal("requestIdleCallback", () => 0); // nothing is fetched in advance
  vi.stubGlobal("cancelIdleCallback", () => {});
  // With `View` already set, `LoadedPage` renders at once and never calls `load`.
  Object.assign(routePages.home, { View: () => "the first page" });
  Object.assign(routePages.settings, { View: () => "the settings" });
  Object.assign(routePages.logs, { View: () => "the logs" });
  Object.assign(routePages.about, { View: FailingAtTheEnd });
  const app = await startForTest(device.connect());
  // While either gate is open, `redirect` sends every other location to the intro or the login.
  for (const gate of [Preferences.introCompleted, Preferences.loggedIn]) await app.read(gate.notifier).update(true);
  // In the mobile layout "about" lies below the settings and has a transition, so going back
  // uncovers "the settings".
  app.read(activeBreakpointNotifierProvider.notifier).update("mobile");
  const router = app.read(goRouterNotiferProvider.notifier);
  renderForTest(app, <RoutedPages />);

  const waysOn: [goOn: () => void, page: string][] = [
    [() => fireEvent.click(screen.getByText("Try again")), "the settings"],
    [goBack, "the first page"],
    [() => router.go("logs"), "the logs"],
  ];
  for (const [goOn, page] of waysOn) {
    act(() => router.go("about"));
    const frame = screen.getByText("About Korvane");
    act(goBack);
    // The page that was left stays mounted until its transition ends; this event unmounts it and
    // so triggers the error.
    fireEvent.animationEnd(frame);
    screen.getByText("Error: no way to end this");
    act(goOn);
    screen.getByText(page);
  }
});
