/*
 * Drives the settings pages as a user would, by tapping rows and typing into dialogs, and then
 * checks both the screen and the stored preferences. Each test gets a fresh simulated device with
 * a container started on it, and pages are rendered against that container. Tests reach past the
 * screen by updating preferences through their notifiers, which also shows that open pages follow
 * changes made elsewhere. Since writes and closing dialogs take time, results are mostly awaited
 * rather than read at once.
 */
import { fireEvent, screen, waitFor, within } from "@testing-library/react";
import type { ComponentType } from "react";
import { afterEach, beforeEach, expect, it } from "vitest";
import { createDevice, type DevelopmentDevice } from "../../../../host/device/create_device.ts";
import { renderForTest } from "../../../../testing/render_for_test.tsx";
import { startForTest } from "../../../../testing/start_for_test.ts";
import { Preferences } from "../../../core/preferences/preferences.ts";
import type { AnyPreference } from "../../../core/preferences/preferences_notifier.ts";
import type { ProviderContainer } from "../../../core/state/container.ts";
import { appBasedRoutingProvider } from "../../app_based_routing/notifier/app_based_routing.ts";
import { SubscriptionPreferences } from "../../profile/data/subscription_preferences.ts";
import { ConfigOptions } from "../data/config_options.ts";
import DnsOptionsPage from "./dns_options_page.tsx";
import GeneralPage from "./general_page.tsx";
import InboundOptionsPage from "./inbound_options_page.tsx";
import RoutingOptionsPage from "./routing_options_page.tsx";
import SubscriptionPage from "./subscription_page.tsx";
import TlsTricksPage from "./tls_tricks_page.tsx";

/**
 * Replaced before each test, so that preferences, clipboard and battery state do not carry over.
 * The helpers below rely on both being set, and so may be called from within a test but not while
 * the tests are being declared.
 */
let device: DevelopmentDevice;
let app: ProviderContainer;
beforeEach(async () => {
  device = createDevice();
  // Startup is awaited because the tests read and update preferences right away.
  app = await startForTest(device.connect());
});
afterEach(() => device.close());

function open(Page: ComponentType) {
  renderForTest(app, <Page />);
}

const tap = (text: string) => fireEvent.click(screen.getByText(text));
/**
 * Finds the row through its title, since state such as aria-disabled or checked sits on the
 * surrounding button and not on the text. A title outside such a button gives null despite the
 * cast.
 */
const rowOf = (title: string) => screen.getByText(title).closest(".MuiListItemButton-root") as HTMLElement;
/**
 * Waits, as a dialog can stay in the document for a while after it was told to close. With two
 * dialogs open queryByRole throws, which waitFor treats as one more reason to try again.
 */
const dialogGone = () => waitFor(() => expect(screen.queryByRole("dialog")).toBeNull());

/** Opens a row's dialog and puts the text into its field. */
async function write(title: string, text: string) {
  tap(title);
  // The returned field belongs to the open dialog, so a test can go on typing into it for as long
  // as that dialog stays.
  const field = (await screen.findByRole("dialog")).querySelector("input") as HTMLInputElement;
  fireEvent.change(field, { target: { value: text } });
  return field;
}

// Each case names a text the dialog must refuse, one it must accept and the value that ends up
// stored. The last can differ from the text: "5-6" becomes an object with min and max, "2000" a
// number, and " a-secret " loses its spaces. 65536 is one above the highest port, whereas 12334
// and 12338 lie within the range and are refused all the same.
it.each<[title: string, ComponentType, AnyPreference, refused: string, accepted: string, value: unknown]>([
  ["Fragment size", TlsTricksPage, ConfigOptions.fragmentSize, "a-b", "5-6", { min: 5, max: 6 }],
  ["Sharing port", InboundOptionsPage, ConfigOptions.lanSharingPort, "65536", "2000", 2000],
  ["Sharing port", InboundOptionsPage, ConfigOptions.lanSharingPort, "12334", "12335", 12335],
  ["Proxy port (SOCKS5/4, HTTP)", InboundOptionsPage, ConfigOptions.mixedPort, "12338", "12339", 12339],
  ["Proxy secret", InboundOptionsPage, ConfigOptions.lanSharingPassword, "", " a-secret ", "a-secret"],
  ["Remote DNS", DnsOptionsPage, ConfigOptions.remoteDnsAddress, "", "local", "local"],
  ["Device ID (HWID)", SubscriptionPage, SubscriptionPreferences.hwid, "my id", "my-id", "my-id"],
])("asks for %s until the text can be used", async (title, Page, preference, refused, accepted, value) => {
  open(Page);
  // Refusing must leave the dialog open with its field in place, because the accepted text is
  // typed into that very element. Confirming again then has to succeed.
  const field = await write(title, refused);
  tap("OK");
  expect(screen.getByRole("dialog")).toHaveTextContent("Not a valid value");
  fireEvent.change(field, { target: { value: accepted } });
  tap("OK");
  // toEqual compares by content, which the fragment size needs, as its value is an object.
  await waitFor(() => expect(app.read(preference)).toEqual(value));
});

