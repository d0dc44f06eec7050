import logo from "../assets/logo.svg";

let logoTask: Promise<void> | undefined;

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
    if (!splash) return;
    splash.removeAttribute("id");
    splash.animate({ opacity: 0 }, { duration: 200 }).onfinish = () => splash.remove();
  },
};
