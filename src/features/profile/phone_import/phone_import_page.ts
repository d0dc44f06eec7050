/*
 * Builds the import page as one HTML string, with its style sheet, icons and logo inlined.
 * `phoneImportPage` puts together the form, the notice and four steps, and leaves the markup of a
 * step to `step` and that of a drawing to `icon`. Translated texts and the form's address go
 * through `safe`, while the constants of this module and the style go in as they are. The server
 * serves the result for GET and also after a POST without a link, and it enforces `maxLinkLength`
 * itself.
 */
import { appLocales, directionOf } from "../../../core/localization/app_locale.ts";
import type { Translations } from "../../../core/localization/translations.ts";
import style from "./phone_import_page.css?raw";

/** In bytes. */
export const maxLinkLength = 65_536;

/**
 * What a phone's browser shows: complete in itself, without scripts, for any browser. The form goes to `action`; the
 * notice tells that a link was sent, or that there was none.
 */
export function phoneImportPage(translations: Translations, action: string, notice?: "sent" | "empty"): string {
  const t = translations.pages.profiles.fromPhone.page;
  const { locale } = translations.$meta;
  const { network, copy, paste, confirm } = t.steps;
  // Moves the progress on: once a link is sent, steps 1 to 3 are done and the fourth, confirming
  // on the TV, is active.
  const isSent = notice === "sent";

  // The field's name has to stay `link`, which is what the server looks for, and the charset
  // UTF-8, since it decodes nothing else. `maxlength` counts UTF-16 units but the server counts
  // bytes: 40,000 times `ü` fits in here, makes 80,000 bytes and is answered with 413. A link
  // reads from left to right even on a page in a right-to-left language.
  const form = `<form method="post" action="${safe(action)}" accept-charset="utf-8">
    <label for="link">${safe(t.label)}</label>
    <textarea id="link" name="link" required maxlength="${maxLinkLength}" placeholder="${safe(t.hint)}" dir="ltr"
      autocapitalize="off" autocomplete="off" autocorrect="off" spellcheck="false"></textarea>
    <button type="submit">${icon("send")}<span>${safe(t.send)}</span></button>
  </form>`;

  // The form sits in step 3 in either state, so another link can follow the first. With the notice
  // `empty` the steps look as on a first visit. The referrer policy keeps the page's address,
  // whose path a phone has to know, out of the Referer header.
  return `<!doctype html>
<html lang="${appLocales[locale].languageTag}" dir="${directionOf(locale)}">
<head>
  <meta charset="utf-8">
  <meta name="viewport" content="width=device-width, initial-scale=1, viewport-fit=cover">
  <meta name="color-scheme" content="light dark">
  <meta name="theme-color" content="#455FE9">
  <meta name="referrer" content="no-referrer">
  <title>${safe(t.title)}</title>
  <style>${style}</style>
</head>
<body><main class="wrap">
  <header class="brand"><span class="logo">${logo}</span><span class="word">${safe(translations.common.appTitle)}</span></header>
  <h1>${safe(t.title)}</h1>
  <p class="intro">${safe(t.intro)}</p>
  ${isSent ? `<div class="notice ok" role="status">${icon("check")}<div><strong>${safe(t.sentTitle)}</strong>${safe(t.sent)}</div></div>` : ""}
  ${notice === "empty" ? `<div class="notice bad" role="alert">${icon("error")}<div>${safe(t.empty)}</div></div>` : ""}
  <ol class="steps">
    ${step(1, network, "wifi", isSent ? "done" : "")}
    ${step(2, copy, "link", isSent ? "done" : "")}
    ${step(3, paste, "paste", isSent ? "done" : "active", form)}
    ${step(4, confirm, "tv", isSent ? "active" : "")}
  </ol>
  <p class="foot">${icon("lock")}<span>${safe(t.footer)}</span></p>
</main></body>
</html>`;
}

/**
 * `title` and `body` are escaped here, but `more` is inserted as HTML, so a caller must escape
 * what it puts into it. A finished step shows a check mark in place of its number; an empty
 * `state` means that its turn hasn't come.
 */
const step = (
  number: number,
  { title, body }: { readonly title: string; readonly body: string },
  image: keyof typeof icons,
  state: "done" | "active" | "",
  more = "",
) => `<li class="step ${state}">
      <span class="num">${state === "done" ? icon("check") : number}</span>
      <div class="body"><div class="head">${icon(image)}<h2>${safe(title)}</h2></div><p>${safe(body)}</p>${more}</div>
    </li>`;

/**
 * Turns each of the six characters into a numeric reference, a double quote into the one for 34,
 * which suits text as well as quoted attributes. It all happens in one pass, so the ampersand of a
 * new reference isn't replaced again. Applying it twice would show the references to the reader.
 */
