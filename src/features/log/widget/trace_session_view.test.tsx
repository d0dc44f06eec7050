import { screen } from "@testing-library/react";
import { expect, test } from "vitest";
import { renderForTest } from "../../../../testing/render_for_test.tsx";
import { stub } from "../../../../testing/stub.ts";
import { english } from "../../../core/localization/translations.ts";
import { translationsProvider } from "../../../core/localization/translations_provider.ts";
import { ProviderContainer } from "../../../core/state/container.ts";
import { TraceSessionView } from "./trace_session_view.tsx";

const app = new ProviderContainer({
  overrides: [stub(translationsProvider, () => english)],
});
const t = english.dialogs.crashReport.trace;

test.each([
  { state: "offered", left: null, isDisconnected: true, step: "10 minutes", clock: undefined, offersConnect: false },
  { state: "on", left: 599_900, isDisconnected: true, step: t.step2Msg, clock: "9:59", offersConnect: true },
  { state: "on, connected", left: 65_900, isDisconnected: false, step: t.step2Connected, clock: "1:05" },
  { state: "about to end", left: -3000, isDisconnected: false, step: t.step2Connected, clock: "0:00" },
])("the user is told what to do next while detailed logging is $state", (given) => {
  const until = given.left === null ? null : new Date(Date.now() + given.left);
  renderForTest(app, <TraceSessionView until={until} isDisconnected={given.isDisconnected} onConnect={() => {}} />);
  expect(screen.getByRole("listitem", { current: "step" })).toHaveTextContent(given.step);
  expect(screen.queryByRole("timer")?.textContent).toBe(given.clock);
  expect(screen.queryAllByRole("button", { name: t.connect })).toHaveLength(given.offersConnect ? 1 : 0);
});
