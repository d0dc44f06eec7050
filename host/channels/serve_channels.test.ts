import { lastValueFrom, toArray } from "rxjs";
import { afterAll, expect, test } from "vitest";
import { createDevice } from "../device/create_device.ts";

const device = createDevice();
const { channels } = device.connect();
afterAll(() => device.close());

test("a name that the table doesn't have is a compile error, and gets no answer at run time", async () => {
  const answers = await Promise.all([
    // @ts-expect-error: the table has no such channel.
    channels.invoke("com.korvane.app/other", "stop"),
    // @ts-expect-error: the method belongs to another channel.
    channels.invoke("com.korvane.app/platform", "take"),
    // @ts-expect-error: every object inherits this method, but no channel serves it.
    channels.invoke("com.korvane.app/platform", "toString"),
    // @ts-expect-error: this channel sends no events.
    lastValueFrom(channels.events("com.korvane.app/widget").pipe(toArray())),
  ]);
  expect(answers).toEqual([null, null, null, []]);
});

test.each([
  [null, null],
  ["#1B6d2f", 0xff1b6d2f],
  ["green", null],
])("the accent colour %s is served as %s", async (accentColor, argb) => {
  device.switches.turn({ accentColor });
  expect(await channels.invoke("com.korvane.app/dynamic_color", "getAccentColor")).toBe(argb);
});
