import { realpathSync } from "node:fs";
import { fileURLToPath } from "node:url";
import react from "@vitejs/plugin-react";
import { defaultClientConditions } from "vite";
import { defineConfig } from "vitest/config";
import { licenceNotices } from "./tools/licence_notices.ts";

/** Puts these modules and their imports in one file, unless an earlier one has them: each request takes its time. */
function fileWith(name: string, ...starts: string[]) {
  const ids = new Set<string>();
  return {
    debugName: name,
    name(moduleId: string, modules: { getModuleInfo(id: string): { importedIds: string[] } | null }) {
      if (ids.size === 0) {
        for (const start of starts) ids.add(fileURLToPath(new URL(start, import.meta.url)));
        for (const id of ids) {
          // Names parts of every component, and so leads to all of them, but the first page uses none of that.
          if (id.includes("@mui/material/styles/enhance")) continue;
          for (const imported of modules.getModuleInfo(id)?.importedIds ?? []) ids.add(imported);
        }
      }
      return ids.has(moduleId) ? name : null;
    },
  };
}

/** The large files, in the order in which the app loads them. The rest is split by the pages that use it. */
const groups = [
  fileWith("first-load", "index.html", "src/features/home/overview/home_page.tsx"),
  fileWith("services", "src/features/app/notifier/keep_services.ts"),
  // Split by pages, Material UI's components and icons would be over a hundred tiny files.
  { name: "toolkit", test: /@mui\/(?!material\/locale)/ },
];

const notices = licenceNotices({
  fileName: "licences.txt",
  copied: [realpathSync(new URL("public/flags", import.meta.url))],
});

export default defineConfig({
  plugins: [react(), notices.forPage],
  worker: { plugins: () => notices.forWorkers },
  // rxjs would come for browsers before classes. Tests need what Node.js finds by itself, or packages are loaded twice.
  resolve: { conditions: process.env.NODE_ENV === "test" ? [] : ["es2015", ...defaultClientConditions] },
  build: {
    target: "chrome117",
    chunkSizeWarningLimit: 1200,
    rolldownOptions: { output: { codeSplitting: { groups } } },
  },
  test: {
    // Nothing takes long, but the machine may be busy.
    testTimeout: 60_000,
    hookTimeout: 60_000,
    expect: { poll: { timeout: 30_000 } },
    // A shared CI machine may stand still for a moment. Elsewhere a test that fails by chance must be seen.
    retry: process.env.CI ? 1 : 0,
    // So that no test leans on another. To see a failure again, pass its run's seed: --sequence.seed
    sequence: { shuffle: { tests: true } },
    projects: [
      {
        extends: true,
        test: {
          name: "node",
          include: ["src/**/*.test.ts", "host/**/*.test.ts"],
          environment: "node",
          server: { deps: { inline: ["@material/material-color-utilities"] } }, // its imports lack their endings
        },
      },
      {
        extends: true,
        test: {
          name: "views",
          include: ["src/**/*.test.tsx"],
          environment: "happy-dom",
          setupFiles: ["testing/view_setup.ts"],
        },
      },
      {
        extends: true,
        test: {
          name: "browser",
          include: ["e2e/**/*.test.ts"],
          environment: "node",
          globalSetup: "e2e/global_setup.ts",
        },
      },
    ],
  },
});
