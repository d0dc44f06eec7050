import { ExpectedFailure, type PresentedError } from "../../../core/model/failure.ts";

/** What the provider's account refuses, in words for the user. */
export class LarkfellAuthException extends ExpectedFailure {
  readonly name = "LarkfellAuthException";
  readonly message: string;

  constructor(message: string) {
    super();
    this.message = message;
  }

  present(): PresentedError {
    return { type: this.message };
  }
}
