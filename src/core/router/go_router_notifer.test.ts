/*
 * Checks which page the router shows, which pages it keeps below, and which profile links it
 * offers for import. Each test starts the app's providers on a simulated device, sets the gates
 * and the layout, then navigates directly or lets the device open a link. The stubbed bottom sheet
 * records the offers instead of showing them. The container and the recorded offers are renewed
 * for each test, while the device is shared.
 */
import { afterAll, afterEach, beforeEach, expect, test, vi } from "vitest";
import { createDevice } from "../../../host/device/create_device.ts";
import { startForTest } from "../../../testing/start_for_test.ts";
import { stub } from "../../../testing/stub.ts";
import { hasAnyProfileProvider } from "../../features/profile/data/active_profile.ts";
import { Preferences } from "../preferences/preferences.ts";
import type { ProviderContainer } from "../state/container.ts";
import { activeBreakpointNotifierProvider } from "./adaptive_layout/active_breakpoint_notifier.ts";
import type { Breakpoints } from "./adaptive_layout/breakpoint.ts";
import { bottomSheetsNotifierProvider } from "./bottom_sheets/bottom_sheets_notifier.ts";
import { goRouterNotiferProvider, shownPage } from "./go_router_notifer.ts";
import { overlaysProvider } from "./overlays.ts";

const device = createDevice();
afterAll(() => device.close());

const offered = vi.fn();
let app: ProviderContainer;
/**
 * What the stubbed provider returns. Tests that need another value assign it before they first
 * read the router, and a promise stands for profiles that are still loading.
 */
let hasAnyProfile: boolean | Promise<boolean>;

beforeEach(async () => {
  offered.mockClear();
  hasAnyProfile = true;
  app = await startForTest(device.connect(), [
    stub(hasAnyProfileProvider, () => hasAnyProfile),
    stub(bottomSheetsNotifierProvider, () => ({ showAddProfile: offered })),
  ]);
});

afterEach(() => app.dispose());

const pass = async ({ intro, login }: { intro: boolean; login: boolean }) => {
  await app.read(Preferences.introCompleted.notifier).update(intro);
  await app.read(Preferences.loggedIn.notifier).update(login);
};
const resizeTo = (layout: Breakpoints) => app.read(activeBreakpointNotifierProvider.notifier).update(layout);
const router = () => app.read(goRouterNotiferProvider.notifier);
const location = () => shownPage(app.read(goRouterNotiferProvider))?.location;
/**
 * Names the pages from the bottom up: the shown branch's stack, then the pages above the shell. At
 * a gate there is no branch, so only the gate itself is listed.
 */
const pages = () => {
  const { stacks, branch } = app.read(goRouterNotiferProvider);
  return [...(branch ? (stacks[branch] ?? []) : []), ...(stacks.above ?? [])].map(({ route }) => route.name);
};
/** What the user is asked to import, once the pages are drawn. */
const offers = async () => {
  // The router offers a profile from a timer of its own. This timer is set later with the same
  // delay, so it fires after that one.
  await new Promise((resolve) => setTimeout(resolve));
  return offered.mock.calls.map(([{ url }]) => url);
};

const importLink = "korvane://import/https://sub.example/a";
const spikyLink = "clash://install-config?url=https%3A%2F%2Fsub.example%2Fa%3Fb%3D1%26c%3D2&name=my list#x+y";
/**
 * The spiky link as a query value: its `%3A` becomes `%253A`, `&` becomes `%26`, the space `%20`,
 * `#` becomes `%23` and `+` becomes `%2B`. Decoding the query once gives the link back unchanged.
 */
const spikyIntro =
  "/intro?url=clash://install-config?url=https%253A%252F%252Fsub.example%252Fa%253Fb%253D1%2526c%253D2%26name=my%20list%23x%2By";

interface Case {
  readonly passed?: "nothing" | "the intro" | "all gates";
  readonly layout?: Breakpoints;
  readonly profiles?: boolean | "still loading";
  readonly from: string;
  readonly to: string;
  /** The link of the profile that the user is then asked to import. */
  readonly offer?: string;
}

