/** Breaks at its dots where it is too long for a line. */
export const PackageName = ({ children }: { children: string }) => <bdi>{children.replaceAll(".", ".\u200b")}</bdi>;
