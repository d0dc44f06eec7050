import { expect, onTestFinished, test } from "vitest";
import { createDevice } from "../../../../host/device/create_device.ts";
import { ConnectionForTest } from "../../../../testing/connection_for_test.ts";
import { ServiceStatus } from "../../../korvanecore/generated/kcore/service_check_pb.ts";
import { isRunning, serviceCheckProvider } from "./service_check_provider.ts";

test("a check that breaks off is over, and can be started anew", async () => {
  const device = createDevice();
  device.scenarios.speed = 20;
  device.scenarios.turn("checks-cut");
  const connection = new ConnectionForTest(device.connect());
  await connection.load();
  const { app } = connection;
  onTestFinished(async () => {
    app.dispose();
    await device.close();
  });
  await connection.addProfile("Berlin");
  await connection.tap();
  await expect.poll(() => connection.status?.name).toBe("connected");

  const check = serviceCheckProvider("");
  app.listen(check, () => {});
  const verdicts = () => app.read(check).value?.results.filter(({ status }) => status !== ServiceStatus.CHECKING);
  await expect.poll(() => app.read(check)).toMatchObject({ kind: "error", value: { ip: /./ } });
  expect(isRunning(app.read(check))).toBe(false);
  expect(verdicts()).toHaveLength(20);

  device.scenarios.turn("checks-cut", false);
  app.invalidate(check);
  expect(isRunning(app.read(check))).toBe(true);
  await expect.poll(() => isRunning(app.read(check))).toBe(false);
  expect(app.read(check)).toMatchObject({ kind: "data", value: { done: true } });
});
