import type { AnyProvider, Override } from "../src/core/state/provider.ts";
import type { Ref } from "../src/core/state/ref.ts";

/** Replaces what a provider builds. The result is untyped, so that a fake needs only the members that its test uses. */
export const stub = (provider: AnyProvider, build: (ref: Ref) => unknown): Override =>
  provider.overrideWith(() => ({ build }));
