import { writeFileSync } from "node:fs";
import { act, screen, waitFor, within } from "@testing-library/react";
import userEvent from "@testing-library/user-event";
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { createDevice, type DevelopmentDevice } from "../../../host/device/create_device.ts";
import { startForTest } from "../../../testing/start_for_test.ts";
import { PlatformError } from "../platform/platform_error.ts";
import { askWipeDb } from "./ask_wipe_db.tsx";
import { Db } from "./db.ts";
import { dbProvider } from "./db_provider.ts";

let device: DevelopmentDevice;
beforeEach(() => {
  device = createDevice();
});
afterEach(() => device.close());

it("lets the user copy the error and wipe the database, and no way past it", async () => {
  const app = await startForTest(device.connect());
  writeFileSync(app.read(dbProvider).path, "noise".repeat(1000));
  const error = await app
    .read(dbProvider)
    .open()
    .then(
      () => null,
      (error) => error,
    );
  let isDone = false;
  const done = askWipeDb(app, error).then(() => {
    isDone = true;
  });

  const user = userEvent.setup();
  await user.click(await screen.findByText("Copy error"));
  expect(device.switches.now.clipboard).toContain("file is not a database");
  await user.click(screen.getByText("Wipe data"));
  await user.click(screen.getByText("Cancel"));
  await waitFor(() => expect(screen.queryByRole("dialog")).toBeNull());
  await user.keyboard("{Escape}");
  expect(isDone).toBe(false);

  await user.click(screen.getByText("Wipe data"));
  await user.click(within(screen.getByRole("dialog")).getByRole("button", { name: "Wipe data" }));
  await act(() => done);
  expect(screen.queryByText("Wipe data")).toBeNull();
  expect(await app.read(dbProvider).selectFrom("profileEntries").selectAll().execute()).toEqual([]);
});

it.each(["Try again", "Wipe data"])(
  "loses nothing to a full disk when the user makes room and taps %s",
  async (way) => {
    const platform = device.connect();
    const app = await startForTest(platform);
    const apps = () => app.read(dbProvider).selectFrom("appProxyEntries").select("pkgName").execute();
    const before = new Db(platform.database, app.read(dbProvider).path);
    await before.replaceInto("appProxyEntries").values({ mode: "include", pkgName: "org.chat" }).execute();
    const error = new PlatformError("SQLITE_FULL", "database or disk is full");
    const open = vi.spyOn(platform.database, "open").mockRejectedValue(error);
    const done = askWipeDb(app, error);

    const user = userEvent.setup();
    await screen.findByText("database or disk is full");
    expect(screen.queryByText("Wipe data")).toBeNull();
    await user.click(screen.getByText("Try again"));
    await screen.findByText("Wipe data");

    open.mockRestore();
    await user.click(screen.getByText(way));
    if (way === "Wipe data") await user.click(within(screen.getByRole("dialog")).getByRole("button", { name: way }));
    await act(() => done);
    expect(await apps()).toEqual([{ pkgName: "org.chat" }]);
  },
);
