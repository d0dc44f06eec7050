import { firstValueFrom, Subject } from "rxjs";
import { afterAll, expect, test, vi } from "vitest";
import { createDevice } from "../../../../host/device/create_device.ts";
import { startForTest } from "../../../../testing/start_for_test.ts";
import { stub } from "../../../../testing/stub.ts";
import { dialogNotifierProvider } from "../../../core/router/dialog/dialog_notifier.ts";
import { asyncData, asyncLoading } from "../../../core/state/async_value.ts";
import { AsyncNotifier } from "../../../core/state/notifier.ts";
import { isAndroidTvProvider } from "../../../core/utils/device/is_android_tv.ts";
import { lanAddressProvider } from "../../common/data/lan_address.ts";
import { addProfileNotifierProvider } from "../notifier/add_profile_notifier.ts";
import { phoneImportProvider } from "./phone_import.ts";
import { phoneImportPromptProvider } from "./phone_import_prompt.ts";
import { sendLinkToTv } from "./send_link_to_tv.ts";

const device = createDevice();
afterAll(() => device.close());

class Adder extends AsyncNotifier<boolean> {
  readonly added: string[] = [];
  build = () => false;
  /**
   * Drops a link that comes while another is being added, so a caller that doesn't wait its turn
   * leaves a gap in `added`.
   */
  async addClipboard(link: string) {
    if (this.state.kind === "loading") return;
    this.added.push(link);
  }
  become(isAdding: boolean) {
    this.state = isAdding ? asyncLoading : asyncData(true);
  }
}

test("the TV's user is asked about one link after another, and what they want is added", async () => {
  const asked = vi.fn();
  const answers = new Subject<boolean>();
  const adder = new Adder();
  // Has to precede the prompt, which does nothing on a device that isn't a TV.
  device.switches.turn({ television: true });
  const tv = await startForTest(device.connect(), [
    stub(lanAddressProvider, () => "127.0.0.1"),
    addProfileNotifierProvider.overrideWith(() => adder),
    stub(dialogNotifierProvider, () => ({
      _show(_: unknown, { entry }: { entry: { link: string } }) {
        asked(entry.link);
        // A Subject doesn't replay, so an answer reaches only a question that is already open.
        return firstValueFrom(answers);
      },
    })),
  ]);
  await tv.read(isAndroidTvProvider.future);
  tv.listen(addProfileNotifierProvider, () => {});
  const endSheet = tv.listen(phoneImportPromptProvider, () => {});
  const { url } = await tv.read(phoneImportProvider.future);
  for (const link of ["a:1", "b:2", "c:3"]) expect(await sendLinkToTv(tv, url, link)).toBe("sent");
  // All three have arrived, but the second question waits until the first is dealt with.
  expect(asked.mock.calls).toEqual([["a:1"]]);

  adder.become(true); // something else, pasted on the TV
  answers.next(true);
  adder.become(false);
  // The next question follows only after the adding, which belongs to the same task in the queue.
  await expect.poll(() => asked.mock.lastCall).toEqual(["b:2"]);
  expect(adder.added).toEqual(["a:1"]);

  // The sheet closes while `b:2` is open; its refusal still counts, and `c:3` is asked about and
  // added.
  endSheet();
  answers.next(false);
  await expect.poll(() => asked.mock.lastCall).toEqual(["c:3"]);
  answers.next(true);
  await expect.poll(() => adder.added).toEqual(["a:1", "c:3"]);
});
