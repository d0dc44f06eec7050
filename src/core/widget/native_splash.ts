import logo from "../assets/logo.svg";

let logoTask: Promise<void> | undefined;
/** The splash, once it has begun to fade. */
let removed: HTMLElement | undefined;

/** The element "splash" of the page, which covers the start of the app. */
export const NativeSplash = {
  preserve(): void {
    NativeSplash.precacheLogo().catch(() => {});
  },

  /** So that the first screen doesn't draw itself without its logo. */
  precacheLogo(): Promise<void> {
    logoTask ??= Object.assign(new Image(), { src: logo }).decode();
    return logoTask;
  },

  remove(): void {
    const splash = document.getElementById("splash");
    if (!splash || removed) return;
    removed = splash;
    splash.style.pointerEvents = "none"; // the page can be seen already
    splash.animate({ opacity: 0 }, { duration: 200, fill: "forwards" }).onfinish = () => splash.remove();
  },

  /** Covers the page until it is loaded anew; what lies beneath is out of reach, for screen readers too. */
  restore(): void {
    const splash = (removed ?? document.getElementById("splash"))?.cloneNode(true) as HTMLElement | undefined;
    if (!splash) return;
    splash.style.visibility = "visible";
    document.body.style.visibility = "hidden";
    document.body.append(splash);
  },
};
