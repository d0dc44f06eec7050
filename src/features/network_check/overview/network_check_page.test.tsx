import { act, fireEvent, screen } from "@testing-library/react";
import { BehaviorSubject, Subject } from "rxjs";
import { beforeEach, expect, test } from "vitest";
import { renderForTest } from "../../../../testing/render_for_test.tsx";
import { stub } from "../../../../testing/stub.ts";
import { english } from "../../../core/localization/translations.ts";
import { translationsProvider } from "../../../core/localization/translations_provider.ts";
import { ProviderContainer } from "../../../core/state/container.ts";
import {
  NetworkCheckId,
  NetworkCheckStatus,
  NetworkSuggestion,
} from "../../../korvanecore/generated/kcore/network_tests_pb.ts";
import { korvaneCoreServiceProvider } from "../../../korvanecore/korvane_core_service_provider.ts";
import { Connected, type ConnectionStatus, Disconnected } from "../../connection/model/connection_status.ts";
import { connectionNotifierProvider } from "../../connection/notifier/connection_notifier.ts";
import NetworkCheckPage from "./network_check_page.tsx";

const { OK, FAILED, CHECKING } = NetworkCheckStatus;
const http = {
  id: NetworkCheckId.NETWORK_CHECK_HTTP,
  status: OK,
  targets: [OK, FAILED, FAILED].map((status, i) => ({ name: `${i}.example`, status, detail: "", durationMs: 40n })),
};
const tls = { id: NetworkCheckId.NETWORK_CHECK_TLS, status: CHECKING, targets: [] };

let status: BehaviorSubject<ConnectionStatus>;
/** The reports that the core was asked for; only the last one may still have a listener. */
let checks: Subject<unknown>[];
const running = () => checks.filter(({ observed }) => observed).length;

beforeEach(() => {
  status = new BehaviorSubject<ConnectionStatus>(new Disconnected());
  checks = [];
  const networkCheck = () => {
    checks.push(new Subject());
    return checks.at(-1);
  };
  const app = new ProviderContainer({
    overrides: [
      stub(translationsProvider, () => english),
      stub(connectionNotifierProvider, () => status),
      stub(korvaneCoreServiceProvider, () => ({ networkCheck })),
    ],
  });
  renderForTest(app, <NetworkCheckPage />);
});

const report = (done: boolean) =>
  act(() => checks.at(-1)?.next({ results: [http, tls], done, suggestion: NetworkSuggestion.UNKNOWN }));
const tap = (name: string) => fireEvent.click(screen.getByRole("button", { name }));

test("a check shows what it finds, and its advice only at the end", () => {
  tap("Check");
  report(false);
  expect(screen.getByText("Works · 1 of 3 answered")).toBeVisible();
  expect(screen.getByText("Checking")).toBeVisible();
  expect(screen.queryByText("Nothing gets out")).toBeNull();
  tap("Check again");
  expect(checks).toHaveLength(1);
  report(true);
  expect(screen.getByText("Nothing gets out")).toBeVisible();
  tap("Check again");
  expect([checks.length, running()]).toEqual([2, 1]);
});

test("nothing is checked through the tunnel, and at once again without it", () => {
  act(() => status.next(new Connected()));
  expect(screen.getByRole("button", { name: "Check" })).toBeDisabled();
  act(() => status.next(new Disconnected()));
  tap("Check");
  report(false);
  act(() => status.next(new Connected()));
  expect(running()).toBe(0);
  expect(screen.getByText(/^Disconnect first/)).toBeVisible();
  expect(screen.queryByText("Plain HTTP")).toBeNull();
  act(() => status.next(new Disconnected()));
  expect([checks.length, running()]).toEqual([2, 1]);
});

test.each([
  ["the core ended without a report", () => checks.at(-1)?.complete()],
  ["gone", () => checks.at(-1)?.error(new Error("gone"))],
])("a check that breaks off can be tried again: %s", (reason, end) => {
  tap("Check");
  report(false);
  act(end);
  expect(screen.getByText(`The check did not run: ${reason}`)).toBeVisible();
  tap("Check again");
  expect([checks.length, running()]).toEqual([2, 1]);
});