it.each<[title: string, ComponentType, suggestion: string]>([
  ["Remote DNS", DnsOptionsPage, "https://1.1.1.1/dns-query"],
  ["Outbound server resolver (direct)", DnsOptionsPage, "local"],
  ["Connection test URL", GeneralPage, "https://www.gstatic.com/generate_204"],
])("suggests the default of %s, and has no keyboard correct the address", async (title, Page, suggestion) => {
  open(Page);
  const field = await write(title, "x");
  // The typed text comes first among the options and the page's suggestion follows. For the direct
  // resolver a single suggestion is expected, though the page names two sources: they collapse
  // into one when the region's address is "local" as well.
  expect((await screen.findAllByRole("option")).map(({ textContent }) => textContent)).toEqual(["x", suggestion]);
  expect(field).toHaveAttribute("autocorrect", "off");
  expect(field).toHaveAttribute("autocapitalize", "none");
});

// Confirming the dialog without typing must not pin the shown address. Had OK stored it as the
// user's own choice, the later change of region would leave the row as it was; instead the row has
// to move on to the address for "cn".
it("takes a default that is merely confirmed for no choice", async () => {
  open(DnsOptionsPage);
  tap("Outbound server resolver (direct)");
  await screen.findByRole("dialog");
  tap("OK");
  await dialogGone();
  await app.read(ConfigOptions.region.notifier).update("cn");
  await screen.findByText("udp://223.5.5.5");
});

it("makes another device ID, and copies the one that is written", async () => {
  const { hwid } = SubscriptionPreferences;
  open(SubscriptionPage);
  // Read before the reset, to prove that the new ID differs and does not merely have the right
  // form.
  const first = app.read(hwid);
  tap("Device ID (HWID)");
  await screen.findByRole("dialog");
  tap("Reset");
  await dialogGone();
  expect(app.read(hwid)).toMatch(/^[A-Za-z0-9]{24}$/);
  expect(app.read(hwid)).not.toBe(first);

  // OK is not tapped here: the text is in the field but not yet confirmed. Copying has to put that
  // text on the clipboard and store it too, so that the ID a user passes on is the one the app
  // keeps. Both are compared in one array, so they must hold at the same moment.
  await write("Device ID (HWID)", "my-id");
  tap("Copy to clipboard");
  await waitFor(() => expect([device.switches.now.clipboard, app.read(hwid)]).toEqual(["my-id", "my-id"]));
});

it("shows what the kill switch holds, and then the user's own choice again", async () => {
  // Stores the opposite of what the kill switch imposes, or the test could not tell a forced value
  // from a chosen one. With "proxy" and false stored, the locked rows must show VPN and a checked
  // switch.
  await app.read(ConfigOptions.serviceMode.notifier).update("proxy");
  await app.read(ConfigOptions.strictRoute.notifier).update(false);
  await app.read(ConfigOptions.killSwitch.notifier).update(true);
  open(InboundOptionsPage);
  const held = ["Service mode", "Strict route", "Excluded ranges"].map(rowOf);
  for (const row of held) expect(row).toHaveAttribute("aria-disabled", "true");
  expect(held[0]).toHaveTextContent("VPN");
  expect(held[1]).toBeChecked();

  await app.read(ConfigOptions.killSwitch.notifier).update(false);
  // The row is looked up afresh on each try, so the check does not depend on the elements found
  // earlier still being in use.
  await waitFor(() => expect(rowOf("Service mode")).toHaveTextContent("Proxy service only"));
  expect(rowOf("Strict route")).not.toBeChecked();
});

