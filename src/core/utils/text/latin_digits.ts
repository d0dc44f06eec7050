/** Persian and Arabic keyboards type digits of their own. */
export const latinDigits = (text: string): string =>
  text.replace(/[٠-٩۰-۹]/g, (digit) => String(digit.charCodeAt(0) & 15));

export const onlyDigits = (text: string): string => latinDigits(text).replace(/\D/g, "");

/** As it was typed if that is valid, since a name or a password may have any digits, and else with Latin ones. */
export const withValidDigits = (text: string, isValid: (text: string) => boolean): string =>
  isValid(text) ? text : latinDigits(text);
