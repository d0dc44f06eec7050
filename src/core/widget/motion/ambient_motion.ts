import { BehaviorSubject } from "rxjs";
import type { AppLifecycle } from "../../platform/device.ts";

/** Endless decorations move only while this holds: for ten seconds after something happened. */
export const ambientMotion = new BehaviorSubject(false);
/** Whether they may move at all. */
export const ambientAllowed = new BehaviorSubject(false);
export const appSeen = new BehaviorSubject(true);
/** A desktop window without the focus is still seen, so its decorations go on. */
export const windowFocused = new BehaviorSubject(true);

const wakeTime = 10_000;
let wakeTimer: ReturnType<typeof setTimeout> | undefined;
let isLifecycleVisible = false;
let isWindowHidden = false;

export function wakeAmbientMotion(): void {
  if (!ambientAllowed.value) return;
  clearTimeout(wakeTimer);
  wakeTimer = setTimeout(() => change(ambientMotion, false), wakeTime);
  change(ambientMotion, true);
}

export function allowAmbientMotion(isAllowed: boolean): void {
  if (ambientAllowed.value === isAllowed) return;
  ambientAllowed.next(isAllowed);
  if (isAllowed) {
    wakeAmbientMotion();
  } else {
    clearTimeout(wakeTimer);
    change(ambientMotion, false);
  }
}

/** None is the state before the device has told any. */
export function seeLifecycle(state: AppLifecycle | null): void {
  isLifecycleVisible = state === null || state === "resumed" || state === "inactive";
  if (state === "resumed") isWindowHidden = false; // a window that comes back doesn't always say so itself
  change(appSeen, isLifecycleVisible && !isWindowHidden);
}

export function seeWindow(isHidden: boolean): void {
  isWindowHidden = isHidden;
  change(appSeen, isLifecycleVisible && !isWindowHidden);
}

function change(subject: BehaviorSubject<boolean>, value: boolean) {
  if (subject.value !== value) subject.next(value);
}