it("suspends the lists of apps under the kill switch, unless the user's own routing applies", async () => {
  await app.read(Preferences.perAppProxyMode.notifier).update("include");
  await app.read(Preferences.perAppProxyEnabled.notifier).update(true);
  open(RoutingOptionsPage);
  // A function and not a constant, as the row is examined again after each change of the kill
  // switch settings.
  const row = () => rowOf("App-based routing");
  expect(rowOf("Choose apps")).toHaveTextContent("everything goes through the VPN"); // as none is chosen

  await app.read(ConfigOptions.killSwitch.notifier).update(true);
  await waitFor(() => expect(row()).toHaveTextContent("Off while the kill switch is on"));
  expect(row()).toHaveAttribute("aria-disabled", "true");
  expect(row()).not.toBeChecked();
  expect(screen.queryByText("Choose apps")).toBeNull();
  // Switching off while suspended must not overwrite the user's setting. That shows further down:
  // once custom routing lifts the suspension, the row is checked again and the app list is back.
  await app.read(appBasedRoutingProvider.notifier).setEnabled(false); // by the widget

  await app.read(ConfigOptions.killSwitchCustomRouting.notifier).update(true);
  await waitFor(() => expect(row()).toBeChecked());
  expect(screen.getByText("Choose apps")).toBeVisible();
});

it("has a secret whenever it asks for one, and asks before it takes it away", async () => {
  const { localProxyAuth, lanSharingPassword } = ConfigOptions;
  open(InboundOptionsPage);
  tap("Require password");
  await waitFor(() => expect(app.read(localProxyAuth)).toBe(true));
  // Read after the switch has been stored, when the secret must exist already: turning on the
  // password without one creates it, in the form of two groups of four characters.
  const secret = app.read(lanSharingPassword);
  expect(secret).toMatch(/^\w{4}-\w{4}$/);
  expect(rowOf("Proxy secret")).toHaveTextContent(secret);

  fireEvent.click(screen.getByLabelText("Delete"));
  // Searches within the dialog, because the row's own delete button goes by the same word.
  // Confirming has to clear the secret and turn the password requirement off together, so that
  // none is demanded when there is none to give.
  fireEvent.click(within(await screen.findByRole("dialog")).getByText("Delete"));
  await waitFor(() => expect([app.read(localProxyAuth), app.read(lanSharingPassword)]).toEqual([false, ""]));
});

it("takes over ranges all at once, also the one that is still in the field", async () => {
  const { excludedRanges } = ConfigOptions;
  await app.read(excludedRanges.notifier).update(["10.0.0.0/8", "::1"]);
  const heard: unknown[] = [];
  // Attached after the starting ranges are stored, so that the list of notifications holds what
  // the dialog causes and nothing from the setup.
  app.listen(excludedRanges, (_, next) => heard.push(next));
  open(InboundOptionsPage);
  const field = await write("Excluded ranges", " 10.0.0.0/8 ");
  fireEvent.click(screen.getByLabelText("Add"));
  fireEvent.change(field, { target: { value: "10.1" } });
  tap("Done");
  expect(screen.getByRole("dialog")).toHaveTextContent("Not an IP address or range");
  fireEvent.change(field, { target: { value: "10.1.1.1" } });
  fireEvent.click(screen.getByLabelText("Delete ::1"));
  tap("Done");
  await dialogGone();
  expect(heard).toEqual([["10.0.0.0/8", "10.1.1.1"]]);
});

it("offers to lift the battery's limits until the device has none", async () => {
  open(GeneralPage);
  fireEvent.click(await screen.findByText("Ignore battery optimizations"));
  // The row vanishes as a consequence of the device's answer, without the page being opened again.
  await waitFor(() => expect(screen.queryByText("Ignore battery optimizations")).toBeNull());
  // The preference is the reverse of the switch, so turning the limit on must store false.
  tap("Memory limit");
  await waitFor(() => expect(app.read(Preferences.disableMemoryLimit)).toBe(false));
});

it("turns IPv6 on only for those who have read what it does", async () => {
  open(RoutingOptionsPage);
  // The order of the answers matters. Cancel leaves "ipv4Only" in place, so the second round
  // starts from off and is asked again; the other way round, IPv6 would be on already and no
  // question would come.
  for (const [answer, mode] of [
    ["Cancel", "ipv4Only"],
    ["Turn on", "preferIPv6"],
  ] as const) {
    tap("IPv6");
    fireEvent.click(await screen.findByText("On, IPv6 first"));
    fireEvent.click(
      within((await screen.findByText("Turn on IPv6?")).closest("[role=dialog]") as HTMLElement).getByText(answer),
    );
    // The mode is "ipv4Only" before Cancel as well, so checking it earlier would prove nothing.
    // Waiting for the dialogs to go makes sure the answer was dealt with.
    await dialogGone();
    await waitFor(() => expect(app.read(ConfigOptions.ipv6Mode)).toBe(mode));
  }
});
