/** A round place for a picture, with the size of an icon in it. */
export const disc = (size: number | string, icon?: number) => ({
  flex: "none",
  display: "grid",
  placeItems: "center",
  width: size,
  height: size,
  borderRadius: "50%",
  ...(icon !== undefined && { "& svg": { fontSize: icon } }),
});
