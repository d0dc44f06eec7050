/*
 * Checks when a deep search is offered and what each answer leads to. The tunnel's state and the
 * core's lists are subjects that the tests push by hand, and the repository is a stub, so no real
 * search starts. A test sets the answer first, then sends a list and gets back the questions that
 * it led to.
 */
import { create, type MessageInitShape } from "@bufbuild/protobuf";
import { BehaviorSubject, Subject } from "rxjs";
import { afterAll, beforeEach, expect, test, vi } from "vitest";
import { createDevice } from "../../../../host/device/create_device.ts";
import { answerForTest } from "../../../../testing/answer_for_test.ts";
import { startForTest } from "../../../../testing/start_for_test.ts";
import { stub } from "../../../../testing/stub.ts";
import { asyncProvider } from "../../../core/state/provider.ts";
import { success } from "../../../core/utils/result.ts";
import {
  type OutboundGroupList,
  OutboundGroupListSchema,
  type OutboundInfoSchema,
} from "../../../korvanecore/generated/kcore/outbounds_pb.ts";
import { SingboxConfigOption } from "../../../singbox/model/singbox_config_option.ts";
import { runNotesProvider } from "../../connection/data/run_notes.ts";
import { serviceRunningProvider } from "../../connection/notifier/service_running.ts";
import { ConfigOptions } from "../../settings/data/config_options.ts";
import { proxyRepositoryProvider } from "../data/proxy_repository.ts";
import { deepSearchPromptProvider } from "./deep_search_prompt.ts";
import { mainOutboundsNotifierProvider } from "./main_outbounds_notifier.ts";

const device = createDevice();
const running = new BehaviorSubject(true);
const runningProvider = asyncProvider(() => running);
/**
 * Holds no value at first, unlike the subject for the tunnel, so there are no outbounds until a
 * test sends some.
 */
const lists = new Subject<OutboundGroupList>();
const startDeepSearch = vi.fn(async () => success());
/** What each question named, and how it is answered. */
let questions: string[];
/**
 * Called when a question is asked. It may give a promise, which keeps the question open until that
 * resolves.
 */
let answer: () => unknown;

// So that a question is there as soon as it's asked.
await Promise.all([import("../../../core/router/dialog/dialog_frame.tsx"), import("../widget/deep_search_dialog.tsx")]);
const app = await startForTest(device.connect(), [
  stub(serviceRunningProvider, (ref) => ref.watch(runningProvider).value),
  stub(mainOutboundsNotifierProvider, () => lists),
  stub(proxyRepositoryProvider, () => ({ startDeepSearch })),
]);
app.listen(deepSearchPromptProvider, () => {});
answerForTest(app, ({ name, region }) => {
  questions.push(region ? `${name} in ${region}` : String(name));
  return answer();
});
beforeEach(() => {
  questions = [];
  answer = () => undefined;
  startDeepSearch.mockClear();
  running.next(false); // a new connection
  running.next(true);
});
afterAll(async () => {
  app.dispose();
  await device.close();
});

type Outbound = MessageInitShape<typeof OutboundInfoSchema>;

/** The core's next list; gives the questions that it led to. */
async function send(items: Outbound[], chainHop?: Outbound) {
  questions = [];
  lists.next(create(OutboundGroupListSchema, { items: [{ tag: "main", items }], chainHop }));
  // A question comes some time after its list, so only a wait can show that there was none.
  await new Promise((resolve) => setTimeout(resolve, 50));
  return questions;
}
const lost = (tag: string): Outbound => ({ tag, urlTestDelay: 65_535, deepSearchAvailable: true });
const answering: Outbound = { tag: "a", urlTestDelay: 120 };

test("a deep search is offered once for each connection, and only while nothing answers", async () => {
  expect(await send([answering, lost("warp § 1")])).toEqual([]);
  // A proxy that is not tested yet doesn't hold the question back, while one that answers does.
  // The question shows the name without its number, but the search is started with the full tag.
  expect(await send([{ tag: "a" }, lost("warp § 1")])).toEqual(["warp"]);
  expect(await send([lost("warp § 1")])).toEqual([]);
  running.next(false);
  expect(await send([lost("warp § 1"), lost("b")])).toEqual([]);
  running.next(true);
  answer = () => "deepSearch";
  expect(await send([lost("warp § 1")])).toEqual(["warp"]);
  expect(startDeepSearch).toHaveBeenCalledExactlyOnceWith("warp § 1");

  // The answer takes 100 ms and send waits for 50, so the list with "d" arrives while the question
  // about "c" is still open, and leads to none.
  answer = () => new Promise((resolve) => setTimeout(resolve, 100));
  expect([await send([lost("c")]), await send([lost("d")])]).toEqual([["c"], []]);
  await new Promise((resolve) => setTimeout(resolve, 100));

  // The connection is replaced while the question is open. The answer then belongs to a run that
  // is over and must not start a search in the next, so the count of calls stays at 1.
  answer = () => {
    running.next(false);
    running.next(true);
    return "deepSearch";
  };
  expect(await send([lost("other")])).toEqual(["other"]);
  expect(startDeepSearch).toHaveBeenCalledTimes(1);
});

test("an unblocker that finds no server in its country may look in any", async () => {
  const options = new SingboxConfigOption({ "chain-status": "unblocker", unblocker: { mode: "psiphon" } });
  // Records the options of the run, here a chain that goes through an unblocker, whose region the
  // question has to name.
  app.read(runNotesProvider.notifier).record({ profileId: "", name: "", content: "", options });
  await app.read(ConfigOptions.unblockerPsiphonRegion.notifier).update("germany");
  answer = () => "anyRegion";
  // The hop counts by itself: the question comes although a proxy answers. This answer sets the
  // region to "auto" and starts no deep search.
  expect(await send([answering], lost("hop"))).toEqual(["hop in Germany (de)"]);
  expect(app.read(ConfigOptions.unblockerPsiphonRegion)).toBe("auto");
  expect(startDeepSearch).not.toHaveBeenCalled();
});
