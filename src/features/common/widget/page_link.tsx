import { useRouter } from "../../../core/router/go_router_notifer.ts";
import type { RouteName, RouteParameters } from "../../../core/router/route_table.ts";
import { SettingRow, type SettingRowProps } from "../../../core/widget/lists/setting_row.tsx";

/** The pages that need no parameters. */
type PlainRoute = { [Name in RouteName]: Record<never, never> extends RouteParameters<Name> ? Name : never }[RouteName];

/** A row that leads to a page. */
export function PageLink({ route, ...row }: SettingRowProps & { route: PlainRoute }) {
  const router = useRouter();
  return <SettingRow kind="link" onClick={() => router.go(route)} {...row} />;
}
