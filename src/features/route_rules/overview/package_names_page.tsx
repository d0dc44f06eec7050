import GenericListPage from "./generic_list_page.tsx";

/** The apps of a rule, by their package names. */
export default function PackageNamesPage({ orderId }: { orderId: string }) {
  return <GenericListPage orderId={orderId} ruleEnum="packageName" />;
}
