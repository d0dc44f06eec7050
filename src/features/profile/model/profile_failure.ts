import type { Translations } from "../../../core/localization/translations.ts";
import { maskLink } from "../../../core/logger/mask_link.ts";
import { ExpectedFailure, Failure, type PresentedError, UnexpectedFailure } from "../../../core/model/failure.ts";
import type { ConfigOptionFailure } from "../../settings/model/config_option_failure.ts";
import { DownloadProblem } from "./download_problem.ts";
import type { ReceivedSubscription } from "./received_subscription.ts";

/** Why an operation on profiles failed. */
export type ProfileFailure =
  | ProfileUnexpectedFailure
  | ProfileNotFoundFailure
  | ProfileInvalidConfigFailure
  | ProfileDownloadFailure
  | ProfileCancelByUserFailure;

export class ProfileUnexpectedFailure extends UnexpectedFailure {
  readonly name = "ProfileFailure.unexpected";
  present({ errors }: Translations): PresentedError {
    return { type: errors.profiles.unexpected };
  }
}

export class ProfileNotFoundFailure extends Failure {
  readonly name = "ProfileFailure.notFound";
  present({ errors }: Translations): PresentedError {
    return { type: errors.profiles.notFound };
  }
}

/** The core can't use the content, or the options to check it with can't be built. */
export class ProfileInvalidConfigFailure extends ExpectedFailure {
  readonly name = "ProfileFailure.invalidConfig";
  /** The core's own words. */
  readonly message: string | undefined;
  readonly configOptionFailure: ConfigOptionFailure | undefined;
  /** The content that the core can't use; none when that is not to blame. */
  readonly received: ReceivedSubscription | undefined;
  /** Why a subscription that the content links to is missing in it: that explains more than the content. */
  readonly linkFailure: ProfileFailure | undefined;

  constructor(reason: {
    readonly message?: string | undefined;
    readonly configOptionFailure?: ConfigOptionFailure;
    readonly received?: ReceivedSubscription | undefined;
    readonly linkFailure?: ProfileFailure | undefined;
  }) {
    super();
    this.message = reason.message && maskLink(reason.message);
    this.configOptionFailure = reason.configOptionFailure;
    this.received = reason.received;
    this.linkFailure = reason.linkFailure;
  }

  present(t: Translations): PresentedError {
    const cause = this.configOptionFailure ?? this.linkFailure;
    return cause?.present(t) ?? { type: t.errors.profiles.invalidConfig, message: this.message };
  }
}

export class ProfileDownloadFailure extends ExpectedFailure {
  readonly name = "ProfileFailure.download";
  readonly problem: DownloadProblem;
  readonly statusCode: number | undefined;
  readonly detail: string;

  constructor(problem: DownloadProblem, statusCode: number | undefined, detail: string) {
    super();
    this.problem = problem;
    this.statusCode = statusCode;
    this.detail = maskLink(detail);
  }

  present(t: Translations): PresentedError {
    const { errorCode, details } = t.errors.download;
    const { title, why, tips } = DownloadProblem.text(t, this.problem, this.statusCode);
    const sections = [
      why,
      tips.map((tip) => `• ${tip}`).join("\n"),
      `${errorCode}: ${DownloadProblem.code(this.problem, this.statusCode)}`,
      ...(this.detail ? [`${details}:\n${this.detail}`] : []),
    ];
    return { type: title, message: sections.join("\n\n") };
  }
}

/** Never shown while a profile is added. */
export class ProfileCancelByUserFailure extends ExpectedFailure {
  readonly name = "ProfileFailure.cancelByUser";
  readonly message: string | undefined;

  constructor(message?: string) {
    super();
    this.message = message;
  }

  present({ errors }: Translations): PresentedError {
    return { type: errors.profiles.canceledByUser, message: this.message };
  }
}

/** A failure as it is; any other error becomes an unexpected one. */
export function asProfileFailure(error: unknown): ProfileFailure {
  return isProfileFailure(error) ? error : new ProfileUnexpectedFailure(error);
}

const members = [
  ProfileUnexpectedFailure,
  ProfileNotFoundFailure,
  ProfileInvalidConfigFailure,
  ProfileDownloadFailure,
  ProfileCancelByUserFailure,
];

const isProfileFailure = (error: unknown): error is ProfileFailure => members.some((kind) => error instanceof kind);
