/*
 * Models the reasons for a failed or lost connection as classes that turn themselves into a title
 * and an optional text in the user's language. Some carry words from the core or its service and
 * show them under a translated title; others take both parts from the translations. Each name
 * starts with "ConnectionFailure.", and asConnectionFailure relies on that prefix to let these
 * failures through unchanged, so a new class needs the prefix as well as a place in the union.
 * Anything else gets wrapped as an unexpected failure.
 */
import type { Translations } from "../../core/localization/translations.ts";
import { maskLink } from "../../core/logger/mask_link.ts";
import { ErrorPresenter } from "../../core/model/error_presenter.ts";
import { ExpectedMeasuredFailure, Failure, type PresentedError, stackTraceOf } from "../../core/model/failure.ts";
import { textOf } from "../../core/utils/format/text_form.ts";

/** Why a connect, reconnect or disconnect failed, or why the tunnel stopped. */
export type ConnectionFailure =
  | UnexpectedConnectionFailure
  | MissingVpnPermission
  | MissingNotificationPermission
  | MissingPrivilege
  | TunAddressInUse
  | InvalidConfigOption
  | InvalidConfig
  | ServiceLost
  | MissingWarpLicense
  | MissingPsiphonLicense;

/** Presents itself, unlike other unexpected failures: the title says that it is the connection. */
export class UnexpectedConnectionFailure extends Failure {
  readonly name = "ConnectionFailure.unexpected";
  readonly error: unknown;
  readonly stackTrace: string | undefined;

  /**
   * The default reads the error passed before it, so a caller that gives only an error still gets
   * its trace. An explicit undefined triggers the default too.
   */
  constructor(error?: unknown, stackTrace = stackTraceOf(error)) {
    super();
    this.error = error;
    this.stackTrace = stackTrace;
  }

  present(t: Translations): PresentedError {
    // Only undefined counts as no error: null or an empty string still goes through textOf. The
    // mask is applied last, to the finished text rather than to the error.
    const message = this.error === undefined ? undefined : maskLink(textOf(this.error));
    return { type: t.errors.connectivity.unexpected, message };
  }
}

/** A failure with what the core or its service said about it. */
abstract class ExplainedFailure extends ExpectedMeasuredFailure {
  /**
   * When undefined, the failure is presented by its title alone.
   */
  readonly message: string | undefined;

  constructor(message?: string) {
    super();
    this.message = message;
  }
}

/**
 * Comes from a stop with the alert "requestVPNPermission". startFailure also arrives here for a
 * message that contains "denied" but matches neither of its two tun errors.
 */
export class MissingVpnPermission extends ExplainedFailure {
  readonly name = "ConnectionFailure.missingVpnPermission";
  present(t: Translations): PresentedError {
    return { type: t.errors.connectivity.missingVpnPermission, message: this.message };
  }
}

export class MissingNotificationPermission extends ExplainedFailure {
  readonly name = "ConnectionFailure.missingNotificationPermission";
  present(t: Translations): PresentedError {
    return { type: t.errors.connectivity.missingNotificationPermission, message: this.message };
  }
}

/**
 * Takes no message: startFailure recognises the cause by the core's words and then drops them,
 * because the translations explain it.
 */
export class MissingPrivilege extends ExpectedMeasuredFailure {
  readonly name = "ConnectionFailure.missingPrivilege";
  present({ errors }: Translations): PresentedError {
    return { type: errors.singbox.missingPrivilege, message: errors.singbox.missingPrivilegeMsg };
  }
}

export class TunAddressInUse extends ExpectedMeasuredFailure {
  readonly name = "ConnectionFailure.tunAddressInUse";
  present({ errors }: Translations): PresentedError {
    return { type: errors.singbox.tunAddressInUse, message: errors.singbox.tunAddressInUseMsg };
  }
}

/**
 * Wraps the failure of a single option, so that it can travel as a connection failure without
 * losing its own wording.
 */
export class InvalidConfigOption extends ExpectedMeasuredFailure {
  readonly name = "ConnectionFailure.invalidConfigOption";
  readonly message = undefined;
  readonly configOptionFailure: Failure;

  constructor(configOptionFailure: Failure) {
    super();
    this.configOptionFailure = configOptionFailure;
  }

  present(t: Translations): PresentedError {
    // The user sees the title and text of the wrapped failure; nothing here says that it came up
    // while connecting.
    return this.configOptionFailure.present(t);
  }
}

/**
 * The message is either the core's own words, for the alert "emptyConfiguration", or a text that
 * missingConfig has already translated. Both are shown as they are.
 */
export class InvalidConfig extends ExplainedFailure {
  readonly name = "ConnectionFailure.invalidConfig";
  present(t: Translations): PresentedError {
    return { type: t.errors.singbox.invalidConfig, message: this.message };
  }
}

/** For a profile without its configuration file; the error says why it could not be downloaded again. */
export function missingConfig(t: Translations, { error }: { readonly error?: unknown } = {}): InvalidConfig {
  const text = t.errors.singbox.missingConfig;
  // Compares with undefined rather than testing for a falsy value, so an error of null is still
  // presented.
  if (error === undefined) return new InvalidConfig(text);
  const { type, message } = ErrorPresenter.errorToPair(t, error);
  // A blank line separates the general text from the reason. With MissingWarpLicense the title
  // "WARP license required" comes next and its explanation on the line below; an empty or missing
  // explanation adds no line break at the end.
  return new InvalidConfig(`${text}\n\n${type}${message ? `\n${message}` : ""}`);
}

export class ServiceLost extends ExplainedFailure {
  readonly name = "ConnectionFailure.serviceLost";
  present(t: Translations): PresentedError {
    return { type: t.errors.connectivity.serviceLost, message: this.message };
  }
}

export class MissingWarpLicense extends ExpectedMeasuredFailure {
  readonly name = "ConnectionFailure.missiingWarpLicense";
  present({ errors }: Translations): PresentedError {
    return { type: errors.warp.missingLicense, message: errors.warp.missingLicenseMsg };
  }
}

export class MissingPsiphonLicense extends ExpectedMeasuredFailure {
  readonly name = "ConnectionFailure.missingPsiphonLicense";
  present({ errors }: Translations): PresentedError {
    return { type: errors.psiphon.missingLicense, message: errors.psiphon.missingLicenseMsg };
  }
}

/** A failure as it is; any other error becomes an unexpected one. */
export const asConnectionFailure = (error: unknown): ConnectionFailure =>
  error instanceof Failure && error.name.startsWith("ConnectionFailure.")
    ? (error as ConnectionFailure)
    : new UnexpectedConnectionFailure(error);
