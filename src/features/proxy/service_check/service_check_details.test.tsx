/*
 * Opens the details of one result in a real app on a simulated device, and follows a report from
 * the click to the opened link and the clipboard.
 */
import { create } from "@bufbuild/protobuf";
import { fireEvent, screen } from "@testing-library/react";
import { expect, onTestFinished, test } from "vitest";
import { createDevice } from "../../../../host/device/create_device.ts";
import { renderForTest } from "../../../../testing/render_for_test.tsx";
import { startForTest } from "../../../../testing/start_for_test.ts";
import {
  ServiceCheckAddressSchema,
  ServiceCheckResultSchema,
  ServiceStatus,
} from "../../../korvanecore/generated/kcore/service_check_pb.ts";
import ServiceCheckDetails from "./service_check_details.tsx";

test("whoever reports a wrong result has the details at hand", async () => {
  const device = createDevice();
  const app = await startForTest(device.connect());
  // The app goes first, since it is still connected to the device until it is disposed.
  onTestFinished(async () => {
    app.dispose();
    await device.close();
  });
  // The address handed over below must stay hidden, because the verdict on this id doesn't rest on
  // it.
  const result = create(ServiceCheckResultSchema, { id: "steam", status: ServiceStatus.AVAILABLE, region: "DE" });
  renderForTest(
    app,
    <ServiceCheckDetails result={result} address={create(ServiceCheckAddressSchema, { ip: "203.0.113.9" })} />,
  );
  expect(screen.queryByText("203.0.113.9")).toBeNull(); // the store itself tells the country
  fireEvent.click(screen.getByText("Report a wrong result"));
  // The click starts work that goes on after it returns, hence the polling. Copying is awaited
  // before the link is opened, so once the link is recorded the clipboard is filled too.
  await expect.poll(() => device.recorded.openedLinks).toHaveLength(1);
  const start = new URL(String(device.recorded.openedLinks[0])).searchParams.get("start");
  // The parameter is base64; decoded, it has to name the service by the engine's id and not by its
  // translated name.
  expect(atob(String(start))).toMatch(/;t=s;sv=steam/);
  expect(device.switches.now.clipboard).toBe("Steam store (steam): SERVICE_STATUS_AVAILABLE DE");
});