const safe = (text: string) => text.replace(/[&<>"'/]/g, (character) => `&#${character.charCodeAt(0)};`);

/**
 * Hidden from screen readers, since the drawing stands beside text that says the same.
 */
const icon = (name: keyof typeof icons) =>
  `<svg viewBox="0 0 24 24" aria-hidden="true"><path d="${icons[name]}"/></svg>`;

/**
 * Path data for a box of 24 by 24, put unescaped into a quoted attribute, so it must not contain a
 * double quote. The keys are the names that `icon` and `step` accept.
 */
const icons = {
  wifi: "M2.06 10.06c.51.51 1.32.56 1.87.1 4.67-3.84 11.45-3.84 16.13-.01.56.46 1.38.42 1.89-.09.59-.59.55-1.57-.1-2.1-5.71-4.67-13.97-4.67-19.69 0-.65.52-.7 1.5-.1 2.1m7.76 7.76 1.47 1.47c.39.39 1.02.39 1.41 0l1.47-1.47c.47-.47.37-1.28-.23-1.59-1.22-.63-2.68-.63-3.91 0-.57.31-.68 1.12-.21 1.59m-3.73-3.73c.49.49 1.26.54 1.83.13 2.44-1.73 5.72-1.73 8.16 0 .57.4 1.34.36 1.83-.13l.01-.01c.6-.6.56-1.62-.13-2.11-3.44-2.49-8.13-2.49-11.58 0-.69.5-.73 1.51-.12 2.12",
  link: "M17 7h-3c-.55 0-1 .45-1 1s.45 1 1 1h3c1.65 0 3 1.35 3 3s-1.35 3-3 3h-3c-.55 0-1 .45-1 1s.45 1 1 1h3c2.76 0 5-2.24 5-5s-2.24-5-5-5m-9 5c0 .55.45 1 1 1h6c.55 0 1-.45 1-1s-.45-1-1-1H9c-.55 0-1 .45-1 1m2 3H7c-1.65 0-3-1.35-3-3s1.35-3 3-3h3c.55 0 1-.45 1-1s-.45-1-1-1H7c-2.76 0-5 2.24-5 5s2.24 5 5 5h3c.55 0 1-.45 1-1s-.45-1-1-1",
  paste:
    "M19 2h-4.18C14.4.84 13.3 0 12 0S9.6.84 9.18 2H5c-1.1 0-2 .9-2 2v16c0 1.1.9 2 2 2h14c1.1 0 2-.9 2-2V4c0-1.1-.9-2-2-2m-7 0c.55 0 1 .45 1 1s-.45 1-1 1-1-.45-1-1 .45-1 1-1m6 18H6c-.55 0-1-.45-1-1V5c0-.55.45-1 1-1h1v1c0 1.1.9 2 2 2h6c1.1 0 2-.9 2-2V4h1c.55 0 1 .45 1 1v14c0 .55-.45 1-1 1",
  tv: "M21 3H3c-1.1 0-2 .9-2 2v12c0 1.1.9 2 2 2h5v1c0 .55.45 1 1 1h6c.55 0 1-.45 1-1v-1h5c1.1 0 1.99-.9 1.99-2L23 5c0-1.1-.9-2-2-2m-1 14H4c-.55 0-1-.45-1-1V6c0-.55.45-1 1-1h16c.55 0 1 .45 1 1v10c0 .55-.45 1-1 1",
  send: "m3.4 20.4 17.45-7.48c.81-.35.81-1.49 0-1.84L3.4 3.6c-.66-.29-1.39.2-1.39.91L2 9.12c0 .5.37.93.87.99L17 12 2.87 13.88c-.5.07-.87.5-.87 1l.01 4.61c0 .71.73 1.2 1.39.91",
  check:
    "M9 16.17 5.53 12.7a.996.996 0 0 0-1.41 0c-.39.39-.39 1.02 0 1.41l4.18 4.18c.39.39 1.02.39 1.41 0L20.29 7.71c.39-.39.39-1.02 0-1.41a.996.996 0 0 0-1.41 0z",
  lock: "M18 8h-1V6c0-2.76-2.24-5-5-5S7 3.24 7 6v2H6c-1.1 0-2 .9-2 2v10c0 1.1.9 2 2 2h12c1.1 0 2-.9 2-2V10c0-1.1-.9-2-2-2m-6 9c-1.1 0-2-.9-2-2s.9-2 2-2 2 .9 2 2-.9 2-2 2M9 8V6c0-1.66 1.34-3 3-3s3 1.34 3 3v2z",
  error:
    "M12 2C6.48 2 2 6.48 2 12s4.48 10 10 10 10-4.48 10-10S17.52 2 12 2m0 11c-.55 0-1-.45-1-1V8c0-.55.45-1 1-1s1 .45 1 1v4c0 .55-.45 1-1 1m1 4h-2v-2h2z",
};

/**
 * Consists of a rectangle and a path, which `icon` can't draw, as it takes a single path.
 */
const logo = `<svg viewBox="0 0 24 24" aria-hidden="true"><rect x="3" y="3" width="5" height="18" rx="2.5"/><path d="M9.5 12c0-5 4-9 9-9H21c0 5-4 9-9 9zM9.5 13.5H12a7.5 7.5 0 0 1 7.5 7.5H17a7.5 7.5 0 0 1-7.5-7.5z"/></svg>`;
