import { testServices } from "../../../core/model/leak_test_services.ts";

const { addressLeakDomain } = testServices;

/** What the leak test's page opens in other apps. */
export const outsidePages = {
  fullCheck: `https://${addressLeakDomain}/`,
  fingerprintTest: import.meta.env.VITE_FINGERPRINT_TEST ?? "https://coveryourtracks.eff.org/",
  browsers: {
    mullvad: "https://mullvad.net/browser",
    tor: "https://www.torproject.org/download/",
    librewolf: "https://librewolf.net/",
    brave: "https://brave.com/download/",
  },
};

/** Downloads nothing: its only tracker notes which address announces itself. */
export function torrentMagnet(hash: string): string {
  const tracker = `https://${addressLeakDomain}/announce.php%3Fh%3D${hash}`;
  return `magnet:?xt=urn:btih:${hash}&tr=${tracker}&dn=${addressLeakDomain}+torrent+detection`;
}
