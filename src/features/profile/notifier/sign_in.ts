/*
 * Runs the caller's download and, while the failure is a demand for authentication, asks for a
 * name and password and runs it again with them in the link. The link carries the state between
 * rounds: what one round puts in, the next reads back to fill the dialog.
 */
import { readTranslations } from "../../../core/localization/translations_provider.ts";
import { appLogger } from "../../../core/logger/logger.ts";
import { dialogNotifierProvider } from "../../../core/router/dialog/dialog_notifier.ts";
import type { Ref } from "../../../core/state/ref.ts";
import type { Result } from "../../../core/utils/result.ts";
import { basicAuthOf, type Credentials, withBasicAuth } from "../credentials/link_credentials.ts";
import { ProfileDownloadFailure, type ProfileFailure } from "../model/profile_failure.ts";
import { isEncryptedLink } from "../model/profile_lock.ts";

const logger = appLogger("signIn");

/** Downloads from a link, again with the user's name and password as long as the server wants other ones. */
export async function downloadSignedIn(
  ref: Ref,
  link: string,
  download: (link: string) => Promise<Result<void, ProfileFailure>>,
): Promise<Result<void, ProfileFailure>> {
  const result = await download(link);
  // An encrypted link never leads to a question, even when the server wants a password.
  if (result.ok || !asksForCredentials(result.failure) || isEncryptedLink(link)) return result;
  const credentials = await askSubscriptionCredentials(ref, link);
  // Giving up hands back the failure of the last download, so the caller still learns that
  // authentication was wanted.
  if (!credentials) return result;
  logger.debug("the subscription asks for basic authentication, trying with the user's credentials");
  return downloadSignedIn(ref, withBasicAuth(link, credentials), download);
}

/** None when the user doesn't want to sign in. */
function askSubscriptionCredentials(ref: Ref, link: string): Promise<Credentials | undefined> {
  const texts = readTranslations(ref).pages.profiles.credentials;
  // Credentials in the link were part of the download that has just failed, so they count as
  // wrong. Without any, the dialog opens with no error.
  const refused = basicAuthOf(link);
  return ref.read(dialogNotifierProvider)._show(() => import("../widget/passwords/credentials_dialog.tsx"), {
    title: texts.subscriptionTitle,
    message: texts.subscriptionMsg,
    initialUsername: refused?.username,
    error: refused ? texts.wrong : undefined,
  });
}

const asksForCredentials = (failure: ProfileFailure) =>
  failure instanceof ProfileDownloadFailure && failure.problem === "authRequired";
