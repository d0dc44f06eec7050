/*
 * Keeps the installed apps as plain text and parses it anew at each call, so a change to the text
 * shows in the next list or icon. icon finds its app through list and draws a picture from what it
 * finds there, so both agree on which lines count.
 */
import type { AppPackageInfo } from "../../src/core/platform/device.ts";

/** One app per line: its package name, "*" after it for a part of the system, and its name. */
const factoryApps = `
com.korvane.app Korvane
com.android.bluetooth* Bluetooth
com.android.calendar* Calendar
com.android.camera* Camera
com.android.dialer* Phone
com.android.printspooler* Print service
com.android.providers.downloads* Downloads
com.android.settings* Settings
com.android.systemui* System UI
com.android.webview* WebView
example.birdsong.radio Birdsong Radio
example.cedarbank.mobile Cedar Bank
example.cedarbank.token Cedar Bank Token
example.chatterbox.messenger Chatterbox
example.dastan.books داستان
example.ferry.tickets Ferry Tickets
example.fieldnotes Field Notes
example.gazette.news The Morning Gazette
example.hamrah.wallet همراه کیف پول
example.kitewing.browser Kitewing
example.kitewing.browser.beta Kitewing Beta
example.lanternmaps.navigation Lantern Maps: navigation, traffic and offline routes
example.marmalade.photos Marmalade
example.nimbusweather Nimbus
example.opendoor.rides Open Door Rides
example.pinecone.music Pinecone
example.quill.mail Quill Mail
example.riverstream.tv Riverstream TV
example.saffron.recipes Saffron
example.shahrpost.delivery شهرپست
example.skylark.video Skylark
example.tidepool.games.chess Tidepool Chess
example.townhall.gov Town Hall
example.vazir.keyboard Vazir Keyboard
example.wayfarer.flights Wayfarer
example.yarrow.health Yarrow Health
`.trim();

/** What is installed on the device, written as a person would change it. */
export class InstalledApps {
  text = factoryApps;

  list(): AppPackageInfo[] {
    // A line that doesn't fit, such as an empty or half-written one, gives an empty array and so
    // drops out without an error.
    const apps = this.text.split("\n").flatMap((line) => {
      // "com.android.dialer* Phone" gives the package name, "*" and "Phone". The name ends at its
      // last visible character, so blanks after it are lost and blanks within it stay.
      const [, packageName, system, name] = /^\s*([\w.]+)(\*?)\s+(.*\S)/.exec(line) ?? [];
      return packageName && name ? { packageName, name, isSystem: system === "*" } : [];
    });
    // Sorted by name, whatever the order of the lines.
    return apps.sort((a, b) => a.name.localeCompare(b.name));
  }

  /** Drawn from the name; services without a screen often have no picture. */
  icon(packageName: string): string | null {
    const app = this.list().find((app) => app.packageName === packageName);
    if (!app || app.name.endsWith("service")) return null;
    // The hue depends on the package name alone, so an app keeps its colour when it is renamed. It
    // starts at 7 and stays within 0 to 359: "a" (97) gives 7 * 31 + 97 = 314, and a "b" (98)
    // after it gives 9832 % 360 = 112.
    const hue = [...packageName].reduce((sum, letter) => (sum * 31 + letter.charCodeAt(0)) % 360, 7);
    const picture = `<svg xmlns="http://www.w3.org/2000/svg" width="96" height="96">
      <rect width="96" height="96" rx="26" fill="hsl(${hue} 45% 42%)"/>
      <text x="48" y="64" text-anchor="middle" font-family="sans-serif" font-size="48" fill="#fff">${app.name[0]}</text>
    </svg>`;
    // Encoding is needed because a bare "#", as in the colour of the letter, would end the data in
    // a URL.
    return `data:image/svg+xml,${encodeURIComponent(picture)}`;
  }
}
