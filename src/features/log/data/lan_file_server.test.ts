import { afterAll, expect, test } from "vitest";
import { createDevice } from "../../../../host/device/create_device.ts";
import { startForTest } from "../../../../testing/start_for_test.ts";
import { stub } from "../../../../testing/stub.ts";
import { lanAddressProvider } from "../../common/data/lan_address.ts";
import { lanFileServerProvider } from "./lan_file_server.ts";

const device = createDevice();
const platform = device.connect();
const tv = await startForTest(platform, [stub(lanAddressProvider, () => "127.0.0.1")]);
const { tempDir } = await platform.files.directories();
afterAll(() => device.close());

test("a phone gets the file under its name, and the TV knows when it has all of it", async () => {
  const path = `${tempDir}/گزارش "1".LOG`;
  await platform.files.write(path, new TextEncoder().encode("first\n"));
  const server = lanFileServerProvider(path);
  const end = tv.listen(server, () => {});
  const { url } = await tv.read(server.future);
  const isDownloaded = () => tv.read(server).value?.isDownloaded;

  expect((await fetch(url.slice(0, url.lastIndexOf("/") - 1))).status).toBe(404);
  expect((await fetch(url, { method: "POST" })).headers.get("allow")).toBe("GET, HEAD");
  const head = await fetch(url, { method: "HEAD" });
  expect(Object.fromEntries(head.headers)).toMatchObject({
    "content-type": "text/plain; charset=utf-8",
    "content-length": "6",
    "content-disposition": `attachment; filename="_____ 1.LOG"; filename*=UTF-8''${encodeURIComponent('گزارش "1".LOG')}`,
  });
  expect(isDownloaded()).toBe(false);

  await platform.files.write(path, new TextEncoder().encode("first\nsecond\n"));
  expect(await (await fetch(url)).text()).toBe("first\nsecond\n");
  await expect.poll(isDownloaded).toBe(true);

  await platform.files.remove(path);
  expect((await fetch(url)).status).toBe(500);
  end();
  await expect(fetch(url)).rejects.toThrow();
});
