import { readdirSync, readFileSync } from "node:fs";
import { join } from "node:path";
import type { Plugin } from "vite";

interface NoticesOptions {
  readonly fileName: string;
  /** Files or folders of packages that reach the build without being bundled, as those linked in `public/` do. */
  readonly copied: readonly string[];
}

/**
 * Writes the licences of all packages that ship in the page. Vite's own `build.license` sees neither the workers nor
 * assets such as fonts, so the workers' builds get the plugin `collect` and the page's build gets `write`.
 */
export function licenceNotices({ fileName, copied }: NoticesOptions) {
  const paths = new Set(copied);
  const collect: Plugin = {
    name: "collect-licences",
    generateBundle(_, bundle) {
      for (const file of Object.values(bundle)) {
        for (const path of file.type === "chunk" ? file.moduleIds : file.originalFileNames) paths.add(path);
      }
    },
  };
  const write: Plugin = {
    name: "write-licences",
    generateBundle() {
      const folders = new Set([...paths].flatMap((path) => packageFolderOf(path) ?? []));
      const notices = new Set([...folders].map((folder) => noticeOf(folder, [...paths])).sort());
      const source = ["Korvane contains the following works of others.", ...notices].join(`\n\n${"=".repeat(80)}\n`);
      this.emitFile({ type: "asset", fileName, source: `${source}\n` });
    },
  };
  return { forPage: [collect, write], forWorkers: [collect] };
}

const packageFolderOf = (path: string) => /^[^\0]*node_modules\/(@[^/]+\/)?[^/]+/.exec(path)?.[0];

function noticeOf(folder: string, shipped: readonly string[]): string {
  const { name, version, license, author } = JSON.parse(read(join(folder, "package.json")));
  const files = readdirSync(folder).filter((file) => /^(licen[cs]e|copying|(copyright)?notice)/i.test(file));
  const texts =
    files.length > 0
      ? files.map((file) => read(join(folder, file)))
      : shipped.filter((path) => packageFolderOf(path) === folder).flatMap((path) => copyrightHeaderOf(path) ?? []);
  if (!license && texts.length === 0) throw new Error(`${name} ships in the page, but names no licence`);
  const heading = [`${name} ${version}`, license, author?.name ?? author].filter(Boolean).join(", ");
  return [heading, ...new Set(texts)].join("\n\n");
}

/** Some packages have no licence file, and give their notice at the top of each source file. */
const copyrightHeaderOf = (path: string) =>
  /^\/\/ Copyright.*(\n\/\/.*)*/.exec(read(path))?.[0].replace(/^\/\/ ?/gm, "");

const read = (path: string) => readFileSync(path, "utf8").trim();
