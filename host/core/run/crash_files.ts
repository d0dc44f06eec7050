import { mkdir, writeFile } from "node:fs/promises";
import { join } from "node:path";

const remains = {
  crash: {
    folder: "crash_reports",
    file: "go.log",
    content: `panic: runtime error: invalid memory address or nil pointer dereference
[signal SIGSEGV: segmentation violation code=0x1 addr=0x18 pc=0x7f3a1c]

goroutine 71 [running]:
core/tunnel.(*Tunnel).route(0x0)
	core/tunnel/route.go:118 +0x1c
`,
  },
  killed: { folder: "unclean_exits", file: "heartbeat.json", content: '{"state":"started","memory":73400320}\n' },
};

/** Leaves behind what a core that died by itself, or was killed by the system, leaves for the app to find. */
export async function leaveCrash(workingDir: string, kind: keyof typeof remains) {
  const { folder, file, content } = remains[kind];
  const time = new Date().toISOString().slice(0, 19).replaceAll(":", "-");
  const directory = join(workingDir, folder, time);
  await mkdir(directory, { recursive: true });
  await writeFile(join(directory, file), content);
}