// The rows with nested `/settings?url=` test the limit of five redirects. Three levels unwrap to
// the innermost `/settings`, but five use up the limit, so the router goes to `/home` instead of
// the `/intro` or `/login` that is left.
test.each<Case>([
  // Before the intro is done, a link waits there.
  { passed: "nothing", from: "/", to: "/intro" },
  { passed: "nothing", from: "/home/proxies", to: "/intro" },
  { passed: "nothing", from: importLink, to: `/intro?url=${importLink}` },
  { passed: "nothing", from: spikyLink, to: spikyIntro },
  // Nothing gets past the login.
  { passed: "the intro", from: "/settings", to: "/login" },
  { passed: "the intro", from: "/intro", to: "/login" },
  { passed: "the intro", from: importLink, to: "/login" },
  { passed: "the intro", from: "/login", to: "/login" },
  // Behind the gates.
  { from: "/", to: "/home" },
  { from: "/login", to: "/home" },
  { from: "/intro", to: "/home" },
  { from: "/intro?url=korvane:///settings", to: "/home" },
  { from: `/intro?url=${importLink}`, to: "/home", offer: importLink },
  { from: spikyIntro, to: "/home", offer: spikyLink },
  { from: "/settings/dns-options", to: "/settings/dns-options" },
  { from: "/larkfell-account", to: "/larkfell-account" },
  { from: "/home/profile-details/a%2Fb", to: "/home/profile-details/a%2Fb" },
  // Links that bring a profile, whatever their host.
  { from: importLink, to: "/home", offer: importLink },
  { from: "v2rayng://import/vmess://e30=", to: "/home", offer: "v2rayng://import/vmess://e30=" },
  { from: spikyLink, to: "/home", offer: spikyLink },
  { from: "/home?url=https://sub.example/a", to: "/home", offer: "https://sub.example/a" },
  // Other links are places in the app.
  { from: "korvane://widget/proxies", to: "/home/proxies" },
  { from: "korvane://widget/toggle/ipv6/on", to: "/home" },
  { from: "korvane:///settings/routing-options?routeRule=W%2B%3D", to: "/settings/routing-options?routeRule=W%2B=" },
  { from: "korvane://settings/general", to: "/home" },
  { from: "korvane:////other.example/home", to: "/home" },
  { from: "/settings?url=/settings?url=/settings?url=/settings", to: "/settings" },
  { from: `${"/settings?url=".repeat(5)}/intro`, to: "/home" },
  { from: `${"/settings?url=".repeat(5)}/login`, to: "/home" },
  // Places that not every layout has.
  { from: "/nowhere", to: "/home" },
  { from: "/profiles", to: "/home" },
  { from: "/logs", to: "/home" },
  { layout: "tablet", from: "/logs", to: "/logs" },
  { layout: "tablet", from: "/settings/logs", to: "/home" },
  { layout: "desktop", from: "/profiles/profile-details/1", to: "/profiles/profile-details/1" },
  { layout: "desktop", profiles: false, from: "/profiles", to: "/home" },
  { profiles: false, from: "/settings/chain-options", to: "/settings" },
  { profiles: "still loading", from: "/settings/chain-options", to: "/settings/chain-options" },
])("past $passed, on $layout with profiles $profiles: $from leads to $to", async ({ from, to, offer, ...given }) => {
  const { passed = "all gates", layout = "mobile", profiles = true } = given;
  // The promise never settles, so the provider has no value yet. That must not count as having no
  // profile: `/settings/chain-options` stays open here, but leads to `/settings` when the value is
  // false.
  hasAnyProfile = profiles === "still loading" ? new Promise(() => {}) : profiles;
  await pass({ intro: passed !== "nothing", login: passed === "all gates" });
  resizeTo(layout);
  router().open(from);
  expect(location()).toBe(to);
  expect(await offers()).toEqual(offer ? [offer] : []);
});

// The link arrives while the layout is unknown, so the router can only remember it. The first
// layout turns it into the intro's `url` parameter, and passing the intro turns that into an
// offer.
test("a link from outside waits for the intro, and for the layout, and is offered each time that it is opened", async () => {
  await pass({ intro: false, login: true });
  device.user.opensLink(importLink);
  expect(router()).toBeTruthy(); // the app starts
  expect(await offers()).toEqual([]);
  resizeTo("mobile");
  expect(location()).toBe(`/intro?url=${importLink}`);
  // A new layout rebuilds the shown page from its route name and parameters, so the waiting link
  // has to survive this step too.
  resizeTo("tablet");
  await pass({ intro: true, login: true });
  expect(location()).toBe("/home");
  expect(await offers()).toEqual([importLink]);
  device.user.opensLink(importLink);
  await vi.waitFor(async () => expect(await offers()).toEqual([importLink, importLink]));
});

