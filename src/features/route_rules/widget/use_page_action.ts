import { shownPage, useRouter } from "../../../core/router/go_router_notifer.ts";
import { useMutation } from "../../../core/utils/async/use_mutation.ts";

/**
 * For work that ends by leading to another page. A second tap meanwhile is ignored, and a user who has left the page by
 * then stays where they are.
 */
export function usePageAction(): <T>(work: () => Promise<T>, onDone: (result: T) => void) => void {
  const router = useRouter();
  const { start } = useMutation();
  const location = () => shownPage(router.state)?.location;
  return (work, onDone) =>
    start(async () => {
      const before = location();
      const result = await work();
      if (location() === before) onDone(result);
    });
}
