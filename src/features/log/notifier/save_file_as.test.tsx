/*
 * Plays both outcomes of saving a file on a TV: closing the dialog unused, and fetching the file
 * over HTTP as a phone would. The result must depend on the download and not on how the dialog was
 * closed.
 */
import { get } from "node:http";
import { fireEvent, screen, waitFor } from "@testing-library/react";
import { afterAll, expect, test } from "vitest";
import { createDevice } from "../../../../host/device/create_device.ts";
import { renderForTest } from "../../../../testing/render_for_test.tsx";
import { startForTest } from "../../../../testing/start_for_test.ts";
import { stub } from "../../../../testing/stub.ts";
import { goBack } from "../../../core/widget/focus/back.ts";
import { lanAddressProvider } from "../../common/data/lan_address.ts";
import { saveFileAs } from "./save_file_as.ts";

const device = createDevice();
afterAll(() => device.close());

test("a TV's user gets the file on their phone, and sees when it is there", async () => {
  device.switches.turn({ television: true });
  const platform = device.connect();
  const path = `${(await platform.files.directories()).tempDir}/app.log`;
  await platform.files.write(path, new TextEncoder().encode("a line"));
  // The loopback address stands in for the one in the local network, so the test can fetch from
  // the address that the dialog shows.
  const app = await startForTest(platform, [stub(lanAddressProvider, () => "127.0.0.1")]);
  renderForTest(app);
  const unused = saveFileAs(app, path);
  fireEvent.click(await screen.findByRole("button", { name: "Close" }));
  expect(await unused).toBe(false);
  // The first dialog has to be gone before the second opens, or the queries below could meet both.
  await waitFor(() => expect(screen.queryByRole("dialog")).toBeNull());

  const saved = saveFileAs(app, path);
  const address = await screen.findByText(/^127\.0\.0\.1:\d+/);
  // The content doesn't matter here, but it has to be read off for the response to finish.
  get(`http://${address.textContent}`, (answer) => answer.resume());
  await screen.findByText("Downloaded to your phone");
  goBack();
  expect(await saved).toBe(true);
});