test.each([
  ["mobile", false],
  ["tablet", true], // where the page only goes out of sight
] as const)(
  "on a %s, an editor over a profile's page stays open when a link leads home: %s",
  async (layout, isOpen) => {
    await pass({ intro: true, login: true });
    resizeTo(layout);
    router().go("profileDetails", { id: "1" });
    const overlays = app.read(overlaysProvider);
    overlays.all.subscribe();
    void overlays.show(
      () => null,
      () => null,
    );
    // Comes in through the device because only links from outside close dialogs; a direct `open`
    // would leave them alone. On mobile the profile's page is in the home stack, which the link
    // replaces. On a tablet it is in the profiles branch, which keeps its stack.
    device.user.opensLink("korvane://widget/proxies");
    await vi.waitFor(() => expect(location()).toBe("/home/proxies"));
    // A closed overlay is still listed here, with `isOpen` false.
    expect(overlays.all.value).toMatchObject([{ isOpen }]);
  },
);

test("the start waits until a wide layout is known, so that a profile's page is found again", async () => {
  // A placeholder until the promise below is created, which replaces it at once with its
  // `resolve`.
  let tellProfiles = (_: boolean) => {};
  hasAnyProfile = new Promise((resolve) => {
    tellProfiles = resolve;
  });
  await pass({ intro: true, login: true });
  resizeTo("tablet");
  router().open("/profiles/profile-details/1");
  // No page is shown yet, as the wide layout's routes depend on whether there is a profile. The
  // requested location is kept meanwhile.
  expect(location()).toBeUndefined();
  tellProfiles(true);
  await vi.waitFor(() => expect(location()).toBe("/profiles/profile-details/1"));
});

test("each branch keeps its pages, back leads down and home, and logging out leaves nothing behind", async () => {
  await pass({ intro: true, login: true });
  resizeTo("mobile");
  router().go("rule", { orderId: "3" });
  router().push("genericList", { orderId: "3", ruleEnum: "domain" });
  // Ignored, because its location equals that of the shown page. Otherwise `back` would seem to do
  // nothing the first time.
  router().push("genericList", { orderId: "3", ruleEnum: "domain" }); // a second tap
  router().goBranch(0, { toInitialLocation: false });
  // This page belongs to no branch, so it goes above the shell and home stays below it.
  router().push("larkfellAccount");
  expect(pages()).toEqual(["home", "larkfellAccount"]);
  router().back();
  expect(pages()).toEqual(["home"]);
  router().goBranch(1, { toInitialLocation: false });
  expect(pages()).toEqual(["settings", "routingOptions", "rule", "genericList"]);
  router().back();
  expect(pages()).toEqual(["settings", "routingOptions", "rule"]);
  router().goBranch(1, { toInitialLocation: true });
  expect(pages()).toEqual(["settings"]);
  // A branch with a single page has nothing to pop, so `back` switches to home. The next `back`,
  // from home, leaves the app.
  router().back();
  expect(pages()).toEqual(["home"]);
  router().back();
  await vi.waitFor(() => expect(device.recorded.openedScreens).toEqual(["launcher"]));

  router().go("logs");
  expect(location()).toBe("/settings/logs");
  // The logs page has another path in each layout and is found again by its route name.
  resizeTo("desktop");
  expect(location()).toBe("/logs");
  const overlays = app.read(overlaysProvider);
  overlays.all.subscribe();
  const answer = overlays.show(
    () => null,
    () => null,
  );
  // Logging out closes the open overlay, so its pending answer resolves to undefined, and drops
  // the stacks. The next login therefore starts at home and not at the logs.
  await pass({ intro: true, login: false });
  expect(pages()).toEqual(["login"]);
  expect(await answer).toBeUndefined();
  await pass({ intro: true, login: true });
  expect(pages()).toEqual(["home"]);
});
