/** The name of a choice of the core's, by which the catalogue has its text. */
export const choiceName = <Name extends string>(choices: Readonly<Record<Name, number>>, choice: number | undefined) =>
  (Object.keys(choices) as Name[]).find((name) => choices[name] === choice);
