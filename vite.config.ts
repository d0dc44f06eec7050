import react from "@vitejs/plugin-react";
import { defineConfig } from "vitest/config";

export default defineConfig({
  plugins: [react()],
  build: { target: "chrome117" },
  test: {
    // Nothing takes long, but the machine may be busy.
    testTimeout: 20_000,
    hookTimeout: 20_000,
    expect: { poll: { timeout: 10_000 } },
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
          setupFiles: ["src/core/widget/test_setup.ts"],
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
