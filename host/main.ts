/*
 * Starts the host on port 4180 with a device that keeps its data in the checkout, and prints where
 * to open both.
 */
import { fileURLToPath } from "node:url";
import { parseArgs } from "node:util";
import { createDevice } from "./device/create_device.ts";
import { serveApp } from "./serve_app.ts";

/**
 * Resolved from this module, so the working directory doesn't matter.
 */
const inCheckout = (path: string) => fileURLToPath(new URL(`../${path}`, import.meta.url));

const { dev } = parseArgs({ options: { dev: { type: "boolean" } } }).values;
const device = createDevice({ directory: inCheckout("data") });
const { url } = await serveApp({ device, port: 4180, pageFolder: dev ? undefined : inCheckout("dist") });
console.log(`Korvane is at ${url}\nThe device around it, and accounts to sign in with, are at ${url}/device`);
