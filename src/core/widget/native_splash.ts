import logo from "../assets/logo.svg";

let logoTask: Promise<void> | undefined;
let isRemoved = false;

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
    if (!splash || isRemoved) return;
    isRemoved = true;
    splash.style.pointerEvents = "none"; // the page can be seen already
    splash.animate({ opacity: 0 }, { duration: 200, fill: "forwards" }).onfinish = () => splash.remove();
  },
};
