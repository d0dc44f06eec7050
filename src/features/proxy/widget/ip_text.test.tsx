import { fireEvent, screen } from "@testing-library/react";
import { expect, onTestFinished, test } from "vitest";
import { createDevice } from "../../../../host/device/create_device.ts";
import { renderForTest } from "../../../../testing/render_for_test.tsx";
import { startForTest } from "../../../../testing/start_for_test.ts";
import { IPText } from "./ip_text.tsx";

test("an exit address is hidden, from screen readers too, until it is tapped", async () => {
  const device = createDevice();
  onTestFinished(() => device.close());
  const { container } = renderForTest(await startForTest(device.connect()), <IPText address="203.0.113.7" />);
  expect(container.textContent).toBe("203.*.*.7");
  fireEvent.click(screen.getByRole("button", { name: "IP address: Hidden" }));
  expect(screen.getByRole("button", { name: "IP address: 203.0.113.7" })).toHaveTextContent("203.0.113.7");
});
